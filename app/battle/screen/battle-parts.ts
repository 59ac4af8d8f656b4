import type { ComponentType } from 'react';
import type { BattlePanel, BattleResult } from '#app/battle/battle-model';
import { PcScoreboard } from '#app/battle/hud/scoreboard/pc-scoreboard.tsx';
import { HudLayoutEditor } from '#app/battle/hud-editor/hud-editor-window';
import { MobileBattleTopTools } from '#app/battle/screen/mobile/mobile-battle-top-tools.tsx';
import { EmoteWheel, QuickChatDrawer } from '#app/battle/screen/mobile/quick-chat-drawer.tsx';
import type { BattleSession } from '#app/battle/session/battle-session';
import { BattleHud, ShopPanel } from '#app/plain-hud/battle-hud.tsx';
import { PlainLoading } from '#app/plain-screens/plain-loading.tsx';
import { PlainPause } from '#app/plain-screens/plain-pause.tsx';
import { PlainResult } from '#app/plain-screens/plain-result.tsx';
import type { CameraMode } from '#shared/view/hud-snapshot';

/* All that can lie over a battle. */

export interface BattlePartProps {
  session: BattleSession;
  onClose: () => void;
}

/** By the way in which the battle is played, or watched. */
export const HUDS: Record<CameraMode, ComponentType<{ session: BattleSession }>> = {
  pc: BattleHud,
  mobile: MobileBattleTopTools,
  free: BattleHud,
};

/** One that is large or seldom opened is made with `lazyWindow`. */
export const BATTLE_PANELS: Partial<Record<BattlePanel, ComponentType<BattlePartProps>>> = {
  shop: ShopPanel,
  scoreboard: PcScoreboard,
  pause: PlainPause,
  hud_editor: HudLayoutEditor,
  quick_chat: QuickChatDrawer,
  emote_wheel: EmoteWheel,
};

export const LoadingCover: ComponentType = PlainLoading;
export const ResultScreen: ComponentType<{ result: BattleResult }> = PlainResult;
