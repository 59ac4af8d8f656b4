/*
 * Maps the names used in the battle's state to the components that show them, so the battle screen
 * can look up a HUD or panel without knowing which one it draws. Both tables are typed as full
 * records: a new camera mode or panel name without an entry fails the type check. Entries within a
 * table share the same props and can be swapped freely. The imports inside `lazyWindow` have to
 * stay dynamic, since a static import of the same module would pull its code in at the start.
 */
import type { ComponentType } from 'react';
import type { BattlePanel } from '#app/battle/battle-model';
import { PcBattleHud } from '#app/battle/hud/pc-battle-hud.tsx';
import { PcScoreboard } from '#app/battle/hud/scoreboard/pc-scoreboard.tsx';
import { HudLayoutEditor } from '#app/battle/hud-editor/hud-editor-window';
import { BattleLoading } from '#app/battle/loading/battle-loading.tsx';
import { ObserverHud } from '#app/battle/observer/observer-hud.tsx';
import { ConnectedPause } from '#app/battle/panels/pause-menu.tsx';
import { PcShopPanel } from '#app/battle/panels/shop/pc-shop-panel.tsx';
import { ConnectedResult } from '#app/battle/results/match-result-screen.tsx';
import { MobileBattleTopTools } from '#app/battle/screen/mobile/mobile-battle-top-tools.tsx';
import { EmoteWheel, QuickChatDrawer } from '#app/battle/screen/mobile/quick-chat-drawer.tsx';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import type { BattleSession } from '#app/battle/session/battle-session';
import type { CameraMode } from '#shared/view/hud-snapshot';
import { lazyWindow } from '#ui/layers/lazy-window.tsx';

/* All components that are shown above a battle. */

/** The HUD for each way to play or watch a battle. */
export const HUDS: Record<CameraMode, ComponentType<{ session: BattleSession }>> = {
  pc: PcBattleHud,
  mobile: MobileBattleTopTools,
  free: ObserverHud,
};

/** Large or rarely used panels are created with `lazyWindow`. */
export const BATTLE_PANELS: Record<BattlePanel, ComponentType<BattlePartProps>> = {
  shop: PcShopPanel,
  doctrine: lazyWindow(
    async () => (await import('#app/battle/panels/doctrine/minion-doctrine-panel.tsx')).MinionDoctrinePanel,
  ),
  scoreboard: PcScoreboard,
  pause: ConnectedPause,
  skill_details: lazyWindow(
    async () =>
      (await import('#app/battle/panels/skill-details/skill-details-modal.tsx')).ConnectedSkillDetails,
  ),
  settings: lazyWindow<BattlePartProps>(
    async () => (await import('#app/battle/panels/battle-settings.tsx')).BattleSettingsPanel,
  ),
  hud_editor: HudLayoutEditor,
  quick_chat: QuickChatDrawer,
  emote_wheel: EmoteWheel,
  exporter: lazyWindow(
    async () => (await import('#app/battle/studio/highlight-export-panel.tsx')).HighlightExportPanel,
  ),
};

/**
 * Typed without props, so the cover has to find what it shows by itself.
 */
export const LoadingCover: ComponentType = BattleLoading;
/**
 * Has no annotation, so callers are checked against the component's own props.
 */
export const ResultScreen = ConnectedResult;
