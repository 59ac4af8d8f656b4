/*
 * What the skill cards and the tactics column need to know, gathered once by ConnectedSkillDetails
 * and passed down.
 */
import type { KeybindMap } from '#shared/input/keybinds';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

export interface Codex {
  heroId: string;
  self: SelfHeroHudDetail | null;
  modeId: string;
  localSpells: readonly string[];
  keybinds: KeybindMap;
  isMobile: boolean;
  /**
   * Without this callback, the cards offer no upgrade buttons.
   */
  onLevelUpSkill?: (slot: number) => void;
}
