import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { roleOfClass } from '#core/heroes/data/hero-classes';
import type { HeroData } from '#core/heroes/data/hero-data';
import type { RunePage } from '#core/model/runes';

/**
 * The ready-made page for the keystone of the hero's recommended build. If that page is meant for another
 * class, its inscriptions are replaced by those for the hero's own.
 */
export function recommendedRunePage({ role, recommendedBuild }: HeroData): RunePage | undefined {
  const preset = RUNE_PAGE_PRESETS.find(({ runePage }) => runePage.keystone === recommendedBuild?.keystone);
  if (!preset) return undefined;
  const ownClass = roleOfClass(role);
  const fitting = [preset, ...RUNE_PAGE_PRESETS].find(({ roles }) => roles.some((one) => one === ownClass));
  return { ...preset.runePage, inscriptions: (fitting ?? preset).runePage.inscriptions };
}
