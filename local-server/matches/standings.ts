import { gold, jade } from '#shared/economy/reward-grants';
import { RANK_MILESTONES, type RankMilestone } from '#shared/matchmaking/rank-milestones';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { ownRole } from '../roles/roles';
import { applyLedger, wasClaimed } from '../wallet/ledger';
import { ladderPoints, openSeason, type Standing } from './ladder';

/** The last season that is known goes on until another is. */
export function currentSeasonId({ clock }: Server): string {
  const { seasons } = RANKED_CONFIG;
  return (seasons.findLast(({ startsAt }) => Date.parse(startsAt) <= clock.now()) ?? seasons[0]).id;
}

export function readStanding(server: Server, roleId: string): Standing {
  const sql = 'SELECT season_id, record FROM standings WHERE role_id = ?';
  const row = server.db.get<{ season_id: string; record: string }>(sql, roleId);
  const last: Standing | undefined = row && JSON.parse(row.record);
  return last && row?.season_id === currentSeasonId(server) ? last : openSeason(last);
}

export function writeStanding(server: Server, roleId: string, standing: Standing): void {
  const points = standing.placementLeft > 0 ? null : ladderPoints(standing);
  const sql = 'INSERT OR REPLACE INTO standings VALUES (?, ?, ?, ?)';
  server.db.run(sql, roleId, currentSeasonId(server), points, JSON.stringify(standing));
}

export function listMilestones(call: Call, regionId: string): RankMilestone[] {
  const { server, accountId } = call;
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
  if (!milestone.reached) refuse('TASK_NOT_COMPLETE');
  return applyLedger(server, {
    accountId,
    reason: `rank:${id}`,
    once: { key: claimKey(server, id), refusal: 'TASK_CLAIMED' },
    grant: [gold(milestone.rewardSpiritStones), jade(milestone.rewardJade)],
  });
}

function claimKey(server: Server, id: string): string {
  return `rank:${currentSeasonId(server)}:${id}`;
}
