import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { translate } from '#shared/text/translate';

/** Players are shown by their own name, everything else by its name in the app's language. */
export function shownName(name: string | undefined, heroId = ''): string {
  const heroName = sharedHeroRegistry.get(heroId)?.name ?? heroId;
  if (!name || name === heroName) return translate(heroName);
  return heroId ? name : translate(name);
}
