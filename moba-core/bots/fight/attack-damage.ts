import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { computeEffectiveResistance, resistanceMultiplier } from '#core/combat/damage/resistance';
import { dist } from '#core/kernel/geometry';
import { getDoctrineTierInfo } from '#core/lanes/commander/doctrine-model';
import { TICK_DT, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Fast estimates of basic attack damage, ignoring critical strikes, shields and item effects. */

/** Share of physical damage left after the target's armor. */
export function armorDamageFactor({ stats }: Unit, target: Unit): number {
  const { armorPenPct, armorPenFlat } = stats;
  return resistanceMultiplier(
    computeEffectiveResistance(target.stats.armor, 0, 0, armorPenPct, armorPenFlat),
  );
}

/** Ignores penetration. */
export function heroAttackDamageOn(hero: Unit, target: Unit): number {
  return Math.max(25, physicalDamageOn(hero, target));
}

export function physicalDamageOn({ stats }: Unit, target: Unit): number {
  return reduced(stats.ad, target.stats.armor);
}

/** Damage expected by a laner, including magic damage of its passive, which often decides a last hit. */
export function lastHitDamageOn(hero: Unit, minion: Unit): number {
  const magic = hero.heroDef?.passive?.magicPerHit?.(hero) ?? 0;
  return heroAttackDamageOn(hero, minion) + reduced(magic, minion.stats.mr);
}

/** Total damage of Ignite at this level. */
export function igniteDamageAt(level: number): number {
  const { baseDmg, dmgPerLevel } = SPELL_PARAMS.s_ignite;
  return baseDmg + dmgPerLevel * level;
}

const MAGE_DAMAGE = 26;
const MAGE_DAMAGE_PER_SCALE = 3.2;
const DAMAGE_PER_ATTACK_RANK = 0.08;

/** Mage minions deal additional magic damage, which grows during the match and with upgrades. */
export function minionAttackDamage({ stats, minionData }: Unit, target: Unit): number {
  const physical = reduced(stats.ad, target.stats.armor);
  if (minionData?.minionType !== 'mage') return physical;
  const { scaleCount = 0, doctrineTier = 1, doctrineAttackRank = 0 } = minionData;
  const growth =
    1 + getDoctrineTierInfo(doctrineTier).adPctBonus + DAMAGE_PER_ATTACK_RANK * doctrineAttackRank;
  return physical + reduced((MAGE_DAMAGE + MAGE_DAMAGE_PER_SCALE * scaleCount) * growth, target.stats.mr);
}

function reduced(damage: number, resistance: number): number {
  return (damage * 100) / (100 + Math.max(0, resistance));
}

/**
 * Seconds from the order to the hit for a hero that can attack now, including the time to walk into range.
 */
export function attackLandTime(hero: Unit, target: Unit): number {
  const { as, baseAs, attackWindupPct, attackWindupMod, rangeType, projectileSpeed, range } = hero.stats;
  const period = 1 / Math.max(0.25, as);
  const basePeriod = 1 / Math.max(0.25, baseAs);
  const windup = attackWindupPct * (basePeriod + (period - basePeriod) * attackWindupMod);
  const release = TICK_DT + wholeTicks(windup);
  if (rangeType !== 'ranged' || projectileSpeed <= 0) return release;
  const longest = wholeTicks((range + hero.radius - MISSILE_RADIUS) / projectileSpeed) - TICK_DT;
  return release + Math.min(flightTime(hero, target, projectileSpeed), longest);
}

/** How far the hero must walk to attack the target; negative if it is in range. */
export function gapTo({ x, y, radius, stats }: Unit, target: Unit): number {
  return dist(x, y, target.x, target.y) - stats.range - radius - target.radius;
}

const MISSILE_RADIUS = 15;

/** From the tick in which a missile is launched until it touches the target. */
export function flightTime(from: Vec2, target: Unit, speed: number): number {
  const way = dist(from.x, from.y, target.x, target.y) - target.radius - MISSILE_RADIUS;
  return Math.max(0, wholeTicks(way / Math.max(1, speed)) - TICK_DT);
}

const ROUNDING = 0.001;

/** Rounds up to whole ticks, because the simulation only advances in these. */
export function wholeTicks(seconds: number): number {
  return Math.ceil(seconds / TICK_DT - ROUNDING) * TICK_DT;
}
