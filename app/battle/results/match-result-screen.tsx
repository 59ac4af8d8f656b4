import type { ComponentType } from 'react';
import { useDisplayRank } from '#app/account/account-model';
import { type BattleResult, useBattle } from '#app/battle/battle-model';
import { leaveBattle, playAgain, watchReplay } from '#app/battle/launch/launch-battle';
import { Personal } from '#app/battle/results/personal.tsx';
import { ReportDialog } from '#app/battle/results/report-dialog.tsx';
import type { ResultStage } from '#app/battle/results/result-model';
import { type MatchResultProps, type ResultView, useResultView } from '#app/battle/results/result-view';
import { Scorecard } from '#app/battle/results/scorecard.tsx';
import { Splash } from '#app/battle/results/splash.tsx';
import { TeamLikes } from '#app/battle/results/team-likes.tsx';
import { useLobby } from '#app/lobby/lobby-model';
import { useViewport } from '#app/shell/viewport-model';
import { isDesktopViewport } from '#client/viewport/device-kind';

const STAGES: Record<ResultStage, ComponentType<ResultView>> = {
  splash: Splash,
  team_likes: TeamLikes,
  personal: Personal,
  scorecard: Scorecard,
};

export function ConnectedResult({ result }: { result: BattleResult }) {
  const lastMatch = useLobby((lobby) => lobby.lastMatch);
  const recording = useBattle((battle) => battle.recordedReplay);
  const isWatched = useBattle((battle) => battle.launch?.spectate);
  const controlMode = useViewport((viewport) => viewport.controlMode);
  return (
    <MobileMatchResultScreen
      {...result}
      rank={useDisplayRank()}
      settlementSummary={lastMatch?.matchId === result.matchId ? lastMatch?.summary : undefined}
      isWatched={isWatched}
      hasRecordedReplay={recording !== null}
      highlightCount={recording?.highlights.length}
      effectiveControlMode={controlMode}
      onWatchReplay={watchReplay}
      onPlayAgain={playAgain}
      onReturnToLobby={() => leaveBattle()}
    />
  );
}

/** Four stages, each in the dress of the touch layout or of the desktop's. */
function MobileMatchResultScreen(props: MatchResultProps) {
  const { effectiveControlMode = 'pc' } = props;
  const isLarge = useViewport(({ width, height }) => isDesktopViewport(width, height));
  const view = useResultView(props, effectiveControlMode === 'pc' && isLarge);
  const Stage = STAGES[view.stage];
  return (
    <>
      <Stage {...view} />
      <ReportDialog {...view} />
    </>
  );
}
