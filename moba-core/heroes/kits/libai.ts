/*
 * Builds up stacks on the hero from his hits and from E, and spends a full set on bonus damage.
 * One buff under one key holds the count, so both sources add through the same function, and the
 * damage hook reads and removes that buff. The addition to R makes him untargetable for a time.
 */
import { LIBAI } from '#core/heroes/data/heroes/libai';
import { followedBy, type HeroKit, precededBy } from '#core/heroes/kits/hero-kit';
import { giveBuff, modifiersPerStack, removeBuffByKey, stacksOf } from '#core/heroes/kits/kit-buffs';
import { applyKitCc, dealBonusDamage } from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = LIBAI;
const LOTUS_KEY = 'libai_lotus_stack';

/** An assassin who gains stacks by hitting enemies; at full stacks his next hit deals bonus damage. */
export const LIBAI_KIT: HeroKit = {
  roles: ['刺客', '战士'],
  passive: { onHit: growLotus, onDamage: bloom },
  skills: {
    E: followedBy(({ world, caster }) => addLotusStacks(world, caster, skills.E.numbers.petals)),
    R: precededBy(leaveSight),
  },
};

function growLotus(world: World, libai: Unit, target: Unit): void {
  if (isValidSkillTarget(libai, target)) addLotusStacks(world, libai, 1);
}

function addLotusStacks(world: World, libai: Unit, count: number): void {
  const { lotusPetals, lotusSec, adBonus } = passive.numbers;
  // Clamped because E may add more than one at once: with a cap of 4, 3 stacks and 2 new ones give
  // 4, not 5.
  const petals = Math.min(lotusPetals, stacksOf(libai, LOTUS_KEY) + count);
  // Takes the new total, not the increase. The attack damage bonus comes only with a full set;
  // below that the buff carries no modifiers.
  giveBuff(world, libai, {
    key: LOTUS_KEY,
    duration: lotusSec,
    replaceExpire: true,
    maxStacks: lotusPetals,
    setStacks: petals,
    modifiers: petals === lotusPetals ? modifiersPerStack({ adPct: adBonus }, petals) : undefined,
  });
}

/**
 * An attack's stack is added after its damage, so the attack that reaches full stacks does not use them up.
 */
function bloom(world: World, libai: Unit, target: Unit): void {
  const { lotusPetals, bloomDamage, bloomBonusAdRatio } = passive.numbers;
  if (!isValidSkillTarget(libai, target) || stacksOf(libai, LOTUS_KEY) < lotusPetals) return;
  // Removed before the bonus damage, so that if this damage calls the hook again, the stack check
  // above stops it.
  removeBuffByKey(libai, LOTUS_KEY);
  const amount = bloomDamage + bloomBonusAdRatio * libai.stats.bonusAd;
  dealBonusDamage(world, libai, target, { key: passive.id, amount, damageType: 'physical' });
}

function leaveSight({ world, caster }: SkillCommitContext): void {
  const duration = skills.R.numbers.untargetableSec;
  // He is both source and target, as the effect is his own.
  applyKitCc(world, caster, caster, { type: 'untargetable', duration, key: 'libai_r_untarget' });
}
