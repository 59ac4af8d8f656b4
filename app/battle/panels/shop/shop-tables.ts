/*
 * Fixed tables that describe how the shop sorts, labels and colours its items. Each list layout
 * and tab has an id, and the types of those ids are derived from the tables, so a new row widens
 * the type by itself. A tab leads to its conditions in SHELVES, while the tiers split items by
 * category alone. Tables typed as a full Record must name each category or role to compile; those
 * typed as Partial leave gaps that the reader of the table has to fill with a default.
 */
import type { HeroRole } from '#catalog/heroes/hero-record';
import type { ItemCategory, ItemDefinition } from '#core/model/items';
import type { Tone } from '#ui/theme/tone';

/**
 * The const assertion keeps the ids as literals. Without it, ShopListLayout below would widen to
 * string.
 */
export const SHOP_LIST_LAYOUTS = [
  {
    id: 'cards',
    zh: '卡片',
    en: 'Cards',
    hintZh: '标准卡片网格（图标 + 名称 + 价格）',
    hintEn: 'Standard Card Grid',
  },
  {
    id: 'icons',
    zh: '图标',
    en: 'Icons',
    hintZh: '紧凑图标矩阵（单屏一览更多装备）',
    hintEn: 'Compact Icon Matrix',
  },
  {
    id: 'list',
    zh: '列表',
    en: 'List',
    hintZh: '详细属性列表（直显属性与定位标签）',
    hintEn: 'Detailed Stat List',
  },
] as const;
/**
 * Resolves to 'cards' | 'icons' | 'list'.
 */
export type ShopListLayout = (typeof SHOP_LIST_LAYOUTS)[number]['id'];

export const SHOP_CATEGORY_TABS = [
  { id: 'recommended', zh: '推荐出装', shortZh: '推荐', en: 'Rec' },
  { id: 'all', zh: '全部装备', shortZh: '全部', en: 'All' },
  { id: 'attack', zh: '攻击输出', shortZh: '攻击', en: 'Attack' },
  { id: 'magic', zh: '法术灵力', shortZh: '法术', en: 'Magic' },
  { id: 'defense', zh: '防御坦度', shortZh: '防御', en: 'Defense' },
  { id: 'boots', zh: '移速附魔', shortZh: '移速', en: 'Boots' },
  { id: 'support', zh: '辅助打野', shortZh: '辅/野', en: 'Sup/Jg' },
  { id: 'consumable', zh: '消耗视野', shortZh: '消耗', en: 'Items' },
] as const;
export type ShopTab = (typeof SHOP_CATEGORY_TABS)[number]['id'];

/**
 * Conditions for one tab. They add up rather than narrow each other: an item in the jungle
 * category is on the attack shelf even if it has none of the stats listed there.
 */
interface Shelf {
  stats?: readonly (keyof ItemDefinition['stats'])[];
  categories?: readonly ItemCategory[];
  /**
   * Single items that belong on the shelf whatever their stats and category.
   */
  ids?: readonly string[];
  tag?: string;
}

/** An item belongs to a tab if it meets any of these conditions. Tabs without an entry contain all items. */
export const SHELVES: Partial<Record<ShopTab, Shelf>> = {
  attack: {
    stats: ['ad', 'as', 'crit', 'ls', 'omnivamp', 'armorPenFlat', 'armorPenPct'],
    categories: ['jungle'],
  },
  magic: { stats: ['ap', 'mp', 'mpRegen5', 'magicPenFlat', 'magicPenPct'], ids: ['i_qiankun'] },
  defense: { stats: ['hp', 'hpRegen5', 'armor', 'mr', 'tenacity'] },
  boots: { stats: ['ms', 'msPct'], categories: ['boots', 'enchant'] },
  support: { categories: ['support', 'jungle'], tag: 'support' },
  consumable: { categories: ['consumable', 'trinket'] },
};

/**
 * Each category stands in exactly one tier, so an item has one place. The compiler does not check
 * this: a new ItemCategory must be added here by hand, whereas ITEM_CATEGORY_BADGES fails to
 * compile without it.
 */
export const SHOP_TIERS: readonly (readonly [id: string, zh: string, en: string, ItemCategory[]])[] = [
  [
    'tier_starter',
    '出门装 / 任务 / 消耗品 / 饰品',
    'Starters, Consumables & Trinkets',
    ['starter', 'support', 'jungle', 'consumable', 'trinket'],
  ],
  ['tier_basic', '基础散件', 'Basic Components', ['basic']],
  ['tier_boots', '神行靴 / 三阶附魔', 'Boots & Enchants', ['boots', 'enchant']],
  ['tier_epic', '史诗过渡装', 'Epic Items', ['epic']],
  ['tier_legendary', '传说神装', 'Legendary Items', ['legendary']],
];

/**
 * Each row is id, Chinese label, English label. The ids are tags of their own and not keys of an
 * item's stats: 'armor_pen' is one tag, while the stats have armorPenFlat and armorPenPct.
 */
export const SHOP_TAG_FILTERS = [
  ['ad', '攻击', 'AD'],
  ['as', '攻速', 'AS'],
  ['crit', '暴击', 'Crit'],
  ['lifesteal', '吸血', 'Vamp'],
  ['armor_pen', '护穿', 'ArPen'],
  ['magic_pen', '法穿', 'MPen'],
  ['ap', '法强', 'AP'],
  ['mana', '法力', 'Mana'],
  ['cdr', '冷缩', 'CDR'],
  ['hp', '生命', 'HP'],
  ['armor', '护甲', 'Armor'],
  ['mr', '魔抗', 'MR'],
  ['ms', '移速', 'MS'],
  ['active', '主动', 'Active'],
  ['grievous', '重伤', 'GW'],
  ['heal_shield', '护盾/疗愈', 'Ench'],
] as const;

export const ITEM_CATEGORY_BADGES: Readonly<Record<ItemCategory, { zh: string; en: string; tone: Tone }>> = {
  starter: { zh: '出门装', en: 'Starter', tone: 'jade' },
  basic: { zh: '基础散件', en: 'Basic', tone: 'plain' },
  boots: { zh: '神行靴', en: 'Boots', tone: 'azure' },
  enchant: { zh: '鞋类附魔', en: 'Enchant', tone: 'azure' },
  epic: { zh: '史诗装备', en: 'Epic', tone: 'violet' },
  legendary: { zh: '传说神装', en: 'Legendary', tone: 'gold' },
  support: { zh: '辅助任务', en: 'Support', tone: 'jade' },
  jungle: { zh: '打野专精', en: 'Jungle', tone: 'cinnabar' },
  consumable: { zh: '消耗品', en: 'Consumable', tone: 'plain' },
  trinket: { zh: '视野饰品', en: 'Trinket', tone: 'plain' },
};

/** The colour of an item's card. All other categories share one. */
export const CARD_TONES: Partial<Record<ItemCategory, Tone>> = {
  legendary: 'gold',
  epic: 'violet',
  starter: 'jade',
};

/**
 * Three roles below share this one array, so a change made to it in place would show up in all
 * three.
 */
const USUAL_STARTERS = ['i_doran_blade', 'i_jg', 'c_hp', 'c_vward', 't_yellow', 't_blue'];

/**
 * Order matters: the shop test expects a mage without Smite or support duty to be offered
 * i_doran_ring first, which leads the list here.
 */
export const STARTERS: Readonly<Record<HeroRole, readonly string[]>> = {
  Support: ['i_sup1', 'c_hp', 'c_vward', 't_yellow', 't_red', 't_blue'],
  Mage: ['i_doran_ring', 'i_dark_seal', 'c_hp', 'c_vward', 't_yellow', 't_blue'],
  Tank: ['i_doran_shield', 'c_hp', 'c_vward', 't_yellow', 't_red'],
  Fighter: USUAL_STARTERS,
  Assassin: USUAL_STARTERS,
  Marksman: USUAL_STARTERS,
};
