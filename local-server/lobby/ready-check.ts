/*
 * Holds a found match until all its players have confirmed it. `proposeMatch` gives them one
 * shared `Proposal` as their stage. The last acceptance leads to `beginDraft`, while a refusal or
 * the deadline leads through `dropProposal` to `disband`, which puts the parties without a culprit
 * back into the queue.
 */
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';
import { refuse } from '../frame/refusal';
import { beginDraft } from './hosted-draft';
import {
  type FoundMatch,
  type Lobby,
  nowOf,
  type Player,
  type Proposal,
  playersOf,
  stagesOf,
  tell,
} from './lobby';
import { disband } from './queue';

export function proposeMatch(found: FoundMatch): void {
  const players = playersOf(found);
  // The match must have at least one player, whose lobby gives the time.
  const deadline = nowOf(players[0]!) + MATCHMAKING_CONFIG.readyCheckSec * 1000;
  const proposal: Proposal = { kind: 'ready', found, deadline, accepted: new Set() };
  for (const player of players) {
    player.stage = proposal;
    showProposal(proposal, player);
  }
}

export function acceptProposal(player: Player): void {
  const proposal = proposalOf(player);
  const players = playersOf(proposal.found);
  // A set, so a repeated acceptance doesn't count twice.
  proposal.accepted.add(player);
  for (const each of players) showProposal(proposal, each);
  // Bots are never in `accepted`, so only people are counted. With 7 players and 3 bots, the
  // seventh acceptance starts the draft, while the players see 10 of 10.
  if (proposal.accepted.size === players.length) beginDraft(proposal.found);
}

export function declineProposal(player: Player): void {
  dropProposal(proposalOf(player), [player]);
}

export function expireProposals(lobby: Lobby): void {
  for (const proposal of stagesOf(lobby, 'ready')) {
    if (lobby.server.clock.steady() < proposal.deadline) continue;
    const absent = playersOf(proposal.found).filter((player) => !proposal.accepted.has(player));
    // Whoever accepted is no culprit, but still loses his place in the queue if a party mate was
    // absent.
    dropProposal(proposal, absent);
  }
}

export function showProposal({ found, deadline, accepted }: Proposal, viewer: Player): void {
  const seats = found.seats.map(({ player, name, avatarHeroId, side, isBot, rank }) => ({
    name,
    avatarHeroId,
    side,
    isBot,
    rank,
    accepted: !player || accepted.has(player),
  }));
  const ready = {
    proposalId: found.id,
    modeId: found.mode.id,
    deadline,
    serverTime: nowOf(viewer),
    total: seats.length,
    accepted: seats.filter((seat) => seat.accepted).length,
    meAccepted: accepted.has(viewer),
    seats,
  };
  tell(viewer, { t: 'ready', ready });
}

function proposalOf({ stage }: Player): Proposal {
  return stage?.kind === 'ready' ? stage : refuse('NOT_IN_QUEUE');
}

function dropProposal({ found }: Proposal, culprits: readonly Player[]): void {
  // Otherwise, the leader could search again at once, for a mate who isn't there or finishes a match against bots.
  for (const player of culprits) player.ready = false;
  disband(found, culprits, (player, isRequeued) =>
    tell(player, { t: 'ready', ready: null, reason: isRequeued ? 'requeued' : 'declined' }),
  );
}
