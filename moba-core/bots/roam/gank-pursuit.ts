/*
 * Plays one turn of a gank that has already been called: the hero walks to the target, attacks it,
 * looks for it where it was last seen, or gives up. What must survive between turns is kept in the
 * call itself: the last known position, the time of the last sighting and whether the meeting
 * point was reached. A result of true means the turn is used up; false means the gank is over for
 * this hero and the turn is free.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { GankCall } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { commitsToDive } from '#core/bots/roam/gank-gates';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { dist, distSq, pointTowards } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Carries out a gank until the target is dead, gone or safe. */

export function isInvolved({ callerId, coRoamerId }: GankCall, { id }: Unit): boolean {
  return callerId === id || coRoamerId === id;
}

const SHOVE_SEC = { kill: 7.5, turret: 7, lost: 6.5 };
const FIGHT_RANGE = 980;

export function continueGank(context: BotActionContext, call: GankCall): boolean {
  const { world, hero, team } = context;
  const target = world.getUnit(call.targetHeroId);
  // A target that no longer exists is treated like a dead one.
  if (!target?.alive) return endGank(context, call, SHOVE_SEC.kill);
  // Must come before the position is stored; otherwise the call would follow the target through
  // the fog.
  if (!world.vision.getTeamVisibleSet(team).has(target.id)) return searchTarget(context, call);
  call.lastKnownTargetPos = { x: target.x, y: target.y };
  call.targetLastSeenAt = world.timeSec;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (distance > FIGHT_RANGE) approach(context, call, target, distance);
  else if (!strike(context, call, target, distance)) return endGank(context, call, SHOVE_SEC.turret);
  return true;
}

/**
 * Afterwards, a jungler pushes the lane's wave. Always returns false, because the turn can be used for
 * something else.
 */
function endGank({ world, hero, role, tactical }: BotActionContext, call: GankCall, shoveSec: number): false {
  const memory = botMemory(hero);
  // With 0 seconds an earlier push order in memory stays as it is.
  if (role === 'jungle' && shoveSec > 0) {
    memory._postGankShoveUntil = world.timeSec + shoveSec;
    memory._postGankShoveLane = call.lane;
  }
  // A co-roamer who stops leaves the call in place, because the caller may still be pursuing.
  if (call.callerId === hero.id) tactical.blackboard.gankCall = null;
  return false;
}

const PATIENCE_SEC = 4;
const NEAR_RALLY_SQ = 1600 * 1600;
const AT_LAST_PLACE_SQ = 220 * 220;

function searchTarget(context: BotActionContext, call: GankCall): boolean {
  const { world, hero, moveTo } = context;
  const { rallyPos, lastKnownTargetPos: last } = call;
  if (world.timeSec - call.targetLastSeenAt > PATIENCE_SEC) {
    // A jungler farther than 1600 from the meeting point gets no push order, since it would first
    // have to walk to the lane.
    const isNear = distSq(hero.x, hero.y, rallyPos.x, rallyPos.y) <= NEAR_RALLY_SQ;
    return endGank(context, call, isNear ? SHOVE_SEC.lost : 0);
  }
  // Standing within 220 of the last known place without seeing the target ends the search before
  // the patience runs out.
  if (distSq(hero.x, hero.y, last.x, last.y) <= AT_LAST_PLACE_SQ)
    return endGank(context, call, SHOVE_SEC.lost);
  moveTo(last.x, last.y, true);
  return true;
}

// ---------------------------------------------------------------- approaching the target

const AT_RALLY = 280;
const RALLY_FROM = 1550;
const RALLY_DETOUR = 300;
/** Skilled bots approach between the target and its turret. */
const AHEAD = { skill: 0.45, good: 240, poor: 120 };

/** Walks to the meeting point first, then to where the target would flee. */
function approach(context: BotActionContext, call: GankCall, target: Unit, distance: number): void {
  const { rallyPos } = call;
  const { hero, tier, moveTo } = context;
  const toRally = dist(hero.x, hero.y, rallyPos.x, rallyPos.y);
  // Once set, it stays set, so the hero does not turn back to the meeting point when it moves on.
  // The call is shared, so the first of the participants to arrive sets it for both.
  call.hasRallied ||= toRally <= AT_RALLY;
  // With the target 2000 away, a meeting point 2200 away is still visited (2200 < 2300), but one
  // 2400 away is skipped. Within 1550 of the target the hero goes straight for it.
  if (!call.hasRallied && distance > RALLY_FROM && toRally < distance + RALLY_DETOUR) {
    moveTo(rallyPos.x, rallyPos.y, true);
    return;
  }
  const ahead = tier.gankSkill >= AHEAD.skill ? AHEAD.good : AHEAD.poor;
  // If the point ahead is blocked or under a turret, the hero walks to the target itself.
  const { x, y } = pointAhead(context, target, ahead) ?? target;
  moveTo(x, y, true);
}

/** A point on the target's way home; undefined if the hero cannot or should not stand there. */
function pointAhead(
  { world, team, isUnsafeUnderEnemyTurret }: BotActionContext,
  target: Unit,
  distance: number,
): Vec2 | undefined {
  const point = pointTowards(target, world.map.nexus[enemyTeam(team)], distance);
  const isFree =
    !isUnsafeUnderEnemyTurret(point.x, point.y) && world.navGrid.isWalkable(point.x, point.y, team);
  return isFree ? point : undefined;
}

// ---------------------------------------------------------------- attacking the target

const DIVE = { health: 0.58, targetHealth: 0.58, companyRangeSq: 1050 * 1050 };

function isCalledToDive({ hero, allies }: BotActionContext, { isDive }: GankCall, target: Unit): boolean {
  // A planned dive is tested again each turn, so it lapses as soon as the hero drops below 58%
  // health or the target recovers above that.
  if (!isDive || healthRatio(hero) < DIVE.health || healthRatio(target) > DIVE.targetHealth) return false;
  return allies.some(
    (ally) =>
      ally !== hero && ally.alive && distSq(ally.x, ally.y, target.x, target.y) <= DIVE.companyRangeSq,
  );
}

const CHASE_MARGIN = 160;
const CUT_OFF = 165;

/** Returns false if the target has escaped to safety. */
function strike(context: BotActionContext, call: GankCall, target: Unit, distance: number): boolean {
  const { hero, moveTo, attackUnit, isUnsafeUnderEnemyTurret } = context;
  const isCovered = isUnsafeUnderEnemyTurret(target.x, target.y);
  // commitsToDive also stores a short commitment in the hero's memory, so it is asked only when
  // the target is really covered. A refusal ends the gank.
  if (isCovered && !commitsToDive(context, target, isCalledToDive(context, call, target))) return false;
  if (tryCombo(combatContextOf(context, target))) return true;
  const { rangeType, range } = hero.stats;
  // A melee hero with a range of 150 attacks up to a distance of 310; beyond that it heads for a
  // point in front of the fleeing target instead of running behind it. Ranged heroes skip this.
  const isTooFar = rangeType === 'melee' && distance > range + CHASE_MARGIN;
  const cutOff = isTooFar ? pointAhead(context, target, CUT_OFF) : undefined;
  if (cutOff) moveTo(cutOff.x, cutOff.y, true);
  else attackUnit(target.id);
  return true;
}
