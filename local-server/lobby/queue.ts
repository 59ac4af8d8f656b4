import { type GameModeDef, isOpenAt } from '#shared/matchmaking/game-modes';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';
import { RANKED_CONFIG, UNRANKED_TIER_INDEX } from '#shared/matchmaking/ranked-config';
import { askForWork } from '../frame/allowance';
import { refuse } from '../frame/refusal';
import {
  type FoundMatch,
  isBusy,
  nowOf,
  type Party,
  type Player,
  playersOf,
  stagesOf,
  type Ticket,
  tell,
} from './lobby';
import { heroPoolOf, profileOf } from './profiles';

export function startQueue(party: Party): void {
  const { members, leader, mode } = party;
  if (leader.stage?.kind === 'queue') refuse('ALREADY_IN_QUEUE');
  if (members.some((member) => isBusy(member) || !member.line)) refuse('PLAYER_BUSY');
  if (members.some((member) => member !== leader && !member.ready)) refuse('PARTY_NOT_READY');
  if (!isOpenAt(mode, leader.lobby.server.clock.now())) refuse('MODE_UNAVAILABLE');
  const profiles = members.map(profileOf);
  if (profiles.some(({ level }) => level < mode.minLevel)) refuse('LEVEL_TOO_LOW', { level: mode.minLevel });
  const need = mode.minHeroes ?? 1;
  if (members.some((member) => heroPoolOf(member).length < need)) refuse('HEROES_NOT_ENOUGH', { need });
  if (mode.queue === 'ranked') requireRankedEntry(party, profiles);
  askForWork({ ...leader, server: leader.lobby.server }, 'matches');
  const bonus = (members.length - 1) * MATCHMAKING_CONFIG.partyBonus.perExtraMember;
  const mmr = profiles.reduce((sum, profile) => sum + profile.mmr, 0) / members.length + bonus;
  // Otherwise, strangers would still be led to a party that has found its match, or no longer wants anybody.
  party.isRecruiting = false;
  enqueue({ kind: 'queue', party, since: nowOf(leader), mmr });
}

export function dequeue({ party }: Ticket): void {
  for (const member of party.members) member.stage = undefined;
  tell(party.members, { t: 'queue', queue: null });
}

/**
 * Cancels a match. Parties not responsible for it return to their places in the queue; before that,
 * `explain` is called for each player.
 */
export function disband(
  found: FoundMatch,
  culprits: readonly Player[],
  explain: (player: Player, isRequeued: boolean) => void,
): void {
  const innocent = found.tickets.filter(({ party }) =>
    party.members.every((member) => !culprits.includes(member)),
  );
  for (const player of playersOf(found)) {
    player.stage = undefined;
    explain(
      player,
      innocent.some(({ party }) => party === player.party),
    );
  }
  innocent.forEach(enqueue);
}

/** How long this many players wait for others before bots fill the other seats. */
export function botWaitSec({ aiFillAfterSec }: GameModeDef, people: number): number {
  if (aiFillAfterSec === undefined) return 0;
  const { humanGatheringGracePerHumanSec, humanGatheringGraceMaxSec } = MATCHMAKING_CONFIG.lowPopulation;
  return aiFillAfterSec + Math.min(humanGatheringGraceMaxSec, (people - 1) * humanGatheringGracePerHumanSec);
}

function enqueue(ticket: Ticket): void {
  for (const member of ticket.party.members) member.stage = ticket;
  // The more people there are, the longer they wait for others.
  for (const rival of rivalsOf(ticket)) showQueue(rival, rival.party.members);
}

export function showQueue(ticket: Ticket, viewers: readonly Player[]): void {
  const { party, since } = ticket;
  const { mode, leader } = party;
  const people = rivalsOf(ticket).reduce((sum, rival) => sum + rival.party.members.length, 0);
  const estimatedWaitSec = botWaitSec(mode, people);
  tell(viewers, {
    t: 'queue',
    queue: { modeId: mode.id, since, estimatedWaitSec, serverTime: nowOf(leader) },
  });
}

/** Everybody who looks for the same match, this party included. */
function rivalsOf({ party: { mode, leader } }: Ticket): Ticket[] {
  return stagesOf(leader.lobby, 'queue').filter(
    ({ party }) => party.mode === mode && party.leader.regionId === leader.regionId,
  );
}

function requireRankedEntry(
  { mode, members, leader }: Party,
  profiles: ReturnType<typeof profileOf>[],
): void {
  const { admission } = RANKED_CONFIG;
  const need = admission.minCreditScore;
  for (const [index, { name, creditScore: have }] of profiles.entries()) {
    // The leader must not take a mate's score for the own one.
    const whose = members[index] === leader ? 'own' : 'mate';
    if (have < need) refuse('CREDIT_TOO_LOW', { need, have, whose, name });
  }
  const size = profiles.length;
  if (mode.teamSize > size && admission.forbidPartySizes.some((odd) => odd === size))
    refuse('MODE_UNAVAILABLE');
  if (!mayRankTogether(members)) refuse('PARTY_RANK_GAP');
}

/** Whether the ranks of these players are close enough for a ranked match as one party. */
export function mayRankTogether(members: readonly Player[]): boolean {
  const { soloOnlyFromTierIndex, duoOnlyFromTierIndex, partyMaxTierGap, apexDuoMaxLpGap } = RANKED_CONFIG;
  const profiles = members.map(profileOf);
  if (profiles.length === 1) return true;
  const tiers = profiles.map(({ rank }) => rank?.tierIndex ?? UNRANKED_TIER_INDEX);
  const highest = Math.max(...tiers);
  if (highest < duoOnlyFromTierIndex) return spread(tiers) <= partyMaxTierGap;
  const isDuo = highest < soloOnlyFromTierIndex && profiles.length === 2;
  return isDuo && spread(profiles.map(({ points }) => points)) <= apexDuoMaxLpGap;
}

function spread(values: number[]): number {
  return Math.max(...values) - Math.min(...values);
}
