import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * Heroes are shown by their own name, regardless of the player. The result is the Chinese name, to be
 * translated when displayed.
 */
export function heroCallOf({ heroId, name }: Pick<InterpolatedUnit, 'heroId' | 'name'>): string {
  return (heroId && sharedHeroRegistry.get(heroId)?.name) || name;
}
