/*
 * Turns the shop's filters and the hero's situation into the groups of items that the shop window
 * lists, and picks the item at which it opens. A search takes precedence over tab and tags, then
 * come the recommendations, and otherwise the wares are listed by tier. Ids from pins, starters,
 * builds and counters all pass through waresOf, which keeps only what can be bought directly.
 * findNextPurchase depends on the order and the ids of the groups that buildShopItemGroups
 * returns. The wares are sorted once on load, and no function keeps state between calls.
 */
import { isOfferFor, ownedIds, type Shopper } from '#app/battle/panels/shop/purchase-check';
import { SHELVES, SHOP_TIERS, type ShopTab, STARTERS } from '#app/battle/panels/shop/shop-tables';
import { chosenBuild } from '#app/collection/heroes/chosen-builds';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getItemDef, ITEM_ACTIVES, ITEM_CATALOG, ITEM_PASSIVES } from '#core/catalogs/item-catalog';
import { questItemFor } from '#core/content/items/purchase-rules';
import type { ItemDefinition } from '#core/model/items';
import { isFoundBy } from '#shared/text/text-search';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { bagOf } from '#shared/view/net-worth';

export interface ShopQuery {
  search: string;
  tab: ShopTab;
  /** Items must have all of these tags. */
  tags: readonly string[];
  pinnedId: string | undefined;
}

export interface ShopItemGroup {
  id: string;
  labelZh: string;
  labelEn: string;
  items: ItemDefinition[];
}

/** All items that can be bought, the cheapest first. */
const WARES = ITEM_CATALOG.filter((item) => !item.notDirectlyPurchasable).toSorted((a, b) => a.cost - b.cost);
/**
 * A build of six items gives three to the core group and three to the late one. With three or
 * fewer, the late group is empty and so left out.
 */
const CORE_ITEMS = 3;

export function buildShopItemGroups(
  { search, tab, tags, pinnedId }: ShopQuery,
  shopper: Shopper,
  counterIds: readonly string[],
): ShopItemGroup[] {
  // Spaces alone do not count as a search. Unlike the groups below, this one is returned even when
  // empty, so that its label can show a count of 0.
  if (search.trim()) {
    const items = WARES.filter((item) => isFoundBy(search, textsOf(item)));
    return [
      { id: 'search', labelZh: `搜索结果 (${items.length})`, labelEn: `Search (${items.length})`, items },
    ];
  }
  // As soon as a tag is chosen, the recommended tab falls through to the tiers below.
  if (tab === 'recommended' && tags.length === 0) {
    const { role, recommendedItems } = getUiHero(shopper.heroId);
    const starters = [questItemFor(shopper) ?? [], STARTERS[role]].flat();
    const chosen = chosenBuild(shopper.heroId)?.items;
    // Tests the length because an empty chosen build must also give way to the recommended items.
    const build = chosen?.length ? chosen : recommendedItems;
    const held = ownedIds(shopper);
    const isOffer = isOfferFor(shopper);
    // A counter item that the hero already holds stays listed, even if he may not own another.
    const counters = waresOf(counterIds).filter((item) => held.includes(item.id) || isOffer(item));
    return filledGroups([
      ['pinned', '已锁定预购目标', 'Pinned Target', waresOf(pinnedId ? [pinnedId] : [])],
      ['starter', '出门装与视野', 'Starters & Vision', waresOf(starters)],
      ['core', '核心出装', 'Core Build', waresOf(build.slice(0, CORE_ITEMS))],
      ['late', '后期神装', 'Late Game', waresOf(build.slice(CORE_ITEMS))],
      ['counters', '对阵克制推荐', 'Situational Counters', counters],
    ]);
  }
  const shown = WARES.filter((item) => standsOn(tab, item) && tags.every((tag) => item.tags.includes(tag)));
  return filledGroups(
    SHOP_TIERS.map(([id, zh, en, categories]) => [
      id,
      zh,
      en,
      shown.filter(({ category }) => categories.includes(category)),
    ]),
  );
}

/** Where the shop opens: at a first item, and later at what the build still lacks and the hero may own. */
export function findNextPurchase(
  groups: readonly ShopItemGroup[],
  ownedIds: readonly string[],
  isOffer: (item: ItemDefinition) => boolean,
): ItemDefinition | undefined {
  // Empty groups are dropped, so in the recommendations this is the pinned item if there is one,
  // and otherwise a starter.
  const first = groups[0]?.items.find(isOffer);
  // A trinket alone does not count as a first purchase.
  if (!ownedIds.some((id) => getItemDef(id)?.category !== 'trinket')) return first;
  const build = groups.filter(({ id }) => id === 'core' || id === 'late').flatMap(({ items }) => items);
  // Falls back to the first item when the build is complete, when nothing left of it is on offer,
  // and during a search, which has neither a core nor a late group.
  return build.find((item) => !ownedIds.includes(item.id) && isOffer(item)) ?? first;
}

function filledGroups(rows: [string, string, string, ItemDefinition[]][]): ShopItemGroup[] {
  return rows.flatMap(([id, labelZh, labelEn, items]) =>
    items.length > 0 ? { id, labelZh, labelEn, items } : [],
  );
}

/**
 * Keeps the order of the ids, which is the order of the build. Duplicates are removed because the
 * panel uses the item's id as the key within a group; ids that are not among the wares are
 * dropped.
 */
function waresOf(ids: readonly string[]): ItemDefinition[] {
  return [...new Set(ids)].flatMap((id) => WARES.find((item) => item.id === id) ?? []);
}

/**
 * One matching criterion of the shelf is enough, whereas chosen tags must all match. A stat of 0
 * does not count, and a tab without a shelf shows everything.
 */
function standsOn(tab: ShopTab, { id, stats, category, tags }: ItemDefinition): boolean {
  const shelf = SHELVES[tab];
  if (!shelf) return true;
  return Boolean(
    shelf.stats?.some((stat) => stats[stat]) ||
      shelf.categories?.includes(category) ||
      shelf.ids?.includes(id) ||
      (shelf.tag && tags.includes(shelf.tag)),
  );
}

function textsOf(item: ItemDefinition): (string | undefined)[] {
  const effects = [...passivesOf(item), ITEM_ACTIVES.get(item.active?.id ?? '')];
  return [
    ...[item.name, item.nameEn, item.id, item.tacticalDescZh, item.tacticalDescEn, ...item.tags],
    ...effects.flatMap((effect) =>
      effect ? [effect.nameZh, effect.nameEn, effect.descZh, effect.descEn] : [],
    ),
  ];
}

/**
 * Either list may be absent, and ids without an entry in ITEM_PASSIVES are skipped.
 */
export function passivesOf({ passives = [], uniquePassives = [] }: ItemDefinition) {
  return [...passives, ...uniquePassives].flatMap((id) => ITEM_PASSIVES.get(id) ?? []);
}

/**
 * For each strength of the enemy team, the cheapest finished item that counters it. Items that fit the hero's
 * type of damage are preferred; tanks and supports get no item whose price is mostly damage.
 */
export function chooseCounterItems(
  heroId: string,
  enemies: readonly Pick<InterpolatedUnit, 'heroId' | 'items'>[],
): string[] {
  const roles = enemies.map((enemy) => getUiHero(enemy.heroId).role);
  const theirTags = enemies.flatMap(({ items }) => bagOf(items)).flatMap(({ tags }) => tags);
  const casters = roles.filter((role) => role === 'Mage' || role === 'Support').length;
  const { role } = getUiHero(heroId);
  const school = role === 'Mage' ? 'ap' : role === 'Tank' || role === 'Support' ? 'hp' : 'ad';
  // Both resistances can be wanted at once. With five enemies, one caster asks for armor only (2
  // <= 5, but 3 < 5), two ask for both (4 <= 5 and 6 >= 5), and three ask for mr only (6 > 5).
  const answers = [
    (roles.includes('Support') || theirTags.includes('lifesteal')) && 'grievous',
    2 * casters <= roles.length && 'armor',
    3 * casters >= roles.length && 'mr',
    roles.includes('Tank') && school !== 'hp' && (school === 'ap' ? 'magic_pen' : 'armor_pen'),
  ];
  return answers.flatMap((answer) => {
    // Without enemies, both caster conditions would hold as 0 against 0, so the empty team is
    // excluded here.
    if (!answer || enemies.length === 0) return [];
    const fitting = WARES.filter(({ category, tags }) => category === 'legendary' && tags.includes(answer));
    const suits = ({ tags, stats }: ItemDefinition) =>
      tags.includes(school) && (school !== 'hp' || (!stats.ap && !stats.ad));
    // WARES is sorted by cost, so the first match is the cheapest. If no item suits the hero, the
    // cheapest one with the wanted tag is taken.
    return (fitting.find(suits) ?? fitting[0])?.id ?? [];
  });
}

export interface BuildTreeNode {
  /** Path from the root of the recipe, such as "root_0_1". */
  key: string;
  item: ItemDefinition;
  isOwned: boolean;
  parts: BuildTreeNode[];
}

/**
 * The root has depth 0, so a tree has at most four levels. This also bounds the recursion.
 */
const DEEPEST_PART = 3;

/**
 * An item's recipe. Each owned item counts for the first place where it is needed; the components of that
 * place are then irrelevant.
 */
export function markOwnedBuildTree(heldIds: readonly string[], root: ItemDefinition): BuildTreeNode {
  // A copy, because claimed ids are removed from it. With one copy of a component held and two
  // needed, only the first place is marked as owned. Places are visited depth first: an item
  // before its parts, and the whole of one part before the next.
  const unclaimed = [...heldIds];
  const visit = (item: ItemDefinition, key: string, depth: number): BuildTreeNode => {
    const isOwned = unclaimed.includes(item.id);
    if (isOwned) unclaimed.splice(unclaimed.indexOf(item.id), 1);
    const parts = isOwned || depth === DEEPEST_PART ? [] : item.from.flatMap((id) => getItemDef(id) ?? []);
    return {
      key,
      item,
      isOwned,
      parts: parts.map((part, index) => visit(part, `${key}_${index}`, depth + 1)),
    };
  };
  return visit(root, 'root', 0);
}
