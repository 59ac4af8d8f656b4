/*
 * Builds the shop as a flat list of positioned cells from a selection record, which the caller
 * keeps, and an adapter that supplies the bag, gold, quotes and trading. Taps change the record in
 * place or send an order through the adapter, and the result becomes visible when the cells are
 * built again. The cell builder itself knows nothing of the world: a separate function wraps the
 * world state in an adapter, so anything else that fits ShopAdapter can use the same panel.
 */
import type { ShopOrder } from '#adventure/stage/run/input-trace';
import type { ShopAdapter } from '#adventure/stage/run/shop-adapter';
import { buildPanelHeader, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { getItemDef, ITEM_CATALOG } from '#core/catalogs/item-catalog';
import type { ItemCategory, ItemDefinition } from '#core/model/items';
import type { ItemQuote } from '#core/sessions/pve-combat-session';

/** The selected page, item and slot. The caller keeps this record between frames. */
export interface ShopPanelState {
  /**
   * Index into SHOP_TABS and, in step with it, into WARES.
   */
  category: number;
  /**
   * Counted from 0; the page cell shows it plus 1.
   */
  page: number;
  item: string;
  /** -1 if no slot is selected. */
  slot: number;
}

export const SHOP_TABS: readonly { label: string; categories: readonly ItemCategory[] }[] = [
  { label: '基础', categories: ['starter', 'basic'] },
  { label: '进阶', categories: ['epic'] },
  { label: '神装', categories: ['legendary'] },
  { label: '鞋履', categories: ['boots', 'enchant'] },
  { label: '野辅', categories: ['jungle', 'support'] },
  { label: '消耗', categories: ['consumable'] },
  { label: '饰品', categories: ['trinket'] },
];

/**
 * Computed once on loading, cheapest first. `filter` returns a new array, so sorting leaves the
 * order of ITEM_CATALOG alone.
 */
const WARES: readonly (readonly ItemDefinition[])[] = SHOP_TABS.map(({ categories }) =>
  ITEM_CATALOG.filter(
    ({ category, notDirectlyPurchasable }) => !notDirectlyPurchasable && categories.includes(category),
  ).sort((a, b) => a.cost - b.cost),
);
const WARES_SHOWN = 9;
const NO_SLOT = -1;

export function createShopPanelState(): ShopPanelState {
  return { category: 0, page: 0, item: '', slot: NO_SLOT };
}

export function createWorldShopAdapter(
  world: WorldPlayerState,
  notify: (text: string, ok: boolean) => void,
  extra?: () => void,
): ShopAdapter {
  // Gold, `canUndo` and `shopZone` are read once here and go stale after a trade or a step, so a
  // new adapter is needed for fresh cells. `quote` and `trade` ask the world at the time of the
  // call.
  const { items, gold } = world.player;
  return {
    items,
    itemStacks: world.itemStacks,
    itemRefunds: world.itemRefunds,
    gold,
    extra,
    canUndo: world.canUndoMobaEquipment(),
    shopZone: world.isInShopZone(),
    quote(itemId) {
      const { ok: canBuy, ...quote } = world.quoteMobaEquipment(itemId);
      return { canBuy, ...quote };
    },
    trade(order) {
      const { text, ok } = tradeInWorld(world, order);
      notify(text, ok);
    },
  };
}

/**
 * Carries out one action per order, tested as buy, sell, then swap; an order with none of these
 * counts as undo. Slots are compared with undefined because 0 is a valid slot to sell from.
 */
function tradeInWorld(
  world: WorldPlayerState,
  { buyItemId, sellItemSlot, swapItemSlots }: ShopOrder,
): { text: string; ok: boolean } {
  if (buyItemId !== undefined) {
    const { ok, cost, reasonZh } = world.buyMobaEquipment(buyItemId);
    const name = getItemDef(buyItemId)?.name ?? buyItemId;
    return { ok, text: ok ? `购入 ${name}  −${cost} 金币` : reasonZh || '不可购买' };
  }
  if (sellItemSlot !== undefined) {
    const { ok, refund } = world.sellMobaEquipment(sellItemSlot);
    return { ok, text: ok ? `出售  +${refund} 金币` : '当前无法出售' };
  }
  if (swapItemSlots) {
    const ok = world.swapMobaEquipment(...swapItemSlots);
    return { ok, text: ok ? '已交换位置' : '当前无法换位' };
  }
  const { ok, reasonZh } = world.undoMobaEquipment();
  return { ok, text: ok ? '交易已撤销' : reasonZh || '当前无法撤销' };
}

/**
 * Seven categories with nine items per page, a button to buy or sell, and the bag, whose slots can be swapped
 * by tapping both.
 */
export function buildWorldShopCells(
  state: ShopPanelState,
  adapter: ShopAdapter,
  close: () => void,
): PanelCell[] {
  const wares = WARES[state.category]!;
  // With 20 wares there are 3 pages, and the last one shows 2 items. An empty category still has
  // one page, which keeps the remainder in `turn` defined.
  const pages = Math.max(1, Math.ceil(wares.length / WARES_SHOWN));
  const shown = wares.slice(WARES_SHOWN * state.page, WARES_SHOWN * (state.page + 1));
  // Without a known item in the state, the first ware of the page is selected. After a tap on the
  // bag this can be an item that is not on the page at all.
  const selected = getItemDef(state.item) ?? shown[0];
  // Used for the buy button, for the price of the selected ware and, through `consumedSlots`, to
  // highlight the bag slots the purchase would use up.
  const quote = selected && adapter.quote(selected.id);
  const held = state.slot === NO_SLOT ? undefined : getItemDef(adapter.items[state.slot] ?? '');
  // A selected bag slot takes precedence over the selected ware in the recipe cell.
  const detail = held ?? selected;
  // Adding `pages` keeps the remainder from going negative: from page 0 of 3, one page back gives
  // (0 - 1 + 3) % 3 = 2. The item is cleared so that the new page selects its own first ware.
  const turn = (pagesOn: number) => () =>
    Object.assign(state, { page: (state.page + pagesOn + pages) % pages, item: '', slot: NO_SLOT });
  const hint = selected?.tacticalDescZh || '选择装备查看详情';
  const recipe = detail?.from.map((id) => getItemDef(id)?.name ?? id).join(' + ');
  return [
    ...headerCells(adapter, close),
    ...SHOP_TABS.map(({ label: title }, category) =>
      cellAt(`tab_${category}`, [10 + 95 * category, 44, 90, 33], {
        title,
        active: category === state.category,
        // Starts from a fresh state, since the old page number may not exist in the new category.
        tap: () => Object.assign(state, createShopPanelState(), { category }),
      }),
    ),
    ...shown.map(({ id, name }, index) => {
      const { cost } = id === selected?.id ? quote! : adapter.quote(id);
      // Three columns, filled row by row: index 4 is column 1 of row 1, at x 153 and y 128. A cost
      // that is not finite is shown as an unmet condition instead of a number.
      return cellAt(`item_${id}`, [10 + 143 * (index % 3), 82 + 46 * Math.floor(index / 3), 139, 42], {
        title: name,
        icon: id,
        detail: Number.isFinite(cost) ? `${cost} 金币` : '条件未满足',
        active: state.slot === NO_SLOT && id === selected?.id,
        tap: () => Object.assign(state, { item: id, slot: NO_SLOT }),
      });
    }),
    cellAt('prev', [10, 221, 54, 34], { title: '上页', disabled: pages === 1, tap: turn(-1) }),
    cellAt('next', [130, 221, 54, 34], { title: '下页', disabled: pages === 1, tap: turn(1) }),
    cellAt('page', [65, 221, 64, 34], { title: `${state.page + 1} / ${pages}` }),
    cellAt('hint', [190, 221, 474, 34], {
      title: state.slot === NO_SLOT ? hint : '再点一个槽位换位，点原位取消',
    }),
    cellAt('recipe', [442, 82, 228, 50], {
      title: detail?.name ?? '暂无装备',
      detail: recipe || detail?.tacticalDescZh || ' ',
    }),
    state.slot === NO_SLOT ? buyCell(adapter, selected, quote) : sellCell(state, adapter),
    cellAt('undo', [444, 182, 224, 35], {
      title: '撤销上一笔交易',
      disabled: !adapter.canUndo,
      tap: () => {
        // Undoing can change what lies in the bag, so a selected slot might no longer hold the
        // same item.
        state.slot = NO_SLOT;
        adapter.trade({ undoPurchase: true });
      },
    }),
    ...adapter.items.map((id, slot) =>
      cellAt(`slot_${slot}`, [10 + 111 * slot, 261, 106, 45], {
        title: id ? (getItemDef(id)?.name ?? id) : `空位 ${slot + 1}`,
        icon: id ?? undefined,
        active: state.slot === NO_SLOT ? quote?.consumedSlots.includes(slot) : slot === state.slot,
        tap: () => tapSlot(state, adapter, slot),
      }),
    ),
  ];
}

function headerCells(adapter: ShopAdapter, close: () => void): PanelCell[] {
  const { gold, shopZone, message, extra, recommend, upgrade } = adapter;
  const place = shopZone ? '可交易' : '离开补给区';
  const title = `战场装备   ·   ${Math.floor(gold)} 金币   ·   ${place}${message ? `   ${message}` : ''}`;
  const [titleCell, closeCell] = buildPanelHeader(title, close) as [PanelCell, PanelCell];
  // The title shrinks to make room for the buttons. With `extra` present, the advice and skill
  // buttons also move left, ending at 478, before the build button at 494.
  if (recommend) titleCell.w = extra ? 240 : 342;
  else if (extra) titleCell.w = 476;
  const [advice, skills] = extra ? [254, 365] : [358, 470];
  const buttons = [
    extra && cellAt('build', [494, 6, 90, 34], { title: '英雄备战', tap: extra }),
    recommend && cellAt('recommend', [advice, 6, 105, 34], { title: '推荐出装', tap: recommend }),
    upgrade && cellAt('upgrade', [skills, 6, 113, 34], { title: '技能自动加点', tap: upgrade }),
  ];
  return [titleCell, closeCell, ...buttons.filter((cell) => cell !== undefined)];
}

/**
 * Buying and selling share this place, as only one of the two cells is built at a time.
 */
const MAIN_BUTTON = [444, 136, 224, 42] as const;

function buyCell(
  adapter: ShopAdapter,
  item: ItemDefinition | undefined,
  quote: ItemQuote | undefined,
): PanelCell {
  const { canBuy = false, cost = 0, reasonZh = '', consumedSlots = [] } = quote ?? {};
  // A purchase that uses up items from the bag is labelled as combining, any other as buying.
  return cellAt('buy', MAIN_BUTTON, {
    title: canBuy ? `${consumedSlots.length > 0 ? '合成' : '购买'}  ${cost} 金币` : reasonZh || '条件未满足',
    active: canBuy,
    disabled: !canBuy,
    tap: () => item && adapter.trade({ buyItemId: item.id }),
  });
}

function sellCell(state: ShopPanelState, adapter: ShopAdapter): PanelCell {
  // Refunds are kept per slot, not per item. A missing one counts as 0, which disables the button.
  const refund = adapter.itemRefunds[state.slot] ?? 0;
  const canSell = adapter.shopZone && refund > 0;
  return cellAt('sell', MAIN_BUTTON, {
    title: canSell ? `出售  +${refund} 金币` : adapter.shopZone ? '不可出售' : '需回补给点',
    active: canSell,
    disabled: !canSell,
    tap: () => {
      // The order has to be made before the selection is cleared, or it would carry -1 as its
      // slot.
      adapter.trade({ sellItemSlot: state.slot });
      state.slot = NO_SLOT;
    },
  });
}

/**
 * The first tap selects a slot, the second swaps it with another or, on the same slot, cancels. An
 * empty slot is ignored as the first tap but accepted as the second, which moves the item there.
 */
function tapSlot(state: ShopPanelState, adapter: ShopAdapter, slot: number): void {
  if (state.slot === NO_SLOT) {
    const item = adapter.items[slot];
    // The item is stored as well, so it stays the selected one for buying after the slot is
    // released.
    if (item) Object.assign(state, { slot, item });
    return;
  }
  if (slot !== state.slot) adapter.trade({ swapItemSlots: [state.slot, slot] });
  state.slot = NO_SLOT;
}
