import { describe, expect, it } from 'vitest';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import type { CatalogHero } from '#core/heroes/data/hero-data';
import { deriveCatalogProfile } from '#core/heroes/guest-heroes/derived-profiles';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { BotHeroProfiles, getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { SKILL_KEYS } from '#core/model/basics';

describe.each([...DEFAULT_HERO_ROSTER_IDS, 'nobody'])('the profile of %s', (heroId) => {
  const profile = getBotHeroProfile(heroId);

  it('levels the skills in an order that the rules allow, up to the last rank', () => {
    const ranks = [0, 0, 0, 0];
    profile.skillOrder.forEach((key, index) => {
      const slot = SKILL_KEYS.indexOf(key);
      expect(canRankUpSkill(index + 1, slot, ranks[slot]!)).toBe(true);
      ranks[slot]!++;
    });
    expect(ranks).toEqual([5, 5, 5, 3]);
  });

  it('buys six different items that exist', () => {
    const { buildOrder, vsApBoots, vsApItem, vsAdBoots, vsAdItem, vsTankItem, vsCcItem } = profile;
    expect(new Set(buildOrder).size).toBe(6);
    const all = [...buildOrder, vsApBoots, vsApItem, vsAdBoots, vsAdItem, vsTankItem, vsCcItem];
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
    expect(BotHeroProfiles.get('toString')).toBeUndefined();
    const fallback = getBotHeroProfile('toString');
    expect(fallback).toMatchObject({ heroId: 'toString', primaryRole: 'jungle', archetype: 'fighter' });
    expect(getBotHeroProfile('toString')).not.toBe(fallback);
  });

  it.each<[string, Partial<CatalogHero>, object]>([
    ['a melee support', { role: '辅助', rangeType: 'melee' }, { isEngage: true, winConRole: 'engage' }],
    ['a ranged support', { role: '辅助', rangeType: 'ranged' }, { isEngage: false, winConRole: 'peel' }],
    ['a fighter of the jungle', { role: '战士', lanes: ['jungle', 'top'] }, { jungleRoute: 'fast3' }],
    ['a fighter of the top lane', { role: '战士', lanes: ['top'] }, { jungleRoute: 'full_clear' }],
    ['a caster', { damageProfile: 'ap' }, { vsTankItem: 'i_void', defaultSpells: ['s_flash', 's_ignite'] }],
  ])('are derived for %s', (_name, record, profile) => {
    const hero = {
      id: 'guest',
      role: '法师',
      lanes: ['mid'],
      rangeType: 'ranged',
      stats: { attackRange: 500 },
      skills: { Q: { range: 700 } },
      build: {
        spells: ['s_flash'],
        starter: ['a', 'b'],
        boots: ['c'],
        core: ['d', 'e'],
        situational: ['f', 'g'],
      },
      ...record,
    } as unknown as CatalogHero;
    expect(deriveCatalogProfile(hero)).toMatchObject({
      buildOrder: ['a', 'c', 'd', 'e', 'f'],
      preferredRange: 500,
      ...profile,
    });
  });
});
