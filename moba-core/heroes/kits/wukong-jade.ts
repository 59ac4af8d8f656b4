/*
 * Adds a stack to the hero when he damages an enemy hero, and heals him by a share of his maximum
 * health that depends on the stacks. The count lives in one buff, which also carries the armour.
 */
import { applyHeal } from '#core/combat/heals-and-shields';
import { WUKONG_JADE } from '#core/heroes/data/heroes/wukong-jade';
import type { HeroKit } from '#core/heroes/kits/hero-kit';
import { giveBuff, modifiersPerStack, stacksOf } from '#core/heroes/kits/kit-buffs';
import { valueAtRank } from '#core/heroes/kits/kit-effects';
import { isValidEnemyHeroTarget } from '#core/heroes/kits/kit-targets';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const STONE_KEY = 'wukong_stone';

/** A fighter who becomes tougher the longer he fights heroes. */
export const WUKONG_JADE_KIT: HeroKit = {
  roles: ['战士', '刺客'],
  passive: { onDamage: hardenToStone },
};

function hardenToStone(world: World, wukong: Unit, target: Unit): void {
  if (!isValidEnemyHeroTarget(wukong, target)) return;
  const { maxStacks, stackSec, armorByStacks, healByStacks } = WUKONG_JADE.passive.numbers;
  // Lies between 1 and maxStacks. At the limit a hit adds no stack but still renews the buff and
  // heals: with a limit of 6, 6 stays 6.
  const stacks = Math.min(maxStacks, stacksOf(wukong, STONE_KEY) + 1);
  giveBuff(world, wukong, {
    key: STONE_KEY,
    duration: stackSec,
    replaceExpire: true,
    maxStacks,
    setStacks: stacks,
    modifiers: modifiersPerStack({ armor: valueAtRank(armorByStacks, stacks) }, stacks),
  });
  // Heals without an event: one for every hit would bury the important ones.
  const amount = valueAtRank(healByStacks, stacks) * wukong.stats.maxHp;
  applyHeal(wukong, wukong, amount, world.timeSec, { isHealSpell: false });
}
