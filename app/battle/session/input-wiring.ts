import { type BattlePanel, type BattleState, useBattle } from '#app/battle/battle-model';
import {
  closeTopPanel,
  holdScoreboard,
  setBattlePanel,
  toggleBattlePanel,
  toggleScoreboardPin,
  toggleStats,
} from '#app/battle/battle-panels';
import type { PcInputCallbacks } from '#app/battle/input/input-records';
import { applyCameraLock, applySettingsToBattle } from '#app/battle/session/apply-settings';
import { sendPlayerChat } from '#app/battle/session/battle-chat';
import type { BattleSession } from '#app/battle/session/battle-session';
import { isCommandingWaves } from '#app/battle/session/idle-watch';
import { addPing } from '#app/battle/session/recent-pings';
import { followVoice } from '#app/battle/session/voice-buttons';
import { useLobby } from '#app/shell/lobby-model';
import { useShell } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { praiseFor } from '#shared/chat/quick-chat';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** Connects keys to the panels and the playback of the battle. */
export function inputCallbacksOf(session: BattleSession): PcInputCallbacks {
  const { spectating, client } = session;
  const toggle = (panel: BattlePanel) => () => {
    if (!isCovered(useBattle.getState())) toggleBattlePanel(panel);
  };
  return {
    onEscapeModal: closeTopPanel,
    onPauseToggle: toggle('pause'),
    onToggleShop: toggle('shop'),
    onToggleSkillDetails: toggle('skill_details'),
    onToggleMinionDoctrine: toggle('doctrine'),
    onScoreboardChange: holdScoreboard,
    onCameraLockChange: (cameraLocked) => useBattle.setState({ cameraLocked }),
    onToggleStats: toggleStats,
    onAttackMoveChange: (attackMoveArmed) => useBattle.setState({ attackMoveArmed }),
    onChampionsOnlyChange: (championsOnlyActive) => useBattle.setState({ championsOnlyActive }),
    onPingWheelChange: (wheel) => useBattle.setState({ pingWheel: wheel && { ...wheel } }),
    onLocalPing: (pingType, x, y) => addPing(session, { pingType, x, y }),
    onOpenChat: (toAll) => useBattle.setState({ chatChannel: toAll ? 'all' : 'team' }),
    onHudHideToggle: () =>
      useBattle.setState(({ observer }) => ({
        observer: { ...observer, hudVisibility: observer.hudVisibility === 'hidden' ? 'full' : 'hidden' },
      })),
    onReplayTogglePause: () => spectating.togglePause(),
    onSpectateSeekDelta: (ms) => spectating.seekBy(ms),
    onSpectateJumpBookmark: (step) => spectating.jumpToMarker(step),
    onSpectateFogView: (view) => spectating.changeFogView(view),
    onSpectateToggleDirector: () => client.toggleDirector(),
    onSpectateCycleDirectorStyle: () => client.cycleDirectorStyle(),
    onSpectateToggleTab: (tab) =>
      useBattle.setState(({ observer }) => ({
        observer: {
          ...observer,
          activeTab: observer.showsPanel && observer.activeTab === tab ? 'team' : tab,
          showsPanel: true,
        },
      })),
  };
}

/** Some texts have twenty words. */
const BUFF_TEXT_MS = 5000;

/** While one of these is open, mouse and keyboard do not control the battle. */
const MODAL_PANELS: readonly BattlePanel[] = [
  'skill_details',
  'doctrine',
  'pause',
  'settings',
  'hud_editor',
  'exporter',
];

/**
 * Informs the input and the match about open panels and the control mode. Returns functions that stop this.
 */
export function followControls(session: BattleSession): (() => void)[] {
  const { client } = session;
  client.setCameraMode(session.cameraMode);
  client.mobileUiHandlers = {
    onOpenShop: () => setBattlePanel('shop', true),
    onToggleScoreboard: toggleScoreboardPin,
    onToggleQuickChat: () => toggleBattlePanel('quick_chat'),
    onQuickPraise: (heroName) => sendPlayerChat(session, 'team', praiseFor(heroName)),
    onExplainBuff: ({ nameZh, nameEn, descZh, descEn }) =>
      showToast([say(nameZh, nameEn), say(descZh, descEn)].filter(Boolean).join(' · '), { ms: BUFF_TEXT_MS }),
  };
  const tellInput = (): void => {
    const battle = useBattle.getState();
    const { panels } = battle;
    const modals = MODAL_PANELS.filter((panel) => panels.has(panel));
    const isCoveredByApp = useShell.getState().panel !== null;
    session.input.setEnabled(!isCovered(battle) && session.cameraMode !== 'mobile');
    session.input.setUiState({
      shopOpen: panels.has('shop'),
      skillDetailsOpen: panels.has('skill_details'),
      doctrineOpen: panels.has('doctrine'),
      menuOpen: modals.join() === 'pause' && !isCoveredByApp,
      modalOpen: modals.length > 0 || isCoveredByApp,
    });
  };
  let isConfiguring = false;
  // The match waits longer for a commander who arranges the waves before a bot takes over. The panel may also be
  // opened on the way to the base, or stay open when the hero leaves it.
  const tellCommander = (battle: BattleState): void => {
    if (isConfiguring === isCommandingWaves(battle)) return;
    isConfiguring = !isConfiguring;
    client.session.sendMinionDoctrine({ kind: 'config_session', open: isConfiguring });
  };
  const tellMatch = followPauses(session);
  tellInput();
  return [
    followVoice(session),
    useViewport.subscribe(() => {
      if (session.cameraMode === client.camera.getMode()) return;
      client.setCameraMode(session.cameraMode);
      // Only the desktop HUD has the button that would bring the sound back.
      if (session.cameraMode === 'mobile') useBattle.setState({ soundMuted: false });
      applySettingsToBattle(session);
      applyCameraLock(session);
      tellInput();
    }),
    useShell.subscribe((now, before) => now.panel !== before.panel && tellInput()),
    useBattle.subscribe((now, before) => {
      tellCommander(now);
      const isSame = now.panels === before.panels && now.failure === before.failure;
      if (isSame && isCovered(now) === isCovered(before)) return;
      tellInput();
      tellMatch(now);
    }),
    useLobby.subscribe(() => tellMatch(useBattle.getState())),
  ];
}

/** These cover the match or are opened to leave it for a while. */
const PAUSING_PANELS: readonly BattlePanel[] = ['pause', 'settings', 'hud_editor'];

function isCovered({ ready, failure, result }: BattleState): boolean {
  return !ready || failure !== null || result !== null;
}

/**
 * A match on this device or a broadcast is paused while its viewer has the menu open or cannot see the match, as
 * under a ready check. Afterwards it continues, unless the viewer had paused it before.
 */
function followPauses({ client, launch, spectating }: BattleSession): (now: BattleState) => void {
  const mustWait = ({ panels, failure }: BattleState) =>
    failure !== null ||
    // A film that is being made would show the pause.
    (useLobby.getState().readyCheck !== null && !panels.has('exporter')) ||
    PAUSING_PANELS.some((panel) => panels.has(panel));
  let waits = false;
  let wasPaused = false;
  return (now) => {
    client.soundtrack.isHeardInPauses = now.panels.has('settings');
    if (launch.kind === 'online' && !launch.spectate) return;
    if (waits === mustWait(now)) return;
    waits = !waits;
    if (waits) wasPaused = spectating.isPaused;
    spectating.setPlayback({ paused: waits || wasPaused });
  };
}
