/*
 * Derives the traits needed by the purchase rules from the hero's HUD details and summoner spells.
 */
import type { BuyerTraits } from '#core/content/items/purchase-rules';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** What the shop's rules ask about the player's hero. */
export function buyerOf(
  {
    heroId,
    hasSoldQuestItem = false,
    isSupport = false,
  }: Pick<SelfHeroHudDetail, 'heroId' | 'hasSoldQuestItem' | 'isSupport'>,
  spells: readonly string[],
): BuyerTraits {
  // An unregistered hero, or one without a stated resource, counts as a mana user, so `hasMana` is
  // true.
  const { resourceType = 'mana' } = sharedHeroRegistry.get(heroId) ?? {};
  const hasMana = resourceType === 'mana';
  return { hasSmite: spells.includes('s_smite'), hasMana, hasSoldQuestItem, isSupport };
}
