import { useStore } from 'zustand';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { castKeyLabels } from '#adventure/world-scene/action-bar.tsx';
import { tellSkillKeys } from '#catalog/combo-notation';
import { isChinese } from '#ui/language/i18n';

/** The returned function writes the skills in a text as the player casts them here. */
export function useSkillKeys(open: OpenWorld): (text: string) => string {
  const scheme = useStore(open.store, (screen) => screen.scheme);
  const { keybinds } = open.setup;
  const ownKeys = open.view.touchHud ? undefined : castKeyLabels(scheme, keybinds);
  return (text) => tellSkillKeys(text, ownKeys, isChinese());
}
