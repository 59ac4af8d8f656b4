/*
 * Runs the shop's buying, selling, swapping and undoing on one hero and checks the result code
 * together with the gold, slots, trinket and counters left behind. The hero is a shared variable
 * rebuilt before each test, and some cases replace it to change its resource or stacks. Bags are
 * mostly filled by writing slots directly, so those items cost nothing and leave no history, while
 * purchases go through the real rules and do. Expected prices are written as sums, so that the
 * discount or refund behind each one stays readable.
 */
import { beforeEach, expect, test } from 'vitest';
import { ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { buyItem, sellItem, swapItems } from '#core/content/items/shop';
import { undoShopAction } from '#core/content/items/shop-undo';
import { isUnitInShopZone, type ShopRulesCtx } from '#core/content/items/shop-zone';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { createRuneState, tickRuneState } from '#core/content/runes/rune-state';
import { hasCc } from '#core/model/crowd-control';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';

/**
 * Second 200 lies past the free trinket period, so a trinket change with this context starts a
 * cooldown. Tests of the early match override the time.
 */
const ctx: ShopRulesCtx = {
  timeSec: 200,
  fountainPos: { blue: { x: 0, y: 0 }, red: { x: 9000, y: 9000 } },
  isAramMode: false,
  allowAnywhereShop: false,
};
let hero: Unit;

beforeEach(() => {
  hero = makeUnit({ set: { gold: 10000 } });
});

/**
 * Overwrites only the slots for which an id is passed; later slots keep their items. Clearing the
 * whole bag therefore takes six arguments.
 */
function give(...ids: (string | null)[]): void {
  ids.forEach((id, slot) => {
    hero.inventory[slot] = id === null ? null : item(id);
  });
}

function item(itemId: string, set: Partial<InventoryItem> = {}): InventoryItem {
  return { itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0, ...set };
}

const heldIds = () => hero.inventory.map((held) => held?.itemId ?? null);
const buy = (id: string, set: Partial<ShopRulesCtx> = {}) => buyItem(hero, id, { ...ctx, ...set }, true).code;

test('a recipe takes owned parts, the parts of missing parts, and the place of the first one found', () => {
  // Edge of the Boundless needs a ridgecleaver, a stonebreaker and a cloak.
  give('i_cloak', null, 'i_pick', null, 'i_bf', 'i_pick');
  expect(buy('i_ie')).toBe('OK');
  expect(heldIds()).toEqual([null, null, null, null, 'i_ie', 'i_pick']);
  // The recipe takes slots 4, 2 and 0 in its own order, so the result lands in slot 4, not in the
  // lowest slot. The price is 3300 - 3025 = 275. The second i_pick stays, because each component
  // takes one slot, the lowest that matches.
  expect(hero.gold).toBe(10000 - (3300 - 1550 - 875 - 600));

  // Sunblaze Plate: the hero does not have the slag plate, but has the bloodjade that it is made of.
  give('i_ruby', null, null, null, null, null);
  hero.gold = 10000;
  expect(buy('i_sun')).toBe('OK');
  expect(heldIds()[0]).toBe('i_sun');
  // The missing component gives no discount itself, but the search goes down into its parts and
  // finds the 450 of i_ruby, which leaves 2250 to pay.
  expect(hero.gold).toBe(10000 - (2700 - 450));
});

// The id 'constructor' is a name that every plain object inherits, so a careless catalog lookup
// would find something for it.
test.each<[string, () => void, string, Partial<ShopRulesCtx>?]>([
  ['an unknown item', () => {}, 'constructor'],
  ['the finished support item', () => {}, 'i_sup2'],
  ['the jungle item without Smite', () => {}, 'i_jg'],
  ['an enchant without finished boots', () => give('i_boots'), 'i_ench_home'],
  ['a second lifeline', () => give('i_maw'), 'i_lifeline'],
  [
    'a mana potion without mana',
    () => (hero = makeUnit({ resourceType: 'energy', set: { gold: 99 } })),
    'c_mp',
  ],
  ['a trinket above the level', () => {}, 't_blue'],
])('refuses %s and changes nothing', (_name, prepare, id) => {
  prepare();
  // Needs a deep copy taken after the preparation: a purchase can change the inventory in place,
  // and a kept reference would then equal itself whatever happened.
  const before = structuredClone([hero.gold, hero.inventory, hero.trinket]);
  expect(buy(id)).toBe('E_BAD_ARG');
  expect([hero.gold, hero.inventory, hero.trinket]).toEqual(before);
});

test('a recipe may use up the item of its limited group, and inherits the running cooldown', () => {
  give('i_qss');
  hero.inventory[0]!.cooldownRemaining = 40;
  // The conflict check skips slots that the recipe consumes; otherwise the held i_qss would block
  // its own upgrade.
  expect(buy('i_msci')).toBe('OK');
  expect(hero.inventory[0]).toMatchObject({ itemId: 'i_msci', cooldownRemaining: 40 });
});

test('stacks are limited for the whole bag, elixirs are drunk when it is full, and each is paid', () => {
  for (let i = 0; i < 5; i++) expect(buy('c_hp')).toBe('OK');
  // Five slots are still free here, so the refusal comes from the limit on stacks, not from a lack
  // of room.
  expect(buy('c_hp')).toBe('E_INV_FULL');
  expect(hero.inventory[0]).toMatchObject({ itemId: 'c_hp', stacks: 5 });
  expect(hero.gold).toBe(10000 - 5 * 50);

  give('i_bf', 'i_bf', 'i_bf', 'i_bf', 'i_bf', 'i_bf');
  applyBuff(hero, { key: 'elixir_iron', sourceId: hero.id, now: 0 });
  expect(buy('c_el_wrath')).toBe('OK');
  // The new elixir replaces the running one instead of adding a second buff.
  expect(hero.buffs.map((buff) => buff.key)).toEqual(['elixir_wrath']);
  expect(hero.gold).toBe(10000 - 5 * 50 - 500);
  expect(hero.undoStack).toEqual([]);
  // A dead hero may still trade, but cannot drink, so with a full bag the elixir has nowhere to
  // go.
  hero.alive = false;
  expect(buy('c_el_wrath')).toBe('E_INV_FULL');
});

test('changing an enchant costs the difference, the same one is not for sale', () => {
  give('i_boot_zerk');
  expect(buy('i_ench_home')).toBe('OK');
  expect(buy('i_ench_capt')).toBe('OK');
  expect(hero.gold).toBe(10000 - 600);
  // For the enchant already worn, the computed price is infinite, which shows up as a lack of gold
  // rather than as a bad argument.
  expect(buy('i_ench_capt')).toBe('E_NO_GOLD');
  // 70 % of the price is paid for both boots and enchantment.
  sellItem(hero, 0, ctx);
  expect(hero.gold).toBe(10000 - 600 + 770 + 420);
});

// Seconds 89 and 90 are the two sides of the limit: before it the new trinket comes with a charge
// and no cooldown, from it on with 60 seconds and no charge.
test('changing the trinket is free early in the match, and later starts its cooldown', () => {
  expect(buy('t_red', { timeSec: 89 })).toBe('OK');
  expect(buy('t_yellow', { timeSec: 89 })).toBe('OK');
  expect(hero.trinket).toMatchObject({ cooldownRemaining: 0, charges: 1, maxCharges: 2 });
  buy('t_red', { timeSec: 90 });
  buy('t_yellow', { timeSec: 90 });
  expect(hero.trinket).toMatchObject({ cooldownRemaining: 60, charges: 0 });
  hero.trinket!.chargeTimer = 30;
  // Slot 6 addresses the trinket, after the six bag slots 0 to 5. With no charge left, the result
  // exceeds the 60 seconds of the cooldown alone.
  expect(getItemSlotCooldown(hero, 6)).toBe(90);
  expect(hero.undoStack).toEqual([]);
});

test('every item without an active shows the cooldown of its passive', () => {
  hero.gaCooldown = 30;
  hero.lifelineCooldown = 30;
  hero.ludenCooldown = 30;
  hero.spellbladeCooldown = 30;
  hero.spellShieldCooldown = 30;
  // All timers hold the same 30, so an item whose passive is not linked to one of them fails, and
  // its id is shown as the message.
  for (const { id, active, passiveCooldown } of ITEM_CATALOG) {
    if (active || passiveCooldown === undefined) continue;
    give(id);
    expect(getItemSlotCooldown(hero, 0), id).toBe(30);
  }
});

test('selling removes effects of the last copy, and undoing restores them', () => {
  buy('i_sup1');
  sellItem(hero, 0, ctx);
  expect(buy('i_sup1')).toBe('E_BAD_ARG');
  // The refused purchase added nothing to the history, so this undoes the sale and lifts the lock.
  expect(undoShopAction(hero, ctx).code).toBe('OK');
  expect(hero.soldQuestItemLocked).toBe(false);

  hero = makeUnit({ set: { gold: 10000, gloryStacks: 8 } });
  give(null, 'i_dark_seal', 'i_banshee');
  // The second copy goes to the empty slot 0. Selling slot 2 then leaves one copy, and the shield
  // must stay until that one is sold too.
  buy('i_banshee');
  sellItem(hero, 2, ctx);
  expect(hasCc(hero, 'spell_shield')).toBe(true);
  sellItem(hero, 0, ctx);
  sellItem(hero, 1, ctx);
  expect(hasCc(hero, 'spell_shield')).toBe(false);
  expect(hero.gloryStacks).toBe(0);
  undoShopAction(hero, ctx);
  undoShopAction(hero, ctx);
  expect(hasCc(hero, 'spell_shield')).toBe(true);
  expect(hero.gloryStacks).toBe(8);
});

test('a sale cannot be undone without its gold, and undoing never heals', () => {
  give('i_bf');
  sellItem(hero, 0, ctx);
  hero.gold = 100;
  // The price is checked before the entry is removed, so a refused undo can be tried again once
  // the gold is there. Exactly 1085, 70 % of 1550, is enough.
  expect(undoShopAction(hero, ctx).code).toBe('E_NO_GOLD');
  hero.gold = 1085;
  hero.hp = 50;
  expect(undoShopAction(hero, ctx).code).toBe('OK');
  expect([hero.gold, hero.hp, heldIds()[0]]).toEqual([0, 50, 'i_bf']);
  expect(undoShopAction(hero, ctx).code).toBe('E_UNDO_EMPTY');
});

test('undoing a trade resets no cooldown of anything used since', () => {
  give('i_redemption', 'i_qss');
  hero.trinket = item('t_yellow', { charges: 2, maxCharges: 2, chargeTimer: 0 });
  buy('i_msci');
  buy('i_long');
  for (const held of hero.inventory) if (held?.itemId !== 'i_long' && held) held.cooldownRemaining = 80;
  Object.assign(hero.trinket, { charges: 0, chargeTimer: 5 });
  // The first undo must carry the 80 seconds onto the restored i_msci, because the second one
  // reads them from there for i_qss, through their shared active group.
  undoShopAction(hero, ctx);
  undoShopAction(hero, ctx);
  expect(hero.inventory.slice(0, 2)).toMatchObject([
    { itemId: 'i_redemption', cooldownRemaining: 80 },
    // Using the crescent also counts as using the ribbon from which it was made.
    { itemId: 'i_qss', cooldownRemaining: 80 },
  ]);
  expect(hero.trinket).toMatchObject({ charges: 0, chargeTimer: 5 });

  buy('i_long');
  buy('t_red');
  // Trinket changes are not recorded, so this undoes i_long, whose snapshot holds t_yellow. As
  // another trinket is worn now, the old one returns with the cooldown of a new purchase.
  undoShopAction(hero, ctx);
  expect(hero.trinket).toMatchObject({ itemId: 't_yellow', charges: 0, cooldownRemaining: 60 });
});

test('boots that a rune delivers survive the undo of an older trade', () => {
  hero.runePage = {
    primaryTree: 'lingxi',
    keystone: 'r_k_glacial',
    primaryMinors: ['r_m_boots', 'r_m_biscuit', 'r_m_insight'],
    secondaryTree: 'pojun',
    secondaryMinors: ['r_m_triumph', 'r_m_coup'],
    shards: ['cdr', 'armor', 'hp'],
  };
  hero.runeState = createRuneState();
  buy('i_long');
  // Delivering the boots empties the history. An undo puts back the whole earlier inventory, so
  // the older entry would delete them.
  tickRuneState(hero, 1 / 30, 720, true);
  expect(undoShopAction(hero, ctx).code).toBe('E_UNDO_EMPTY');
  expect(heldIds().slice(0, 2)).toEqual(['i_long', 'i_boots']);
});

test('the history keeps as many trades as the wire can count', () => {
  // Nine rounds make 18 trades, of which the three oldest drop out.
  for (let i = 0; i < 9; i++) {
    buy('i_long');
    sellItem(hero, 0, ctx);
  }
  expect(hero.undoStack).toHaveLength(15);
  for (let i = 0; i < 15; i++) expect(undoShopAction(hero, ctx).code).toBe('OK');
  expect(undoShopAction(hero, ctx).code).toBe('E_UNDO_EMPTY');
});

test('slots are swapped by whole numbers only', () => {
  give('i_bf', 'i_rod');
  expect(swapItems(hero, 0, 5).ok).toBe(true);
  expect(heldIds()).toEqual([null, 'i_rod', null, null, null, 'i_bf']);
  // NaN fails every comparison and 1.5 lies within the range, so a check of the bounds alone would
  // let both through.
  for (const slot of [6, -1, 1.5, Number.NaN]) {
    expect(swapItems(hero, 0, slot).code).toBe('E_BAD_ARG');
    expect(sellItem(hero, slot, ctx).code).toBe('E_BAD_ARG');
  }
});

// The distance limit is inclusive: 1200 still counts, 1201 does not. A session's own rule comes
// before the one for dead heroes, so it can refuse even them.
test.each<[string, Partial<Unit>, Partial<ShopRulesCtx>, boolean]>([
  ['at the fountain', { x: 1200 }, {}, true],
  ['away from it', { x: 1201 }, {}, false],
  ['dead, anywhere', { x: 5000, alive: false }, {}, true],
  ['in the single-lane mode, having left', { leftFountainSinceRespawn: true }, { isAramMode: true }, false],
  ['where a session forbids it', { alive: false }, { customShopZone: () => false }, false],
  ['in the training mode', { x: 5000 }, { allowAnywhereShop: true }, true],
])('shop zone: %s', (_name, set, rules, expected) => {
  expect(isUnitInShopZone(Object.assign(hero, set), { ...ctx, ...rules })).toBe(expected);
});
