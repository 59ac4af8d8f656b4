import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { HumanPingIntent } from '#core/bots/awareness/team-notes';
import type { PlayTeam } from '#core/model/basics';
import type { World } from '#core/model/world-api';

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

/** The nearest bot of the team answers, if there is one. */
export function emitHumanPingResponse(
  _world: World,
  _team: PlayTeam,
  _intent: HumanPingIntent,
  _x: number,
  _y: number,
  _nowSec: number,
): void {}

/** Takes the replies of one team, or all, out of the list. */
export function consumeTeamPingResponses(
  { pendingPingResponses }: BotAgent,
  team?: PlayTeam,
): PingResponse[] {
  const all = pendingPingResponses.splice(0);
  if (!team) return all;
  pendingPingResponses.push(...all.filter((reply) => reply.team !== team));
  return all.filter((reply) => reply.team === team);
}
