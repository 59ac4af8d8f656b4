/*
 * Keeps the team's list of ward requests on the blackboard up to date, so that members with wards
 * know where vision is wanted. Each call of planWards first filters the list, then on every fourth
 * decision rebuilds the requests for the opening, the pits and the lanes. The filtering has to
 * come first, because the rebuild appends to the same list and skips bushes already in it. Opening
 * code puts its own urgent requests at the front through requestFirst; these are not rebuilt here
 * and stay until a ward stands there or the opening ends.
 */
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import type { TeamBlackboard } from '#core/bots/awareness/team/team-blackboard';
import type { WardRequest, WardRoleHint } from '#core/bots/awareness/team/team-notes';
import { hasOwnControlWardNear, hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { pointBetween, pointTowards } from '#core/kernel/geometry';
import type { LaneId, Vec2 } from '#core/model/basics';

/* Positions that the team wants to see, for members who carry wards. */

/** Adds a request at the front, unless there is already one for the same reason. */
export function requestFirst({ wardRequests }: TeamBlackboard, request: WardRequest): void {
  // Callers may ask again on each decision, so the check on the reason prevents duplicates. An
  // existing request keeps its old position even if the new one differs.
  if (!hasRequest(wardRequests, request.reason)) wardRequests.unshift(request);
}

function hasRequest(requests: readonly WardRequest[], reason: string): boolean {
  for (const request of requests) if (request.reason === reason) return true;
  return false;
}

/** Number of decisions between two searches for new positions. */
const LOOK_EVERY = 4;
const OPENING_SEC = { from: 30, to: 105 };
/**
 * Pit wards are requested this many seconds before a boss appears, so there is time to walk there.
 */
const PIT_AHEAD_SEC = 75;

/** Removes requests that are fulfilled or outdated, and regularly adds new ones. */
export function planWards(turn: CommanderTurn): void {
  const isLooking = turn.commander.decisionSeq % LOOK_EVERY === 0;
  // Runs on every decision, so a fulfilled request disappears without waiting for the next search.
  dropRequests(turn, isLooking);
  if (!isLooking) return;
  const { now, situation: s, world } = turn;
  if (now >= OPENING_SEC.from && now < OPENING_SEC.to) {
    const centre = { x: world.map.width / 2, y: world.map.height / 2 };
    requestBush(turn, pointBetween(centre, s.dragonAnchor, 0.5), 'lv1_river_ward', 'support');
    requestBush(turn, pointBetween(centre, s.baronAnchor, 0.5), 'lv1_river_ward', 'top');
  }
  if (s.dragonUp || s.dragonEta <= PIT_AHEAD_SEC) requestPitWards(turn, s.dragonAnchor);
  if (s.baronUp || s.heraldUp || Math.min(s.baronEta, s.heraldEta) <= PIT_AHEAD_SEC) {
    requestPitWards(turn, s.baronAnchor);
  }
  for (const lane of LANES) requestLaneWard(turn, lane);
}

/** Reasons that are evaluated again in each search. */
const OWN_REASONS: ReadonlySet<string> = new Set([
  'lv1_river_ward',
  'pit_control_ward',
  'pit_entry_ward',
  'lane_flank_ward',
]);

/**
 * Compacts the list in place. The write index never passes the read index, so no request is
 * overwritten before it has been examined, and the remaining ones keep their order.
 */
function dropRequests(turn: CommanderTurn, isLooking: boolean): void {
  const { wardRequests } = turn.tactical!.blackboard;
  let kept = 0;
  for (const request of wardRequests) {
    if (isLooking && OWN_REASONS.has(request.reason)) continue;
    if (!isDone(turn, request)) wardRequests[kept++] = request;
  }
  wardRequests.length = kept;
}

function isDone({ team, now, situation }: CommanderTurn, { reason, x, y, bushId }: WardRequest): boolean {
  if (reason === 'pit_control_ward') return hasOwnControlWardNear(situation.ownWards, team, x, y);
  // The prefix also covers the invasion and raptor wards, which are not in OWN_REASONS and would
  // otherwise outlive the opening if nobody placed them.
  if (reason.startsWith('lv1_') && now >= OPENING_SEC.to) return true;
  return hasOwnWardNear(situation.ownWards, team, x, y, bushId);
}

/** A control ward in the pit, and a ward on the enemy's path to it. */
function requestPitWards(turn: CommanderTurn, pit: Vec2): void {
  const { world, enemyTeam } = turn;
  const request: WardRequest = {
    x: pit.x,
    y: pit.y,
    bushId: 0,
    priority: 5,
    reason: 'pit_control_ward',
    roleHint: 'support',
    score: 95,
  };
  // Pushed without a check for duplicates, since dropRequests has just removed every request with
  // this reason. An ordinary ward in the pit does not fulfil it; isDone looks for a control ward.
  if (!isDone(turn, request)) turn.tactical!.blackboard.wardRequests.push(request);
  requestBush(turn, pointTowards(pit, world.map.nexus[enemyTeam], 900), 'pit_entry_ward', 'any');
}

const FEAR = 0.45;
const FLANK_DISTANCE = 900;
const LANE_ROLES: Readonly<Record<LaneId, WardRoleHint>> = { top: 'top', mid: 'mid', bot: 'support' };

/** Lanes in danger of a gank need vision towards the river. */
function requestLaneWard(turn: CommanderTurn, lane: LaneId): void {
  const { tactical, world } = turn;
  // A risk of exactly 0.45 already leads to a request.
  if (tactical!.blackboard.fogBelief.laneGankRisk[lane] < FEAR) return;
  const { frontlineX: x, frontlineY: y } = tactical!.getWave(lane);
  const centre = { x: world.map.width / 2, y: world.map.height / 2 };
  requestBush(turn, pointTowards({ x, y }, centre, FLANK_DISTANCE), 'lane_flank_ward', LANE_ROLES[lane]);
}

const BUSH_RANGE = 1300;

/**
 * Requests a ward in the ambush bush nearest to a point. Nothing is added if no bush is found in
 * range, if any request already names that bush, or if it is already warded. Earlier callers
 * therefore win a shared bush, pits before lanes.
 */
function requestBush(turn: CommanderTurn, near: Vec2, reason: string, roleHint: WardRoleHint): void {
  const { world, team, tactical } = turn;
  const bush = findNearestAmbushBush(world, team, near.x, near.y, BUSH_RANGE);
  if (!bush) return;
  const { wardRequests } = tactical!.blackboard;
  for (const { bushId } of wardRequests) if (bushId === bush.bushId) return;
  const request = { x: bush.x, y: bush.y, bushId: bush.bushId, priority: 4, reason, roleHint };
  if (!isDone(turn, request)) wardRequests.push(request);
}
