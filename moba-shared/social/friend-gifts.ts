/**
 * Defines the catalogue of gifts between friends as constant data: the price, what both sides
 * gain, and the daily limits. The entries are written without an icon, and `FRIEND_GIFTS` adds the
 * path when the module loads. Ids are plain strings, so the compiler does not notice if
 * `DAILY_DEW_ID` no longer matches an entry.
 */
export interface FriendGift {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  /**
   * Some texts repeat `recipientSpiritStones`, such as the 10 of the dew and the 100 of the
   * lantern; change both together.
   */
  readonly descZh: string;
  /** Points for both friends. */
  readonly intimacyGain: number;
  readonly costCurrency: 'free' | 'spirit_stone' | 'jade';
  /**
   * Counted in `costCurrency`; the free gift has 0.
   */
  readonly costAmount: number;
  readonly recipientSpiritStones: number;
  readonly dailyPerFriendLimit: number;
  readonly rarity: 'common' | 'rare' | 'epic' | 'legendary';
  readonly iconUrl: string;
}

/**
 * Leaving out `iconUrl` in the type keeps entries from setting a path that the mapping below would
 * overwrite.
 */
const GIFTS: readonly Omit<FriendGift, 'iconUrl'>[] = [
  {
    id: 'gift_spirit_dew',
    nameZh: '朝露灵液',
    nameEn: 'Morning Spirit Dew',
    descZh: '每日免费赠予道友，对方获赠 10 灵石',
    intimacyGain: 5,
    costCurrency: 'free',
    costAmount: 0,
    recipientSpiritStones: 10,
    dailyPerFriendLimit: 1,
    rarity: 'common',
  },
  {
    id: 'gift_immortal_lotus',
    nameZh: '九瓣仙莲',
    nameEn: 'Nine-Petal Lotus',
    descZh: '仙莲凝香，大幅提升双方仙缘值',
    intimacyGain: 20,
    costCurrency: 'spirit_stone',
    costAmount: 50,
    recipientSpiritStones: 20,
    dailyPerFriendLimit: 10,
    rarity: 'rare',
  },
  {
    id: 'gift_jade_pendant',
    nameZh: '同心灵佩',
    nameEn: 'Twin Jade Pendant',
    descZh: '龙凤双佩，赠予挚友见证金兰情义',
    intimacyGain: 50,
    costCurrency: 'spirit_stone',
    costAmount: 120,
    recipientSpiritStones: 50,
    dailyPerFriendLimit: 10,
    rarity: 'rare',
  },
  {
    id: 'gift_phoenix_lantern',
    nameZh: '凤求凰灯',
    nameEn: 'Phoenix Sky Lantern',
    descZh: '华灯寄情，附赠仙邮礼盒与 100 灵石',
    intimacyGain: 120,
    costCurrency: 'jade',
    costAmount: 30,
    recipientSpiritStones: 100,
    dailyPerFriendLimit: 5,
    rarity: 'epic',
  },
  {
    id: 'gift_oath_seal',
    nameZh: '三生誓印',
    nameEn: 'Three-Lives Oath Seal',
    descZh: '至臻天道誓印，全区频道播报仙缘盛典',
    intimacyGain: 300,
    costCurrency: 'jade',
    costAmount: 80,
    recipientSpiritStones: 260,
    dailyPerFriendLimit: 3,
    rarity: 'legendary',
  },
];

/**
 * The id doubles as the file name, so `gift_oath_seal` needs
 * `/assets/icons/social/gift_oath_seal.webp`; renaming an id means renaming its image.
 */
export const FRIEND_GIFTS: readonly FriendGift[] = GIFTS.map((gift) => ({
  ...gift,
  iconUrl: `/assets/icons/social/${gift.id}.webp`,
}));

/** The gold that an account can receive by gifts in a day, so that nobody is paid by his own guests. */
export const GIFT_GOLD_PER_DAY = 3000;

/** The free gift that can be sent directly from the friend list. */
export const DAILY_DEW_ID = 'gift_spirit_dew';
