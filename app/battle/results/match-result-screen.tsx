/*
 * Joins what several stores know about a finished battle into the props of its results screen.
 * ConnectedResult reads the lobby, battle, viewport and confirmation stores, so that the screen
 * updates when one of these changes, and useResultView turns the props into one view. The stage in
 * this view selects the component that is shown, and the report dialog receives the same view
 * beside it.
 */
import type { ComponentType } from 'react';
import { setBalances, useDisplayRank } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { type BattleResult, useBattle } from '#app/battle/battle-model';
import { leaveBattle, watchReplay } from '#app/battle/launch/launch-battle';
import { useConfirmations } from '#app/battle/results/match-confirmation';
import { Personal } from '#app/battle/results/personal.tsx';
import { ReportDialog } from '#app/battle/results/report-dialog.tsx';
import type { ResultStage } from '#app/battle/results/result-model';
import { type MatchResultProps, type ResultView, useResultView } from '#app/battle/results/result-view';
import { Scorecard } from '#app/battle/results/scorecard.tsx';
import { Splash } from '#app/battle/results/splash.tsx';
import { TeamLikes } from '#app/battle/results/team-likes.tsx';
import { MatchSupplyButton } from '#app/economy/rewards/match-supply-button.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { useViewport } from '#app/shell/viewport-model';
import { isDesktopViewport } from '#client/viewport/device-kind';

/**
 * As a Record over ResultStage, this fails to compile if a stage is added without its component.
 */
const STAGES: Record<ResultStage, ComponentType<ResultView>> = {
  splash: Splash,
  team_likes: TeamLikes,
  personal: Personal,
  scorecard: Scorecard,
};

interface ConnectedResultProps extends Pick<MatchResultProps, 'onPlayAgain'> {
  result: BattleResult;
}

export function ConnectedResult({ result, onPlayAgain }: ConnectedResultProps) {
  // The lobby may still hold another match, so its summary is passed on only if the match ids
  // agree.
  const lastMatch = useLobby((lobby) => lobby.lastMatch);
  const recording = useBattle((battle) => battle.recordedReplay);
  const launch = useBattle((battle) => battle.launch);
  // Undefined without a launch. If it is truthy, a launch exists, which the access to launch.kind
  // below relies on.
  const isWatched = launch?.spectate;
  const controlMode = useViewport((viewport) => viewport.controlMode);
  // confirmMatch notes its progress under the seed of the match, so the screen follows the change
  // from 'pending' to a verdict. Results without a seed look up -1.
  const confirmation = useConfirmations((known) => known.get(result.deviceSeed ?? -1));
  const hasBonus =
    result.matchId !== undefined && apiClient.loggedIn && !isWatched && result.hud.modeId !== 'training';
  return (
    <MobileMatchResultScreen
      {...result}
      rank={useDisplayRank()}
      settlementSummary={lastMatch?.matchId === result.matchId ? lastMatch?.summary : undefined}
      confirmation={confirmation}
      isWatched={isWatched}
      teamNames={launch ?? {}}
      videoBonus={hasBonus && <MatchSupplyButton matchId={result.matchId} onBalancesUpdated={setBalances} />}
      hasRecordedReplay={recording !== null}
      highlightCount={recording?.highlights.length}
      effectiveControlMode={controlMode}
      onWatchReplay={watchReplay}
      onPlayAgain={isWatched && launch.kind === 'online' ? undefined : onPlayAgain}
      onReturnToLobby={() => leaveBattle()}
    />
  );
}

/** The results screen has four stages, each with a layout for touch screens and one for desktops. */
function MobileMatchResultScreen(props: MatchResultProps) {
  const { effectiveControlMode = 'pc' } = props;
  const isLarge = useViewport(({ width, height }) => isDesktopViewport(width, height));
  // Both conditions must hold: a large viewport with touch controls does not count as a desktop.
  const view = useResultView(props, effectiveControlMode === 'pc' && isLarge);
  // Each stage is a different component type, so React discards the local state of a stage when it
  // changes. The dialog stays mounted.
  const Stage = STAGES[view.stage];
  return (
    <>
      <Stage {...view} />
      <ReportDialog {...view} />
    </>
  );
}
