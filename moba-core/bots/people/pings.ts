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
/** A bot follows a call only if it has heard none of the kind for this long. */
export const CALL_PAUSE_SEC = 30;
