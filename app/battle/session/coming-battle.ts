import { useSettings } from '#app/settings/settings-model';
import { useLobby } from '#app/shell/lobby-model';
import { affordableQuality } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import { useShell } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { resolveModeQuality } from '#client/game-client/game-client-options';
import type { QualityName } from '#client/render/quality-presets';

/** The battle for which the player is choosing a hero, or to which he returns, as far as downloads in advance depend on it. */
export function comingBattle(returnsTo?: BattleLaunchConfig): { modeId: string; quality: QualityName } {
  const { onlineDraft, localMatch } = useLobby.getState();
  const isOnline = useShell.getState().screen === 'online_draft';
  const { modeId } = returnsTo ?? (isOnline ? onlineDraft : localMatch) ?? useSelections.getState();
  const wanted = affordableQuality(useSettings.getState().settings.quality);
  return { modeId, quality: resolveModeQuality(wanted, modeId, useViewport.getState().controlMode) };
}
