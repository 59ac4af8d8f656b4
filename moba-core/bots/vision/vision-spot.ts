/*
 * Picks the point from which a hero watches an area, or returns undefined if it should not watch
 * at all. The commander's anchor is tried first; failing that, a support may take an ambush bush
 * ahead of a nearby carry. This second path is limited by two timers in the bot memory:
 * isFreeToWatch reads them, and findBushAheadOfCarry starts them once a bush has passed its
 * checks. The gate must therefore run before the search, as it does here.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { hasSmite } from '#core/content/items/shop';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq, pointTowards } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A position from which a bot watches an area. */
export interface VisionSpot extends Vec2 {
  /** 0 if there is none. */
  bushId: number;
}

const LEAST_HEALTH = 0.5;
const HOLDING_ORDERS: ReadonlySet<MacroOrder> = new Set<MacroOrder>([
  'PREPARE_DRAGON',
  'PREPARE_BARON',
  'CONTEST_DRAGON',
  'CONTEST_BARON',
  'CONTEST_HERALD',
  'LANING',
]);

/**
 * Where the hero should stand to provide vision: a position given by the commander, or ahead of the ally
 * that a support protects.
 */
export function computeHoldVisionSpot(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  _archetype: BotArchetype,
  profile: BotDifficultyProfile,
  assignment: MemberAssignment | undefined,
  allies: readonly Unit[],
  tactical: TacticalMap,
  order: MacroOrder,
): VisionSpot | undefined {
  // Exactly half health still passes. A map without bushes rules out the commander's anchor as
  // well.
  if (hero.hp < LEAST_HEALTH * hero.stats.maxHp || world.map.bushes.length === 0) return undefined;
  if (assignment?.isVisionHolder && HOLDING_ORDERS.has(order)) {
    const { x, y } = assignment.anchor;
    if (!isPointUnderUnsafeEnemyTurret(world, seat.team, x, y, hero.radius)) {
      return { x, y, bushId: assignment.holdVisionBushId ?? 0 };
    }
  }
  // An anchor under an unsafe turret does not end the search: control falls through to here, so a
  // support may still find a bush of its own.
  if (!isFreeToWatch(world, seat, hero, profile, tactical, order)) return undefined;
  return findBushAheadOfCarry(world, seat, hero, allies, tactical, order);
}

const LEAST_VISION_SKILL = 0.35;

/** A support does this for a few seconds, then plays normally for a while. */
function isFreeToWatch(
  { timeSec, jungle }: World,
  { role }: BotSeat,
  hero: Unit,
  { visionControlSkill }: BotDifficultyProfile,
  { blackboard }: TacticalMap,
  order: MacroOrder,
): boolean {
  if (role !== 'support' || visionControlSkill < LEAST_VISION_SKILL || blackboard.missingEnemyCount < 1) {
    return false;
  }
  // Outside the lane phase, only a group fight without the Baron buff leaves time for this.
  if (order !== 'LANING' && (order !== 'GROUP_FIGHT' || jungle.hasBaronBuff(hero, timeSec))) return false;
  const { _adHocVisionUntil, _adHocVisionCdUntil } = botMemory(hero);
  // If a watch began at 100 s, the support is free until 105.5 s, refused until 124 s, and then
  // free again.
  return timeSec < _adHocVisionUntil || timeSec >= _adHocVisionCdUntil;
}

const CALM_SEC = 4.5;
const LEAST_PUSH = 0.18;
const LOOK_AHEAD = 650;
/**
 * Measured from the point ahead of the carry, not from the hero or the carry.
 */
const BUSH_RADIUS = 1100;
const MOST_DANGER = 1.6;
const WATCH_SEC = 5.5;
const PAUSE_SEC = 24;

function findBushAheadOfCarry(
  world: BotWorld,
  { team }: BotSeat,
  hero: Unit,
  allies: readonly Unit[],
  tactical: TacticalMap,
  order: MacroOrder,
): VisionSpot | undefined {
  const now = world.timeSec;
  const carry = findForwardCarry(world, hero, allies, tactical);
  // A carry hit within the last 4.5 s is probably fighting, so the support stays with it.
  if (!carry || now - carry.lastHeroDamageTakenAt < CALM_SEC) return undefined;
  // While laning, the wave must have been pushed far enough, or the bush ahead would lie beyond
  // the cover of the own minions. Group fights skip this test.
  if (order === 'LANING') {
    const lane = tactical.classifyLane(world, carry.x, carry.y);
    if (tactical.getWave(lane).pushDepth < LEAST_PUSH) return undefined;
  }
  const ahead = pointTowards(carry, world.map.nexus[enemyTeam(team)], LOOK_AHEAD);
  const bush = findNearestAmbushBush(world, team, ahead.x, ahead.y, BUSH_RADIUS);
  if (!bush) return undefined;
  const { x, y, bushId } = bush;
  if (isPointUnderUnsafeEnemyTurret(world, team, x, y, hero.radius)) return undefined;
  // A bush that already has an own ward gains nothing from a hero standing in it.
  if (hasOwnWardNear(world.units, team, x, y, bushId) || tactical.sampleDanger(x, y) >= MOST_DANGER) {
    return undefined;
  }
  const memory = botMemory(hero);
  // Starts both timers only when no watch is running. Restarting them on each call would extend
  // the 5.5 s forever and the pause would never come.
  if (now >= memory._adHocVisionUntil) {
    memory._adHocVisionUntil = now + WATCH_SEC;
    memory._adHocVisionCdUntil = now + PAUSE_SEC;
  }
  return { x, y, bushId };
}

const CARRY_RADIUS = 1450;
const LEAST_DEPTH = 0.14;

function findForwardCarry(
  world: BotWorld,
  hero: Unit,
  allies: readonly Unit[],
  tactical: TacticalMap,
): Unit | undefined {
  let nearest: Unit | undefined;
  // Serves as both the search radius and the best distance so far, so it shrinks with each
  // accepted ally.
  let nearestSq = CARRY_RADIUS * CARRY_RADIUS;
  for (const ally of allies) {
    const distanceSq = distSq(hero.x, hero.y, ally.x, ally.y);
    if (ally === hero || !ally.alive || distanceSq > nearestSq) continue;
    // Junglers are recognised by role or by Smite, since they roam and make poor anchors for a
    // watch.
    if (world.ai.roleByUnitId.get(ally.id) === 'jungle' || hasSmite(ally)) continue;
    const { archetype } = getBotHeroProfile(ally.heroId ?? '');
    if (archetype !== 'marksman' && archetype !== 'mage' && archetype !== 'fighter') continue;
    // An ally still close to its own base needs no vision ahead of it.
    if (tactical.computeLaneDepth(world, ally.x, ally.y) <= LEAST_DEPTH) continue;
    nearest = ally;
    nearestSq = distanceSq;
  }
  return nearest;
}
