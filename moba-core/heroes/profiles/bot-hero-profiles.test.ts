/*
 * Checks the bot profiles against the game's own skill rules and item catalogue. The first group
 * runs for each hero of the default roster and for one extra id, so that the fallback profile has
 * to pass the same tests. The second pins some values and the handling of unknown ids.
 */
import { describe, expect, it } from 'vitest';
import { getItemDef } from '#core/catalogs/item-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { BotHeroProfiles, getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { SKILL_KEYS } from '#core/model/basics';

describe.each([...DEFAULT_HERO_ROSTER_IDS, 'nobody'])('the profile of %s', (heroId) => {
  const profile = getBotHeroProfile(heroId);

  it('levels the skills in an order that the rules allow, up to the last rank', () => {
    // One count per slot, in the order of SKILL_KEYS. The rule is given the count from before the
    // new rank, and levels start at 1, hence index + 1.
    const ranks = [0, 0, 0, 0];
    profile.skillOrder.forEach((key, index) => {
      const slot = SKILL_KEYS.indexOf(key);
      expect(canRankUpSkill(index + 1, slot, ranks[slot]!)).toBe(true);
      ranks[slot]!++;
    });
    // 5 + 5 + 5 + 3 makes 18 ranks, one for each level, so an order that is too short or too long
    // fails as well.
    expect(ranks).toEqual([5, 5, 5, 3]);
  });

  it('buys six different items that exist', () => {
    const { buildOrder, vsApBoots, vsApItem, vsAdBoots, vsAdItem, vsTankItem, vsCcItem } = profile;
    expect(new Set(buildOrder).size).toBe(6);
    const all = [...buildOrder, vsApBoots, vsApItem, vsAdBoots, vsAdItem, vsTankItem, vsCcItem];
    // Comparing the ids that were not found with an empty list makes a failure name them.
    expect(all.filter((itemId) => !getItemDef(itemId))).toEqual([]);
  });
});

describe('profiles', () => {
  it('take roles, spells and the plan from the hero, and differ where bots play otherwise', () => {
    expect(getBotHeroProfile('vespera')).toMatchObject({ primaryRole: 'mid', secondaryRole: 'mid' });
    expect(getBotHeroProfile('orik')).toMatchObject({
      primaryRole: 'support',
      secondaryRole: 'top',
      defaultSpells: ['s_flash', 's_exhaust'],
      buildOrder: ['i_sup1', 'i_boot_tabi', 'i_locket', 'i_sun', 'i_thorn', 'i_gargoyle'],
      isPeeler: true,
      canSplitPush: false,
    });
  });

  it('exist for unknown heroes only when asked for by `getBotHeroProfile`', () => {
    // Plain objects inherit a member called toString, so a lookup in one would find something; the
    // table must not.
    expect(BotHeroProfiles.get('toString')).toBeUndefined();
    const fallback = getBotHeroProfile('toString');
    expect(fallback).toMatchObject({ heroId: 'toString', primaryRole: 'jungle', archetype: 'fighter' });
    // Each call for an unknown id has to return an object of its own.
    expect(getBotHeroProfile('toString')).not.toBe(fallback);
  });
});
