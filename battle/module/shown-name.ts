import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { translate } from '#shared/text/translate';

/** A player goes by the name that he typed, and everything else by its own in the shell's language. */
export function shownName(name: string | undefined, heroId = ''): string {
  const heroName = sharedHeroRegistry.get(heroId)?.name ?? heroId;
  if (!name || name === heroName) return translate(heroName);
  return heroId ? name : translate(name);
}
