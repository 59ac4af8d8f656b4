import { holdsItem } from '#core/combat/unit-loadout';
import type { Unit } from '#core/model/unit';

/** From this on the heroes win, even with the monster's special attacks. */
export const SAFE_EPIC_ODDS = 1.2;
/** A mage does less than its ability power with each attack, but it also casts. */
const AP_SHARE = 0.6;
const LEAST_ATTACK_SPEED = 0.5;
/** With its item, smite and skills a jungler hits so much harder, and heals so much, as staged fights show. */
const HUNTER = { damage: 2.2, toughness: 1.5 };
/** Hits on its rear eye alone would kill a pioneer in this time. */
const REAR_EYE_SEC = 120;

/** Whether the heroes would outlast an epic monster that fights back. */
export function canTakeEpicMonster(
  { hp, stats, monsterData }: Unit,
  heroes: readonly Unit[],
  leastOdds = SAFE_EPIC_ODDS,
): boolean {
  let damagePerSec = 0;
  let toughness = 0;
  for (const hero of heroes) {
    const { ad, ap, as, armor } = hero.stats;
    const isHunter = holdsItem(hero, 'i_jg');
    damagePerSec += (ad + AP_SHARE * ap) * Math.max(LEAST_ATTACK_SPEED, as) * (isHunter ? HUNTER.damage : 1);
    toughness += hero.hp * (1 + armor / 100) * (isHunter ? HUNTER.toughness : 1);
  }
  const eyeDamagePerSec = monsterData?.monsterType === 'pioneer' ? stats.maxHp / REAR_EYE_SEC : 0;
  const secondsToKill = hp / Math.max(1, damagePerSec / (1 + stats.armor / 100) + eyeDamagePerSec);
  return toughness >= leastOdds * secondsToKill * stats.ad * stats.as;
}
