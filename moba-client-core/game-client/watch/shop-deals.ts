import type { PendingShopCommands } from '#client/game-client/orders/pending-shop-commands';
import { isElixirOrder, type LocalShopSnapshot } from '#client/game-client/watch/local-shop-snapshot';
import { getItemByNumericId, getItemDef } from '#core/catalogs/item-catalog';
import { BAG_SLOTS, type ItemDefinition, TRINKET_INDEX } from '#core/model/items';
import type { ShopFeedback } from '#shared/view/hud-snapshot';

export interface ShopDeal extends Omit<ShopFeedback, 'id' | 'timestampMs' | 'ok'> {
  kind: Exclude<ShopFeedback['kind'], 'error'>;
}

/**
 * Gold increases constantly, so smaller changes do not count as a trade. Also the tolerance for comparing
 * prices.
 */
const GOLD_NOISE = { swap: 25, sale: 20, price: 20 };
const VERBS = {
  buy: ['已购买', 'Bought'],
  upgrade: ['已合成', 'Upgraded to'],
  enchant: ['已附魔', 'Enchanted'],
  consume: ['已立即服用', 'Consumed'],
  trinket: ['已切换饰品', 'Equipped'],
  sell: ['已出售', 'Sold'],
} as const;

interface BagChange {
  before: LocalShopSnapshot;
  now: LocalShopSnapshot;
  pending: PendingShopCommands;
  /** Inventory slots that now hold a different item or none. */
  slots: number[];
  gold: number;
}

/**
 * What the hero bought or sold between two frames. The order that asked for it is removed from the pending
 * ones. Undefined for other changes.
 */
export function recogniseShopDeal(
  before: LocalShopSnapshot,
  now: LocalShopSnapshot,
  pending: PendingShopCommands,
): ShopDeal | undefined {
  const slots = BAG_SLOTS.filter((slot) => before.items[slot] !== now.items[slot]);
  const change = { before, now, pending, slots, gold: Math.round(now.gold - before.gold) };
  const hasOtherTrinket = before.items[TRINKET_INDEX] !== now.items[TRINKET_INDEX];
  const enchantSlot = BAG_SLOTS.find((slot) => before.enchants[slot] !== now.enchants[slot]);
  const stackSlot = BAG_SLOTS.find(
    (slot) => !slots.includes(slot) && before.stacks[slot] !== now.stacks[slot],
  );

  if (isUndo(change)) return undoDeal(change, slots[0] ?? enchantSlot ?? stackSlot);
  // Enchanted boots take their enchantment along to the other slot.
  if (!hasOtherTrinket && isSwap(change)) return swapDeal(change);
  if (hasOtherTrinket && slots.length === 0) {
    const trinket = getItemByNumericId(now.items[TRINKET_INDEX]!);
    if (trinket) pending.takePendingShop('buy', trinket.id);
    return trinket && itemDeal('trinket', trinket, { slotIndex: TRINKET_INDEX, goldDelta: 0 });
  }
  const enchantment = enchantSlot !== undefined && getItemDef(now.enchants[enchantSlot] ?? '');
  if (enchantment)
    return itemDeal('enchant', enchantment, { slotIndex: enchantSlot, goldDelta: pay(change, enchantment) });
  if (slots.length === 0 && now.hasDrunkElixir(before, pending)) {
    const elixir = getItemDef(pending.list.find(isElixirOrder)?.itemId ?? '');
    if (elixir) return itemDeal('consume', elixir, { goldDelta: pay(change, elixir) });
  }
  const hasGrown = stackSlot !== undefined && now.stacks[stackSlot]! > before.stacks[stackSlot]!;
  const stack = hasGrown ? stackDeal(change, stackSlot) : undefined;
  return stack ?? (slots.some((slot) => now.items[slot]) ? purchaseDeal(change) : saleDeal(change));
}

/** Without an order, only gold tells: who drinks a potion at the shop can no longer undo anything either. */
function isUndo({ before, now, gold, pending: { list } }: BagChange): boolean {
  if (now.undoDepth >= before.undoDepth) return false;
  if (list.some(({ kind }) => kind === 'undo')) return true;
  return now.inShopZone && list.length === 0 && Math.abs(gold) >= GOLD_NOISE.sale;
}

function undoDeal({ pending, gold }: BagChange, slotIndex: number | undefined): ShopDeal {
  pending.takePendingShop('undo');
  return { kind: 'undo', slotIndex, ...withGold('已撤销上次交易', 'Undid last shop action', gold) };
}

function isSwap({ before, now, slots, gold }: BagChange): boolean {
  const contentOf = ({ items }: LocalShopSnapshot) =>
    slots
      .map((slot) => items[slot]!)
      .toSorted((a, b) => a - b)
      .join();
  const isFree = now.undoDepth <= before.undoDepth && Math.abs(gold) < GOLD_NOISE.swap;
  return slots.length > 0 && isFree && contentOf(before) === contentOf(now);
}

function swapDeal({ pending, slots }: BagChange): ShopDeal {
  const slotIndex = pending.takePendingShop('swap')?.slotB ?? slots.at(-1);
  return { kind: 'swap', slotIndex, messageZh: '已调整装备栏位置', messageEn: 'Swapped item slots' };
}

function stackDeal(change: BagChange, slotIndex: number): ShopDeal | undefined {
  const item = getItemByNumericId(change.now.items[slotIndex]!);
  if (!item) return undefined;
  // Stacks also change by refilling or counting kills, so only those ordered or paid for count as
  // purchases.
  const isPaidFor = change.gold < 0 && change.slots.length === 0;
  if (!isPaidFor && !change.pending.list.some(({ itemId }) => itemId === item.id)) return undefined;
  return itemDeal('buy', item, {
    slotIndex,
    stackCount: change.now.stacks[slotIndex],
    goldDelta: pay(change, item),
  });
}

function purchaseDeal(change: BagChange): ShopDeal | undefined {
  const { before, now, pending, slots } = change;
  const filled = slots.filter((slot) => now.items[slot]);
  const lastOrdered = pending.list.findLast(({ kind }) => kind === 'buy')?.itemNumId;
  const slotIndex = filled.find((slot) => now.items[slot] === lastOrdered) ?? filled.at(-1)!;
  const item = getItemByNumericId(now.items[slotIndex]!);
  if (!item) return undefined;
  const order = pending.takePendingShop('buy', item.id);
  if (item.notDirectlyPurchasable && !order) return undefined;
  if (!order && change.gold >= 0) return giftDeal(item, slotIndex);
  const isUpgrade =
    (filled.length < slots.length || before.items[slotIndex] !== 0) && Boolean(item.from?.length);
  const price = order?.expectedCost ?? (isUpgrade ? undefined : item.cost);
  // A bot that plays for somebody buys several items at once. The gold spent is the price of all of them.
  const goldDelta = filled.length > 1 && price !== undefined ? 0 - price : paid(change, price);
  return itemDeal(isUpgrade ? 'upgrade' : 'buy', item, { slotIndex, goldDelta });
}

/** A rune gives boots. */
function giftDeal(item: ItemDefinition, slotIndex: number): ShopDeal {
  const { name, nameEn = name } = item;
  const texts = { messageZh: `免费获得【${name}】`, messageEn: `${nameEn} for free` };
  return { ...itemDeal('buy', item, { slotIndex, goldDelta: 0 }), ...texts };
}

function saleDeal({ before, now, pending, slots, gold }: BagChange): ShopDeal | undefined {
  // Whoever sells one of several potions keeps the others in the same slot.
  const soldSlot = pending.list.find(({ kind }) => kind === 'sell')?.invSlot ?? -1;
  const slotIndex = now.stacks[soldSlot]! < before.stacks[soldSlot]! ? soldSlot : slots[0];
  if (slotIndex === undefined) return undefined;
  const order = pending.takePendingShop('sell');
  const wasUsedUp = !order && now.undoDepth <= before.undoDepth && gold < GOLD_NOISE.sale;
  // The last charge of a potion may be used in the same frame in which a bounty is paid.
  if (wasUsedUp || (!order && !now.inShopZone)) return undefined;
  const item = getItemByNumericId(before.items[slotIndex]!);
  return itemDeal('sell', item, { slotIndex, goldDelta: gold > 0 ? gold : (item?.sellPrice ?? 0) });
}

function pay(change: BagChange, item: ItemDefinition): number {
  return paid(change, change.pending.takePendingShop('buy', item.id)?.expectedCost ?? item.cost);
}

/** As a change of gold, which is never above 0. */
function paid({ gold }: BagChange, expectedCost: number | undefined): number {
  const spent = Math.max(0, -gold);
  return (
    0 -
    (expectedCost !== undefined && Math.abs(expectedCost - spent) <= GOLD_NOISE.price ? expectedCost : spent)
  );
}

function itemDeal(
  kind: keyof typeof VERBS,
  item: ItemDefinition | undefined,
  facts: Pick<ShopDeal, 'slotIndex' | 'stackCount'> & { goldDelta: number },
): ShopDeal {
  const { id: itemId, name: itemName = '装备', nameEn: itemNameEn = itemName } = item ?? {};
  const [zh, en] = VERBS[kind];
  const count = facts.stackCount ? `×${facts.stackCount}` : '';
  const texts = withGold(
    `${zh}【${itemName}】${count}`,
    `${en} ${itemNameEn} ${count}`.trimEnd(),
    facts.goldDelta,
  );
  return { kind, itemId, itemName, itemNameEn, ...facts, ...texts };
}

function withGold(
  zh: string,
  en: string,
  goldDelta: number,
): Pick<ShopDeal, 'messageZh' | 'messageEn' | 'goldDelta'> {
  if (goldDelta === 0) return { messageZh: zh, messageEn: en, goldDelta };
  const signed = goldDelta > 0 ? `+${goldDelta}` : goldDelta;
  return { messageZh: `${zh} (${signed} 金)`, messageEn: `${en} (${signed}g)`, goldDelta };
}
