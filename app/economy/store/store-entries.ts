/*
 * Joins the static hero catalog, the server's lists and the player's possessions into the entries
 * that the store shows. The builders take the store state and compute a new list on every call,
 * keeping nothing in between. The filters for heroes and skins run a builder and then narrow its
 * result by role and search text. Entries therefore have to be built again when the state changes.
 * Where the server has given no data, catalog prices and shared defaults stand in.
 */
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import { type HeroRole, ROLE_NAMES_ZH, type UiHeroRecord } from '#catalog/heroes/hero-record';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { CatalogSkin, ShopProduct } from '#shared/account-api/store';
import {
  DEFAULT_HERO_OFFERS,
  HERO_FRAGMENT_COST,
  type Price,
  SKIN_RARITIES,
  type SkinRarity,
  skinRarityOf,
} from '#shared/economy/hero-offers';
import { isFoundBy } from '#shared/text/text-search';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import type { StoreState } from './store-state';

interface StoreEntry {
  id: string;
  offers: readonly Price[];
  fragmentCost: number;
  owned: boolean;
}

export interface HeroStoreEntry extends StoreEntry {
  meta: UiHeroRecord;
  isFreeStarter: boolean;
  isWeeklyFree: boolean;
}

export interface SkinStoreEntry extends StoreEntry {
  heroId: string;
  heroMeta: UiHeroRecord;
  nameZh: string;
  nameEn: string;
  tierZh: string;
  tierKey: SkinRarity;
  accent: string;
}

export type RoleFilter = 'all' | HeroRole;

export const ROLE_FILTERS: readonly { id: RoleFilter; zh: string; en: string }[] = [
  { id: 'all', zh: '全部', en: 'All' },
  ...(['Tank', 'Fighter', 'Assassin', 'Mage', 'Marksman', 'Support'] as const).map((id) => ({
    id,
    zh: ROLE_NAMES_ZH[id],
    en: id,
  })),
];

export function buildHeroStoreEntries({
  serverHeroes,
  ownedHeroIds,
  weeklyFree,
}: StoreState): HeroStoreEntry[] {
  return UI_HEROES.map((meta) => {
    const { id } = meta;
    const listed = serverHeroes.find((hero) => hero.id === id);
    // An empty list of offers marks a hero that everybody owns. A hero that the server does not
    // list gives undefined here, which is not 0, so it gets the default offers and is not taken
    // for a starter.
    const isFreeStarter = listed?.offers.length === 0;
    return {
      id,
      meta,
      offers: listed?.offers ?? DEFAULT_HERO_OFFERS,
      isFreeStarter,
      owned: isFreeStarter || ownedHeroIds.has(id),
      fragmentCost: listed?.fragmentCost ?? (isFreeStarter ? 0 : HERO_FRAGMENT_COST),
      isWeeklyFree: weeklyFree.has(id),
    };
  });
}

export function buildSkinStoreEntries({ serverSkins, ownedSkinIds }: StoreState): SkinStoreEntry[] {
  // The filter has to look at the server's own values, before describeSkin fills in a fragment
  // cost by rarity; afterwards a skin without any price could pass. While the server's list is
  // empty, the catalog's skins are used instead.
  const skins =
    serverSkins.length > 0
      ? serverSkins.filter(({ offers, fragmentCost = 0 }) => offers.length > 0 || fragmentCost > 0)
      : skinsOfTheCatalog();
  return skins.map((skin) => ({ ...describeSkin(skin), owned: ownedSkinIds.has(skin.id) }));
}

export function pickFeaturedSkin(skins: readonly SkinStoreEntry[]): SkinStoreEntry | undefined {
  const named = (id: string) => skins.find((skin) => skin.id === id);
  // Two fixed skins come first, then the first legendary one, then whatever leads the list. Only
  // an empty list gives undefined.
  return (
    named('chiyan_classic') ??
    named('shuangling_classic') ??
    skins.find(({ tierKey }) => tierKey === 'legendary') ??
    skins[0]
  );
}

export function filteredHeroes(state: StoreState): HeroStoreEntry[] {
  return buildHeroStoreEntries(state).filter(
    ({ meta }) =>
      hasRole(meta, state.role) &&
      isFoundBy(state.search, [meta.nameZh, meta.nameEn, meta.titleZh, meta.titleEn]),
  );
}

export function filteredSkins(state: StoreState): SkinStoreEntry[] {
  return buildSkinStoreEntries(state).filter(
    ({ nameZh, nameEn, heroMeta }) =>
      hasRole(heroMeta, state.role) &&
      isFoundBy(state.search, [nameZh, nameEn, heroMeta.nameZh, heroMeta.nameEn]),
  );
}

export function filteredProducts({ products, goods, priceFilter, search }: StoreState): ShopProduct[] {
  return products.filter(
    ({ id, name, desc, category, price }) =>
      category === goods &&
      (priceFilter === 'all' || price.currency === priceFilter) &&
      isFoundBy(search, [name, desc, translate(name), id]),
  );
}

/** Whether a product only lends heroes and skins that the player owns. Nobody can buy it then. */
export function lendsNothingNew(
  { grants }: ShopProduct,
  { ownedHeroIds, ownedSkinIds }: StoreState,
): boolean {
  // Owning the hero vagner makes the card hero_trial_vagner useless. One grant that is not such a
  // card, for example a currency, is enough for the product to count as new.
  const cards = new Set([
    ...[...ownedHeroIds].map((id) => `hero_trial_${id}`),
    ...[...ownedSkinIds].map((id) => `skin_trial_${id}`),
  ]);
  return grants.every((grant) => grant.type === 'item' && cards.has(grant.id));
}

/** The name used in messages. */
export function fullSkinName({ heroMeta, nameZh, nameEn }: SkinStoreEntry, dot = '·'): string {
  // The dot given by the caller only affects Chinese; the English name has a fixed separator.
  return say(heroMeta.nameZh + dot + nameZh, `${heroMeta.nameEn} · ${nameEn}`);
}

function skinsOfTheCatalog(): CatalogSkin[] {
  return UI_HEROES.flatMap(({ id: heroId, skins }) =>
    skins
      .filter(({ tier }) => tier !== 'classic')
      .map(({ id, priceCoupons }) => ({
        id,
        heroId,
        offers: [{ currency: 'coupon' as const, amount: priceCoupons }],
      })),
  );
}

/**
 * Looks the skin up in two tables, by hero and by id. A skin found in neither still gets an entry:
 * its id becomes the name, its tier starts from rare and its accent is that of the hero.
 */
function describeSkin({ id, heroId, offers, fragmentCost }: CatalogSkin): Omit<SkinStoreEntry, 'owned'> {
  const heroMeta = getUiHero(heroId);
  const data = HERO_DATA_TABLE.get(heroId)?.skins?.find((skin) => skin.id === id);
  const shown = heroMeta.skins.find((skin) => skin.id === id);
  const tierZh =
    data?.tier ??
    SKIN_RARITIES[shown?.tier === 'legendary' || shown?.tier === 'epic' ? shown.tier : 'rare'].tierZh;
  const tierKey = skinRarityOf(tierZh);
  // A fragment cost from the server wins even when it is 0, because only a missing one is replaced
  // by that of the rarity.
  return {
    id,
    heroId,
    heroMeta,
    offers,
    tierZh,
    tierKey,
    nameZh: data?.name ?? shown?.nameZh ?? id,
    nameEn: shown?.nameEn ?? data?.name ?? id,
    accent: data?.accentColor ?? shown?.accent ?? heroMeta.accentColor,
    fragmentCost: fragmentCost ?? SKIN_RARITIES[tierKey].fragmentCost,
  };
}

function hasRole(hero: UiHeroRecord, role: RoleFilter): boolean {
  return role === 'all' || hero.role === role;
}
