import { SPELL_INFO } from '#catalog/spell-texts';
import { iconUrl, skillIconThemeKey, spellIconKey } from '#ui/icons/icon-keys';
import { preloadPictures } from '#ui/pictures/preload-pictures';

/** The cards of the loading screen show them. */
export function readySpellIcons(): void {
  preloadPictures([...SPELL_INFO.keys()].map((id) => iconUrl('spells', spellIconKey(id))));
}

/** The battle's action bar shows them. */
export function readySkillIcons(heroId: string | undefined): void {
  const theme = skillIconThemeKey(heroId);
  preloadPictures(['P', 'Q', 'W', 'E', 'R'].map((slot) => iconUrl('skills', `${theme}_${slot}`)));
}
