/*
 * Decides whether and at whom a bot uses Exhaust, Ignite or the thrown mark. The table pairs spell
 * ids with rules that return an aim, or undefined to keep the spell. Exhaust and Ignite share one
 * search and differ in how they rate an enemy, while the mark also needs a predicted point and a
 * free path. Once a mark sticks, isMarkAlive and pickMarkDash answer the separate question of
 * following it. The functions just read the situation; casting is left to the caller.
 */
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { igniteDamageAt } from '#core/bots/fight/attack-damage';
import { isCarry } from '#core/bots/fight/hero-kinds';
import {
  noticesRightMoment,
  ON_THE_SPOT,
  type SpellAim,
  type SpellRule,
  type SpellSituation,
} from '#core/bots/spells/spell-situation';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, isWithin } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import { isTargetable } from '#core/model/crowd-control';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';

/** Spells used against enemies. */
export const OFFENSIVE_SPELLS: readonly (readonly [string, SpellRule])[] = [
  ['s_exhaust', (situation) => aimAtBest(situation, rateForExhaust, 0.55)],
  ['s_ignite', (situation) => aimAtBest(situation, rateForIgnite, 0.6)],
  ['s_snowball', throwMark],
];

/** The visible enemy with the highest positive rating; the first one in a tie. */
function aimAtBest(
  situation: SpellSituation,
  rate: (situation: SpellSituation, enemy: Unit) => number,
  noviceChance: number,
): SpellAim | undefined {
  let best: Unit | undefined;
  // Starting at 0 makes a rating of 0 mean "not this one".
  let highest = 0;
  for (const enemy of situation.visibleEnemies) {
    if (!isTargetable(enemy)) continue;
    const rating = rate(situation, enemy);
    if (rating <= highest) continue;
    best = enemy;
    highest = rating;
  }
  // The chance is drawn once and only after a target is found, so a novice without a target uses
  // up no random number.
  if (!best || !noticesRightMoment(situation, noviceChance)) return undefined;
  return { targetKind: 'unit', targetId: best.id };
}

// ---------------------------------------------------------------- exhaust

/** Prefers the enemy who is killing an ally, then one who is attacking. */
function rateForExhaust(situation: SpellSituation, enemy: Unit): number {
  const { seat, hero, allies, humanAllyIds, health } = situation;
  const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
  // An enemy that already carries the effect is skipped, so that two bots do not spend the spell
  // on the same one.
  if (distance > 660 || enemy.buffs.some(({ key }) => key === 's_exhaust_dmg')) return 0;
  let priority = 0;
  for (const ally of allies) {
    if (ally === hero || !ally.alive || !isWithin(ally, enemy, 520) || healthRatio(ally) >= 0.78) continue;
    // The most important ally near this enemy counts, not the sum: a human in need outranks a
    // carry, and a carry any other bot.
    priority = Math.max(priority, humanAllyIds.has(ally.id) ? 105 : isCarry(ally) ? 95 : 72);
  }
  const isStriking =
    enemy.castState || enemy.activeDash || getBotHeroProfile(enemy.heroId ?? '').archetype === 'assassin';
  // 85 lifts an attacker above one that threatens an ordinary ally (72), but not above one that
  // threatens a carry (95).
  if (isStriking && distance <= 600) priority = Math.max(priority, 85);
  const isDecisive = health < 0.72 || seat.retreating || healthRatio(enemy) < 0.65;
  if (isDecisive && distance <= 560) priority = Math.max(priority, 65);
  return priority;
}

// ---------------------------------------------------------------- ignite

/** Prefers enemies it would kill, who would heal, or who could hide in a bush. */
function rateForIgnite({ seat, hero }: SpellSituation, enemy: Unit): number {
  // The key contains the caster's id, so a burn from another hero does not prevent this one.
  const burn = `s_ignite_${hero.id}`;
  if (!isWithin(hero, enemy, 615) || enemy.buffs.some(({ key }) => key === burn)) return 0;
  const health = healthRatio(enemy);
  // Gives 100 to 120, more than the other cases can reach, and the most for the enemy with the
  // least health. It comes before the retreat check, so even a fleeing bot takes a kill.
  if (enemy.hp <= 1.18 * igniteDamageAt(hero.level)) return 120 - 20 * health;
  if (seat.retreating) return 0;
  const canHeal = enemy.spells?.some(({ spellId }) => spellId === 's_heal');
  // At half health an enemy with Heal rates 85 - 15 = 70, one without 70 - 15 = 55. Having the
  // spell is enough; its cooldown is not considered.
  if (health < (canHeal ? 0.78 : 0.65)) return (canHeal ? 85 : 70) - 30 * health;
  // Matters for enemies without Heal between 0.65 and 0.72 health, as the line above has dealt
  // with the others.
  return enemy.bushId > 0 && health < 0.72 ? 62 : 0;
}

// ---------------------------------------------------------------- Dash Mark

const MARK_RANGE = { from: 280, to: 1520 };
const MARK_SPEED = 1200;
/**
 * Even the least accurate tier leads its throw by a quarter of the flight time.
 */
const LEAST_LEAD = 0.25;

function throwMark(situation: SpellSituation): SpellAim | undefined {
  const { seat, hero, tier, visibleEnemies } = situation;
  if (seat.retreating) return undefined;
  const accuracy = Math.max(LEAST_LEAD, tier.aimLeadAccuracy);
  let aim: SpellAim | undefined;
  let highest = 0;
  for (const enemy of visibleEnemies) {
    const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
    if (!isTargetable(enemy) || distance < MARK_RANGE.from || distance > MARK_RANGE.to) continue;
    // At distance 600 the mark flies 0.5 s. With accuracy 0.5 the lead is 0.25 s, so an enemy
    // moving at 300 is aimed at 75 ahead of its place.
    const leadSec = (distance / MARK_SPEED) * accuracy;
    const x = enemy.x + enemy.vx * leadSec;
    const y = enemy.y + enemy.vy * leadSec;
    // A carry at half health 1000 away gets 100 + 35 + 25 - 30 = 130, a healthy enemy of another
    // kind at that distance 70.
    const rating = 100 + (isCarry(enemy) ? 35 : 0) + 50 * (1 - healthRatio(enemy)) - 0.03 * distance;
    // The path check scans the units of the world, so it runs last. If the way to a better enemy
    // is blocked, the aim found so far remains.
    if (rating <= highest || isWayBlocked(situation, enemy, x, y)) continue;
    aim = { targetKind: 'point', x, y };
    highest = rating;
  }
  return aim && noticesRightMoment(situation, 0.55) ? aim : undefined;
}

/** The mark hits the first unit on its way. */
function isWayBlocked({ world, hero }: SpellSituation, enemy: Unit, x: number, y: number): boolean {
  const length = dist(hero.x, hero.y, x, y);
  // Without a length there is no direction to divide by, so the throw is given up.
  if (length < 0.0001) return true;
  const dirX = (x - hero.x) / length;
  const dirY = (y - hero.y) / length;
  return world.units.some((unit) => {
    if (unit.kind !== 'minion' && unit.kind !== 'monster') return false;
    if (!unit.alive || unit.team === hero.team || unit === enemy) return false;
    // Distance along the throw, by projection onto its direction. A minion halfway to an enemy
    // 1000 away has 500 here and blocks if it stands close enough to the line.
    const ahead = (unit.x - hero.x) * dirX + (unit.y - hero.y) * dirY;
    // Units beside or behind the hero, or right at the end of the path, do not count.
    if (ahead <= 20 || ahead >= length - 35) return false;
    // Distance from the line of the throw, on either side.
    return Math.abs((unit.y - hero.y) * dirX - (unit.x - hero.x) * dirY) <= unit.radius + 48;
  });
}

export function isMarkAlive({ markTargetId, markExpireAt = 0 }: SummonerSpellSlot, now: number): boolean {
  // The mark still counts at the very moment it expires. Without an expiry time it is over as soon
  // as now is above 0.
  return markTargetId !== undefined && now <= markExpireAt;
}

/** Whether to dash to the marked enemy. */
export function pickMarkDash(
  situation: SpellSituation,
  { markTargetId }: SummonerSpellSlot,
): SpellAim | undefined {
  const { world, seat, hero, allies, visibleEnemies, health } = situation;
  const marked = visibleEnemies.find(({ id, alive }) => id === markTargetId && alive);
  if (!marked) return undefined;
  const { isEngage, archetype } = getBotHeroProfile(hero.heroId ?? '');
  const isDiver =
    isEngage ||
    archetype === 'tank' ||
    archetype === 'fighter' ||
    archetype === 'assassin' ||
    hero.stats.rangeType === 'melee';
  // At level 9 with 100 attack damage the limit is 20 + 90 + 145 = 255 hp.
  const isFinisher = marked.hp <= 20 + 10 * hero.level + 1.45 * hero.stats.ad && health >= 0.24;
  const isUnsafe = isPointUnderUnsafeEnemyTurret(
    world,
    hero.team as PlayTeam,
    marked.x,
    marked.y,
    hero.radius,
  );
  // A kill is worth the dash even during a retreat or against many enemies, but under a turret it
  // takes 0.55 health.
  if (isFinisher && (!isUnsafe || health >= 0.55)) return ON_THE_SPOT;
  if (seat.retreating || isUnsafe || health < 0.45 || (!isDiver && healthRatio(marked) >= 0.5))
    return undefined;
  const backers =
    1 + allies.filter((ally) => ally !== hero && ally.alive && isWithin(ally, marked, 1100)).length;
  const guards = countWithin(visibleEnemies, marked, 950);
  // Backers include the hero. Up to two guards it may go alone; three ask for one ally within 1100
  // of the marked enemy, four for two.
  return backers >= Math.max(1, guards - 1) ? ON_THE_SPOT : undefined;
}
