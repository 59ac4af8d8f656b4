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

/** By so many people, one side may outnumber the other, but never by more than half a team. */
const LARGEST_LEAD = 2;

/**
 * Matches are created for the parties that have waited longest. Parties with members who are away must wait.
 */
export function makeMatches(lobby: Lobby): void {
  const now = lobby.server.clock.steady();
  const tickets = stagesOf(lobby, 'queue')
    .filter(({ party }) => party.members.every(({ line }) => line))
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
  const sides = evenTeams(tickets);
  const largestLead = Math.min(LARGEST_LEAD, size / 2);
  // Too few strangers for a large party: it plays without them, and they without it.
  if (tickets.length > 1 && Math.abs(sides.blue.length - sides.red.length) > largestLead) {
    const isSmall = ({ party }: Ticket) => party.members.length <= largestLead;
    return gather(first, isSmall(first) ? waiting.filter(isSmall) : [], waitedSec);
  }
  const tier = aiTier ?? (mode.difficulties?.length === 1 ? mode.difficulties[0]! : botsFor(tickets));
  return { id: randomUUID(), mode, aiTier: tier, tickets, seats: seatTeams(mode, sides) };
}

/** In the balance of teams, one person more outweighs any difference of ratings. */
const WEIGHT_OF_PERSON = 1e6;

/**
 * The split that is most even, first in numbers and then in strength. Parties stay together, bots are as strong as the
 * average, and whoever has blocked somebody rather plays against him.
 */
function evenTeams(tickets: readonly Ticket[]): Record<PlayTeam, Player[]> {
  const { skillParity } = MATCHMAKING_CONFIG;
  const people = tickets.reduce((sum, { party }) => sum + party.members.length, 0);
  const average = tickets.reduce((sum, { party, mmr }) => sum + mmr * party.members.length, 0) / people;
  // Each has the bits of two parties.
  const quarrels = tickets.flatMap((one, index) =>
    tickets
      .slice(0, index)
      .flatMap((other, earlier) => (areAtOdds(one, other) ? (1 << index) | (1 << earlier) : [])),
  );
  let best = { reds: 0, unevenness: Infinity };
  // Tries each split. Twenty strangers have a million, so it creates no objects. Each bit of `reds` is a red party.
  const place = (index: number, reds: number, lead: number, strength: number): void => {
    const ticket = tickets[index];
    if (ticket) {
      const size = ticket.party.members.length;
      const surplus = (ticket.mmr - average) * size;
      place(index + 1, reds, lead + size, strength + surplus);
      place(index + 1, reds | (1 << index), lead - size, strength - surplus);
      return;
    }
    let unevenness = Math.abs(lead) * WEIGHT_OF_PERSON + Math.abs(strength);
    for (const both of quarrels)
      if ((reds & both) === 0 || (reds & both) === both) unevenness += skillParity.avoidSameTeamPenalty;
    if (unevenness < best.unevenness) best = { reds, unevenness };
  };
  place(0, 0, 0, 0);
  const team = (isRed: boolean) =>
    tickets.flatMap(({ party }, index) => (Boolean(best.reds & (1 << index)) === isRed ? party.members : []));
  return { blue: team(false), red: team(true) };
}

function areAtOdds(one: Ticket, other: Ticket): boolean {
  return one.party.members.some(({ lobby, roleId }) =>
    other.party.members.some((stranger) => lobby.neighbours.isBlocked(roleId, stranger.roleId)),
  );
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
