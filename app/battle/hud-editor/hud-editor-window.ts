import { lazyWindow } from '#ui/layers/lazy-window.tsx';

/** Used by the battle and the lobby. The code is loaded when the editor is first opened. */
export const HudLayoutEditor = lazyWindow(
  async () => (await import('#app/battle/hud-editor/hud-layout-editor-modal.tsx')).HudLayoutEditorModal,
);
