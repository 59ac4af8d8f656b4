/*
 * Puts the battlefield's canvases at the bottom and, above them, one of three covers: loading, the
 * running battle or the result. State comes from the battle, lobby and viewport models, and a new
 * launch id rebuilds everything. The battlefield opens the battle after its canvases are mounted;
 * the session then appears in the battle's state, and the HUD and panels receive it as a prop.
 * Open panels are a collection in the model, so closing one changes the model and not local state.
 */
import { Suspense, useCallback, useEffect, useRef } from 'react';
import { type BattlePanel, useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import { TrainingPracticePanel } from '#app/battle/panels/training/training-practice-panel.tsx';
import { BATTLE_PANELS, HUDS, LoadingCover, ResultScreen } from '#app/battle/screen/battle-parts';
import { FailureNotice } from '#app/battle/screen/failure-notice.tsx';
import { AiTakeoverBanner, IdleWarning, PlayersLoading } from '#app/battle/screen/idle-banners.tsx';
import { openBattleOnPage } from '#app/battle/screen/open-battle';
import { TeamVote } from '#app/battle/screen/surrender-vote.tsx';
import { VoiceDock } from '#app/battle/screen/voice-dock.tsx';
import type { BattleSession } from '#app/battle/session/battle-session';
import { useLobby } from '#app/shell/lobby-model';
import { isDebugPageMode } from '#app/shell/page-address';
import { useViewport } from '#app/shell/viewport-model';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { lazyPart } from '#ui/layers/lazy-window.tsx';
import styles from './battle-screen.module.css';

/**
 * Its code is requested when it is first rendered, which happens in the debug page mode alone. The
 * `Suspense` around it has no fallback, so nothing is shown in its place while it loads.
 */
const BattleInspector = lazyPart(
  async () => (await import('#app/battle/inspector/battle-inspector.tsx')).BattleInspector,
);

interface BattleScreenProps {
  /** Pressed on the results. */
  onPlayAgain: () => void;
}

/** Shows the battlefield with the HUD and all panels. Every launch gets new canvases. */
export function BattleScreen({ onPlayAgain }: BattleScreenProps) {
  const launchId = useBattle((battle) => battle.launch?.id);
  // Compares with undefined, so an id that is falsy, such as 0, would still count as a launch.
  if (launchId === undefined) return null;
  // A changed key makes React discard the whole subtree. The battlefield depends on this: its
  // effect runs once per mount, so without the key a second launch would never be opened.
  return (
    <div key={launchId} className={styles.battle}>
      <Battlefield />
      <Covers onPlayAgain={onPlayAgain} />
    </div>
  );
}

function Battlefield() {
  const container = useRef<HTMLDivElement>(null);
  const scene = useRef<HTMLCanvasElement>(null);
  const overlay = useRef<HTMLCanvasElement>(null);
  // Zero health counts as fallen, but only until there is a winner, so the mark is gone once the
  // match is decided.
  const isFallen = useBattle(({ hud }) => Boolean(hud?.self && hud.self.hp <= 0 && !hud.winner));
  // A canvas without its graphics context is shown in white.
  const isBlind = useBattle(({ failure }) => failure?.kind === 'context_lost');
  // React fills the refs before it runs effects, which is why they can be asserted as present.
  // What the call returns becomes the cleanup for when the battlefield is unmounted.
  useEffect(
    () =>
      openBattleOnPage({ container: container.current!, scene: scene.current!, overlay: overlay.current! }),
    [],
  );
  return (
    <div ref={container} className={styles.field} data-blind={isBlind}>
      <canvas ref={scene} className={styles.scene} data-battle-canvas="true" data-fallen={isFallen} />
      <canvas ref={overlay} className={styles.overlay} />
    </div>
  );
}

/**
 * Decides which cover is up. A result wins over everything else, a failure included; otherwise the
 * failure notice is laid over the battle or the loading cover.
 */
function Covers({ onPlayAgain }: BattleScreenProps) {
  // Stays null until the battle is ready and has a first HUD snapshot, so the parts of a running
  // battle never mount before there is something to show.
  const session = useBattle((battle) => (battle.ready && battle.hud ? battle.session : null));
  const result = useBattle((battle) => battle.result);
  const failure = useBattle((battle) => battle.failure);
  const awaitsUnits = useLobby((lobby) => lobby.matchStart !== null);
  // This return has to stay below the hooks above, since React needs them to run in the same order
  // on each render.
  if (result) return <ResultScreen result={result} onPlayAgain={onPlayAgain} />;
  return (
    <>
      {session && !awaitsUnits ? <RunningBattle session={session} /> : <LoadingCover />}
      {failure && <FailureNotice failure={failure} />}
    </>
  );
}

function RunningBattle({ session }: { session: BattleSession }) {
  const controlMode = useViewport((viewport) => viewport.controlMode);
  const panels = useBattle((battle) => battle.panels);
  const { launch, transport } = session;
  // A spectator gets the observer's HUD whatever the control mode is.
  const Hud = HUDS[launch.spectate ? 'free' : controlMode];
  // The `instanceof` check also narrows the type for the training panel, which therefore appears
  // only where the battle runs through that transport. A spectator gets neither the voice dock,
  // the training panel nor the team vote.
  return (
    <>
      <Hud session={session} />
      {controlMode === 'pc' && !launch.spectate && <VoiceDock />}
      {launch.modeId === 'training' && !launch.spectate && transport instanceof WorkerBattleTransport && (
        <TrainingPracticePanel session={session} trainingTransport={transport} />
      )}
      {[...panels].map((panel) => (
        <OpenPanel key={panel} panel={panel} session={session} />
      ))}
      {isDebugPageMode && (
        <Suspense>
          <BattleInspector session={session} />
        </Suspense>
      )}
      {!launch.spectate && <TeamVote session={session} />}
      <PlayersLoading session={session} />
      <IdleWarning />
      <AiTakeoverBanner session={session} />
    </>
  );
}

function OpenPanel({ panel, session }: { panel: BattlePanel; session: BattleSession }) {
  // Keeps the same function between renders for as long as the panel's name stays the same.
  const close = useCallback(() => setBattlePanel(panel, false), [panel]);
  // The capital letter matters: JSX would take a lowercase name for an HTML tag.
  const View = BATTLE_PANELS[panel];
  return <View session={session} onClose={close} />;
}
