import type {
  MatchDetail,
  MatchPlayerStat,
  MatchReport,
  MatchReportReceipt,
} from '#shared/account-api/matches';
import { economyDayStart } from '#shared/economy/economy-day';
import { QUICK_MATCHES_PER_DAY } from '#shared/matchmaking/ranked-config';
import { REPORT_CATEGORY_NAMES } from '#shared/social/feedback-labels';
import { type Language, refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { neighboursOf } from '../lobby/neighbours';
import { sendMail } from '../mail/mail';
import { pushToRole } from '../roles/presence';
import { findRole } from '../roles/roles';
import { readMatchDetail } from './history';

/* Likes and reports between the players of a match. */

const DESERTION = { minSec: 120, minShare: 1 / 3, idleSec: 600, creditLost: 5 };
const FULL_CREDIT = 100;

/** Matches that end earlier may not count as played. */
const SHORTEST_PLAY_SEC = 180;

export const VERDICTS = {
  auto: {
    zh: '对局记录证实该玩家长时间挂机或离场。',
    en: 'The match record confirms long idling or absence.',
  },
  rejected: {
    zh: '对局记录显示该玩家未达挂机违规线。',
    en: 'The match record shows no idling or absence worth a sanction.',
  },
  pending: {
    zh: '举报已存档；此类行为无法自动核查。',
    en: "The report is on file; it can't be checked automatically.",
  },
} satisfies Record<string, Record<Language, string>>;

export const PUNISHMENT = {
  zh: `扣除信誉分 ${DESERTION.creditLost}`,
  en: `${DESERTION.creditLost} credit points deducted`,
};

export function hasDeserted(
  { absentSec, damageTaken }: Pick<MatchPlayerStat, 'absentSec' | 'damageTaken'>,
  { durationSec, reason }: Pick<MatchDetail, 'durationSec' | 'reason'>,
): boolean {
  const { minSec, minShare, idleSec } = DESERTION;
  if (absentSec >= Math.max(minSec, durationSec * minShare)) return true;
  // Sooner or later, something hits everybody who leaves the base, also a healer who never strikes.
  if (durationSec >= idleSec && damageTaken === 0) return true;
  // Duels can be won before anybody has been absent for that long. A surrender may only have left no time to arrive.
  return reason !== 'surrender' && absentSec > durationSec / 2;
}

/**
 * A win because the opponents surrendered at the start gives no reward. Duels can end as early for other
 * reasons, but only some of them count per day between the same opponents.
 */
export function wasPlayed(server: Server, match: MatchDetail): boolean {
  if (match.durationSec >= SHORTEST_PLAY_SEC) return true;
  if (match.reason === 'surrender') return false;
  const idsOf = (hasWon: boolean) =>
    match.players.flatMap(({ roleId, team }) =>
      roleId && (team === match.winner) === hasWon ? findRole(server, roleId)!.accountId : [],
    );
  const losers = idsOf(false);
  return !idsOf(true).some((winner) =>
    losers.some((loser) => countShortMatches(server, winner, loser) >= QUICK_MATCHES_PER_DAY),
  );
}

/** Today's matches between the two that ended early and could have counted. */
function countShortMatches({ db, clock }: Server, accountId: string, opponentId: string): number {
  const sql = `SELECT COUNT(*) AS count FROM match_seats AS own JOIN match_seats AS other USING (match_id)
               JOIN matches ON matches.id = match_id
               WHERE own.account_id = ? AND other.account_id = ? AND own.won != other.won
                 AND own.created_at >= ? AND record ->> 'durationSec' < ?
                 AND record ->> 'reason' != 'surrender' AND record ->> 'modeId' != 'custom'`;
  const values = [accountId, opponentId, economyDayStart(clock.now()), SHORTEST_PLAY_SEC];
  return db.get<{ count: number }>(sql, ...values)!.count;
}

/**
 * Whether a win over a newcomer, of whom anybody can create more, gives rank points: quick ones do only as long as
 * they are among the day's first quick wins in the mode.
 */
export function isNewcomerWorthPoints(server: Server, match: MatchDetail, accountId: string): boolean {
  if (match.durationSec >= SHORTEST_PLAY_SEC) return true;
  const sql = `SELECT COUNT(*) AS count FROM match_seats JOIN matches ON matches.id = match_id
               WHERE account_id = ? AND won AND match_seats.created_at >= ?
                 AND record ->> 'modeId' = ? AND record ->> 'durationSec' < ? AND record ->> 'reason' != 'surrender'`;
  const values = [accountId, economyDayStart(server.clock.now()), match.modeId, SHORTEST_PLAY_SEC];
  return server.db.get<{ count: number }>(sql, ...values)!.count < QUICK_MATCHES_PER_DAY;
}

/** Players regain one point of their behaviour score for each match played to the end. */
export function restoreCredit({ db }: Server, roleId: string): void {
  db.run(
    'UPDATE roles SET credit_score = credit_score + 1 WHERE id = ? AND credit_score < ?',
    roleId,
    FULL_CREDIT,
  );
}

/** Liking the same player again has no effect. */
export function likePlayer(call: Call, matchId: string, targetId: string): void {
  const { server, accountId } = call;
  const { db } = server;
  const { me, target } = findFellow(call, matchId, ({ playerId }) => playerId === targetId);
  const isNew =
    db.run('INSERT OR IGNORE INTO match_likes VALUES (?, ?, ?)', matchId, accountId, targetId) > 0;
  if (!isNew || !target.roleId) return;
  db.run('UPDATE roles SET likes_received = likes_received + 1 WHERE id = ?', target.roleId);
  if (neighboursOf(server).isBlocked(me.roleId!, target.roleId)) return;
  pushToRole(server, target.roleId, { t: 'notice', code: 'player_liked', params: { name: me.playerName } });
}

/**
 * Leaving a match is verified immediately from its record, and punished once regardless of the number of
 * reports.
 */
export function fileReport(
  call: Call,
  { matchId, targetRoleId, category, text = '' }: MatchReport,
): MatchReportReceipt {
  const { server, accountId, language } = call;
  const { db, clock } = server;
  const { match, target } = findFellow(call, matchId, ({ roleId }) => roleId === targetRoleId);
  const earlier = db.all<{ account_id: string; status: string }>(
    'SELECT account_id, status FROM match_reports WHERE match_id = ? AND target_role_id = ?',
    ...[matchId, targetRoleId],
  );
  if (earlier.some((report) => report.account_id === accountId)) refuse('ALREADY_REPORTED');
  const isPunishable = match.modeId !== 'custom' && hasDeserted(target, match);
  const status = category !== 'afk' ? 'pending' : isPunishable ? 'auto' : 'rejected';
  const { id } = db.get<{ id: number }>(
    'INSERT INTO match_reports VALUES (NULL, ?, ?, ?, ?, ?, ?, ?) RETURNING id',
    ...[matchId, accountId, targetRoleId, category, text, status, clock.now()],
  )!;
  const caseNo = caseNumberOf(id);
  if (status === 'auto' && !earlier.some((report) => report.status === 'auto'))
    punishDeserter(server, targetRoleId, caseNo);
  return {
    caseNo,
    status,
    verdictSummary: VERDICTS[status][language],
    punishmentSummary: status === 'auto' ? PUNISHMENT[language] : undefined,
    autoResolved: status !== 'pending',
  };
}

export function caseNumberOf(reportId: number): string {
  return `TH-${String(reportId).padStart(6, '0')}`;
}

function punishDeserter(server: Server, roleId: string, caseNo: string): void {
  server.db.run(
    'UPDATE roles SET credit_score = MAX(0, credit_score - ?) WHERE id = ?',
    DESERTION.creditLost,
    roleId,
  );
  const [zh, en] = REPORT_CATEGORY_NAMES.afk;
  const params = { caseNo, category: { zh, en }, summary: VERDICTS.auto, punishment: PUNISHMENT };
  sendMail(server, roleId, { category: 'tribunal', topic: 'tribunal.verdict', params });
  pushToRole(server, roleId, {
    t: 'tribunal.verdict',
    caseNo,
    role: 'accused',
    category: 'afk',
    status: 'auto',
    summary: VERDICTS.auto.zh,
    punishment: PUNISHMENT.zh,
  });
}

/** Finds another player of a match in which the caller took part. */
function findFellow(call: Call, matchId: string, isMeant: (player: MatchPlayerStat) => boolean) {
  const match = readMatchDetail(call, matchId);
  const target = match.players.find(isMeant) ?? refuse('NOT_FOUND');
  const me = match.players.find(({ isMe }) => isMe) ?? refuse('FORBIDDEN');
  if (target === me) refuse('FORBIDDEN');
  return { match, me, target };
}
