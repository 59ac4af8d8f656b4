/*
 * Determines whether a hero can buy an item, at what price, and which words tell the player so.
 * shopperOf condenses the HUD into a Shopper, and the gold is passed separately to
 * checkItemPurchase. That function gets a quote, then looks for obstacles in the hero's situation,
 * in his bag and finally in his gold; the first one found supplies the texts, so the order of the
 * checks decides what the player reads. Without an obstacle, actionOf names what the button does.
 * isOfferFor answers a different question, without regard to gold: whether the hero may own the
 * item.
 */
import { computeEffectiveItemCost, type EffectiveItemCost } from '#catalog/item-price';
import {
  explainClosedShop,
  explainFullStack,
  explainLimit,
  explainPoverty,
  explainPurchaseBar,
  explainWornTrinket,
  FULL_BAG,
  isShopLeftForGood,
  itemNames,
  type ShopSurroundings,
} from '#client/game-client/orders/purchase-obstacles';
import type { MessagePair } from '#client/game-client/player-messages';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { inventoryFromNumericIds } from '#core/content/items/purchase-cost';
import {
  type BuyerTraits,
  findPurchaseBar,
  isForSaleTo,
  PURCHASE_BAR_LABELS,
} from '#core/content/items/purchase-rules';
import { ITEM_LIMIT_GROUP_LABELS } from '#core/model/balance-rules';
import { INVENTORY_SLOT_COUNT, type ItemDefinition, TRINKET_INDEX } from '#core/model/items';
import type { TextPair } from '#shared/text/text-pair';
import { buyerOf } from '#shared/view/buyer';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** Everything that determines what a hero can buy, except for gold, which changes constantly. */
export interface Shopper extends BuyerTraits {
  heroId: string;
  level: number;
  isAlive: boolean;
  inShopZone: boolean;
  /** Heroes who have left the fountain trade again when they die. */
  isShopLeftForGood: boolean;
  /** Numeric ids of the six slots. */
  items: number[];
  /**
   * Runs parallel to items: the count at an index belongs to the item at the same index. Empty
   * slots have a 1 as well, so a count means nothing without its item.
   */
  stacks: number[];
  enchants: (string | null)[];
  /**
   * Kept apart because the trinket is not among the items above.
   */
  trinketId: string | undefined;
}

export function shopperOf(
  self: SelfHeroHudDetail,
  spells: readonly string[],
  surroundings: ShopSurroundings,
): Shopper {
  // Cuts off what lies beyond the normal slots. The trinket is therefore read from self.items
  // further down, not from this list.
  const items = self.items.slice(0, INVENTORY_SLOT_COUNT);
  return {
    heroId: self.heroId,
    level: self.level,
    isAlive: self.hp > 0,
    inShopZone: self.inShopZone,
    isShopLeftForGood: isShopLeftForGood(surroundings),
    ...buyerOf(self, spells),
    items,
    stacks: items.map((_, slot) => {
      const badge = self.itemSlotBadges?.[slot];
      return badge?.kind === 'stacks' ? Math.max(1, badge.value) : 1;
    }),
    enchants: [...(self.itemSlotEnchants ?? [])],
    trinketId: getItemByNumericId(self.items[TRINKET_INDEX] ?? 0)?.id,
  };
}

/**
 * The price after deducting what the hero already holds. It is not finite if something required is
 * missing, so callers must check before they calculate with it or show it.
 */
export function quoteFor({ id }: ItemDefinition, { items, enchants }: Shopper): EffectiveItemCost {
  return computeEffectiveItemCost(items, id, enchants);
}

/** The ids of everything the hero owns, including enchantments and the trinket. */
export function ownedIds({ items, enchants, trinketId }: Shopper): string[] {
  // Drops empty slots, unknown items and missing enchantments. An item held in two slots appears
  // twice.
  return [...items.map((id) => getItemByNumericId(id)?.id), ...enchants, trinketId].filter(
    (id) => typeof id === 'string',
  );
}

/** Whether the hero may own the item, also beside those that he holds. */
export function isOfferFor(shopper: Shopper): (item: ItemDefinition) => boolean {
  // Built once and reused for every item tested. The returned function judges by this shopper, so
  // a new shopper needs a new function.
  const inventory = inventoryFromNumericIds(shopper.items, shopper.enchants);
  return (item) => isForSaleTo(item, shopper, inventory);
}

export interface ItemPurchaseCheck {
  ok: boolean;
  /**
   * Set even when the purchase is refused, so that the price can still be shown.
   */
  effCost: number;
  /** Text for the buy button: what it does, or why buying is not possible. */
  reasonZh: string;
  reasonEn: string;
  /** Shown if the player tries to buy the item anyway. */
  errorZh: string;
  errorEn: string;
}

/** A few words for the buy button, and the whole sentence. */
type Obstacle = [reasonZh: string, reasonEn: string, error: MessagePair];

export function checkItemPurchase(item: ItemDefinition, shopper: Shopper, gold: number): ItemPurchaseCheck {
  const quote = quoteFor(item, shopper);
  const isWorn = item.id === shopper.trinketId;
  // A trinket that is already worn costs nothing. If the quote is not finite, the full price
  // stands in, so that texts such as "Out of Fountain (…)" contain a real number.
  const price = isWorn ? 0 : Number.isFinite(quote.effectiveCost) ? quote.effectiveCost : item.cost;
  // Rounded up, as gold can have fractions: with 299.4 gold and a price of 300, the text says 1,
  // not 0.6. The lower bound only matters when there is enough gold, and then the text is not
  // used.
  const need = Math.max(1, Math.ceil(price - gold));
  const deal = { item, shopper, quote, price, ...itemNames(item) };
  const poverty: Obstacle = [`还差 ${need} 金`, `Need ${need}g more`, explainPoverty(item, need)];
  // Lack of gold comes last, since saving up would not help while another obstacle remains.
  const obstacle = obstacleOfHero(deal) ?? obstacleOfBag(deal) ?? (gold < price ? poverty : undefined);
  const [reasonZh, reasonEn] = obstacle ?? actionOf(deal);
  const { zh: errorZh = '', en: errorEn = '' } = obstacle?.[2] ?? {};
  return { ok: !obstacle, effCost: price, reasonZh, reasonEn, errorZh, errorEn };
}

interface Deal {
  item: ItemDefinition;
  shopper: Shopper;
  quote: EffectiveItemCost;
  /**
   * What the player is shown and charged against his gold; it can differ from quote.effectiveCost
   * for a worn trinket or a quote that is not finite.
   */
  price: number;
  /** The name of the item. */
  zh: string;
  en: string;
}

function obstacleOfHero({ item, shopper, price, zh, en }: Deal): Obstacle | undefined {
  // Only trinkets are held to their minimum level here; for other items, 0 lets any level pass.
  const min = item.category === 'trinket' ? (item.minLevel ?? 0) : 0;
  const bar = findPurchaseBar(item, shopper);
  const barred: Obstacle | undefined = bar && [
    PURCHASE_BAR_LABELS[bar].zh,
    PURCHASE_BAR_LABELS[bar].en,
    explainPurchaseBar(bar, item),
  ];
  // A quest reward is reported before the closed shop, because returning to the fountain would not
  // make it purchasable. Other bars wait until place, level and worn trinket have been checked.
  if (bar === 'questReward') return barred;
  if (!shopper.inShopZone) {
    const reason = explainClosedShop(shopper.isShopLeftForGood);
    return shopper.isShopLeftForGood
      ? [`阵亡后可买 (${price})`, `After Death (${price})`, reason]
      : [`离开泉水 (${price})`, `Out of Fountain (${price})`, reason];
  }
  if (shopper.level < min)
    return [
      `需达到 Lv.${min}`,
      `Requires Lv.${min}`,
      { zh: `购买【${zh}】需达到 Lv.${min}`, en: `${en} requires Lv.${min}` },
    ];
  if (item.id === shopper.trinketId) return ['已佩戴当前饰品', 'Already Equipped', explainWornTrinket(item)];
  return barred;
}

function obstacleOfBag(deal: Deal): Obstacle | undefined {
  const { item, shopper, quote, zh, en } = deal;
  if (shopper.enchants.includes(item.id))
    return [
      '已附魔当前技能',
      'Already Enchanted',
      { zh: `战靴已附魔【${zh}】`, en: `Boots already enchanted with ${en}` },
    ];
  if (!Number.isFinite(quote.effectiveCost)) {
    return item.category === 'enchant'
      ? [
          '需先拥有二级鞋',
          'Requires T2 Boots',
          { zh: `附魔【${zh}】需先拥有二级神行靴`, en: 'Requires Tier-2 Boots first' },
        ]
      : [
          '需前置装备',
          'Missing Prereq',
          { zh: `缺少合成【${zh}】的前置装备`, en: 'Missing prerequisite item' },
        ];
  }
  // The matched slots are used up by the purchase, so their items cannot conflict with it. An
  // upgrade made from a component of the same limit group therefore remains possible.
  const kept = shopper.items.filter((_, slot) => !quote.matchedSlots.includes(slot)).map(getItemByNumericId);
  if (item.limitGroup && kept.some((held) => held?.limitGroup === item.limitGroup)) {
    const limit = ITEM_LIMIT_GROUP_LABELS[item.limitGroup];
    return [`限购冲突：${limit.zh}`, limit.en, explainLimit(item, item.limitGroup)];
  }
  const most = item.maxStack;
  // Checked before the room in the bag, because lacksRoom regards any stack already held as room,
  // even a full one.
  if (most > 1 && countHeld(deal) >= most)
    return [`已达堆叠上限 (${most})`, `Stack Full (${most})`, explainFullStack(item)];
  if (!lacksRoom(deal)) return undefined;
  // An elixir needs no slot if the hero is alive, as he consumes it at once.
  if (!isElixir(item)) return ['装备栏已满 (6/6)', 'Bag Full (6/6)', FULL_BAG];
  return shopper.isAlive
    ? undefined
    : [
        '阵亡满栏无法服用',
        'Full Bag (Dead)',
        {
          zh: '装备栏已满且处于阵亡状态，复活后方可立即服用灵药',
          en: 'Bag full while dead — wait to respawn to consume Elixir',
        },
      ];
}

/**
 * Called only when there is no obstacle, so a worn trinket, which also costs 0, does not get here.
 * For an elixir, a lack of room means that it is consumed directly.
 */
function actionOf(deal: Deal): TextPair {
  const { item, quote, price } = deal;
  if (item.category === 'trinket' && price === 0) return ['切换饰品 · 免费', 'Equip Trinket · Free'];
  if (item.category === 'enchant') return [`附魔战靴 · ${price} 金`, `Enchant · ${price}g`];
  if (isElixir(item) && lacksRoom(deal)) return [`立即服用 · ${price} 金`, `Consume · ${price}g`];
  return quote.discount > 0
    ? [`合成购买 · ${price} 金`, `Upgrade · ${price}g`]
    : [`购买 · ${price} 金`, `Buy · ${price}g`];
}

/**
 * No slot is needed for trinkets and enchantments, nor when components free theirs. Otherwise a 0
 * among the items marks an empty slot, and a stackable item can join copies already held.
 */
function lacksRoom(deal: Deal): boolean {
  const { item, shopper, quote } = deal;
  const needsSlot =
    item.category !== 'trinket' && item.category !== 'enchant' && quote.matchedSlots.length === 0;
  return needsSlot && !shopper.items.includes(0) && !(item.maxStack > 1 && countHeld(deal) > 0);
}

/**
 * Adds up the stacks of all slots with the item, so stacks of 2 and 3 give 5. Items are compared
 * by identity, so the deal must contain the catalog's own object, not a copy.
 */
function countHeld({ item, shopper: { items, stacks } }: Deal): number {
  return stacks.reduce(
    (sum, count, slot) => (getItemByNumericId(items[slot] ?? 0) === item ? sum + count : sum),
    0,
  );
}

/**
 * Elixirs are recognised by this prefix alone, so the id of a new one must start with it.
 */
function isElixir({ id }: ItemDefinition): boolean {
  return id.startsWith('c_el_');
}
