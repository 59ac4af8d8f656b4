import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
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

/** Runs on every tick for every person's seat; hands it to the bots when the time has come. */
export function checkTakeover(_world: World, _seat: BotSeat): void {}

export function evaluateTakeover({ lastAliveInputAtSec }: TakeoverCheckInput): TakeoverDecision {
  return {
    shouldTakeover: false,
    reason: 'none',
    nextLastAliveInputAtSec: lastAliveInputAtSec,
    clearDoctrineConfig: false,
  };
}

/** Drops every order that the hero still carries. */
export function resetQueuedInput(_hero: Unit | undefined): void {}

export function setExternalTakeover(
  _agent: BotAgent,
  _playerId: string,
  _on: boolean,
  _nowSec: number,
  _world: World,
): void {}

/** Gives a seat back to its player, with a hero that carries no order of the bot. */
export function handoverToHuman(_agent: BotAgent, _seat: BotSeat, _nowSec: number, _world?: World): void {}

/** The first report counts. */
export function markPlayerDisconnected(_agent: BotAgent, _playerId: string, _nowSec: number): void {}

/** The player is there; a seat that was taken over goes back. */
export function recordHumanActivity(
  _agent: BotAgent,
  _playerId: string,
  _nowSec: number,
  _world?: World,
): void {}

export function setDoctrineConfigMode(
  _agent: BotAgent,
  _playerId: string,
  _on: boolean,
  _nowSec: number,
  _world?: World,
): void {}
