/*
 * Keeps one stored standing per role and decides what it means under the current season. Reading
 * never writes: a standing from an ended season is turned into a fresh one on the fly and only
 * stored by the next write. Before that write replaces the row, the ended season is rewarded from
 * it. Chests are paid through the ledger, whose keys stop a second payment whether they are opened
 * by hand or sent by mail.
 */
import { gold, jade } from '#shared/economy/reward-grants';
import { RANK_MILESTONES, type RankMilestone } from '#shared/matchmaking/rank-milestones';
import { RANKED_CONFIG, seasonIdAt, seasonNumber } from '#shared/matchmaking/ranked-config';
import { formatRankLabel } from '#shared/ranks/rank-labels';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { sendMail } from '../mail/mail';
import { findRole, ownRole } from '../roles/roles';
import { applyLedger, wasClaimed } from '../wallet/ledger';
import { ladderPoints, openSeason, rankRecordOf, type Standing } from './ladder';

export function currentSeasonId({ clock }: Server): string {
  return seasonIdAt(clock.now());
}

/**
 * A role that has never played gets a fresh season. One whose season is over gets a season opened
 * from its last standing.
 */
export function readStanding(server: Server, roleId: string): Standing {
  const last = lastPlayed(server, roleId);
  return last && !last.isOver ? last.standing : openSeason(last?.standing);
}

/**
 * If the server's clock was ahead, the role may have begun a season that has not come yet. That one counts for the
 * running and the next one, so that the rank is not lowered again between them, and no reward is sent twice.
 */
export function writeStanding(server: Server, roleId: string, standing: Standing): void {
  // Must come before the row is replaced, because the old season's result is stored nowhere else.
  rewardEndedSeason(server, roleId);
  const last = lastPlayed(server, roleId);
  const begun = last && !last.isOver ? last : undefined;
  const current = seasonNumber(currentSeasonId(server));
  // If the clock went back from s6 to s2, the stored season becomes min(6, 2 + 1) = 3. A season
  // that began normally keeps its number.
  const season = begun ? Math.min(seasonNumber(begun.seasonId), current + 1) : current;
  // Without points, a role in placement stays out of the region's ranking.
  const points = standing.placementLeft > 0 ? null : ladderPoints(standing);
  // The reward mark is carried over only within a season that has begun. A new season starts
  // unrewarded.
  server.db.run(
    'INSERT OR REPLACE INTO standings (role_id, season_id, points, record, rewarded) VALUES (?, ?, ?, ?, ?)',
    ...[roleId, `s${season}`, points, JSON.stringify(standing), Number(begun?.isRewarded ?? false)],
  );
}

/** When the player returns, the ended season's reward and the chests that were earned but not opened come by mail. */
export function rewardEndedSeason(server: Server, roleId: string): void {
  const last = lastPlayed(server, roleId);
  if (!last?.isOver) return;
  server.db.transaction(() => {
    // Also for seasons that an earlier release has rewarded, which left out the chests.
    mailUnopenedChests(server, roleId, last);
    if (last.isRewarded) return;
    // The mark is set before a reward is looked up, so a season that earned none is closed as
    // well.
    server.db.run('UPDATE standings SET rewarded = 1 WHERE role_id = ?', roleId);
    const rank = rankRecordOf(last.standing);
    // A rank without a tier gives an empty list and so no reward. A tier index of 2 gives the
    // first three tiers, and the last reward whose minimum is among them wins, so the rewards must
    // be listed from the lowest tier up.
    const reached = RANKED_CONFIG.tiers.slice(0, (rank.tierIndex ?? -1) + 1).map(({ id }) => id);
    const reward = RANKED_CONFIG.seasonRewards.findLast(({ minTier }) => reached.includes(minTier));
    if (!reward) return;
    const tier = { zh: formatRankLabel(rank), en: formatRankLabel(rank, { locale: 'en-US' }) };
    const season = { zh: last.seasonId.toUpperCase(), en: String(seasonNumber(last.seasonId)) };
    sendMail(server, roleId, {
      category: 'system',
      topic: 'season_reward',
      params: { season, tier },
      attachments: reward.rewards,
    });
  });
}

function mailUnopenedChests(
  server: Server,
  roleId: string,
  { seasonId, standing }: { seasonId: string; standing: Standing },
): void {
  const { accountId } = findRole(server, roleId)!;
  for (const { id, gamesRequired: games, labelZh, rewardSpiritStones, rewardJade } of RANK_MILESTONES) {
    // The key must name the ended season. By default it would be the current one, and the new
    // season's chest would count as opened.
    const once = { key: claimKey(server, id, seasonId), refusal: 'TASK_CLAIMED' } as const;
    if (standing.games < games || wasClaimed(server, accountId, once.key)) continue;
    // From now on, the chest counts as opened. What was in it is paid when the mail is claimed.
    applyLedger(server, { accountId, reason: `rank:${id}`, once });
    sendMail(server, roleId, {
      category: 'system',
      topic: 'rank.milestone',
      params: { games, rewardName: { zh: labelZh, en: 'Season Chest' } },
      attachments: [gold(rewardSpiritStones), jade(rewardJade)],
    });
  }
}

function lastPlayed(server: Server, roleId: string) {
  const row = server.db.get<{ season_id: string; record: string; rewarded: number }>(
    'SELECT season_id, record, rewarded FROM standings WHERE role_id = ?',
    roleId,
  );
  if (!row) return undefined;
  const standing: Standing = JSON.parse(row.record);
  // A season ahead of the clock isn't over, so its standing stays in use when the clock goes back.
  const isOver = seasonNumber(row.season_id) < seasonNumber(currentSeasonId(server));
  return { seasonId: row.season_id, isOver, standing, isRewarded: row.rewarded === 1 };
}

export function listMilestones(call: Call, regionId: string): RankMilestone[] {
  const { server, accountId } = call;
  // The games are those of the running season, since readStanding opens a new one when the last is
  // over.
  const { games } = readStanding(server, ownRole(call, regionId).roleId);
  return RANK_MILESTONES.map((milestone) => ({
    ...milestone,
    reached: games >= milestone.gamesRequired,
    claimed: wasClaimed(server, accountId, claimKey(server, milestone.id)),
  }));
}

export function claimMilestone(call: Call, regionId: string, id: string) {
  const { server, accountId } = call;
  const milestone = listMilestones(call, regionId).find((listed) => listed.id === id) ?? refuse('NOT_FOUND');
  // Whether the chest was already opened isn't checked here: the ledger refuses a key that is used
  // a second time.
  if (!milestone.reached) refuse('TASK_NOT_COMPLETE');
  return applyLedger(server, {
    accountId,
    reason: `rank:${id}`,
    once: { key: claimKey(server, id), refusal: 'TASK_CLAIMED' },
    grant: [gold(milestone.rewardSpiritStones), jade(milestone.rewardJade)],
  });
}

/**
 * The key names the season and the chest but not the role, and claims are looked up by account. An
 * account can therefore open a chest once per season, whichever of its roles earned it.
 */
function claimKey(server: Server, id: string, seasonId = currentSeasonId(server)): string {
  return `rank:${seasonId}:${id}`;
}
