import { RUNE_PAGE_PRESETS } from '#core/content/catalogs/rune-presets';
import type { HeroData } from '#core/heroes/data/hero-data';
import type { RunePage } from '#core/model/runes';

const PRESET_ROLES: ReadonlyMap<string, string> = new Map([
  ['坦克', 'Tank'],
  ['战士', 'Fighter'],
  ['刺客', 'Assassin'],
  ['法师', 'Mage'],
  ['射手', 'Marksman'],
  ['辅助', 'Support'],
]);

/**
 * The ready-made page for the keystone of the hero's recommended build. If that page is meant for another
 * class, its inscriptions are replaced by those for the hero's own.
 */
export function recommendedRunePage({ role, recommendedBuild }: HeroData): RunePage | undefined {
  const preset = RUNE_PAGE_PRESETS.find(({ runePage }) => runePage.keystone === recommendedBuild?.keystone);
  if (!preset) return undefined;
  const ownClass = PRESET_ROLES.get(role);
  const fitting = [preset, ...RUNE_PAGE_PRESETS].find(({ roles }) => roles.some((one) => one === ownClass));
  return { ...preset.runePage, inscriptions: (fitting ?? preset).runePage.inscriptions };
}
