import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { MatchWorld } from '#core/world/match-world';
import { SURRENDER_VOTE_HOLDS_SEC } from '#shared/wire/command-record';
import type { Battle } from './battle';
import type { PlayerSeat } from './seats';
import { chatMessage } from './wire';

/** A team surrenders if most of its players vote for it within a minute. Bots do not vote. */
export function voteOnSurrender(battle: Battle, seat: PlayerSeat, agrees: boolean): void {
  const { world } = battle;
  const { team, name, playerId } = seat;
  world.ai.recordHumanActivity(playerId, world.timeSec, world);
  const before = tallyOf(battle, team);
  if (before.yes === 0) {
    if (!agrees) return;
    // The others voted against somebody who has left since, not against this proposal.
    for (const voter of before.voters) voter.surrenderVote = undefined;
  }
  seat.surrenderVote = { atSec: world.timeSec, agrees };
  const { yes, no, voters } = tallyOf(battle, team);
  const needed = Math.floor(voters.length / 2) + 1;
  const say = (text: string) =>
    battle.tell(chatMessage({ channel: 'system', senderId: 0, senderName: '天衡司', text }), team);
  if (yes >= needed) world.declareWinner(enemyTeam(team), 'surrender');
  else if (voters.length - no < needed) {
    for (const voter of voters) voter.surrenderVote = undefined;
    say('投降表决未通过');
  } else if (yes > before.yes) say(`${name} 提议投降 (${yes}/${needed})`);
  showSurrenderVotes(battle, team);
}

/** Also ends the display of a vote that nobody has decided in time. */
export function showSurrenderVotes(battle: Battle, team: PlayTeam): void {
  const { yes, no } = tallyOf(battle, team);
  const votes = { surrenderActive: yes > 0, surrenderYes: yes, surrenderNo: no };
  for (const seat of battle.players) if (seat.team === team) seat.frames.surrenderVotes = votes;
}

/** Whoever is away counts until a bot takes over, and again from his return on, though he is still loading. */
export function countsInVotes({ ai }: MatchWorld, { playerId, line }: PlayerSeat): boolean {
  const { controller, disconnectedAt } = ai.seats.get(playerId)!;
  return controller === 'HUMAN' || (line !== undefined && disconnectedAt !== null);
}

function tallyOf({ players, world }: Battle, team: PlayTeam) {
  const voters = players.filter((seat) => seat.team === team && countsInVotes(world, seat));
  const votes = voters.flatMap(({ surrenderVote }) =>
    surrenderVote && world.timeSec - surrenderVote.atSec < SURRENDER_VOTE_HOLDS_SEC
      ? surrenderVote.agrees
      : [],
  );
  const yes = votes.filter(Boolean).length;
  return { voters, yes, no: votes.length - yes };
}
