import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** A hero goes by his own name, whoever plays him. It is the Chinese one, for a pen or `translate` to say. */
export function heroCallOf({ heroId, name }: Pick<InterpolatedUnit, 'heroId' | 'name'>): string {
  return (heroId && sharedHeroRegistry.get(heroId)?.name) || name;
}
