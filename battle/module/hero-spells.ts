import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const DEFAULT_SPELLS: readonly string[] = ['s_ignite', 's_flash'];

/** The unit's own two summoner spells, else those of its hero, else everybody's. */
export function getUnitSpellIds(unit: InterpolatedUnit | undefined): readonly string[] {
  return unit?.spells ?? sharedHeroRegistry.get(unit?.heroId ?? '')?.defaultSpells ?? DEFAULT_SPELLS;
}
