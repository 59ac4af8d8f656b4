import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { isCarry } from '#core/bots/fight/hero-kinds';
import { getKitSkillRecord, isSkillReady } from '#core/bots/skills/skills';
import { isInAttackRange } from '#core/combat/auto-attacks';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import { dist, distSq, normalize, pointSegmentDistSq, rotated } from '#core/kernel/geometry';
import { type PlayTeam, SKILL_KEYS, type SkillKey, type Vec2 } from '#core/model/basics';
import { isOutOfPlay } from '#core/model/crowd-control';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Input for choosing a position in a fight. */
export interface CombatPositioningInput {
  readonly world: World;
  readonly hero: Unit;
  readonly role: SeatRole;
  readonly tier: BotDifficultyProfile;
  readonly heroProfile: BotHeroProfile;
}

/**
 * "flank" always walks to the point and "hold" stays; for others the hero first casts or attacks if
 * possible.
 */
export interface CombatPositioningAdvice extends Vec2 {
  action: 'kite' | 'peel' | 'frontline' | 'flank' | 'hold';
}

/**
 * Where the hero should stand in this fight; undefined if it can simply attack. Ranged heroes keep their
 * distance between attacks, protectors stand in front of their damage dealers, and assassins go around
 * defenders.
 */
export function planCombatPositioning(
  input: CombatPositioningInput,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (input.hero.stats.rangeType === 'ranged') {
    return planStepIn(input, target) ?? planKiteStep(input, target, visibleEnemies);
  }
  if (isOutOfPlay(target)) return { action: 'hold', x: input.hero.x, y: input.hero.y };
  return (
    planPeel(input, target, allies) ??
    planFrontline(input, target, allies, visibleEnemies) ??
    planFlank(input, target, visibleEnemies)
  );
}

// ---------------------------------------------------------------- keeping distance

/** Bots with less skill do not move between attacks. */
const LEAST_KITING_SKILL = 0.55;
/** If the next attack is ready sooner than this, the hero waits for it instead of moving. */
const SHORT_WAIT_SEC = 0.2;
/** Shorter steps are not worth an order. */
const LEAST_STEP_BACK = 45;
const LONGEST_STEP_BACK = 260;
/** Angles relative to the direct way back, tried if a wall or the map's edge blocks it. */
const TURNS = [0, 0.7, -0.7, 1.3, -1.3];

/** Between attacks, a ranged hero moves away from approaching enemies without losing its target. */
function planKiteStep(
  { world, hero, tier }: CombatPositioningInput,
  target: Unit,
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  const { kitingSkill } = tier;
  if (kitingSkill < LEAST_KITING_SKILL || hero.autoAttack.cooldownRemaining < SHORT_WAIT_SEC)
    return undefined;
  const presser = findNearest(visibleEnemies, hero) ?? target;
  const reach = hero.stats.range + hero.radius + target.radius;
  // Skilled bots use nearly their full range, others let enemies come closer.
  const distance = reach * (0.55 + 0.35 * kitingSkill);
  const gap = distance - dist(hero.x, hero.y, presser.x, presser.y);
  if (gap < LEAST_STEP_BACK) return undefined;
  const point = findStepBack(world, hero, presser, Math.min(gap, LONGEST_STEP_BACK));
  if (!point || dist(point.x, point.y, target.x, target.y) > reach) return undefined;
  return { action: 'kite', x: point.x, y: point.y };
}

/** How much the direction is turned towards the own base, where allies and turrets are. */
const HOMEWARD = 0.4;

function findStepBack(world: World, hero: Unit, from: Unit, length: number): Vec2 | undefined {
  const { map, navGrid } = world;
  const home = map.fountain[hero.team as PlayTeam];
  const straight = normalize(hero.x - from.x, hero.y - from.y);
  const homeward = normalize(home.x - hero.x, home.y - hero.y);
  const away = normalize(straight.x + HOMEWARD * homeward.x, straight.y + HOMEWARD * homeward.y);
  for (const turn of TURNS) {
    const way = rotated(away, turn);
    const x = hero.x + length * way.x;
    const y = hero.y + length * way.y;
    if (navGrid.isWalkable(x, y, hero.team)) return { x, y };
  }
  return undefined;
}

// ---------------------------------------------------------------- getting close enough for a skill

const LEAST_HEALTH_TO_STEP_IN = 0.5;
/** A hero does not approach an enemy whose health share is higher by more than this. */
const HANDICAP = 0.15;
const ULTIMATE_HEALTH = 0.62;
const FARTHEST_STEP_IN = 280;
/** Distance from the edge of the skill's area at which the target should be. */
const INSET = 25;

/** Ranged heroes must come closer for skills that hit the area around themselves. */
function planStepIn(
  { world, hero }: CombatPositioningInput,
  target: Unit,
): CombatPositioningAdvice | undefined {
  const health = healthRatio(hero);
  const targetHealth = healthRatio(target);
  if (health < LEAST_HEALTH_TO_STEP_IN || health < targetHealth - HANDICAP) return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  for (const slot of SKILL_KEYS) {
    if (slot === 'R' && targetHealth > ULTIMATE_HEALTH) continue;
    const step = distance - strikeRadius(hero, slot) + INSET;
    if (step <= INSET || step > FARTHEST_STEP_IN || !isSkillReady(world, hero, slot)) continue;
    const { x, y } = normalize(target.x - hero.x, target.y - hero.y);
    return { action: 'frontline', x: hero.x + x * step, y: hero.y + y * step };
  }
  return undefined;
}

/** Infinite for skills that do not damage the area around the hero. */
function strikeRadius(hero: Unit, slot: SkillKey): number {
  const { shape, radius } = hero.skills?.[slot].def.indicator ?? {};
  const kitSkill = getKitSkillRecord(hero, slot);
  const harms = kitSkill?.behavior === 'aoe_self' || kitSkill?.behavior === 'blink_strike';
  return shape === 'selfAoe' && harms && radius !== undefined ? radius : Number.POSITIVE_INFINITY;
}

// ---------------------------------------------------------------- going around defenders

const LEAST_FLANKING_SKILL = 0.5;
/**
 * An assassin attacks directly within the first distance; beyond the second one, it does not need to go
 * around yet.
 */
const FLANK_FROM = 480;
const FLANK_TO = 1300;
const GUARD_RADIUS_SQ = 230 * 230;
const PAST_GUARD = 520;

/** Assassins go around enemies who stand between them and their target. */
function planFlank(
  { world, hero, tier, heroProfile }: CombatPositioningInput,
  target: Unit,
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (heroProfile.archetype !== 'assassin' || tier.teamfightSkill < LEAST_FLANKING_SKILL) return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (distance < FLANK_FROM || distance > FLANK_TO) return undefined;
  const guard = visibleEnemies.find(
    (enemy) => enemy !== target && enemy.alive && isInTheWay(hero, target, enemy),
  );
  if (!guard) return undefined;
  const way = normalize(target.x - hero.x, target.y - hero.y);
  // Passes the defender on the free side.
  const guardSide = (guard.y - hero.y) * way.x - (guard.x - hero.x) * way.y;
  const side = guardSide > 0 ? -1 : 1;
  const x = guard.x - way.y * side * PAST_GUARD;
  const y = guard.y + way.x * side * PAST_GUARD;
  return world.navGrid.isWalkable(x, y, hero.team) ? { action: 'flank', x, y } : undefined;
}

function isInTheWay(hero: Unit, target: Unit, { x, y }: Unit): boolean {
  if (distSq(hero.x, hero.y, x, y) >= distSq(hero.x, hero.y, target.x, target.y)) return false;
  return pointSegmentDistSq(x, y, hero.x, hero.y, target.x, target.y) <= GUARD_RADIUS_SQ;
}

const LEAST_PROTECTING_SKILL = 0.3;
const THERE = 90;

// ---------------------------------------------------------------- between an ally and its attacker

const CARRY_RADIUS_SQ = 1000 * 1000;
const ATTACKER_RADIUS_SQ = 480 * 480;

/** Intercepts an attacker that is not in range yet. */
function planPeel(
  { hero, role, tier, heroProfile }: CombatPositioningInput,
  attacker: Unit,
  allies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (tier.teamfightSkill < LEAST_PROTECTING_SKILL || (!heroProfile.isPeeler && role !== 'support'))
    return undefined;
  if (isInAttackRange(hero, attacker)) return undefined;
  const carry = findCarry(hero, attacker, allies);
  if (!carry || distSq(hero.x, hero.y, carry.x, carry.y) > CARRY_RADIUS_SQ) return undefined;
  if (distSq(carry.x, carry.y, attacker.x, attacker.y) > ATTACKER_RADIUS_SQ) return undefined;
  const x = (carry.x + attacker.x) / 2;
  const y = (carry.y + attacker.y) / 2;
  return isThere(hero, x, y) ? undefined : { action: 'peel', x, y };
}

// ---------------------------------------------------------------- in front of damage dealers

/** Distance up to which a damage dealer follows the tanks. */
const LEASH = 900;
const AHEAD_OF_CARRY = 350;

/** In team fights, a tank does not run so far ahead that its damage dealers are alone. */
function planFrontline(
  { hero, tier, heroProfile }: CombatPositioningInput,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (heroProfile.archetype !== 'tank' || tier.teamfightSkill < LEAST_PROTECTING_SKILL) return undefined;
  if (visibleEnemies.length < 2 || isInAttackRange(hero, target)) return undefined;
  const carry = findCarry(hero, hero, allies);
  if (!carry || distSq(carry.x, carry.y, hero.x, hero.y) > 4 * LEASH * LEASH) return undefined;
  if (dist(carry.x, carry.y, target.x, target.y) <= LEASH + hero.stats.range) return undefined;
  const towards = normalize(target.x - carry.x, target.y - carry.y);
  const x = carry.x + towards.x * AHEAD_OF_CARRY;
  const y = carry.y + towards.y * AHEAD_OF_CARRY;
  return isThere(hero, x, y) ? undefined : { action: 'frontline', x, y };
}

/** The team's living damage dealer nearest to a unit. */
function findCarry(hero: Unit, near: Unit, allies: readonly Unit[]): Unit | undefined {
  let carry: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (const ally of allies) {
    const distanceSq = distSq(ally.x, ally.y, near.x, near.y);
    if (ally === hero || !ally.alive || distanceSq >= leastSq || !isCarry(ally)) continue;
    carry = ally;
    leastSq = distanceSq;
  }
  return carry;
}

function isThere(hero: Unit, x: number, y: number): boolean {
  return distSq(hero.x, hero.y, x, y) <= THERE * THERE;
}
