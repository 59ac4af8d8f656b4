import type { BotAgent } from '#core/bots/agent/bot-agent';
import { type BotSeat, clearCombo } from '#core/bots/agent/bot-seat';
import { takeoverDifficulty } from '#core/bots/agent/seat-profiles';
import { clearAllOrders } from '#core/combat/standing-orders';
import type { Unit } from '#core/model/unit';
import type { UnitCommandType } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** A bot stands in for a player who is gone or idle, until that player gives an order again. */

export interface TakeoverCheckInput {
  connected: boolean;
  heroAlive: boolean;
  configuringDoctrine: boolean;
  fountainBarrierActive: boolean;
  disconnectedAtSec: number | null;
  lastAliveInputAtSec: number;
  /** Clock of the disconnection, and of idleness. */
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
  /** For the seat's `lastGameplayInputAt`: nobody is idle while dead or held in the fountain. */
  nextLastAliveInputAtSec: number;
  clearDoctrineConfig: boolean;
}

export const TAKEOVER_THRESHOLDS: Readonly<TakeoverThresholds> = {
  disconnectTakeoverSec: 15,
  afkTakeoverSec: 30,
  doctrineConfigAfkSec: 60,
};

/** Orders that show that somebody plays. */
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

/** Runs on every tick for every person's seat; hands it to the bots when the time has come. */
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

/** Sums of tick lengths miss a round number by a hair. */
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

// ---------------------------------------------------------------- the player is back

/** Gives a seat back to its player, with a hero that carries no order of the bot. */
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

/** For how long a bot has stood in so far. */
export function absentSecOf({ seats }: BotAgent, playerId: string, nowSec: number): number {
  const { totalTakeoverSec, takeoverStartedAt } = seats.get(playerId)!;
  return Math.round(totalTakeoverSec + nowSec - (takeoverStartedAt ?? nowSec));
}

/** Drops every order that the hero still carries. */
export function resetQueuedInput(hero: Unit | undefined): void {
  if (hero) clearAllOrders(hero);
}

/** The player is there; a seat that was taken over goes back. */
export function recordHumanActivity(agent: BotAgent, playerId: string, nowSec: number, world?: World): void {
  const seat = findPersonSeat(agent, playerId);
  if (!seat) return;
  seat.disconnectedAt = null;
  seat.lastGameplayInputAt = nowSec;
  if (seat.controller === 'AI_TAKEOVER') handoverToHuman(agent, seat, nowSec, world);
}

/** The first report counts. */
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

/** The seat that a person holds, also while a bot stands in. */
export function findPersonSeat({ seats }: BotAgent, playerId: string): BotSeat | undefined {
  const seat = seats.get(playerId);
  return seat?.controller === 'BOT' ? undefined : seat;
}
