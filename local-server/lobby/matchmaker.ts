import { randomUUID } from 'node:crypto';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { PlayTeam } from '#core/model/basics';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';
import { type FoundMatch, type Lobby, type Player, stagesOf, type Ticket, tell } from './lobby';
import { hasRoomFor } from './matches';
import { botWaitSec } from './queue';
import { proposeMatch } from './ready-check';
import { seatTeams, teamSizeOf } from './seating';

/** For so long, whoever has let a match fail is passed over, so that the others can get one without him. */
const PASSED_OVER_MS = 500;

/**
 * Matches are created for the parties that have waited longest. Parties with members who are away must wait.
 */
export function makeMatches(lobby: Lobby): void {
  const now = lobby.server.clock.steady();
  const tickets = stagesOf(lobby, 'queue')
    .filter(({ party }) =>
      party.members.every(({ line, failedAt = 0 }) => line && now - failedAt >= PASSED_OVER_MS),
    )
    .sort((a, b) => a.since - b.since);
  const isWaiting = (ticket: Ticket) => ticket.party.leader.stage === ticket;
  for (const first of tickets) {
    const found = isWaiting(first) && gather(first, tickets.filter(isWaiting), (now - first.since) / 1000);
    if (found) proposeMatch(found);
  }
}

function gather(first: Ticket, waiting: readonly Ticket[], waitedSec: number): FoundMatch | undefined {
  const { mode, aiTier, leader, members } = first.party;
  const size = teamSizeOf(mode);
  const range = ratingRange(waitedSec);
  const fits = (other: Ticket) =>
    other !== first &&
    other.party.mode === mode &&
    other.party.leader.regionId === leader.regionId &&
    Math.abs(other.mmr - first.mmr) <= range;
  const teams: Record<PlayTeam, Player[]> = { blue: [...members], red: [] };
  const tickets = [first];
  // Parties that play against bots do not have to wait.
  for (const ticket of mode.queue === 'none' ? [] : waiting.filter(fits)) {
    const smaller = teams.red.length <= teams.blue.length ? teams.red : teams.blue;
    if (smaller.length + ticket.party.members.length > size) continue;
    smaller.push(...ticket.party.members);
    tickets.push(ticket);
  }
  const people = [...teams.blue, ...teams.red];
  if (people.length < 2 * size && waitedSec < botWaitSec(mode, people.length)) return undefined;
  if (!hasRoomFor(mode, people)) {
    if (!first.knowsOfFullServer) tell(members, { t: 'notice', code: 'battle_unavailable' });
    first.knowsOfFullServer = true;
    return undefined;
  }
  const tier = aiTier ?? (mode.difficulties?.length === 1 ? mode.difficulties[0]! : botsFor(tickets));
  return { id: randomUUID(), mode, aiTier: tier, tickets, seats: seatTeams(mode, evenTeams(tickets)) };
}

/** The split that is most even, first in numbers and then in strength. Parties stay together. */
function evenTeams([first, ...others]: readonly Ticket[]): Record<PlayTeam, Player[]> {
  const splits = Array.from({ length: 2 ** others.length }, (_, split) => {
    const teams: Record<PlayTeam, Player[]> = { blue: [...first!.party.members], red: [] };
    let lead = first!.mmr * first!.party.members.length;
    for (const [index, { party, mmr }] of others.entries()) {
      const isRed = split & (1 << index);
      teams[isRed ? 'red' : 'blue'].push(...party.members);
      lead += (isRed ? -mmr : mmr) * party.members.length;
    }
    return { teams, missing: Math.abs(teams.blue.length - teams.red.length), lead: Math.abs(lead) };
  });
  return splits.sort((a, b) => a.missing - b.missing || a.lead - b.lead)[0]!.teams;
}

/**
 * Only ratings count: the rules for behaviour and match quality in `MATCHMAKING_CONFIG` need more waiting players than
 * a private server has. After some time, a player of a very different strength is still better than a bot.
 */
function ratingRange(waitedSec: number): number {
  const { mmrWindow, aiFillAfterSec, lowPopulation } = MATCHMAKING_CONFIG;
  return waitedSec < aiFillAfterSec ? mmrWindow[0].range : lowPopulation.maxMmrRange;
}

function botsFor(tickets: readonly Ticket[]): BotTierId {
  const mmr = tickets.reduce((sum, ticket) => sum + ticket.mmr, 0) / tickets.length;
  return Object.values(GAME_MODE_OPTIONS.aiTierMeta).find(({ mmrMax }) => mmr <= mmrMax)?.id ?? 'doom';
}
