/*
 * Turns one input from a native app, a kind with a point and a number, into the order that is sent
 * to the match. A table maps the kind to a function, and orderFor looks it up and calls it with
 * the point already converted by onMap. The functions keep no state: the answer depends on the
 * input and the catalogs. Undefined means that there is nothing to send, and 'later' can come from
 * the casting and item functions, whose answers pass through unchanged.
 */
import { isAttackable } from '#client/targeting/attack-targets';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { orderCast, orderItem, orderWard } from '#native/cast-actions';
import { findTapped, type HostInput, onMap, pickNearPoint } from '#native/tapped-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackUnitFlags, type WireOrder } from '#shared/wire/command-record';
import { PingType, WireCommandType } from '#shared/wire/wire-enums';

const ATTACK_PICK_RANGE = 1550;
const LAST_WARD_KIND = 3;

const ORDERS: Readonly<Record<string, (input: HostInput) => WireOrder | 'later' | undefined>> = {
  stop: () => ({ type: WireCommandType.Stop }),
  move: moveTo,
  // Without a unit under the tap this is a plain walk to the point.
  right_click: (input) => {
    const target = findTapped(input);
    return target ? attackUnit(target) : moveTo(input);
  },
  attack: (input) => {
    // If nothing attackable is near enough to the point, the same input becomes an attack-move to
    // it.
    const target = pickNearPoint(input, ATTACK_PICK_RANGE, (unit) => isAttackable(input.hero, unit));
    return target ? attackUnit(target) : attackMove(input);
  },
  item: orderItem,
  ward: orderWard,
  recall: () => ({ type: WireCommandType.Recall }),
  hold: () => ({ type: WireCommandType.Hold }),
  attack_move: attackMove,
  // A number that is no index of SKILL_KEYS finds nothing there, so no order is made.
  learn: ({ n: slot }) => (SKILL_KEYS[slot] ? { type: WireCommandType.LevelUp, slot } : undefined),
  buy: ({ n: itemId }) => (getItemByNumericId(itemId) ? { type: WireCommandType.Buy, itemId } : undefined),
  sell: ({ n: invSlot }) => (isBagSlot(invSlot) ? { type: WireCommandType.Sell, invSlot } : undefined),
  undo: () => ({ type: WireCommandType.Undo }),
  swap: swapItems,
  // Out of range numbers go to the nearest end: 7 becomes 3 and -1 becomes 0.
  buy_ward: ({ n }) => ({ type: WireCommandType.BuyWard, wardKind: clamp(n, 0, LAST_WARD_KIND) }),
  surrender: ({ n }) => ({ type: WireCommandType.Surrender, vote: n === 0 ? 0 : 1 }),
  ping: ({ x, y, n }) => {
    const pingType = clamp(n, PingType.Normal, PingType.Rally);
    return { type: WireCommandType.Ping, pingType, flags: 0, x, y, targetId: 0 };
  },
  cast: orderCast,
};

/** The order for an input that is no matter of the player's hands; undefined if it has no effect now. */
export function orderFor(kind: string, input: HostInput): WireOrder | 'later' | undefined {
  // hasOwn keeps inherited names such as 'constructor' from being taken for orders. The second
  // spread must come last, so that the converted values replace the raw ones.
  return Object.hasOwn(ORDERS, kind) ? ORDERS[kind]!({ ...input, ...onMap(input) }) : undefined;
}

// ---------------------------------------------------------------- walking and attacking

function moveTo({ x, y }: Vec2): WireOrder {
  return { type: WireCommandType.Move, x, y, flags: 0 };
}

function attackMove({ x, y }: Vec2): WireOrder {
  return { type: WireCommandType.AttackMove, x, y, flags: 0 };
}

function attackUnit({ id }: InterpolatedUnit): WireOrder {
  return { type: WireCommandType.AttackUnit, targetId: id, flags: AttackUnitFlags.STICKY };
}

// ---------------------------------------------------------------- the bag

/** One number holds both slots, in three bits each. */
function swapItems({ n }: HostInput): WireOrder | undefined {
  // For example, 19 is 010 011 in bits: slotA is 3 and slotB is 2. Higher bits are ignored.
  const slotA = n & 7;
  const slotB = (n >> 3) & 7;
  // Three bits can say up to 7, so both slots are checked against the size of the bag.
  const isSwap = slotA !== slotB && isBagSlot(slotA) && isBagSlot(slotB);
  return isSwap ? { type: WireCommandType.SwapItem, slotA, slotB } : undefined;
}

function isBagSlot(slot: number): boolean {
  return slot >= 0 && slot < INVENTORY_SLOT_COUNT;
}
