import type { FrameEncoder } from '#battle/host/frame-encoder';
import type { PlayTeam } from '#core/model/basics';
import type { DoctrineCommand, DoctrineNotice } from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { coreResultToRejectCode, translateV4ToCoreCommand } from '#shared/projection/unit-commands';
import { type CmdAck, SurrenderVote, type WireCommand } from '#shared/wire/command-record';
import { isShopCommandType, WireCommandType } from '#shared/wire/wire-enums';

export const SURRENDER_VOTES: ReadonlySet<number> = new Set([1, 2]);

/** Whose orders they are, and where the answers go. */
export interface Commander {
  playerId: string;
  frames: FrameEncoder;
  refuse(ack: CmdAck): void;
  voteOnSurrender(agrees: boolean): void;
}

/** Executes a player's orders. Returns whether one of them concerned the shop. */
export function applyCommands(
  world: MatchWorld,
  commander: Commander,
  commands: readonly WireCommand[],
): boolean {
  let hasShopped = false;
  for (const command of commands) {
    commander.frames.lastAckSeq = command.seq;
    if (command.type === WireCommandType.Surrender) {
      commander.voteOnSurrender(command.vote === SurrenderVote.For);
      continue;
    }
    const order = translateV4ToCoreCommand(command);
    if (!order) continue;
    const { ok, code } = world.applyCommand(commander.playerId, order);
    if (ok) hasShopped ||= isShopCommandType(command.type);
    else commander.refuse({ seq: command.seq, code: coreResultToRejectCode(code), extra: 0 });
  }
  return hasShopped;
}

/** Time between two reports of the state of the team's minions to their commander. */
export const DOCTRINE_REPORT_INTERVAL_SEC = 1;

/** Returns the message for the minions' commander after an order, or undefined. */
export function applyDoctrineOrder(
  world: MatchWorld,
  hero: Unit,
  command: DoctrineCommand,
): { refusal?: string; notice?: DoctrineNotice } | undefined {
  const result = world.applyMinionDoctrineCommand(hero.playerId ?? '', command);
  if (command.kind === 'config_session') return undefined;
  if (!result.ok) return { refusal: result.reason || 'invalid' };
  const { summary, lane = 'all', action = 'save_lane' } = result;
  if (!summary) return {};
  const team = hero.team as PlayTeam;
  const nextWaveSec = Math.ceil(world.getMinionDoctrineSnapshot(team).nextWaveInSec);
  return { notice: { team, actorId: hero.id, actorName: hero.name, lane, action, summary, nextWaveSec } };
}
