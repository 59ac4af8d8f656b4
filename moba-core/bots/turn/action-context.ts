/*
 * Maintains the record through which a bot's routines see the world and act in it. The first turn
 * of a seat creates it with its fixed fields and functions; each turn then overwrites the fields
 * that change, such as the lane, the profile and the perceived heroes. The same object is handed
 * out every time, so a reference kept from an earlier turn shows the new values. A variant for one
 * routine is made as a copy, which leaves the shared record untouched.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { perceiveHeroes } from '#core/bots/awareness/enemies/perception';
import { existingLane } from '#core/bots/command/assignments/member-lanes';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { issueAttackUnitIfNeeded } from '#core/bots/fight/attack-order';
import { moveThrottled } from '#core/bots/movement/move-throttled';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

type Writable<Shape> = { -readonly [Key in keyof Shape]: Shape[Key] };

/** Collects the bot's current situation in the seat's record, which is reused every turn. */
export function refreshActionContext(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
): BotActionContext {
  // World and hero are stored only at creation, also inside the functions for moving and
  // attacking. Later calls refresh just the fields assigned below.
  seat.context ??= createActionContext(world, seat, hero, tier);
  const context: Writable<BotActionContext> = seat.context;
  const { allies, enemies } = perceiveHeroes(world, seat, hero, tier);
  context.tier = tier;
  context.takeover = seat.controller === 'AI_TAKEOVER';
  context.lane = pickWorkingLane(world, seat);
  context.allies = allies;
  context.visibleEnemies = enemies;
  context.humanAllyIds = world.ai.getHumanAllyUnitIds(seat.team);
  context.lastDodgeAt = seat.lastDodgeAt;
  return context;
}

/** Returns the context itself if the flag is already set, which avoids a copy in most cases. */
export function withHardPush(context: BotActionContext, forceHardPush: boolean): BotActionContext {
  return context.forceHardPush === forceHardPush ? context : { ...context, forceHardPush };
}

function createActionContext(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
): BotActionContext {
  const { playerId, team, role, combo, threatSeenAt } = seat;
  const { ai, rng } = world;
  // Lane, takeover, allies, enemies and human ids are only initial values here; the refresh
  // overwrites them before the record is handed out.
  const context: Writable<BotActionContext> = {
    world,
    hero,
    seatId: playerId,
    team,
    role,
    lane: 'mid',
    tier,
    takeover: false,
    forceHardPush: false,
    tactical: ai.tacticalMaps[team],
    allies: [],
    visibleEnemies: [],
    humanAllyIds: new Set(),
    combo,
    threatSeenAt,
    lastDodgeAt: seat.lastDodgeAt,
    // Writes to both places: the seat keeps the time for later turns, and the record shows it to
    // the remaining steps of this turn.
    setLastDodgeAt: (timeSec) => {
      seat.lastDodgeAt = timeSec;
      context.lastDodgeAt = timeSec;
    },
    moveTo: (x, y, urgent = false) => moveThrottled(world, seat, hero, x, y, urgent),
    attackUnit: (targetId) => issueAttackUnitIfNeeded(world, hero, targetId),
    isUnsafeUnderEnemyTurret: (x, y) => isPointUnderUnsafeEnemyTurret(world, team, x, y),
    // Each call draws from the bots' random stream, so adding or removing a roll changes the
    // results of later ones.
    rollChance: (probability) => rng.ai.next() < probability,
    telemetry: ai.telemetry,
  };
  return fixRecordLayout(context);
}

/**
 * Jungle and support have no lane of their own, so they are given mid and bot.
 */
export const LANE_OF_ROLE: Readonly<Record<SeatRole, LaneId>> = {
  top: 'top',
  jungle: 'mid',
  mid: 'mid',
  bot: 'bot',
  support: 'bot',
};

/** The lane given by the commander, otherwise that of the role. */
function pickWorkingLane(world: BotWorld, { team, unitId, role }: BotSeat): LaneId {
  // The fallback by role also passes through `existingLane`, not just the commander's choice.
  return existingLane(world, world.ai.commanders[team].getAssignment(unitId)?.lane ?? LANE_OF_ROLE[role]);
}
