/*
 * Works out what a finished match earns an account: gold, jade, account experience and hero
 * mastery. payMatch grants the currencies and experience and returns what was really paid, while
 * masteryOf only calculates points. sumUpMastery reads the mastery stored in match_seats, so the
 * seats have to be written before it runs. Matches on the device earn less, as they get no extra
 * gold and no mastery.
 */
import type { MatchDetail, MatchPayout, MatchPlayerStat } from '#shared/account-api/matches';
import type { MasterySummary } from '#shared/account-api/roles';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';
import { MASTERY_LEVEL_POINTS, PROGRESSION_CONFIG } from '#shared/economy/progression';
import { gold, jade } from '#shared/economy/reward-grants';
import { intimacyLevelFor } from '#shared/social/intimacy-levels';
import { writeInBook } from '../events/account-book';
import { drawDailyGold, drawExtraGold, experienceFactor, masteryFactor } from '../events/boosts';
import type { Server } from '../frame/server';
import { neighboursOf } from '../lobby/neighbours';
import { applyLedger } from '../wallet/ledger';

/**
 * Points for a won and a lost match, and the level from which a hero counts as mastered.
 */
const MASTERY = {
  win: 42,
  loss: 18,
  masteredLevel: 3,
};

/**
 * The player has to be the paid account's own entry in the match, since its team decides between
 * victory and defeat.
 */
interface Played {
  match: MatchDetail;
  player: MatchPlayerStat;
}

/**
 * Grants gold up to the daily limit, daily bonuses and experience. Cards and buffs add no gold to matches on the
 * device.
 */
export function payMatch(server: Server, accountId: string, played: Played): MatchPayout {
  const { match, player } = played;
  const won = player.team === match.winner;
  const { base, winBonus } = PROGRESSION_CONFIG.matchReward;
  const { firstWinGold, firstWinJade, mvpJade, svpJade, mvpDailyLimit } = MATCH_BONUS_CONFIG;
  const earned = base + (won ? winBonus : 0);
  // Returns what the daily limit still allows, which can be less than was earned.
  let goldPaid = drawDailyGold({ server, accountId }, 'matchGold', earned);
  if (!match.onDevice) {
    goldPaid += drawExtraGold({ server, accountId }, earned);
    // Both extras are based on the earned gold, not on what the daily limit left of it. With 100
    // earned and 5 percent, the team bonus is 5 even if the limit is used up.
    goldPaid += Math.round((earned * teamGoldPctOf(server, played)) / 100);
  }
  applyLedger(server, { accountId, reason: `match:${match.matchId}`, grant: [gold(goldPaid)] });

  // Checks and claims within the same write to the book, and tells whether the prize was paid, so
  // that the payout lists only what was granted.
  const payDaily = (id: string, times: number, prizes: ReturnType<typeof gold>[]): boolean =>
    writeInBook({ server, accountId }, (book) => {
      const isLeft = book.timesClaimed(id, 'day') < times;
      if (isLeft) book.claim({ id, span: 'day', times, prizes });
      return isLeft;
    });
  const bestPlayerJade = won ? mvpJade : svpJade;
  // A defeat stops before payDaily and leaves the day's first win open.
  const firstWinTriggered = won && payDaily('first_win', 1, [gold(firstWinGold), jade(firstWinJade)]);
  // The best players of both teams qualify. Wins and defeats draw on the same daily count and
  // differ only in the jade.
  const mvpTriggered = player.mvp !== null && payDaily('best_player', mvpDailyLimit, [jade(bestPlayerJade)]);
  gainExperience(server, accountId, played);
  return {
    gold: goldPaid + (firstWinTriggered ? firstWinGold : 0),
    jade: (firstWinTriggered ? firstWinJade : 0) + (mvpTriggered ? bestPlayerJade : 0),
    firstWinTriggered,
    mvpTriggered,
  };
}

/** The closest friend on the same team counts. */
function teamGoldPctOf(server: Server, { match, player }: Played): number {
  const { bondBetween } = neighboursOf(server);
  // Players without a role, opponents and the player's own entry give 0. That entry also keeps the
  // list from being empty, for which Math.max would return -Infinity.
  const percentages = match.players.map(({ roleId, team }) =>
    roleId && player.roleId && roleId !== player.roleId && team === player.team
      ? intimacyLevelFor(bondBetween(player.roleId, roleId).intimacy).teamGoldPct
      : 0,
  );
  return Math.max(...percentages);
}

/** Only matches online count towards hero mastery. */
export function masteryOf(server: Server, accountId: string, { match, player }: Played): number {
  if (match.onDevice) return 0;
  return (player.team === match.winner ? MASTERY.win : MASTERY.loss) * masteryFactor({ server, accountId });
}

function gainExperience(server: Server, accountId: string, { match, player }: Played): void {
  const { db } = server;
  const { accountExp, levelExp } = PROGRESSION_CONFIG;
  const { base, winBonus, perMinute, botMult, maxPerMatch } = accountExp;
  const full = base + (player.team === match.winner ? winBonus : 0) + (perMinute * match.durationSec) / 60;
  let { level, exp } = db.get<{ level: number; exp: number }>(
    'SELECT level, exp FROM accounts WHERE id = ?',
    accountId,
  )!;
  // The limit per match applies after the reduction for bots but before the experience factor, so
  // a boost can exceed it.
  exp +=
    Math.min(maxPerMatch, Math.round(full * (match.ruleset === 'bot' ? botMult : 1))) *
    experienceFactor({ server, accountId });
  // Carries the rest over and may rise several levels at once. If the first two levels took 100
  // and 150, 270 experience at level 1 would lead to level 3 with 20 left. Past the end of the
  // table, Infinity stops the loop and experience just accumulates.
  for (; exp >= (levelExp[level - 1] ?? Infinity); level++) exp -= levelExp[level - 1]!;
  db.run('UPDATE accounts SET level = ?, exp = ? WHERE id = ?', level, exp, accountId);
}

/** The record of the role contains a summary of all its matches. */
export function sumUpMastery({ db }: Server, roleId: string): void {
  // Adds up all seats again instead of adjusting the old summary, so running it twice does no
  // harm. A hero's level is the number of thresholds reached, and 0 below the first.
  const heroes = db
    .all<{ heroId: string; masteryPoints: number }>(
      `SELECT hero_id AS heroId, SUM(mastery) AS masteryPoints FROM match_seats WHERE role_id = ? AND mastery > 0
       GROUP BY heroId ORDER BY masteryPoints DESC`,
      roleId,
    )
    .map((hero) => ({
      ...hero,
      level: MASTERY_LEVEL_POINTS.filter((needed) => hero.masteryPoints >= needed).length,
    }));
  const summary: MasterySummary = {
    topHeroes: heroes,
    totalPoints: heroes.reduce((sum, { masteryPoints }) => sum + masteryPoints, 0),
    masteredCount: heroes.filter(({ level }) => level >= MASTERY.masteredLevel).length,
  };
  db.run('UPDATE roles SET mastery_summary = ? WHERE id = ?', JSON.stringify(summary), roleId);
}
