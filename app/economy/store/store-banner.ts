/*
 * Works out the one offer that a banner puts forward for a chosen rail. buildStoreBanner builds
 * the hero entries from the state, picks a candidate and hands it to a builder for skins, heroes,
 * packs or fragments. The basic hero builder gives only the common fields, and its callers add the
 * badge and the detail. Texts are made in the language of the moment, so a banner has to be built
 * again after the language changes.
 */
import { formatRewards } from '#app/economy/currency-labels';
import { FRAGMENT_ITEM_IDS } from '#shared/economy/hero-offers';
import { translate } from '#shared/text/translate';
import { isChinese, say } from '#ui/language/i18n';
import {
  buildHeroStoreEntries,
  buildSkinStoreEntries,
  type HeroStoreEntry,
  pickFeaturedSkin,
  type SkinStoreEntry,
} from './store-entries';
import { type StorePlace, type StoreRail, type StoreState, toGoods } from './store-state';

/** Something that the player can get now, in the player's language. */
export interface StoreBanner {
  /** The hero whose picture fills the page. */
  heroId: string;
  badge: string;
  subtitle: string;
  title: string;
  detail: string;
  /** Label of the button that opens `step`. */
  call: string;
  step: Partial<StorePlace>;
  skin?: SkinStoreEntry;
}

/** Skins with such a name are not shown on the banner. */
const GRIM_NAME = /炼狱|魔猿|噬魂|幽冥/;
const PACK_HERO_ID = 'lyra';

/** Returns nothing if there is nothing of the kind that this player could get. */
export function buildStoreBanner(rail: StoreRail, state: StoreState): StoreBanner | undefined {
  const heroes = buildHeroStoreEntries(state);
  const missing = heroes.filter(({ owned }) => !owned);
  // Only a weekly free hero that the player lacks counts, so the free rail gives nothing to a
  // player who owns them all.
  const free = missing.find(({ isWeeklyFree }) => isWeeklyFree);
  switch (rail) {
    // The fallbacks run from a featured skin to a missing hero other than the weekly free one,
    // then to that free hero, and last to the first hero of the catalog, owned or not. If the free
    // hero is the only one missing, it is put up for sale here.
    case 'hot':
      return (
        bannerOfSkin(state) ??
        bannerOfHeroForSale(missing.find((hero) => hero !== free) ?? free ?? heroes[0]!)
      );
    case 'free':
      return (
        free && {
          ...bannerOfHero(free),
          badge: say('本周限免', 'FREE THIS WEEK'),
          detail: say('本周无需拥有即可上阵，限免名单每周更换。', 'Yours to play this week, at no cost.'),
        }
      );
    case 'packs':
      return bannerOfPack(state);
    // The last match in catalog order is taken, while the hot rail looks for a missing hero from
    // the front, so the two rails tend to show different heroes.
    case 'fragments':
      return bannerOfFragments(
        missing.findLast(({ fragmentCost }) => fragmentCost > 0),
        state,
      );
  }
}

function bannerOfSkin(state: StoreState): StoreBanner | undefined {
  const skin = pickFeaturedSkin(buildSkinStoreEntries(state));
  if (!skin) return undefined;
  const { heroId, heroMeta, nameZh, nameEn } = skin;
  const heroName = say(heroMeta.nameZh, heroMeta.nameEn);
  return {
    skin,
    heroId,
    badge: say('九州典藏', 'FEATURED'),
    subtitle: say(heroMeta.titleZh, heroMeta.titleEn),
    title: GRIM_NAME.test(nameZh) ? heroName : say(nameZh, nameEn),
    detail: say('装扮心仪的仙将，浏览全部英雄造型与皮肤典藏。', 'A new look for your hero.'),
    call: say('前往仙宝库', 'See the skins'),
    step: toGoods('skin', heroName),
  };
}

function bannerOfHero({ id, meta }: HeroStoreEntry) {
  const title = say(meta.nameZh, meta.nameEn);
  return {
    heroId: id,
    title,
    subtitle: say(meta.titleZh, meta.titleEn),
    call: say('前往查看', 'Take a look'),
    step: toGoods('hero', title),
  };
}

function bannerOfHeroForSale(hero: HeroStoreEntry): StoreBanner {
  const price = formatRewards([{ type: 'currency', ...hero.offers[0]! }], isChinese());
  return {
    ...bannerOfHero(hero),
    badge: say('九州典藏', 'FEATURED'),
    detail: hero.owned
      ? say('全部仙将已收入麾下。', 'You own every hero.')
      : say(`永久拥有：${price}`, `Yours for good for ${price}`),
  };
}

function bannerOfPack({ products, limits }: StoreState): StoreBanner | undefined {
  // A pack without a limit qualifies however often it was bought. With a limit of 2, it is offered
  // after one purchase and passed over after two; no entry in limits counts as none bought.
  const pack = products.find(
    ({ id, category, limit }) =>
      category === 'pack' && (limit === undefined || (limits[id]?.bought ?? 0) < limit.count),
  );
  return (
    pack && {
      heroId: PACK_HERO_ID,
      badge: say('特惠礼包', 'PACK'),
      subtitle: formatRewards([{ type: 'currency', ...pack.price }], isChinese()),
      title: translate(pack.name),
      detail: translate(pack.desc),
      call: say('查看礼包', 'See the packs'),
      step: toGoods('pack'),
    }
  );
}

function bannerOfFragments(
  hero: HeroStoreEntry | undefined,
  { itemCounts }: StoreState,
): StoreBanner | undefined {
  if (!hero) return undefined;
  // Holding too few fragments does not hide the banner: the detail names both the cost and the
  // number held.
  const held = itemCounts.get(FRAGMENT_ITEM_IDS.hero) ?? 0;
  const { fragmentCost } = hero;
  return {
    ...bannerOfHero(hero),
    badge: say('碎片兑换', 'FOR FRAGMENTS'),
    detail: say(
      `${fragmentCost} 枚英雄碎片即可永久拥有，现有 ${held} 枚。`,
      `Yours for good for ${fragmentCost} hero fragments. You have ${held}.`,
    ),
    call: say('碎片免费兑换', 'Exchange'),
    step: { tab: 'exchange', exchange: 'hero' },
  };
}
