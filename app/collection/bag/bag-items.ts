import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { AccountAssets } from '#shared/account-api/wallet';
import { isEarnedFrame } from '#shared/economy/earned-frames';
import { REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';

export type BagEntry = AccountAssets['items'][number];

export interface BagItemInfo {
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  category: 'chest' | 'prop' | 'currency' | 'trial';
  usable: boolean;
  rarity: 'common' | 'rare' | 'epic' | 'legendary';
  isTrial?: boolean;
}

export function describeBagItem(itemId: string): BagItemInfo {
  const { zh: nameZh = itemId, en: nameEn = itemId } = REWARD_ITEM_NAMES.get(itemId) ?? {};
  const known = BAG_ITEMS.get(itemId);
  if (known) return { ...known, nameZh, nameEn };
  return (
    describeTrialCard(itemId) ?? {
      nameZh,
      nameEn,
      ...(isEarnedFrame(itemId)
        ? {
            descZh: '永久头像框，可在个人名片的「装扮」中佩戴。',
            descEn: 'An avatar frame for good. Wear it in your profile, under Style.',
          }
        : { descZh: '九霄仙阁珍藏道具。', descEn: 'Keep it. It may come in handy.' }),
      category: 'prop',
      usable: false,
      rarity: 'common',
    }
  );
}

export const DEMO_BAG_ITEMS: readonly BagEntry[] = Object.entries({
  hero_choice_pack: 1,
  spirit_chest: 3,
  hero_trial_pk_jianxian: 2,
  exp_double: 2,
  gold_double: 1,
  forget_potion: 1,
  rename_card: 1,
  hero_fragment: 36,
  skin_fragment: 28,
}).map(([itemId, quantity]) => ({ itemId, quantity }));

function describeTrialCard(itemId: string): BagItemInfo | undefined {
  const [, kind, rest = ''] = /^(hero|skin)_trial_(.*)$/.exec(itemId) ?? [];
  if (!kind) return undefined;
  const card = { category: 'trial', usable: true, isTrial: true } as const;
  const { nameZh, nameEn } = getUiHero(kind === 'hero' ? rest : heroOfSkin(rest));
  return kind === 'hero'
    ? {
        ...card,
        rarity: 'rare',
        nameZh: `${nameZh}英雄体验卡(3日)`,
        nameEn: `${nameEn} Hero Trial (3d)`,
        descZh: `激活后可在匹配模式畅玩【${nameZh}】3 天。`,
        descEn: `Try ${nameEn} in matches for 3 days.`,
      }
    : {
        ...card,
        rarity: 'epic',
        nameZh: `${nameZh}皮肤体验卡(3日)`,
        nameEn: `${nameEn} Skin Trial (3d)`,
        descZh: `激活后可体验【${nameZh}】限定皮肤 3 天；若已永久拥有该皮肤则自动折算为钻石与金币。`,
        descEn: `Try ${nameEn}'s featured skin for 3 days (turns into diamonds and gold if you own it).`,
      };
}

/**
 * Hero ids may contain underscores too, so the longest hero id that the skin id starts with is the right one.
 */
function heroOfSkin(skinId: string): string | undefined {
  const heroIds = UI_HEROES.map(({ id }) => id).filter((id) => `${skinId}_`.startsWith(`${id}_`));
  return heroIds.sort((a, b) => b.length - a.length)[0];
}

const BAG_ITEMS: ReadonlyMap<string, Omit<BagItemInfo, 'nameZh' | 'nameEn'>> = new Map(
  Object.entries<Omit<BagItemInfo, 'nameZh' | 'nameEn'>>({
    hero_choice_pack: {
      descZh: '开启后可从诸位人气仙侠神将中任选一位永久解锁；若已拥有则自动转化为 50 英雄碎片。',
      descEn: 'Choose one hero, yours for good. If you own that hero, you get 50 hero fragments.',
      category: 'chest',
      usable: true,
      rarity: 'legendary',
    },
    spirit_chest: {
      descZh: '开启后立即获得 500 金币，可用于商店解锁英雄与宗门捐献。',
      descEn: 'Open it for 500 gold.',
      category: 'chest',
      usable: true,
      rarity: 'rare',
    },
    exp_double: {
      descZh: '激活后 24 小时内对局经验收益翻倍，更快领取升级礼。',
      descEn: 'Doubles the experience from matches for 24 hours.',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    gold_double: {
      descZh: '激活后 24 小时内联网对局结算金币翻倍，快速积攒神将解锁资金。',
      descEn: 'Doubles the gold from online matches for 24 hours.',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    double_stone_card: {
      descZh: '激活后 24 小时内联网对局结算金币翻倍，可多张叠加时长。',
      descEn: 'Doubles the gold from online matches for 24 hours. Several cards last longer.',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    diamond_chest: {
      descZh: '开启后立即获得 100 钻石，可用于英雄与商城道具兑换。',
      descEn: 'Open it for 100 diamonds.',
      category: 'chest',
      usable: true,
      rarity: 'epic',
    },
    coupon_gift_box: {
      descZh: '开启后立即获得 60 活动点券，可用于购买英雄与商城道具。',
      descEn: 'Open it for 60 vouchers.',
      category: 'chest',
      usable: true,
      rarity: 'legendary',
    },
    fragment_pack: {
      descZh: '开启后获得英雄碎片×10 + 皮肤碎片×10，可兑换英雄或折算钻石。',
      descEn: 'Open it for 10 hero fragments and 10 skin fragments.',
      category: 'chest',
      usable: true,
      rarity: 'epic',
    },
    ad_free_card_3d: {
      descZh: '激活后 3 天内免看商业广告直接领取全部广告激励奖励（金币/钻石/活动点券/碎片）。',
      descEn: 'For 3 days you get every video reward without the video.',
      category: 'prop',
      usable: true,
      rarity: 'legendary',
    },
    rank_protect_card: {
      descZh: '排位赛落败时自动抵消一次掉星保护，冲击高段位必备。',
      descEn: 'Keeps your star after one ranked loss.',
      category: 'prop',
      usable: false,
      rarity: 'epic',
    },
    rune_page_slot: {
      descZh: '持有即自动永久提升 1 个命符/铭文页上限。',
      descEn: 'One more page for your runes and inscriptions.',
      category: 'prop',
      usable: false,
      rarity: 'rare',
    },
    speaker_horn: {
      descZh: '在世界/大区组队频道发送高亮金色招募公告。',
      descEn: 'Makes one line of yours stand out in World or Recruit chat.',
      category: 'prop',
      usable: false,
      rarity: 'common',
    },
    king_crystal: {
      descZh: '历史珍藏水晶，可在商城「星耀水晶商店」直接兑换专属英雄与礼包。',
      descEn: 'Redeem it in the Star Vault of the store for a hero or a pack.',
      category: 'currency',
      usable: false,
      rarity: 'legendary',
    },
    forget_potion: {
      descZh: '灵泉净洗之水，使用后可重置指定英雄的历史战绩与胜率记录，重塑巅峰战力。',
      descEn: "Clears one hero's record.",
      category: 'prop',
      usable: true,
      rarity: 'epic',
    },
    rename_card: {
      descZh: '可在个人名片或账号设置中消耗此卡，修改天命者道号。',
      descEn: 'Changes your name, in your profile.',
      category: 'prop',
      usable: true,
      rarity: 'epic',
    },
    hero_fragment: {
      descZh: '可在商城兑换英雄，或在【乾坤袋】直接使用并按 1 枚 = 20 金币折算。',
      descEn: 'Trade them for a hero in the store, or use them here for 20 gold each.',
      category: 'currency',
      usable: true,
      rarity: 'rare',
    },
    skin_fragment: {
      descZh: '可在【乾坤袋】直接使用并按 1 枚 = 5 钻石折算。',
      descEn: 'Use them here: each turns into 5 diamonds.',
      category: 'currency',
      usable: true,
      rarity: 'epic',
    },
    honor_crystal: {
      descZh: '历史典藏水晶，可在商城直接兑换典藏级神将与限定仙宝。',
      descEn: 'Trade them in the Honor Vault of the store.',
      category: 'currency',
      usable: false,
      rarity: 'legendary',
    },
  }),
);
