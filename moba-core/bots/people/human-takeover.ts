import type { BotAgent } from '#core/bots/agent/bot-agent';
import { type BotSeat, clearCombo } from '#core/bots/agent/bot-seat';
import { takeoverDifficulty } from '#core/bots/agent/seat-profiles';
import { clearAllOrders } from '#core/combat/standing-orders';
import type { Unit } from '#core/model/unit';
import type { UnitCommandType } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** A bot takes over for a disconnected or inactive player until that player gives an order again. */

export interface TakeoverCheckInput {
  connected: boolean;
  heroAlive: boolean;
  configuringDoctrine: boolean;
  fountainBarrierActive: boolean;
  disconnectedAtSec: number | null;
  lastAliveInputAtSec: number;
  /** Seconds since the disconnection or the last input. */
  elapsedSec: number;
  matchSec: number;
  thresholds: TakeoverThresholds;
}

export interface TakeoverThresholds {
  disconnectTakeoverSec: number;
  afkTakeoverSec: number;
  doctrineConfigAfkSec: number;
}

export interface TakeoverDecision {
  shouldTakeover: boolean;
  reason: 'disconnect' | 'afk' | 'none';
  /**
   * New value of the seat's `lastGameplayInputAt`: time while dead or locked in the fountain does not count
   * as inactivity.
   */
  nextLastAliveInputAtSec: number;
  clearDoctrineConfig: boolean;
}

export const TAKEOVER_THRESHOLDS: Readonly<TakeoverThresholds> = {
  disconnectTakeoverSec: 15,
  afkTakeoverSec: 30,
  doctrineConfigAfkSec: 60,
};

/** Orders that count as activity of the player. */
export const HumanActivityCommandTypes: ReadonlySet<UnitCommandType> = new Set<UnitCommandType>([
  'Move',
  'AttackUnit',
  'AttackMove',
  'Stop',
  'Hold',
  'Cast',
  'UseItem',
  'Buy',
  'Sell',
  'Undo',
  'Recall',
  'LevelUp',
  'BuyWard',
  'Activity',
]);

// ---------------------------------------------------------------- a bot takes over

/** Runs every tick for every human player's seat and lets a bot take over when it is time. */
export function checkTakeover(world: World, seat: BotSeat): void {
  const hero = world.getUnit(seat.unitId);
  if (!hero) return;
  const decision = evaluateTakeover({
    connected: seat.disconnectedAt === null,
    heroAlive: hero.alive,
    configuringDoctrine: seat.configuringDoctrine === true,
    fountainBarrierActive: world.isFountainBarrierActive(),
    disconnectedAtSec: seat.disconnectedAt,
    lastAliveInputAtSec: seat.lastGameplayInputAt,
    elapsedSec: world.timeSec,
    matchSec: world.timeSec,
    thresholds: TAKEOVER_THRESHOLDS,
  });
  seat.lastGameplayInputAt = decision.nextLastAliveInputAtSec;
  if (decision.clearDoctrineConfig) seat.configuringDoctrine = false;
  if (decision.shouldTakeover) takeOver(seat, world.timeSec);
}

/** Tolerance for rounding errors in sums of ticks. */
const TIME_SLACK_SEC = 1e-9;

export function evaluateTakeover(input: TakeoverCheckInput): TakeoverDecision {
  const { connected, disconnectedAtSec, matchSec, thresholds } = input;
  const isHeld = !input.heroAlive || input.fountainBarrierActive;
  const idleSince = isHeld ? matchSec : input.lastAliveInputAtSec;
  const patience = input.configuringDoctrine ? thresholds.doctrineConfigAfkSec : thresholds.afkTakeoverSec;
  let reason: TakeoverDecision['reason'] = 'none';
  if (!connected && disconnectedAtSec !== null) {
    const goneSec = input.elapsedSec - disconnectedAtSec;
    if (goneSec + TIME_SLACK_SEC >= thresholds.disconnectTakeoverSec) reason = 'disconnect';
  } else if (connected && !isHeld && matchSec - idleSince + TIME_SLACK_SEC >= patience) {
    reason = 'afk';
  }
  const shouldTakeover = reason !== 'none';
  return { shouldTakeover, reason, nextLastAliveInputAtSec: idleSince, clearDoctrineConfig: shouldTakeover };
}

function takeOver(seat: BotSeat, nowSec: number): void {
  seat.controller = 'AI_TAKEOVER';
  seat.tier = 'normal';
  seat.difficultySource = 'takeover';
  seat.doomBuffEnabled = false;
  seat.resolvedDifficulty = takeoverDifficulty(seat);
  seat.takeoverStartedAt = nowSec;
}

export function setExternalTakeover(
  agent: BotAgent,
  playerId: string,
  on: boolean,
  nowSec: number,
  world: World,
): void {
  const seat = findPersonSeat(agent, playerId);
  if (!seat || on === (seat.controller === 'AI_TAKEOVER')) return;
  if (on) takeOver(seat, nowSec);
  else handoverToHuman(agent, seat, nowSec, world);
}

// ---------------------------------------------------------------- the player returns

/** Returns a seat to its player and cancels all orders given by the bot. */
export function handoverToHuman(agent: BotAgent, seat: BotSeat, nowSec: number, world?: World): void {
  if (seat.takeoverStartedAt !== null) {
    seat.totalTakeoverSec += Math.max(0, nowSec - seat.takeoverStartedAt);
    seat.takeoverStartedAt = null;
  }
  seat.controller = 'HUMAN';
  clearCombo(seat.combo);
  seat.lastMoveGoal = null;
  seat.retreating = false;
  seat.recallReposition = null;
  resetQueuedInput(world ? world.getUnit(seat.unitId) : agent.humanHeroes.get(seat));
}

/** How long a bot has been in control. */
export function absentSecOf({ seats }: BotAgent, playerId: string, nowSec: number): number {
  const { totalTakeoverSec, takeoverStartedAt } = seats.get(playerId)!;
  return Math.round(totalTakeoverSec + nowSec - (takeoverStartedAt ?? nowSec));
}

/** Cancels all orders of the hero. */
export function resetQueuedInput(hero: Unit | undefined): void {
  if (hero) clearAllOrders(hero);
}

/** Reports that the player is active; if a bot had taken over, the seat is returned. */
export function recordHumanActivity(agent: BotAgent, playerId: string, nowSec: number, world?: World): void {
  const seat = findPersonSeat(agent, playerId);
  if (!seat) return;
  seat.disconnectedAt = null;
  seat.lastGameplayInputAt = nowSec;
  if (seat.controller === 'AI_TAKEOVER') handoverToHuman(agent, seat, nowSec, world);
}

/** Only the first report counts. */
export function markPlayerDisconnected(agent: BotAgent, playerId: string, nowSec: number): void {
  const seat = findPersonSeat(agent, playerId);
  if (seat) seat.disconnectedAt ??= nowSec;
}

export function setDoctrineConfigMode(
  agent: BotAgent,
  playerId: string,
  on: boolean,
  nowSec: number,
  world?: World,
): void {
  const seat = findPersonSeat(agent, playerId);
  if (!seat) return;
  seat.configuringDoctrine = on;
  if (on) recordHumanActivity(agent, playerId, nowSec, world);
}

/** The seat of a human player, even while a bot controls it. */
export function findPersonSeat({ seats }: BotAgent, playerId: string): BotSeat | undefined {
  const seat = seats.get(playerId);
  return seat?.controller === 'BOT' ? undefined : seat;
}
