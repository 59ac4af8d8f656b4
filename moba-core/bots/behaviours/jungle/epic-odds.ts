import type { Unit } from '#core/model/unit';

/** From this on the heroes win, even with the monster's special attacks. */
const SAFE_ODDS = 1.2;
/** A mage does less than its ability power with each attack, but it also casts. */
const AP_SHARE = 0.6;
const LEAST_ATTACK_SPEED = 0.5;

/** Whether the heroes would outlast an epic monster that fights back. */
export function canTakeEpicMonster({ hp, stats }: Unit, heroes: readonly Unit[]): boolean {
  let damagePerSec = 0;
  let toughness = 0;
  for (const hero of heroes) {
    const { ad, ap, as, armor } = hero.stats;
    damagePerSec += (ad + AP_SHARE * ap) * Math.max(LEAST_ATTACK_SPEED, as);
    toughness += hero.hp * (1 + armor / 100);
  }
  const secondsToKill = (hp * (1 + stats.armor / 100)) / Math.max(1, damagePerSec);
  return toughness >= SAFE_ODDS * secondsToKill * stats.ad * stats.as;
}
