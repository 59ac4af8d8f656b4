import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { HumanPingIntent } from '#core/bots/awareness/team-notes';
import type { PlayTeam } from '#core/model/basics';
import type { UnitCommand } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Notes a ping for the player's team and has it answered; every other order shows that somebody plays. */
export function onHumanCommand(
  _agent: BotAgent,
  _playerId: string,
  _command: UnitCommand,
  _nowSec: number,
  _world: World,
): void {}

/** What a ping means, by its type, its place and its target. */
export function classifyHumanPingIntent(
  _pingType: number,
  _x: number,
  _y: number,
  _targetId: number,
  _team: PlayTeam,
  _nowSec: number,
  _world: World,
): HumanPingIntent {
  return 'assist';
}
