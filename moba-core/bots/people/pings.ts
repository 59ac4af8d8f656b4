import type { HumanPingIntent } from '#core/bots/awareness/team-notes';
import type { PlayTeam, Vec2 } from '#core/model/basics';

/** Values of a ping's `pingType`. */
export const PingKind = {
  normal: 1,
  danger: 2,
  missing: 3,
  onMyWay: 4,
  assist: 5,
  retreat: 6,
  attack: 7,
  rally: 8,
} as const;

/** A player's call to move, for a few seconds. */
export interface TeamSignal extends Vec2 {
  pingType: typeof PingKind.retreat | typeof PingKind.rally;
  until: number;
}

/** A bot's answer to a ping, for the host to show. */
export interface PingResponse {
  team: PlayTeam;
  responderId: number;
  responderName: string;
  intent: HumanPingIntent;
  /** The bot comes. */
  accepted: boolean;
  /** With one decimal place. */
  etaSec: number;
  reasonZh: string;
  createdAt: number;
}

/** A bot has answered a ping by saying that it comes. */
export interface PingPromise extends Vec2 {
  heroId: number;
  intent: HumanPingIntent;
  /** So near is there. */
  reach: number;
  hasCome: boolean;
  until: number;
}
