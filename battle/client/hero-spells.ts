import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { DEFAULT_SPELLS } from '#core/model/spells';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The unit's own two summoner spells, else those of its hero, else everybody's. */
export function getUnitSpellIds(
  unit: Pick<InterpolatedUnit, 'heroId' | 'spells'> | undefined,
): readonly string[] {
  return unit?.spells ?? sharedHeroRegistry.get(unit?.heroId ?? '')?.defaultSpells ?? DEFAULT_SPELLS;
}
