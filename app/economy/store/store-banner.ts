import { pickFeaturedSkin, type SkinStoreEntry } from './store-entries';
import { type StorePlace, type StoreRail, toGoods } from './store-state';

export interface StoreBanner {
  skin?: SkinStoreEntry;
  heroId: string;
  badge: readonly [zh: string, en: string];
  titleZh: string;
  subtitleZh: string;
  descZh: string;
  ctaZh: string;
  /** The place in the store that the banner's button opens. */
  step: Partial<StorePlace>;
}

const XUANXIAO = { heroId: 'pk_jianxian', titleZh: '玄霄 · 断江剑宗', subtitleZh: '玄霄 · 玄穹剑宗' };

const BANNERS: Record<StoreRail, StoreBanner> = {
  hot: {
    ...XUANXIAO,
    badge: ['九州典藏', 'FEATURED'],
    descZh: '装扮心仪的仙将，浏览全部英雄造型与皮肤典藏。',
    ctaZh: '前往仙宝库',
    step: { ...toGoods('skin'), currencyFocus: undefined },
  },
  new: {
    ...XUANXIAO,
    badge: ['赛季新品', 'SEASON NEW'],
    descZh: 'S1 玄穹剑宗 4K PBR 典藏战甲，赤霄巨剑与旋风剑轮光华全开！',
    ctaZh: '立即前往查看',
    step: toGoods('hero', '玄霄'),
  },
  sale: {
    heroId: 'vagner',
    badge: ['首周 7 折', '30% OFF'],
    titleZh: '瓦格纳 · 奥术重铸者',
    subtitleZh: '瓦格纳 · 玄墨铁盟',
    descZh: '玄墨铁盟符火战斗法师！烈焰界域封锁战阵，位置互换掌控团战节奏。',
    ctaZh: '抢购特惠英雄',
    step: toGoods('hero', '瓦格纳'),
  },
  return: {
    heroId: 'lyra',
    badge: ['人气精选', 'FEATURED'],
    titleZh: '莱拉 · 织星者',
    subtitleZh: '莱拉 · 天阙皇朝',
    descZh: '天阙织星台人气辅助！星佑护盾与命运交织群盾定身守护全队。',
    ctaZh: '碎片免费兑换',
    step: { tab: 'exchange', exchange: 'hero' },
  },
};

const HOT_ON_A_PHONE: Partial<StoreBanner> = {
  ctaZh: '视频福利',
  step: { tab: 'welfare', currencyFocus: undefined },
};

/** Skins with such a name are not shown on the banner. */
const GRIM_NAME = /炼狱|魔猿|噬魂|幽冥/;

export function buildStoreBanner(
  rail: StoreRail,
  skins: readonly SkinStoreEntry[],
  isMobile: boolean,
): StoreBanner {
  const banner = { ...BANNERS[rail], ...(rail === 'hot' && isMobile && HOT_ON_A_PHONE) };
  const skin =
    rail === 'hot' ? pickFeaturedSkin(skins) : skins.find(({ heroId }) => heroId === banner.heroId);
  if (!skin) return banner;
  const { heroId, heroMeta, nameZh } = skin;
  const titleZh = GRIM_NAME.test(nameZh) ? banner.titleZh : nameZh;
  return { ...banner, skin, heroId, titleZh, subtitleZh: `${heroMeta.nameZh} · ${heroMeta.titleZh}` };
}
