/*
 * Turns a rail and the current store state into a finished banner: texts in the player's language,
 * a hero or skin to show, and the places its links lead to. A fixed table gives each rail its
 * texts, its own hero and a step function. The step checks the state at call time and returns
 * nothing while its goods are not there; the banner then leads to the featured goods. Nothing is
 * kept between calls, so a banner must be built again when the state or the language changes.
 */
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { seasonIdAt } from '#shared/matchmaking/ranked-config';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import {
  buildHeroStoreEntries,
  buildSkinStoreEntries,
  pickFeaturedSkin,
  type SkinStoreEntry,
} from './store-entries';
import { type StorePlace, type StoreRail, type StoreState, toGoods, toVideos } from './store-state';

/** All texts are in the player's language. */
export interface StoreBanner {
  /**
   * Undefined when no skin entry fits the rail; `heroId` is then the rail's own hero.
   */
  skin?: SkinStoreEntry;
  /** Where more is told of the skin, or of the hero while there are no skins. */
  details: Partial<StorePlace>;
  heroId: string;
  badge: string;
  subtitle: string;
  title: string;
  detail: string;
  /** Label of the button that opens `step`. */
  call: string;
  step: Partial<StorePlace>;
}

interface Rail {
  label: TextPair;
  heroId: string;
  badge: TextPair;
  detail: TextPair;
  /**
   * Only the Chinese label differs by rail. The English one is the same for all of them.
   */
  callZh: string;
  /** Absent while there is nothing to get there. */
  step: (state: StoreState) => Partial<StorePlace> | undefined;
}

/**
 * Leads to the hero only while he is listed and not yet owned. His name serves as the search text
 * and is looked up at call time, so it matches the language in use.
 */
const goodsOfHero = (heroId: string) => (state: StoreState) =>
  buildHeroStoreEntries(state).some(({ id, owned }) => id === heroId && !owned)
    ? toGoods('hero', nameOf(heroId))
    : undefined;

const toSkins = (state: StoreState) =>
  buildSkinStoreEntries(state).length > 0 ? toGoods('skin') : undefined;

const RAILS: Record<StoreRail, Rail> = {
  hot: {
    label: ['推荐', 'Hot'],
    heroId: 'pk_jianxian',
    badge: ['九州典藏', 'FEATURED'],
    detail: ['浏览全部英雄造型。', 'Browse the looks of all heroes.'],
    callZh: '前往仙宝库',
    step: toSkins,
  },
  new: {
    label: ['新品', 'New'],
    heroId: 'pk_jianxian',
    badge: ['赛季新品', 'SEASON NEW'],
    detail: [
      '{season} 玄穹剑宗经典战甲，赤霄巨剑与旋风剑轮光华全开！',
      'In {season}: the classic armor of the Azure Vault Sect, with its crimson greatsword and a whirlwind of blades!',
    ],
    callZh: '立即前往查看',
    step: goodsOfHero('pk_jianxian'),
  },
  sale: {
    label: ['促销', 'Sale'],
    heroId: 'vagner',
    badge: ['免费神将', 'FREE HERO'],
    detail: [
      '玄墨铁盟符火战斗法师！烈焰界域封锁战阵，位置互换掌控团战节奏。',
      'A battle mage of rune fire! His flames seal the field, and trading places sets the pace.',
    ],
    callZh: '抢购特惠英雄',
    step: goodsOfHero('vagner'),
  },
  return: {
    label: ['返场', 'Return'],
    heroId: 'lyra',
    badge: ['人气精选', 'FEATURED'],
    detail: [
      '天阙织星台人气辅助！星佑护盾与命运交织群盾定身守护全队。',
      'A favorite support! Her star shields and interwoven fates guard the whole team.',
    ],
    callZh: '碎片免费兑换',
    // Does not depend on the state, so this rail never needs the fallback to the featured goods.
    step: () => ({ tab: 'exchange', exchange: 'hero' }),
  },
};

export function storeRailOptions(): { value: StoreRail; label: string }[] {
  return Object.entries(RAILS).map(([value, { label }]) => ({
    value: value as StoreRail,
    label: say(...label),
  }));
}

/** Skins with such a name do not give the banner its title. */
const GRIM_NAME = /炼狱|魔猿|噬魂|幽冥/;

export function buildStoreBanner(rail: StoreRail, state: StoreState, isMobile: boolean): StoreBanner {
  const { badge, detail, callZh, step, heroId: ownHeroId } = RAILS[rail];
  // Videos take the place of the rail's own step, so on mobile the hot rail has somewhere to lead
  // even while there are no skins.
  const leadsToVideos = rail === 'hot' && isMobile && state.hasVideos;
  const way = leadsToVideos ? toVideos() : step(state);
  const skins = buildSkinStoreEntries(state);
  // The hot rail may show a skin of any hero, the others only the first skin found for their own.
  // Without a match the rail's hero remains, such as 'lyra' for 'return'.
  const skin = rail === 'hot' ? pickFeaturedSkin(skins) : skins.find(({ heroId }) => heroId === ownHeroId);
  const heroId = skin?.heroId ?? ownHeroId;
  const { nameZh, nameEn, titleZh, titleEn, factionZh } = getUiHero(heroId);
  const fullName = say(`${nameZh} · ${titleZh}`, `${nameEn} · ${titleEn}`);
  return {
    skin,
    details: skins.length > 0 ? toGoods('skin', skin && nameOf(heroId)) : toGoods('hero', nameOf(heroId)),
    heroId,
    badge: say(...badge),
    subtitle: skin ? fullName : say(`${nameZh} · ${factionZh}`, `${nameEn} · ${translate(factionZh)}`),
    title: skin && !GRIM_NAME.test(skin.nameZh) ? say(skin.nameZh, skin.nameEn) : fullName,
    detail: say(...detail).replace('{season}', seasonIdAt(Date.now()).toUpperCase()),
    call: way ? say(leadsToVideos ? '视频福利' : callZh, 'Get Now') : say('选购英雄', 'Shop Heroes'),
    // There, the heroes on sale come first.
    step: way ?? toGoods('featured'),
  };
}

function nameOf(heroId: string): string {
  const { nameZh, nameEn } = getUiHero(heroId);
  return say(nameZh, nameEn);
}
