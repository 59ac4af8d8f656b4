import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { formatComboNotation, nameOwnSkillKeys } from '#catalog/combo-notation';
import { skillKeyLabels } from '#shared/input/keybinds';
import { useI18n } from '#ui/language/use-i18n';

/**
 * Texts about heroes mention the default keys of their skills. The returned function replaces them by the
 * player's own keys, or by skill numbers on touch screens.
 */
export function useSkillGuide(): (text: string) => string {
  const { zh } = useI18n();
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  const keybinds = useSettings((settings) => settings.keybinds);
  return (text) =>
    isTouch ? formatComboNotation(text, zh) : nameOwnSkillKeys(text, skillKeyLabels(keybinds));
}
