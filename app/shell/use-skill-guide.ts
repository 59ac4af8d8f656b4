import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { tellSkillKeys } from '#catalog/combo-notation';
import { skillKeyLabels } from '#shared/input/keybinds';
import { useI18n } from '#ui/language/use-i18n';

/** The returned function names the skills in a text as the player casts them in battle. */
export function useSkillGuide(): (text: string) => string {
  const { zh } = useI18n();
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  const keybinds = useSettings((settings) => settings.keybinds);
  const ownKeys = isTouch ? undefined : skillKeyLabels(keybinds);
  return (text) => tellSkillKeys(text, ownKeys, zh);
}
