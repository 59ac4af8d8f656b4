/*
 * Decides when a hero may place a ward, and serves the ward requests on the team's blackboard.
 * findDueWards comes first and yields the usable slots; placeAtRequest then serves a request in
 * range, while findWardToWalkTo looks for one farther away. Both rank requests with worthOf minus
 * a cost for distance and skip those that isServed considers covered. placeDueWard does the actual
 * placing and reports the kind of ward used.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { WARD_PRIORITY, type WardRequest } from '#core/bots/awareness/team/team-notes';
import { hasOwnStealthWardNear, hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { controlWardSlot } from '#core/bots/spells/loadout-slots';
import { placeWard, stealthWardSlot } from '#core/bots/vision/ward-items';
import type { WardRound } from '#core/bots/vision/ward-round';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** Slots of the wards that the hero should place now; -1 for none. */
export interface DueWards {
  stealth: number;
  control: number;
}

const CONTROL_PAUSE_SEC = 8;

/** Undefined if the hero has no ward or has recently placed one. */
export function findDueWards(round: WardRound): DueWards | undefined {
  const { world, hero, profile, lastWardAt } = round;
  // A target of zero turns off warding altogether, control wards included.
  if (profile.wardPerMinTarget <= 0) return undefined;
  const now = world.timeSec;
  const isStealthDue = now - lastWardAt >= wardPauseSec(round);
  // Control wards have their own clock, so a recent stealth ward does not hold them back.
  const isControlDue = now - botMemory(hero)._lastControlWardAt >= CONTROL_PAUSE_SEC;
  const stealth = isStealthDue ? stealthWardSlot(world, hero) : -1;
  const control = isControlDue ? controlWardSlot(hero) : -1;
  return stealth < 0 && control < 0 ? undefined : { stealth, control };
}

const ROLE_FACTOR: Readonly<Partial<Record<SeatRole, number>>> = { support: 1.8, jungle: 1.25 };
const OBJECTIVE_PAUSE_SEC: Readonly<Partial<Record<SeatRole, number>>> = { support: 6, jungle: 10 };
const EARLY_PAUSE_SEC = { support: 28, others: 38, untilSec: 115 };

function wardPauseSec({ world, role, profile, isForObjective }: WardRound): number {
  // A target of 1 per minute gives a support 60 / 1.8, about 33 s, and a jungler 48 s. The lower
  // limit of 0.1 caps the pause at 600 s.
  const pause = 60 / Math.max(0.1, profile.wardPerMinTarget * (ROLE_FACTOR[role] ?? 1));
  const objectivePause = isForObjective ? OBJECTIVE_PAUSE_SEC[role] : undefined;
  // Returns before the early minimum applies, so an objective shortens the pause even at the start
  // of the game. Roles without an entry continue below.
  if (objectivePause !== undefined) return Math.min(pause, objectivePause);
  if (world.timeSec >= EARLY_PAUSE_SEC.untilSec) return pause;
  // A support with a target of 2 would wait about 17 s, but before 115 s this raises it to 28 s.
  return Math.max(pause, role === 'support' ? EARLY_PAUSE_SEC.support : EARLY_PAUSE_SEC.others);
}

/** Places the ward and returns its kind. */
export function placeDueWard(
  round: WardRound,
  due: DueWards,
  slot: number,
  { x, y }: Vec2,
): keyof DueWards | undefined {
  const { world, hero, telemetry } = round;
  // A refused command changes neither the count nor the timer, so the hero may try again.
  if (slot < 0 || !placeWard(world, hero, slot, x, y)) return undefined;
  telemetry?.incHero(hero.id, 'wardsPlaced');
  if (slot !== due.control) return 'stealth';
  // Only the control clock is kept here; the time of a stealth ward is left to the caller, which
  // learns the kind from the result.
  botMemory(hero)._lastControlWardAt = world.timeSec;
  return 'control';
}

// ---------------------------------------------------------------- requests of the team

export const PLACING_RANGE = 590;
const SPACING = { placing: 860, walking: 900 };
const WAY_COST = { placing: 0.015, walking: 0.018 };
const OTHERS_RIVER_UNTIL_SEC = 105;

/** Places a ward at a requested position in range and returns its kind. */
export function placeAtRequest(round: WardRound, due: DueWards): keyof DueWards | undefined {
  const { world, hero, role, tactical } = round;
  let best: WardRequest | undefined;
  let bestValue = Number.NEGATIVE_INFINITY;
  for (const request of tactical.blackboard.wardRequests) {
    const { x, y, reason, roleHint } = request;
    const distance = dist(hero.x, hero.y, x, y);
    if (distance > PLACING_RANGE || isServed(round, due, request, SPACING.placing)) continue;
    const isOthers = roleHint !== undefined && roleHint !== 'any' && roleHint !== role;
    const isRiver = reason === 'lv1_river_ward' && world.timeSec < OTHERS_RIVER_UNTIL_SEC;
    // Leaves early river wards to the role they were meant for; supports may place them
    // regardless.
    if (role !== 'support' && isRiver && isOthers) continue;
    const value = worthOf(request, role) - WAY_COST.placing * distance;
    // On a tie, the earlier request stays.
    if (value <= bestValue) continue;
    best = request;
    bestValue = value;
  }
  // If only a control ward is due and the request does not deserve one, the slot is -1 and nothing
  // is placed.
  return best && placeDueWard(round, due, pickSlot(due, best), best);
}

function pickSlot({ stealth, control }: DueWards, { priority, reason }: WardRequest): number {
  // An important request gets a control ward only as a substitute for a missing stealth ward.
  const deservesControl =
    reason === 'pit_control_ward' ||
    priority >= WARD_PRIORITY.pressing ||
    (priority >= WARD_PRIORITY.important && stealth < 0);
  return control >= 0 && deservesControl ? control : stealth;
}

/** Whether the team already has vision of the position; pits always need a control ward as well. */
function isServed(
  { world, team }: WardRound,
  { control }: DueWards,
  { x, y, bushId, priority, reason }: WardRequest,
  spacing: number,
): boolean {
  if (reason === 'pit_control_ward' && control >= 0) return false;
  if (hasOwnWardNear(world.units, team, x, y, bushId)) return true;
  // Pressing requests tolerate a stealth ward nearby; only a ward at the position itself covers
  // them.
  return priority < WARD_PRIORITY.pressing && hasOwnStealthWardNear(world.units, team, x, y, spacing);
}

function worthOf({ priority, score = 50, reason, roleHint = 'any' }: WardRequest, role: SeatRole): number {
  // Priority 4 with the default score and a matching role gives 100 + 50 + 18 = 168.
  return 25 * priority + score + roleBonus(reason, roleHint, role);
}

const DEEP = ['dragon', 'baron', 'invade', 'deep'];

function roleBonus(reason: string, hint: NonNullable<WardRequest['roleHint']>, role: SeatRole): number {
  if (hint === 'any') return 6;
  if (hint === role) return 18;
  if (role === 'support') return 12;
  if (role === 'jungle' && DEEP.some((word) => reason.includes(word))) return 10;
  // A bot laner helps with support wards. The penalty for other roles is 32 below a full match,
  // more than one priority level is worth, so role fit can outweigh priority in placeAtRequest.
  return role === 'bot' && hint === 'support' ? 6 : -14;
}

/** Requirements for walking to a requested position; for others, wards are only placed from nearby. */
const WALK = { fromSec: 34, visionSkill: 0.28, danger: 1.2, closest: 580 };

/** The request most worth walking to. */
export function findWardToWalkTo(round: WardRound, due: DueWards): WardRequest | undefined {
  const { world, hero, role, profile, tactical } = round;
  if (profile.visionControlSkill < WALK.visionSkill || world.timeSec < WALK.fromSec) return undefined;
  const reach = walkingReach(round);
  let best: WardRequest | undefined;
  let bestValue = Number.NEGATIVE_INFINITY;
  for (const request of tactical.blackboard.wardRequests) {
    const { x, y, priority, roleHint } = request;
    // Priority comes before value here, unlike in placeAtRequest: a request below the best one's
    // priority is dropped, however close it is.
    if (priority < WARD_PRIORITY.important || (best && priority < best.priority) || !mayServe(role, roleHint))
      continue;
    const distance = dist(hero.x, hero.y, x, y);
    // Requests within 580 need no walk, since they are already inside PLACING_RANGE.
    if (distance <= WALK.closest || distance > reach || tactical.sampleDanger(x, y) > WALK.danger) continue;
    if (isServed(round, due, request, SPACING.walking)) continue;
    const value = worthOf(request, role) - WAY_COST.walking * distance;
    // Value decides only between equal priorities. A higher priority always replaces the best
    // request, even with a lower value.
    if (best?.priority === priority && value <= bestValue) continue;
    best = request;
    bestValue = value;
  }
  return best;
}

function walkingReach({ role, isForObjective }: WardRound): number {
  // Only supports and junglers go farther for an objective; the reach of the other roles stays the
  // same.
  if (role === 'support' || role === 'jungle') return isForObjective ? 1450 : 1050;
  return role === 'mid' ? 700 : 650;
}

function mayServe(role: SeatRole, hint: WardRequest['roleHint'] = 'any'): boolean {
  // Supports and junglers may serve any request, whatever its hint; a missing hint counts as
  // 'any'.
  if (role === 'support' || role === 'jungle' || hint === 'any' || hint === role) return true;
  return role === 'bot' && hint === 'support';
}
