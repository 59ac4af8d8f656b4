import { SPELL_INFO } from '#catalog/spell-texts';
import { iconUrl, skillIconThemeKey, spellIconKey } from '#ui/icons/icon-keys';
import { preloadPictures } from '#ui/pictures/preload-pictures';

/** Loads the icons shown on the loading screen. */
export function readySpellIcons(): void {
  preloadPictures([...SPELL_INFO.keys()].map((id) => iconUrl('spells', spellIconKey(id))));
}

/** Loads the icons shown in the action bar. */
export function readySkillIcons(heroId: string | undefined): void {
  const theme = skillIconThemeKey(heroId);
  preloadPictures(['P', 'Q', 'W', 'E', 'R'].map((slot) => iconUrl('skills', `${theme}_${slot}`)));
}
