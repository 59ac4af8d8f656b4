/*
 * Shows the menu's settings window during a battle, and on request closes it and opens the HUD
 * layout editor instead.
 */
import { setBattlePanel } from '#app/battle/battle-panels';
import { ConnectedWindow } from '#app/menu/connected-window.tsx';

export function BattleSettingsPanel({ onClose }: { onClose: () => void }) {
  const editLayout = () => {
    onClose();
    setBattlePanel('hud_editor', true);
  };
  return (
    <ConnectedWindow inBattle initialTab="settings" onOpenHudLayoutEditor={editLayout} onClose={onClose} />
  );
}
