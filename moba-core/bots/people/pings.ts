import type { HumanPingIntent } from '#core/bots/awareness/team/team-notes';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { PingKind } from '#core/model/unit-command';

export const SIGNAL_SEC = 8;

/** A player's call to move somewhere, valid for `SIGNAL_SEC`. */
export interface TeamSignal extends Vec2 {
  pingType: typeof PingKind.retreat | typeof PingKind.rally;
  until: number;
}

/** A bot's reply to a ping, displayed by the host. */
export interface PingResponse {
  team: PlayTeam;
  responderId: number;
  responderName: string;
  intent: HumanPingIntent;
  /** Whether the bot comes. */
  accepted: boolean;
  /** Rounded to one decimal place. */
  etaSec: number;
  reasonZh: string;
  createdAt: number;
}

/** What a bot has told a player that it will do. */
interface BotPromise {
  heroId: number;
  until: number;
}

/** Created when a bot replies that it is too late and attacks a turret instead. */
export interface SiegePromise extends BotPromise {
  lane: LaneId;
}

/** Created when a bot replies to a ping that it is coming. */
export interface PingPromise extends BotPromise, Vec2 {
  intent: HumanPingIntent;
  /** Within this distance, the bot counts as having arrived. */
  reach: number;
  hasCome: boolean;
}

export function findPromise<Kind extends BotPromise>(
  promises: ReadonlyMap<number, Kind>,
  heroId: number,
  nowSec: number,
): Kind | undefined {
  for (const promise of promises.values())
    if (promise.heroId === heroId && nowSec < promise.until) return promise;
  return undefined;
}

/** Bots this close to a call to retreat follow it. */
export const RETREAT_CALL_RANGE = 2400;

/** How many calls of one kind a bot follows in a row, and how long it then takes until it follows one more. */
const CALLS_IN_A_ROW = 3;
const CALL_REST_SEC = 60;

/** How much a bot has lately done what players called. */
export interface FollowedCalls {
  /** When it last began to follow a call, which it does for `SIGNAL_SEC`. */
  lastAt: number;
  /** When it will have rested from all of them. */
  restedAt: number;
}

/** A player may know more than the bot, but could keep it from playing if every call counted. */
export function isReadyForCall({ restedAt }: FollowedCalls, nowSec: number): boolean {
  return restedAt - nowSec <= (CALLS_IN_A_ROW - 1) * CALL_REST_SEC;
}

export function followsCall(calls: FollowedCalls, nowSec: number): boolean {
  if (nowSec - calls.lastAt >= SIGNAL_SEC && isReadyForCall(calls, nowSec)) {
    calls.lastAt = nowSec;
    calls.restedAt = Math.max(calls.restedAt, nowSec) + CALL_REST_SEC;
  }
  return nowSec - calls.lastAt < SIGNAL_SEC;
}
