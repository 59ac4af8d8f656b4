import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import { type StageArenaProps, StageArenaRunner } from '#adventure/stage-mode/arena/stage-arena-runner.tsx';
import { GiveUpDialog } from '#adventure/stage-mode/give-up-dialog.tsx';
import type { StageServices } from '#adventure/stage-mode/hub/hub-services';
import { abandonStageRun, settleStageRun } from '#adventure/stage-mode/hub/run-settlement';
import { startStageRun } from '#adventure/stage-mode/hub/run-start';
import { type RunOutcome, StageHub, type StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { HubScreen } from '#adventure/stage-mode/hub/views/hub-screen.tsx';
import { castKeyLabels } from '#adventure/world-scene/action-bar.tsx';
import { readKeyScheme } from '#adventure/world-scene/key-scheme';
import { Button } from '#ui/controls/button.tsx';
import { useSleep } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { Empty } from '#ui/surfaces/list.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './views/hub.module.css';

interface StageModeProps
  extends StageServices,
    Omit<StageArenaProps, 'launch' | 'skinId' | 'onFinish' | 'onAbort'> {
  /** The hero selected in the lobby. */
  heroId: string;
  /** The skin of that hero. */
  skinId?: string;
  /** If set, this stage is started immediately. */
  initialStageId?: string;
  /** A running trial then goes on: its result is kept until the player has signed in again. */
  isLoginOver?: boolean;
  onRetestInTraining?(heroId: string): void;
  onExit(): void;
}

/** The stage mode. Shows the choice of stages, the arena during a run, or an unconfirmed result. */
export function StageModeView(props: StageModeProps) {
  const {
    heroId,
    skinId,
    initialStageId,
    isLoginOver,
    onRetestInTraining,
    onExit,
    effectiveControlMode,
    settings,
    keybinds,
    hudLayoutStore,
    audio,
    device,
    onOpenSettings,
  } = props;
  const [hub] = useState(() => new StageHub(props, heroId));
  const launch = useStore(hub.store, (state) => state.launch);
  const pending = useStore(hub.store, (state) => state.pending);
  useEffect(() => {
    void hub.open();
    const stage = findStageById(initialStageId ?? '');
    if (stage) void startStageRun(hub, stage.isHeroTrial ? 'hero_trial' : 'campaign', stage);
  }, [hub, initialStageId]);
  useEffect(() => () => hub.dropStart(), [hub]);
  useEffect(() => {
    if (isLoginOver && !launch) onExit();
  }, [isLoginOver, launch, onExit]);
  useEffect(() => {
    // Stamina has returned while the player was away.
    const onReturn = () => {
      if (!document.hidden && !hub.state.launch) void hub.open();
    };
    document.addEventListener('visibilitychange', onReturn);
    return () => document.removeEventListener('visibilitychange', onReturn);
  }, [hub]);

  if (pending && launch) return <UnconfirmedSettlement {...{ hub, launch, pending, onExit }} />;
  if (!launch) {
    const isTouch = effectiveControlMode === 'mobile';
    const castKeys = isTouch ? undefined : castKeyLabels(readKeyScheme(device, 'stage'), keybinds);
    return <HubScreen {...{ hub, castKeys, onExit, onRetestInTraining }} />;
  }
  return (
    <StageArenaRunner
      {...{ launch, effectiveControlMode, settings, keybinds, hudLayoutStore, audio, device, onOpenSettings }}
      skinId={launch.heroId === resolveKnownHeroId(heroId) ? skinId : undefined}
      onFinish={(outcome) => void settleStageRun(hub, outcome)}
      onAbort={() => abandonStageRun(hub)}
    />
  );
}

interface UnconfirmedSettlementProps {
  hub: StageHub;
  launch: StageLaunch;
  pending: RunOutcome;
  onExit(): void;
}

/** The run is stored on the device, so the player can also leave and try again on the next visit. */
function UnconfirmedSettlement({ hub, launch, pending, onExit }: UnconfirmedSettlementProps) {
  const { say } = useI18n();
  const [isGivingUp, setGivingUp] = useState(false);
  const isSettling = useStore(hub.store, (state) => state.isSettling);
  // Without a line it follows the last blow at once, and two taps that meant the fight would give up a victory.
  const isAsleep = useSleep(true);
  const title = isSettling
    ? say('正在核对结算…', 'Confirming the result…')
    : say('未收到结算回执，已保留本次操作记录', 'No receipt came. Your run has been kept.');
  return (
    <Screen className={styles.unconfirmed} title={say('渡劫闯关', 'Trials')} onBack={onExit}>
      <Empty glyph="signal" title={title}>
        <div className={styles.buttons}>
          <Button variant="gold" disabled={isSettling} onClick={() => settleStageRun(hub, pending)}>
            {say('重试结算', 'Try again')}
          </Button>
          <Button disabled={isSettling || isAsleep} onClick={() => setGivingUp(true)}>
            {say('放弃重试', 'Give up')}
          </Button>
        </div>
      </Empty>
      {isGivingUp && (
        <GiveUpDialog
          launch={launch}
          title={say('放弃重试', 'Give up')}
          confirmLabel={say('放弃', 'Give up')}
          onConfirm={() => abandonStageRun(hub)}
          onCancel={() => setGivingUp(false)}
        />
      )}
    </Screen>
  );
}
