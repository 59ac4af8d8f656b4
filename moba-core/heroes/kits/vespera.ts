/*
 * Adds a mark that Q leaves and magical damage sets off, and a defence that answers damage at low
 * health with stealth, haste and a shield. The mark is a buff on the target under one key: Q
 * places it, and the damage hook removes it and deals the bonus. The defence is limited by a
 * recharge.
 */
import { VESPERA } from '#core/heroes/data/heroes/vespera';
import { followedBy, type HeroKit } from '#core/heroes/kits/hero-kit';
import { giveBuff, removeBuffByKey, startRecharge } from '#core/heroes/kits/kit-buffs';
import { applyKitCc, dealBonusDamage, giveShield, healthShareOf } from '#core/heroes/kits/kit-effects';
import { aimedUnit, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import type { DamageType } from '#core/model/basics';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = VESPERA;
const SIGIL_KEY = 'vespera_sigil';

/** A mage who marks a target, triggers the mark with her next skill, and turns invisible when hurt. */
export const VESPERA_KIT: HeroKit = {
  roles: ['法师', '刺客'],
  passive: { onTakeDamage: hideBehindMirror, onDamage: breakSigil },
  skills: { Q: followedBy(leaveSigil) },
};

function hideBehindMirror(world: World, vespera: Unit): void {
  const { healthShare, rechargeSec, stealthSec, hasteAmount, hasteSec, duration } = passive.numbers;
  const { shield, shieldApRatio } = passive.numbers;
  // A share exactly at the threshold still counts. This comes before the recharge is asked for, as
  // starting it at high health would waste it.
  if (!vespera.alive || healthShareOf(vespera) > healthShare) return;
  if (!startRecharge(world, vespera, 'vespera_mirror_cd', rechargeSec)) return;
  applyKitCc(world, vespera, vespera, { type: 'stealth', duration: stealthSec, key: 'vespera_stealth' });
  giveBuff(world, vespera, { key: 'vespera_haste', duration: hasteSec, modifiers: { msPct: hasteAmount } });
  const amount = shield + shieldApRatio * vespera.stats.ap;
  giveShield(world, vespera, { key: passive.id, amount, duration });
}

/** The damage comes first, so that a Q on a marked target triggers the old mark before it places a new one. */
function leaveSigil(ctx: SkillCommitContext): void {
  const { world, caster } = ctx;
  const target = aimedUnit(ctx);
  if (!target || !isValidSkillTarget(caster, target)) return;
  giveBuff(world, caster, { key: SIGIL_KEY, duration: skills.Q.numbers.sigilSec }, target);
}

function breakSigil(world: World, vespera: Unit, target: Unit, _amount: number, type: DamageType): void {
  // Damage of another type leaves the mark in place for a later spell.
  if (type !== 'magical' || !isValidSkillTarget(vespera, target)) return;
  // The removal doubles as the test for a mark, since its result tells whether there was one. It
  // must come before the bonus damage, which is magical itself and would find the mark again if it
  // reached this hook.
  if (!removeBuffByKey(target, SIGIL_KEY)) return;
  const { sigilDamage, sigilApRatio } = skills.Q.numbers;
  dealBonusDamage(world, vespera, target, {
    key: 'vespera_sigil_detonate',
    amount: sigilDamage + sigilApRatio * vespera.stats.ap,
    damageType: 'magical',
  });
}
