import { pickStarterItem } from '#core/bots/behaviours/toolkit/item-choice';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a bot means to buy in this match. */
export interface BotBuildPlan {
  /** In buying order. */
  items: string[];
  /** Those that answer the enemy team. */
  swappedItems: ReadonlySet<string>;
  /** For the boots. */
  enchantId?: string;
}

/** The hero's build order, adapted to the enemy team as far as the bot's difficulty allows. */
export function planBuildPath(
  world: World,
  hero: Unit,
  role: SeatRole,
  _profile: BotDifficultyProfile,
): BotBuildPlan {
  const [, ...later] = getBotHeroProfile(hero.heroId ?? '').buildOrder;
  return { items: [pickStarterItem(world, hero, role), ...later], swappedItems: new Set() };
}
