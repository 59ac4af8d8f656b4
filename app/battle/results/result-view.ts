import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import type { Confirmation } from '#app/battle/results/match-confirmation';
import { arrangeTeams, buildMatchResultRows, killScore } from '#app/battle/results/match-rows';
import { createResultModel, type ResultStage } from '#app/battle/results/result-model';
import { confirmationNote, rewardFigures } from '#app/battle/results/result-rewards';
import { END_REASONS, RESULT_WORDS, type ResultWord } from '#app/battle/results/result-words';
import type { LocalMatchPayout } from '#app/economy/local-match-payout';
import { type TeamNames, teamNamesOf } from '#app/shell/team-names';
import type { PlayTeam } from '#core/model/basics';
import type { MatchSettlementSummary } from '#shared/lobby/lobby-records';
import type { RankInfo } from '#shared/matchmaking/rank-record';
import type { HeroScore } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { useI18n } from '#ui/language/use-i18n';

export interface MatchResultProps {
  hud: HudSnapshot;
  winner: PlayTeam | null;
  reason?: string;
  rank: RankInfo | null;
  matchId?: string;
  scores?: readonly HeroScore[];
  settlementSummary?: MatchSettlementSummary;
  localMatchPayout?: LocalMatchPayout;
  /** Only for matches on this device whose player is signed in. */
  confirmation?: Confirmation;
  /** Offers a bonus for watching a video. */
  videoBonus?: ReactNode;
  /** Set for spectators, who have neither won nor lost and earn nothing. */
  isWatched?: boolean;
  /** The names that the teams of an exhibition have, if any. */
  teamNames?: Partial<TeamNames>;
  hasRecordedReplay?: boolean;
  highlightCount?: number;
  effectiveControlMode?: string;
  onWatchReplay: (openExporter: boolean) => void;
  /** Missing for those who watched a match of other players, which nobody can repeat. */
  onPlayAgain?: () => void;
  onReturnToLobby: () => void;
}

export type ResultView = ReturnType<typeof useResultView>;

/** Returns all data and actions for the four stages. */
export function useResultView(props: MatchResultProps, isDesktop: boolean) {
  const { hud, winner, scores, reason, matchId, settlementSummary, isWatched } = props;
  const { say } = useI18n();
  const [model] = useState(() => createResultModel(matchId, isWatched ? 'scorecard' : 'splash'));
  const state = useStore(model);
  const { likedIds } = state;
  // After an online match, the connection may be too bad to hear what it has paid.
  const isUnsettled = matchId !== undefined && !settlementSummary && !state.detail;
  const confirmation = isUnsettled ? 'pending' : props.confirmation;
  const detail = typeof confirmation === 'object' ? confirmation : state.detail;
  const teams = useMemo(() => {
    const rows = buildMatchResultRows({
      hud,
      winner,
      scores,
      settlement: settlementSummary?.players,
      detail: detail?.players,
    });
    return arrangeTeams(rows, hud.viewerTeam);
  }, [hud, winner, scores, settlementSummary, detail]);
  useEffect(() => {
    const screen = new AbortController();
    void model.loadDetail(screen.signal);
    return () => screen.abort();
  }, [model]);
  useEffect(() => model.sendLikes(teams.enrichedPlayers, likedIds), [model, teams, likedIds]);

  const isTrainingSettlement = hud.modeId === 'training';
  const nextAfterSplash: ResultStage =
    isTrainingSettlement || teams.teammates.length === 0 ? 'scorecard' : 'team_likes';
  // To a watcher the first row is somebody else's.
  const earner = isTrainingSettlement || isWatched ? undefined : teams.selfRow;
  const victory = winner === hud.viewerTeam;
  const rewards = rewardFigures(earner, victory, props.localMatchPayout ?? earner?.payout, confirmation);
  const reasonTexts = END_REASONS.get(reason);
  const layout = isDesktop ? 'desktop' : 'touch';
  const word = (name: ResultWord): string => say(...RESULT_WORDS[name][layout]);
  return {
    ...props,
    ...state,
    ...teams,
    ...rewards,
    earner,
    ...teamNamesOf(props.teamNames ?? {}, {
      blue: RESULT_WORDS.blue[layout],
      red: RESULT_WORDS.red[layout],
    }),
    ...killScore(hud, detail?.players ?? settlementSummary?.players),
    confirmationNote: earner && confirmationNote(confirmation),
    model,
    say,
    word,
    isDesktop,
    victory,
    isTrainingSettlement,
    nextAfterSplash,
    duration: formatMatchClock(
      Math.floor(settlementSummary?.durationSec ?? detail?.durationSec ?? hud.matchTimeSec),
    ),
    localizedReason: reasonTexts ? say(...reasonTexts) : reason,
  };
}
