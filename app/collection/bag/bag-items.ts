/*
 * Gives every item id a name, description, category and rarity for display, even an id that is not
 * listed here. The table of known items is asked first, then the pattern for trial cards, and last
 * a plain description is built from the reward names or the id itself. Callers therefore need no
 * case for unknown items. The file also holds the contents of the demonstration bag, whose entries
 * have the same shape as those of an account.
 */
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { AccountAssets } from '#shared/account-api/wallet';
import { isEarnedFrame } from '#shared/economy/earned-frames';
import { REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';

/**
 * Taken from the account's own asset list, so that a change of the entries there shows up here as
 * a type error.
 */
export type BagEntry = AccountAssets['items'][number];

export interface BagItemInfo {
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  /**
   * The bag's tabs filter by this value. It also decides about clicks: chests may be opened in
   * quick succession, while other items react to the first click only.
   */
  category: 'chest' | 'prop' | 'currency' | 'trial';
  /**
   * If false, the bag shows no button for the item and consumeBagItem returns without a request.
   * This suits items that work by being owned, such as rune_page_slot.
   */
  usable: boolean;
  /**
   * Selects the label and colour tone in the bag, so a new rarity needs an entry in the RARITIES
   * table there as well.
   */
  rarity: 'common' | 'rare' | 'epic' | 'legendary';
  isTrial?: boolean;
}

/**
 * The order matters: an entry in the table wins over the trial card pattern, and both win over the
 * reward names. Entries of the table are returned as they are and shared between callers, so they
 * must not be changed.
 */
export function describeBagItem(itemId: string): BagItemInfo {
  const known = BAG_ITEMS.get(itemId);
  if (known) return known;
  // Each language falls back on its own to the id, so an item without any known name is shown by
  // its id instead of an empty label.
  const { zh: nameZh = itemId, en: nameEn = itemId } = REWARD_ITEM_NAMES.get(itemId) ?? {};
  return (
    describeTrialCard(itemId) ?? {
      nameZh,
      nameEn,
      ...(isEarnedFrame(itemId)
        ? {
            descZh: '永久头像框，可在个人名片的「装扮」中佩戴。',
            descEn: 'An avatar frame for good. Wear it in your profile, under Style.',
          }
        : { descZh: '九霄仙阁珍藏道具。', descEn: 'Celestial Realm inventory item.' }),
      category: 'prop',
      usable: false,
      rarity: 'common',
    }
  );
}

/**
 * The order here is the order of the tiles. The trial card has no entry in the table and is
 * described through its pattern: hero_trial_pk_jianxian gives the kind "hero" and the rest
 * "pk_jianxian".
 */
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

/**
 * Returns undefined for ids that are no trial cards, which lets describeBagItem go on to its plain
 * description.
 */
function describeTrialCard(itemId: string): BagItemInfo | undefined {
  // The empty array replaces the null of a failed match, so that kind is simply undefined.
  // Everything after the second underscore is kept as the rest, including further underscores.
  const [, kind, rest = ''] = /^(hero|skin)_trial_(.*)$/.exec(itemId) ?? [];
  if (!kind) return undefined;
  const card = { category: 'trial', usable: true, isTrial: true } as const;
  // A skin card carries the id of a skin, so its hero has to be found first. The name shown is
  // that of the hero, not of the skin.
  const { nameZh, nameEn } = getUiHero(kind === 'hero' ? rest : heroOfSkin(rest));
  return kind === 'hero'
    ? {
        ...card,
        rarity: 'rare',
        nameZh: `${nameZh} · 英雄体验卡(3日)`,
        nameEn: `${nameEn} Hero Trial (3d)`,
        descZh: `激活后可在匹配模式畅玩【${nameZh}】3 天。`,
        descEn: `Try ${nameEn} in matches for 3 days.`,
      }
    : {
        ...card,
        rarity: 'epic',
        nameZh: `${nameZh} · 皮肤体验卡(3日)`,
        nameEn: `${nameEn} Skin Trial (3d)`,
        descZh: `激活后可体验【${nameZh}】限定皮肤 3 天；若已永久拥有该皮肤则自动折算为灵玉与灵石。`,
        descEn: `Try ${nameEn}'s featured skin for 3 days (converts to Jade + Stones if owned).`,
      };
}

/**
 * Hero ids may contain underscores too, so the longest hero id that the skin id starts with is the right one.
 */
function heroOfSkin(skinId: string): string | undefined {
  // The added underscores make whole parts match: for a hero "fox", the skin "fox_red" fits
  // because "fox_red_" starts with "fox_", but "foxy_red" does not. A skin id equal to the hero id
  // fits too.
  const heroIds = UI_HEROES.map(({ id }) => id).filter((id) => `${skinId}_`.startsWith(`${id}_`));
  // With heroes "fox" and "fox_fire", the skin "fox_fire_red" fits both, and the longer id comes
  // first. If none fits, the result is undefined.
  return heroIds.sort((a, b) => b.length - a.length)[0];
}

/**
 * A map finds only the ids listed here, whereas a plain object would also answer to inherited
 * names such as "constructor". Amounts and durations in the descriptions are fixed text: the rates
 * of the fragments, for example, are also constants used by the bag model, and a change there
 * doesn't reach these sentences.
 */
const BAG_ITEMS: ReadonlyMap<string, BagItemInfo> = new Map(
  Object.entries<BagItemInfo>({
    hero_choice_pack: {
      nameZh: '英雄自选大礼包',
      nameEn: 'Hero Choice Pack',
      descZh: '开启后可从诸位人气仙侠神将中任选一位永久解锁；若已拥有则自动转化为 50 英雄碎片。',
      descEn: 'Choose 1 featured hero to unlock permanently (or 50 Hero Fragments if owned).',
      category: 'chest',
      usable: true,
      rarity: 'legendary',
    },
    spirit_chest: {
      nameZh: '九霄灵石匣',
      nameEn: 'Spirit Stone Chest',
      descZh: '开启后立即获得 500 灵石，可用于商店解锁英雄与宗门捐献。',
      descEn: 'Open to claim 500 Spirit Stones.',
      category: 'chest',
      usable: true,
      rarity: 'rare',
    },
    exp_double: {
      nameZh: '双倍修为卡 (1日)',
      nameEn: '2x EXP Card (1d)',
      descZh: '激活后 24 小时内对局经验收益翻倍，加速升级领取升级礼。',
      descEn: 'Doubles match EXP gain for 24 hours.',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    gold_double: {
      nameZh: '双倍金币卡 (1日)',
      nameEn: '2x Gold Card (1d)',
      descZh: '激活后 24 小时内联网对局结算金币（灵石）翻倍，快速积攒神将解锁资金。',
      descEn: 'Doubles Gold payouts of online matches for 24 hours.',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    double_stone_card: {
      nameZh: '双倍金币卡 (1日)',
      nameEn: '2x Gold Card (1d)',
      descZh: '激活后 24 小时内联网对局结算金币（灵石）翻倍，可多张叠加时长。',
      descEn: 'Doubles Gold payouts of online matches for 24 hours (stackable).',
      category: 'prop',
      usable: true,
      rarity: 'rare',
    },
    diamond_chest: {
      nameZh: '九霄钻石礼匣',
      nameEn: 'Celestial Diamond Chest',
      descZh: '开启后立即获得 100 钻石（灵玉），可用于英雄与商城道具兑换。',
      descEn: 'Open to claim 100 Diamonds.',
      category: 'chest',
      usable: true,
      rarity: 'epic',
    },
    coupon_gift_box: {
      nameZh: '活动点券礼盒',
      nameEn: 'Event Voucher Gift Box',
      descZh: '开启后立即获得 60 活动点券，可用于直购英雄与限定礼包。',
      descEn: 'Open to claim 60 bonus Vouchers.',
      category: 'chest',
      usable: true,
      rarity: 'legendary',
    },
    fragment_pack: {
      nameZh: '双碎片补给箱',
      nameEn: 'Fragment Supply Box',
      descZh: '开启后获得英雄碎片×10 + 皮肤碎片×10，前往碎片商店零元兑换。',
      descEn: 'Open to claim 10 Hero Fragments + 10 Skin Fragments.',
      category: 'chest',
      usable: true,
      rarity: 'epic',
    },
    ad_free_card_3d: {
      nameZh: '免广告畅玩卡 (3日)',
      nameEn: 'Ad-Free Pass (3d)',
      descZh: '激活后 3 天内免看商业广告直接领取全部广告激励奖励（金币/钻石/活动点券/碎片）。',
      descEn: 'Bypass all ad playback and claim ad rewards instantly for 3 days.',
      category: 'prop',
      usable: true,
      rarity: 'legendary',
    },
    rank_protect_card: {
      nameZh: '排位保星卡',
      nameEn: 'Rank Star Protection Card',
      descZh: '排位赛落败时自动抵消一次掉星保护，冲击高段位必备。',
      descEn: 'Automatically prevents one Ranked star loss upon defeat.',
      category: 'prop',
      usable: false,
      rarity: 'epic',
    },
    rune_page_slot: {
      nameZh: '命符页扩展券',
      nameEn: 'Talisman Page Slot',
      descZh: '持有即自动永久提升 1 个命符/铭文页上限。',
      descEn: 'Passively increases maximum Talisman/Inscription page cap by 1.',
      category: 'prop',
      usable: false,
      rarity: 'rare',
    },
    speaker_horn: {
      nameZh: '全服传音喇叭',
      nameEn: 'Realm Broadcast Horn',
      descZh: '在世界/大区组队频道发送高亮金色招募公告。',
      descEn: 'Send highlighted recruitment broadcasts across regional channels.',
      category: 'prop',
      usable: false,
      rarity: 'common',
    },
    king_crystal: {
      nameZh: '星耀水晶',
      nameEn: 'Star Crystal',
      descZh: '历史珍藏水晶，可在商城「星耀水晶商店」直接兑换专属英雄。',
      descEn: 'Redeem in Star Crystal Vault for exclusive heroes.',
      category: 'currency',
      usable: false,
      rarity: 'legendary',
    },
    forget_potion: {
      nameZh: '遗忘之水',
      nameEn: 'Forget Potion',
      descZh: '灵泉净洗之水，使用后可重置指定英雄的历史战绩与胜率记录，重塑巅峰战力。',
      descEn: 'Resets historical match stats for a selected hero.',
      category: 'prop',
      usable: true,
      rarity: 'epic',
    },
    rename_card: {
      nameZh: '仙阁改名帖',
      nameEn: 'Rename Scroll',
      descZh: '可在个人名片或账号设置中消耗此帖，修改天命者道号。',
      descEn: 'Allows changing your cultivator name in Profile settings.',
      category: 'prop',
      usable: true,
      rarity: 'epic',
    },
    hero_fragment: {
      nameZh: '英雄碎片',
      nameEn: 'Hero Fragment',
      descZh: '可在商城兑换英雄，或在【乾坤袋】直接使用并按 1 枚 = 20 灵石折算。',
      descEn: 'Redeem heroes in Store, or use directly in Bag to convert 1 fragment = 20 Spirit Stones.',
      category: 'currency',
      usable: true,
      rarity: 'rare',
    },
    skin_fragment: {
      nameZh: '皮肤碎片',
      nameEn: 'Skin Fragment',
      descZh: '可在【乾坤袋】直接使用并按 1 枚 = 5 灵玉折算。',
      descEn: 'Use directly in Bag to convert 1 fragment = 5 Jade.',
      category: 'currency',
      usable: true,
      rarity: 'epic',
    },
    honor_crystal: {
      nameZh: '瑶光水晶',
      nameEn: 'Honor Crystal',
      descZh: '历史典藏水晶，可在商城直接兑换典藏级神将与限定仙宝。',
      descEn: 'Legacy crystal redeemable in the Honor Vault.',
      category: 'currency',
      usable: false,
      rarity: 'legendary',
    },
  }),
);
