import { lazyWindow } from '#ui/layers/lazy-window.tsx';

/** The editor as the battle and the lobby open it: fetched when it is first wanted. */
export const HudLayoutEditor = lazyWindow(
  async () => (await import('#app/battle/hud-editor/hud-layout-editor-modal.tsx')).HudLayoutEditorModal,
);
