import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * The displayed name of a hero is always the hero's own, not the player's. The result is Chinese and is
 * translated when it is displayed.
 */
export function heroDisplayName({ heroId, name }: Pick<InterpolatedUnit, 'heroId' | 'name'>): string {
  return (heroId && sharedHeroRegistry.get(heroId)?.name) || name;
}
