/*
 * Maps the names of screens, panels and overlays to the components that draw them. Most entries
 * wrap a dynamic import, while the gate, the HUD editor and the lost-line view are imported with
 * this module. Overlays do not depend on one name in the shell: each has a hook that works out
 * from the lobby, battle, viewport or connection state whether it is shown. `loadBattleScreen`
 * serves both the lazy `battle` entry and the preloading in `main.tsx`; on autostart its result
 * replaces that entry before the app is first rendered, so `SCREENS` has to stay mutable.
 */
import type { ComponentType } from 'react';
import { GateScreen } from '#app/account/gate/gate-screen.tsx';
import { useBattle } from '#app/battle/battle-model';
import { HudLayoutEditor } from '#app/battle/hud-editor/hud-editor-window';
import { useLeftMatch } from '#app/battle/launch/left-match';
import { useLineInUse } from '#app/boot/line-in-use';
import { LostLine } from '#app/boot/lost-line.tsx';
import type { PrepTab } from '#app/collection/prep/prep-model';
import { closeChatDrawer, useLobby } from '#app/shell/lobby-model';
import { lookAtDriver } from '#app/shell/picture-quality';
import {
  type AppPanel,
  type AppScreen,
  LOBBY_SCREENS,
  MATCH_SCREENS,
  type PanelProps,
  useShell,
} from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { startTerrainWorkers } from '#client/assets/run-terrain-job';
import { lazyPart, lazyWindow } from '#ui/layers/lazy-window.tsx';

/* All screens and windows of the app. Each entry names a component that is loaded when it is first shown. */

export const SCREENS: Record<AppScreen, ComponentType> = {
  // Nearly every visit begins here, so it comes with the page.
  gate: GateScreen,
  title: lazyPart(async () => (await import('#app/lobby/screen/connected-lobby.tsx')).ConnectedLobby),
  draft: lazyPart(async () => (await import('#app/lobby/match-flow/match-flow-modal.tsx')).MatchFlowModal),
  ranked_hall: lazyPart(async () => (await import('#app/lobby/ranked/ranked-hall.tsx')).RankedHall),
  party: lazyPart(async () => (await import('#app/lobby/party/connected-party.tsx')).ConnectedParty),
  online_draft: lazyPart(async () => (await import('#app/lobby/draft/connected-draft.tsx')).ConnectedDraft),
  battle: lazyPart(loadBattleScreen),
  stage_mode: lazyPart(
    async () => (await import('#app/adventure/connected-stage-mode.tsx')).ConnectedStageMode,
  ),
  open_world: lazyPart(
    async () => (await import('#app/adventure/connected-open-world.tsx')).ConnectedOpenWorld,
  ),
};

/** Entries are created with `lazyWindow`. */
export const PANELS: Record<AppPanel, ComponentType<PanelProps>> = {
  rooms: lazyWindow(async () => (await import('#app/lobby/rooms/online-rooms.tsx')).OnlineRooms),
  play_modes: lazyWindow(
    async () => (await import('#app/lobby/modes/play-mode-hub-modal.tsx')).ConnectedPlayModeHub,
  ),

  store: lazyWindow(async () => (await import('#app/menu/connected-window.tsx')).StorePanel),
  settings: lazyWindow(async () => (await import('#app/menu/connected-window.tsx')).SettingsPanel),
  hero_codex: prepWindow('heroes'),
  bag: prepWindow('bag'),
  sect: prepWindow('sect'),
  tasks: prepWindow('tasks'),
  runes: lazyWindow(
    async () =>
      (await import('#app/collection/inscriptions/workshop/workshop-modal.tsx')).InscriptionWorkshopModal,
  ),
  watch_center: lazyWindow(
    async () => (await import('#app/lobby/watch-centre/watch-center-modal.tsx')).WatchCenterModal,
  ),
  social: lazyWindow(async () => (await import('#app/social/social-and-mail-modal.tsx')).SocialAndMailModal),
  profile: lazyWindow(
    async () => (await import('#app/social/profile/personal-profile-modal.tsx')).ProfilePanel,
  ),
  tribunal: lazyWindow(async () => (await import('#app/social/tribunal/tribunal-modal.tsx')).TribunalModal),
  hud_editor: HudLayoutEditor,
  download: lazyWindow(async () => (await import('#app/release/download-client-modal.tsx')).DownloadPanel),
};

/**
 * `useIsShown` is a React hook, so it must be called while rendering, on every render and in the
 * same order as the other overlays' hooks.
 */
export interface Overlay {
  useIsShown(): boolean;
  View: ComponentType;
  /** Called if a part for which the player has asked can't be shown, so that he can ask again. */
  close?(): void;
}

/** Parts that are shown above any screen while `useIsShown` returns true. */
export const OVERLAYS: Record<string, Overlay> = {
  rejoinOffer: {
    // The lobby check is stored before it is combined with the store's answer. Called behind `&&`,
    // it would be skipped whenever the left side is false, and React needs the same hooks to run
    // on every render.
    useIsShown() {
      const isInLobby = useIsInLobby();
      // Putting off counts for one match only: with `putOffId` 7, match 7 stays hidden, but match
      // 8 is offered.
      return useLeftMatch(({ match, putOffId }) => match !== null && match.matchId !== putOffId) && isInLobby;
    },
    View: lazyPart(async () => (await import('#app/battle/launch/rejoin-offer.tsx')).RejoinOffer),
  },
  chat: {
    useIsShown() {
      const isInLobby = useIsInLobby();
      // Leaving the lobby screens hides the drawer without changing its open flag here.
      return useLobby((lobby) => lobby.chatDrawer.open) && isInLobby;
    },
    View: lazyPart(async () => (await import('#app/lobby/chat/social-chat-panel.tsx')).SocialChatPanel),
    close: closeChatDrawer,
  },
  lobbyBanners: {
    useIsShown() {
      const isBusy = useShell(({ screen }) => MATCH_SCREENS.includes(screen));
      const isOver = useBattle((battle) => battle.result !== null);
      const isAsked = useLobby((lobby) => lobby.invites.length + lobby.reservations.length > 0);
      const isSearching = useLobby((lobby) => lobby.queue !== null);
      // `putOffId` is not compared here, so a match whose offer was put off still counts for the
      // banners.
      const hasLeftMatch = useLeftMatch(({ match }) => match !== null);
      // On a match screen, the queue and a left match do not count, and invites or reservations
      // wait for the result. With one invite there, a null `result` gives false and any other
      // gives true; on other screens the invite is enough.
      return isBusy ? isOver && isAsked : isAsked || isSearching || hasLeftMatch;
    },
    View: lazyPart(async () => (await import('#app/lobby/queue/lobby-banners.tsx')).LobbyBanners),
  },
  joinQuestion: {
    useIsShown() {
      const isInLobby = useIsInLobby();
      return useLobby((lobby) => lobby.wantedPartyCode !== null) && isInLobby;
    },
    View: lazyPart(async () => (await import('#app/lobby/party/join-question.tsx')).JoinQuestion),
    // The code is both the question and its visibility, so clearing it hides the overlay, and the
    // next code that is set shows it again.
    close: () => useLobby.setState({ wantedPartyCode: null }),
  },
  readyCheck: {
    useIsShown: () => useLobby((lobby) => Boolean(lobby.readyCheck ?? lobby.localReadyCheck)),
    View: lazyPart(async () => (await import('#app/lobby/queue/ready-check-dialog.tsx')).ReadyCheckDialog),
  },
  lostLine: {
    // Every state other than `connected` shows the view, including any that is added later.
    useIsShown: () => useLineInUse() !== 'connected',
    // It could not be loaded any more once it is needed.
    View: LostLine,
  },
  landscapePrompt: {
    useIsShown: () => useViewport((viewport) => viewport.showsLandscapePrompt),
    View: lazyPart(async () => (await import('#app/boot/landscape-prompt.tsx')).LandscapePrompt),
  },
};

/**
 * The selector returns a boolean, so a component using this hook is rendered again when the answer
 * flips, not on each change of the shell.
 */
function useIsInLobby(): boolean {
  return useShell(({ screen }) => LOBBY_SCREENS.includes(screen));
}

/**
 * While the code of the battle is loading, the workers for the terrain are started and the graphics driver is
 * checked.
 */
export async function loadBattleScreen(): Promise<ComponentType> {
  // This function can run several times in a visit, on entering a draft as well as for the lazy
  // screen, so whatever it starts must bear being started again.
  startTerrainWorkers();
  // Icons are neither awaited nor required: if they fail, the battle still opens.
  readyIcons().catch(() => {});
  // Both must succeed before the screen is handed over. A failure of either rejects the whole
  // promise, which `preloadBattle` ignores because the battle tries again.
  const [{ ConnectedBattle }] = await Promise.all([
    import('#app/lobby/modes/connected-battle.tsx'),
    lookAtDriver(),
  ]);
  return ConnectedBattle;
}

/**
 * Being async, it turns a failed import or an error thrown by the call into a rejection, which the
 * `catch` in `loadBattleScreen` absorbs.
 */
async function readyIcons(): Promise<void> {
  (await import('#app/battle/loading/ready-icons')).readySpellIcons();
}

/**
 * Must stay a function declaration: `PANELS` calls it while the module is still being evaluated,
 * when a `const` down here would not be initialised yet.
 */
function prepWindow(tab: PrepTab): ComponentType<PanelProps> {
  return lazyWindow(async () => (await import('#app/boot/hero-prep-modal.tsx')).prepPanelOn(tab));
}
