import { holdsItem } from '#core/combat/unit-loadout';
import type { Unit } from '#core/model/unit';

/** From this value on, heroes win despite the monster's special attacks. */
export const SAFE_EPIC_ODDS = 1.2;
/** Share of ability power that counts as damage per attack, because mages also use skills. */
const AP_SHARE = 0.6;
const LEAST_ATTACK_SPEED = 0.5;
/** Factors for a jungler with its item, Smite and skills, measured in simulated fights. */
const HUNTER = { damage: 2.2, toughness: 1.5 };
/** Time in which hits on its weak spot alone would kill a pioneer. */
const REAR_EYE_SEC = 120;

/** Whether the heroes would win against an epic monster that fights back. */
export function canTakeEpicMonster(
  { hp, stats, monsterData }: Unit,
  heroes: readonly Unit[],
  leastOdds = SAFE_EPIC_ODDS,
): boolean {
  let damagePerSec = 0;
  let toughness = 0;
  for (const hero of heroes) {
    damagePerSec += damagePerSecOf(hero);
    toughness += toughnessOf(hero);
  }
  const eyeDamagePerSec = monsterData?.monsterType === 'pioneer' ? stats.maxHp / REAR_EYE_SEC : 0;
  const secondsToKill = hp / Math.max(1, damagePerSec / (1 + stats.armor / 100) + eyeDamagePerSec);
  return toughness >= leastOdds * secondsToKill * stats.ad * stats.as;
}

function damagePerSecOf(hero: Unit): number {
  const { ad, ap, as } = hero.stats;
  return (ad + AP_SHARE * ap) * Math.max(LEAST_ATTACK_SPEED, as) * (isHunter(hero) ? HUNTER.damage : 1);
}

function toughnessOf(hero: Unit): number {
  return hero.hp * (1 + hero.stats.armor / 100) * (isHunter(hero) ? HUNTER.toughness : 1);
}

function isHunter(hero: Unit): boolean {
  return holdsItem(hero, 'i_jg');
}
