import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

// What the two jungle buffs give. They stand above the jungle because a killer takes them over.

/** The jungle's upkeep refills mana and energy; heroes without either recover health instead. */
export function buildBlueBuffModifiers(hero: Unit): StatModifiers {
  return hero.resourceType === 'none' ? { cdr: 0.1, hpRegen5: 25 } : { cdr: 0.1 };
}

/** Its burn, slow and regeneration are reactions of the jungle rules, no stats. */
export function buildRedBuffModifiers(): StatModifiers {
  return {};
}

/** A taken buff lasts as long as the longer of the two that meet: the victim's and the killer's own. */
export function stolenBuffDurationSec(victimRemainingSec: number, killerRemainingSec: number): number {
  return Math.max(victimRemainingSec, killerRemainingSec);
}
