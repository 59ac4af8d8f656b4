import { isBotName } from '#battle/host/bot-names';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { translate } from '#shared/text/translate';

/** Players are shown by their own name, bots by their hero's, as everything else in the app's language. */
export function shownName(name: string | undefined, heroId = ''): string {
  const heroName = sharedHeroRegistry.get(heroId)?.name ?? heroId;
  if (!name || name === heroName || isBotName(name)) return translate(heroName);
  return heroId ? name : translate(name);
}
