import type { MatchDetail, MatchHeading, MatchPlayerStat } from '#shared/account-api/matches';
import { GAME_MODES } from '#shared/matchmaking/game-modes';
import { bestRated, estimateMatchRating } from '#shared/matchmaking/match-rating';
import { BOT_DUELS_PER_DAY, RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { noteChange } from '../accounts/changes';
import { drawAllowance, spendRankShield } from '../events/boosts';
import { recordMatchProgress } from '../events/match-progress';
import type { Server } from '../frame/server';
import { offerMatchBonus } from '../rewards/videos';
import { findRole } from '../roles/roles';
import { hasDeserted, isNewcomerWorthPoints, restoreCredit, wasPlayed } from './conduct';
import { findMatch } from './history';
import { ladderPoints, playRankedGame, rankEventOf, rankRecordOf, type Standing } from './ladder';
import { masteryOf, payMatch, sumUpMastery } from './match-rewards';
import { readStanding, writeStanding } from './standings';

/** On the bridge, nobody has a lane to himself, and no minions march in the shrinking ring. */
const MAPS_WITHOUT_LANES: readonly string[] = ['aram', 'royale'];

/** The results of a seat at the end of a battle. What is added here isn't stored: anybody can read a match's record. */
export interface FoughtSeat extends Omit<MatchPlayerStat, 'rating' | 'score' | 'mvp' | 'isMe' | 'likes'> {
  /** Absent for bots, and for whoever has left the party while the heroes were chosen. */
  partyId?: string;
  /** Whether the player was there at the end and had not voted to surrender. */
  heldOut?: boolean;
}

export interface FoughtMatch extends Omit<MatchHeading, 'createdAt'> {
  seats: FoughtSeat[];
}

/**
 * Updates ranks, rewards and history in one transaction. Has no effect if the match has already been settled.
 */
export function settleMatch(server: Server, fought: FoughtMatch): MatchDetail {
  return server.db.transaction(() => {
    const { seats, ...heading } = fought;
    const settled = findMatch(server, heading.matchId);
    if (settled) return settled;
    const match = { ...heading, createdAt: server.clock.now(), players: judge(fought) };
    const played = wasPlayed(server, match);
    for (const player of match.players)
      if (player.roleId) player.unpaidFor = reasonNotToPay(match, player, played);
    if (GAME_MODES.get(match.modeId)?.queue === 'ranked') moveRanks(server, match, seats, played);
    for (const player of match.players) if (player.roleId) creditPlayer(server, match, player, player.roleId);
    server.db.run(
      'INSERT INTO matches VALUES (?, ?, ?)',
      match.matchId,
      match.createdAt,
      JSON.stringify(match),
    );
    return match;
  });
}

function judge({ seats, ...match }: FoughtMatch): MatchPlayerStat[] {
  const players = seats.map(({ partyId, heldOut, ...seat }): MatchPlayerStat => {
    // What a bot did in the player's absence doesn't count for the player.
    const rating = estimateMatchRating(hasDeserted(seat, match) ? {} : seat, seat.team === match.winner);
    return { ...seat, rating, score: rating, mvp: null, isMe: false, likes: 0 };
  });
  const present = players.filter((player) => !hasDeserted(player, match));
  const mvp = bestRated(present.filter(({ team }) => team === match.winner));
  const svp = bestRated(present.filter(({ team }) => team !== match.winner));
  if (mvp) mvp.mvp = 'mvp';
  if (svp) svp.mvp = 'loser_mvp';
  return players;
}

/**
 * Bots count as equal to their opponents. A match that was hardly played is a loss for those who gave up and
 * does not count for others.
 */
function moveRanks(server: Server, match: MatchDetail, seats: readonly FoughtSeat[], played: boolean): void {
  const { lpPerDivision } = RANKED_CONFIG.lpSystem;
  const standings = match.players.map(({ roleId }) => (roleId ? readStanding(server, roleId) : undefined));
  for (const [index, player] of match.players.entries()) {
    const before = standings[index];
    if (!before || !player.roleId) continue;
    // What strangers do isn't the player's fault. A party, however, could sacrifice a member to save the others.
    const { partyId, heldOut } = seats[index]!;
    const strangers = seats.filter(
      (mate) => mate.team === player.team && partyId && mate.partyId && mate.partyId !== partyId,
    );
    const isOutvoted = heldOut && strangers.some((mate) => !mate.heldOut);
    const gaveUp = match.reason === 'surrender' && player.team !== match.winner && !isOutvoted;
    if (!played && !gaveUp) {
      player.rankMove = { rank: rankRecordOf(before), event: 'not_counted' };
      continue;
    }
    const opponents = standings.filter((_, other) => match.players[other]!.team !== player.team);
    const deserted = player.unpaidFor === 'absence';
    const isAbandoned = !deserted && strangers.some((mate) => hasDeserted(mate, match));
    const { accountId } = findRole(server, player.roleId)!;
    const won = player.team === match.winner;
    if (!isWorthPoints(server, match, { accountId, won, before, opponents })) player.givesNoPoints = true;
    // A win in the player's absence is the bot's, and a defeat is that of the stranger who left.
    const isOthers = won ? deserted : isAbandoned;
    const givesNoPoints = player.givesNoPoints || isOthers;
    const after = playRankedGame(before, {
      won,
      opponentMmr: opponents.reduce((sum, opponent) => sum + (opponent ?? before).mmr, 0) / opponents.length,
      rating: player.rating,
      // In a duel, both would be the best of their team, and all ratings would rise.
      isBest: player.mvp !== null && match.players.length > 2,
      deserted,
      givesNoPoints,
    });
    if (!played) after.games = before.games;
    let event = givesNoPoints ? undefined : rankEventOf(before, after, won);
    if (isOthers) event = won ? 'absent' : 'deserted_by_mate';
    if (!deserted && ladderPoints(after) < ladderPoints(before) && spendRankShield({ server, accountId })) {
      Object.assign(after, { rung: before.rung, lp: before.lp });
      event = 'protect_card';
    }
    writeStanding(server, player.roleId, after);
    player.rankMove = { rank: rankRecordOf(after), event };
    const [from, to] = before.placementLeft > 0 ? [0, 0] : [ladderPoints(before), ladderPoints(after)];
    const starsAt = (points: number) =>
      Math.floor((points * (rankRecordOf(before).starsMax ?? 0)) / lpPerDivision);
    player.lpDelta = to - from;
    player.courageDelta = after.courage - before.courage;
    player.starDelta = starsAt(to) - starsAt(from);
  }
}

/** Whether the match may move the rank today. A duel against a bot is counted. */
function isWorthPoints(
  server: Server,
  match: MatchDetail,
  game: { accountId: string; won: boolean; before: Standing; opponents: readonly (Standing | undefined)[] },
): boolean {
  const { accountId, won, before, opponents } = game;
  // Newcomers who beat each other are only finding their rank.
  if (before.placementLeft > 0) return true;
  if (GAME_MODES.get(match.modeId)?.teamSize === 1 && !opponents[0]) {
    const allowance = { id: 'botDuels', span: 'day', limit: BOT_DUELS_PER_DAY } as const;
    return drawAllowance({ server, accountId }, allowance, 1) > 0;
  }
  const hasBeatenNewcomer = won && opponents.some((opponent) => opponent && opponent.placementLeft > 0);
  return !hasBeatenNewcomer || isNewcomerWorthPoints(server, match, accountId);
}

function reasonNotToPay(
  match: MatchDetail,
  player: MatchPlayerStat,
  played: boolean,
): MatchPlayerStat['unpaidFor'] {
  if (match.modeId === 'custom') return 'custom_room';
  if (hasDeserted(player, match)) return 'absence';
  return played ? undefined : 'shortness';
}

function creditPlayer(server: Server, match: MatchDetail, player: MatchPlayerStat, roleId: string): void {
  const { accountId } = findRole(server, roleId)!;
  const earnsNothing = player.unpaidFor !== undefined;
  player.payout = earnsNothing ? undefined : payMatch(server, accountId, { match, player });
  player.goldEarned = player.payout?.gold ?? 0;
  player.masteryDelta = earnsNothing ? 0 : masteryOf(server, accountId, { match, player });
  const lane = MAPS_WITHOUT_LANES.includes(match.mapMode) ? '' : player.lane;
  server.db.run(
    'INSERT INTO match_seats VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
    ...[match.matchId, roleId, accountId, match.createdAt, player.heroId, lane],
    ...[
      Number(player.team === match.winner),
      Number(player.mvp === 'mvp'),
      player.goldEarned,
      player.masteryDelta,
    ],
  );
  sumUpMastery(server, roleId);
  noteChange(server, { accountId });
  if (earnsNothing) return;
  recordMatchProgress({ server, accountId }, match, player);
  if (match.onDevice) return;
  restoreCredit(server, roleId);
  offerMatchBonus(server, accountId, match.matchId);
}
