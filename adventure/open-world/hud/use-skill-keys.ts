import { useStore } from 'zustand';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { tellSkillKeys } from '#adventure/world-scene/action-bar.tsx';

/** The returned function writes the skills in a text as the player casts them here. */
export function useSkillKeys(open: OpenWorld): (text: string) => string {
  const scheme = useStore(open.store, (screen) => screen.scheme);
  const { keybinds } = open.setup;
  const isTouch = open.view.touchHud !== null;
  return (text) => tellSkillKeys(text, { isTouch, scheme, keybinds });
}
