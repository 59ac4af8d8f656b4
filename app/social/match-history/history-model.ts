/*
 * Holds the match history, fetches the details of a match when it is first expanded, and runs the
 * form for reporting a player. Matches and statistics load side by side, and one can fail without
 * the other. Details are kept by match and not requested again. The maps are replaced by copies
 * and not changed in place, because zustand's subscribers compare references.
 */
import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { getSelectedRegionId } from '#app/account/region-choice';
import { perform } from '#app/shell/server-actions';
import { failureText } from '#app/shell/shell-model';
import type {
  MatchDetail,
  MatchHistoryItem,
  MatchHistoryStats,
  MatchReport,
  MatchReportReceipt,
} from '#shared/account-api/matches';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const SHOWN_MATCHES = 20;

export interface ReportTarget {
  matchId: string;
  roleId: string;
  playerName: string;
  heroName: string;
}

interface HistoryState {
  /** Null until the matches have been loaded. */
  matchHistory: MatchHistoryItem[] | null;
  /**
   * Set only when a load fails with no matches held; the next successful load clears it.
   */
  error: string | null;
  matchStats: MatchHistoryStats | null;
  /**
   * A single id, so expanding one match collapses the other.
   */
  expandedMatchId: string | null;
  matchDetails: ReadonlyMap<string, MatchDetail>;
  reportTarget: ReportTarget | null;
  lastReportResult: MatchReportReceipt | null;
  /** Result of `reportKey` → case number. */
  reportedPlayers: ReadonlyMap<string, string>;
}

export const useHistory = create<HistoryState>(() => ({
  matchHistory: null,
  error: null,
  matchStats: null,
  expandedMatchId: null,
  matchDetails: new Map(),
  reportTarget: null,
  lastReportResult: null,
  reportedPlayers: new Map(),
}));

/**
 * The match is part of the key, so a player reported for one match can still be reported for
 * another: `m1` and `r2` give `m1:r2`.
 */
export const reportKey = ({ matchId, roleId }: ReportTarget) => `${matchId}:${roleId}`;

export async function loadHistory(): Promise<void> {
  // An empty list and not null, so that guests do not seem to be still loading.
  if (!apiClient.loggedIn) return useHistory.setState({ matchHistory: [] });
  // If matches are already held, a failed reload keeps them and sets no error. Missing statistics
  // become null.
  await Promise.all([
    apiClient.history(undefined, SHOWN_MATCHES).then(
      ({ items = [] }) => useHistory.setState({ matchHistory: items, error: null }),
      (error) =>
        useHistory.getState().matchHistory ||
        useHistory.setState({ error: failureText(error, say('战绩读取失败', 'Failed to load matches')) }),
    ),
    orNothing(
      apiClient.historyStats().then(({ stats = null }) => useHistory.setState({ matchStats: stats })),
    ),
  ]);
}

export async function toggleMatchDetail(matchId: string): Promise<void> {
  const { expandedMatchId, matchDetails } = useHistory.getState();
  useHistory.setState({ expandedMatchId: expandedMatchId === matchId ? null : matchId });
  // `expandedMatchId` is the value from before the toggle, so equality means that the match has
  // just been collapsed and needs no details.
  if (expandedMatchId === matchId || matchDetails.has(matchId) || !apiClient.loggedIn) return;
  const reply = await orNothing(apiClient.matchDetail(matchId));
  // Copies the map as it is after the request; the one read at the start could lack details that
  // another request has added since. A failure stores nothing, so expanding the match again asks
  // again.
  if (reply)
    useHistory.setState((now) => ({ matchDetails: new Map(now.matchDetails).set(matchId, reply.match) }));
  else showToast(say('无法获取该场战绩详情', 'Failed to load match detail'), { tone: 'cinnabar' });
}

/** Null closes the form. */
export function openReportForm(reportTarget: ReportTarget | null): void {
  // The receipt goes as well, or the form would open for the next player with the previous result.
  useHistory.setState({ reportTarget, lastReportResult: null });
}

/**
 * `target` must be the very object given to `openReportForm`, because the receipt is matched by
 * identity. With an equal copy, the player would be recorded as reported but the form would get no
 * result.
 */
export function submitPlayerReport(
  target: ReportTarget,
  category: MatchReport['category'],
  text: string,
): Promise<void> {
  const run = async (): Promise<TextPair> => {
    // Text consisting of blanks is sent as undefined.
    const report = {
      targetRoleId: target.roleId,
      matchId: target.matchId,
      category,
      text: text.trim() || undefined,
    };
    const receipt = await apiClient.report(getSelectedRegionId(), report);
    const { caseNo } = receipt;
    // The player is recorded as reported even if the form has moved on. Without a case number,
    // `OK` is stored, so the entry still has a value.
    useHistory.setState(({ reportTarget, reportedPlayers }) => ({
      // By now, the form may be open for another player.
      lastReportResult: reportTarget === target ? receipt : null,
      reportedPlayers: new Map(reportedPlayers).set(reportKey(target), caseNo ?? 'OK'),
    }));
    return [
      `天衡司已受理投诉${caseNo ? `（${caseNo}）` : ''}`,
      `Report submitted${caseNo ? ` (${caseNo})` : ''}`,
    ];
  };
  return perform({ marker: 'report', failure: ['举报失败', 'Report failed'], run });
}
