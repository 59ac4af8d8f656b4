import { isBotName } from '#battle/host/bot-names';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { translate } from '#shared/text/translate';

/** The unit's own name, or else its hero's. In the app's language, unless a player typed it. */
export function shownName(name: string | undefined, heroId = ''): string {
  const heroName = sharedHeroRegistry.get(heroId)?.name ?? heroId;
  const shown = name || heroName;
  const isTyped = heroId !== '' && shown !== heroName && !isBotName(shown);
  return isTyped ? shown : translate(shown);
}
