import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

// Stats given by the two jungle buffs. They are kept outside `jungle/` because a hero's killer takes them
// over, too.

/** The jungle rules restore mana and energy; heroes with neither regenerate health instead. */
export function buildBlueBuffModifiers(hero: Unit): StatModifiers {
  return hero.resourceType === 'none' ? { cdr: 0.1, hpRegen5: 25 } : { cdr: 0.1 };
}

/** The buff's burn, slow and regeneration are handled by the jungle rules and are not stats. */
export function buildRedBuffModifiers(): StatModifiers {
  return {};
}

/** A buff taken from a killed hero lasts as long as the longer of the victim's and the killer's own. */
export function stolenBuffDurationSec(victimRemainingSec: number, killerRemainingSec: number): number {
  return Math.max(victimRemainingSec, killerRemainingSec);
}
