import { createStore } from 'zustand';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { isLost } from '#app/account/client/lost-replies';
import { getSelectedRegionId } from '#app/account/region-choice';
import type { MatchResultRow } from '#app/battle/results/match-rows';
import { useLobby } from '#app/shell/lobby-model';
import type { MatchDetail, MatchReport, MatchReportReceipt } from '#shared/account-api/matches';
import { say } from '#ui/language/i18n';

export const RESULT_STAGES = ['splash', 'team_likes', 'personal', 'scorecard'] as const;
export type ResultStage = (typeof RESULT_STAGES)[number];

const DETAIL_RETRY_MS = 900;
const LOST_DETAIL_RETRY_MS = 5000;

export interface ResultState {
  stage: ResultStage;
  scoreSubTab: 'scoreboard' | 'data';
  detail: MatchDetail | undefined;
  /** Keyed by unit id, because player ids may only be known later. */
  likedIds: ReadonlySet<number>;
  praisedAll: boolean;
  /**
   * Unit id → case number of the report. "OK" if it has none, "LOCAL" if the report was not sent to a server.
   */
  reportedIds: ReadonlyMap<number, string>;
  reportTarget: MatchResultRow | null;
  reportCategory: MatchReport['category'];
  reportText: string;
  reportSubmitting: boolean;
  reportReceipt: MatchReportReceipt | null;
  reportErr: string | null;
}

const BLANK_REPORT = { reportCategory: 'afk', reportText: '', reportReceipt: null, reportErr: null } as const;

/** The state of a results screen, kept when the layout changes. */
export function createResultModel(matchId: string | undefined, stage: ResultStage) {
  const store = createStore<ResultState>(() => ({
    stage,
    scoreSubTab: 'scoreboard',
    detail: undefined,
    likedIds: new Set(),
    praisedAll: false,
    reportedIds: new Map(),
    reportTarget: null,
    reportSubmitting: false,
    ...BLANK_REPORT,
  }));
  const { getState, setState } = store;
  const sentLikes = new Set<number>();

  const like = (rows: readonly MatchResultRow[]) => {
    const { likedIds: given } = getState();
    const ids = rows.filter(({ isMe, unitId }) => !isMe && !given.has(unitId)).map(({ unitId }) => unitId);
    if (ids.length === 0) return;
    setState(({ likedIds }) => ({ likedIds: new Set([...likedIds, ...ids]) }));
  };

  const sendReport = ({ roleId }: MatchResultRow): Promise<MatchReportReceipt> | undefined => {
    if (!matchId || !roleId) return undefined;
    if (!apiClient.loggedIn) throw new Error(say('请先登录后再举报', 'Sign in to send a report'));
    const { reportCategory: category, reportText } = getState();
    const report = { targetRoleId: roleId, matchId, category, text: reportText.trim() || undefined };
    return apiClient.report(getSelectedRegionId(), report);
  };

  return {
    ...store,
    setStage: (next: ResultStage) => setState({ stage: next }),
    onLike: (row: MatchResultRow) => like([row]),
    onPraiseAll(teammates: readonly MatchResultRow[]): void {
      like(teammates);
      setState({ praisedAll: true });
    },

    /**
     * Sends each like once, as soon as the id of the player is known. Likes stay visible if sending fails.
     */
    sendLikes(rows: readonly MatchResultRow[], likedIds: ReadonlySet<number>): void {
      if (!matchId || !apiClient.loggedIn) return;
      for (const { unitId, likeTargetId, heroId } of rows) {
        if (!likedIds.has(unitId) || sentLikes.has(unitId) || likeTargetId === heroId) continue;
        sentLikes.add(unitId);
        apiClient.likePlayer(matchId, likeTargetId).catch(() => {});
      }
    },

    /**
     * Loads the details from the server, with two attempts, and with more while it can't be reached: the screen may
     * know from nobody else what the match has paid, and would announce the rewards for ever.
     */
    async loadDetail(closed: AbortSignal): Promise<void> {
      for (let attempt = 1; matchId && apiClient.loggedIn && !closed.aborted; attempt++) {
        try {
          const { match } = await apiClient.matchDetail(matchId);
          if (match) setState({ detail: match });
          // Whoever has opened the lobby on another device meanwhile isn't told here that he was paid.
          if (useLobby.getState().line === 'closed') void refreshAccountData();
          return;
        } catch (error) {
          if (attempt > 1 && !isLost(error)) return;
        }
        const pauseMs = attempt === 1 ? DETAIL_RETRY_MS : LOST_DETAIL_RETRY_MS;
        await new Promise((resolve) => setTimeout(resolve, pauseMs));
      }
    },

    setReportTarget: (reportTarget: MatchResultRow | null) => setState({ reportTarget, ...BLANK_REPORT }),
    async onSubmitReport(): Promise<void> {
      const { reportTarget } = getState();
      if (!reportTarget) return;
      setState({ reportSubmitting: true, reportErr: null });
      try {
        const receipt = await sendReport(reportTarget);
        const mark = receipt ? (receipt.caseNo ?? 'OK') : 'LOCAL';
        const reportedIds = new Map(getState().reportedIds).set(reportTarget.unitId, mark);
        setState({ reportReceipt: receipt ?? localReceipt(), reportedIds });
      } catch (error) {
        setState({ reportErr: error instanceof Error ? error.message : String(error) });
      }
      setState({ reportSubmitting: false });
    },
  };
}

function localReceipt(): MatchReportReceipt {
  const verdictSummary = say(
    '离线/人机对局已记录反馈；在线匹配/排位对局将直连天衡司秒级自动核查处置。',
    'Recorded locally. Online matches are auto-triaged by Tianheng Tribunal.',
  );
  return { caseNo: 'LOCAL-LOG', status: 'recorded', verdictSummary, autoResolved: true };
}
