/*
 * Builds the list of conduct cases that a player may see and takes appeals against verdicts. A
 * case is not stored on its own: `readDocket` derives it from a row of `match_reports` and, if
 * there is one, the matching row of `appeals`. `fileAppeal` uses that same docket to decide
 * whether an appeal is allowed, then inserts it and returns the docket read afresh.
 */
import type { MatchReport } from '#shared/account-api/matches';
import type { TribunalAppeal, TribunalCase, TribunalDocket } from '#shared/account-api/support';
import { REPORT_CATEGORY_NAMES } from '#shared/social/feedback-labels';
import { type Language, refuse } from '../frame/refusal';
import { dateText } from '../frame/server';
import type { Call } from '../frame/subject';
import { caseNumberOf, PUNISHMENT, VERDICTS } from '../matches/conduct';
import { ownRole } from '../roles/roles';

/* Each case is a report about a match. Appeals are stored but not reviewed. */

export const APPEAL_TABLES = `
  CREATE TABLE appeals (
    case_id TEXT PRIMARY KEY, role_id TEXT NOT NULL, reason TEXT NOT NULL, created_at INTEGER NOT NULL,
    status TEXT NOT NULL DEFAULT 'pending', review_note TEXT NOT NULL DEFAULT ''
  );
`;

/**
 * Cases as reporter and as accused share this limit. `fileAppeal` looks in the same list, so a
 * case that has dropped out of the newest 50 can no longer be appealed.
 */
const SHOWN_CASES = 50;

const NOT_REVIEWED: Record<Language, string> = {
  zh: '本服务器无人复核，申诉已存档。',
  en: 'Nobody reviews appeals on this server. Yours is on file.',
};

/**
 * The key type is `unknown` so that a case without an appeal can be looked up with undefined. That
 * finds nothing, and the report's own status is shown, as it is for an appeal status not listed
 * here.
 */
const CASE_STATUS_BY_APPEAL: ReadonlyMap<unknown, string> = new Map([
  ['pending', 'appealed'],
  ['overturned', 'overturned'],
  ['auto_overturned', 'overturned'],
]);

interface ReportRow {
  id: number;
  /**
   * The account that wrote the report, not the accused.
   */
  account_id: string;
  category: MatchReport['category'];
  status: keyof typeof VERDICTS;
  created_at: number;
}

/** The accused only sees a verdict, once per match, never the author or text of a report. */
export function readDocket(call: Call, regionId: string): TribunalDocket {
  const { server, accountId, language } = call;
  const { roleId } = ownRole(call, regionId);
  const appeals = server.db.all<TribunalAppeal>(
    'SELECT case_id AS caseId, status, reason, review_note AS reviewNote FROM appeals WHERE role_id = ?',
    roleId,
  );
  // Joins two views: reports this account wrote, and those with status 'auto' against its role in
  // this region. Of the latter only the lowest id per match counts: if reports 7, 9 and 12 about
  // one match have that status, the accused sees case 7 alone. Reports still pending against the
  // player don't appear.
  const reports = server.db.all<ReportRow>(
    `SELECT * FROM match_reports WHERE account_id = ?
       OR id IN (SELECT MIN(id) FROM match_reports WHERE target_role_id = ? AND status = 'auto' GROUP BY match_id)
     ORDER BY id DESC LIMIT ?`,
    ...[accountId, roleId, SHOWN_CASES],
  );
  const cases = reports.map(({ id, account_id, category, status, created_at }): TribunalCase => {
    const caseId = String(id);
    const role = account_id === accountId ? 'reporter' : 'accused';
    // `caseId` is text in the appeals table while report ids are numbers, hence the comparison
    // with the converted id.
    const appeal = appeals.find((each) => each.caseId === caseId);
    // A pending appeal turns the shown status from 'auto' into 'appealed', while summary and
    // punishment still follow the report. Once an appeal exists, whatever became of it,
    // `canAppeal` stays false.
    return {
      caseId,
      role,
      caseNo: caseNumberOf(id),
      categoryLabel: REPORT_CATEGORY_NAMES[category][language === 'zh' ? 0 : 1],
      status: CASE_STATUS_BY_APPEAL.get(appeal?.status) ?? status,
      // A case is only decided if the record of the match proves it.
      confidence: status === 'pending' ? 0 : 100,
      createdAt: dateText(created_at),
      verdictSummary: VERDICTS[status][language],
      punishment: status === 'auto' ? { summaryZh: PUNISHMENT.zh } : undefined,
      canAppeal: role === 'accused' && !appeal,
    };
  });
  return {
    cases,
    appeals: appeals.map((appeal) => ({
      ...appeal,
      reviewNote: appeal.reviewNote || NOT_REVIEWED[language],
    })),
  };
}

export function fileAppeal(
  call: Call,
  { regionId, caseId, text }: Record<'regionId' | 'caseId' | 'text', string>,
): TribunalDocket {
  const { db, clock } = call.server;
  const { cases, appeals } = readDocket(call, regionId);
  // Must come before the next check: an appealed case has `canAppeal` false, so the player would
  // otherwise get the less exact refusal.
  if (appeals.some((appeal) => appeal.caseId === caseId)) refuse('APPEAL_ALREADY_EXISTS');
  // Covers unknown ids, cases of other players and cases where the caller is the reporter, since
  // none of them is in the docket with `canAppeal` true.
  if (!cases.some((each) => each.caseId === caseId && each.canAppeal)) refuse('APPEAL_NOT_ALLOWED');
  db.run(
    'INSERT INTO appeals (case_id, role_id, reason, created_at) VALUES (?, ?, ?, ?)',
    ...[caseId, ownRole(call, regionId).roleId, text, clock.now()],
  );
  // Read again, because the docket from before the insert would still offer the appeal.
  return readDocket(call, regionId);
}
