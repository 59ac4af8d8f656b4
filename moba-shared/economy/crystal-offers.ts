/**
 * Describes what crystals from the bag can be exchanged for, and lists the offers: three heroes
 * and one choice pack. Each entry pairs a price, made up of `crystal` and `cost`, with goods, made
 * up of `kind`, `targetId` and `amount`; names, subtitle and rarity describe them.
 */
export interface CrystalExchangeOffer {
  readonly id: string;
  /** The type and amount of the bag item used for payment. */
  readonly crystal: 'honor_crystal' | 'king_crystal';
  readonly cost: number;
  /**
   * Decides what `targetId` refers to: a hero id such as lyra, or an item id such as
   * hero_choice_pack.
   */
  readonly kind: 'hero' | 'skin' | 'item';
  readonly targetId: string;
  readonly amount: number;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly subtitleZh: string;
  readonly rarity: 'legendary' | 'epic';
}

/**
 * The id prefix goes with the crystal: cv_ for honor, kv_ for king.
 */
export const CRYSTAL_EXCHANGE_OFFERS: readonly CrystalExchangeOffer[] = [
  {
    id: 'cv_pk_jianxian',
    crystal: 'honor_crystal',
    cost: 1,
    kind: 'hero',
    targetId: 'pk_jianxian',
    amount: 1,
    nameZh: '玄霄 · 断江剑宗',
    nameEn: 'Xuanxiao · River-Cleaving Sword Saint',
    subtitleZh: '瑶光典藏级 4K 建模英雄直兑',
    rarity: 'legendary',
  },
  {
    id: 'cv_vagner',
    crystal: 'honor_crystal',
    cost: 1,
    kind: 'hero',
    targetId: 'vagner',
    amount: 1,
    nameZh: '瓦格纳 · 奥术重铸者',
    nameEn: 'Vagner · The Arcane Reforger',
    subtitleZh: '瑶光典藏级 4K 建模英雄直兑',
    rarity: 'legendary',
  },
  {
    id: 'kv_lyra',
    crystal: 'king_crystal',
    cost: 1,
    kind: 'hero',
    targetId: 'lyra',
    amount: 1,
    nameZh: '莱拉 · 织星者',
    nameEn: 'Lyra · The Astral Weaver',
    subtitleZh: '星耀珍藏 4K 建模英雄直兑',
    rarity: 'legendary',
  },
  {
    id: 'kv_hero_choice_pack',
    crystal: 'king_crystal',
    cost: 1,
    kind: 'item',
    targetId: 'hero_choice_pack',
    amount: 1,
    nameZh: '英雄自选大礼包 ×1',
    nameEn: 'Hero Choice Pack x1',
    subtitleZh: '任选人气永久英雄',
    rarity: 'epic',
  },
];
