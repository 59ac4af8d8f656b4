import {
  type AttackButtonMode,
  attackSearchRange,
  isAttackable,
  pickBestTarget,
} from '#client/touch-hud/targeting/attack-targets';
import { DEFAULT_ATTACK_RANGE } from '#client/touch-hud/touch-hud-snapshot';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { orderCast, orderItem, orderWard } from '#native/cast-actions';
import { findTapped, type HostInput, onMap, pickNearPoint } from '#native/tapped-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackUnitFlags, MoveFlags, type WireOrder } from '#shared/wire/command-record';
import { PingType, WireCommandType } from '#shared/wire/wire-enums';

const STICK_DISTANCE = 800;
const LEAST_STICK = 0.01;
const ATTACK_PICK_RANGE = 1550;
const LAST_WARD_KIND = 3;

/** The order for each kind of input; undefined if it has no effect now. */
const ORDERS = {
  stick: steer,
  stop: () => ({ type: WireCommandType.Stop }),
  move: moveTo,
  right_click: (input) => {
    const target = findTapped(input);
    return target ? attackUnit(target) : moveTo(input);
  },
  lasthit: (input) => attackByButton(input, 'lasthit'),
  tower: (input) => attackByButton(input, 'tower'),
  attack: (input) => {
    if (input.stick) return attackByButton(input, 'normal');
    const target = pickNearPoint(input, ATTACK_PICK_RANGE, (unit) => isAttackable(input.hero, unit));
    return target ? attackUnit(target) : attackMove(input);
  },
  item: orderItem,
  ward: orderWard,
  recall: () => ({ type: WireCommandType.Recall }),
  hold: () => ({ type: WireCommandType.Hold }),
  attack_move: attackMove,
  learn: ({ n: slot }) => (SKILL_KEYS[slot] ? { type: WireCommandType.LevelUp, slot } : undefined),
  buy: ({ n: itemId }) => (getItemByNumericId(itemId) ? { type: WireCommandType.Buy, itemId } : undefined),
  sell: ({ n: invSlot }) => (isBagSlot(invSlot) ? { type: WireCommandType.Sell, invSlot } : undefined),
  undo: () => ({ type: WireCommandType.Undo }),
  swap: swapItems,
  buy_ward: ({ n }) => ({ type: WireCommandType.BuyWard, wardKind: clamp(n, 0, LAST_WARD_KIND) }),
  surrender: ({ n }) => ({ type: WireCommandType.Surrender, vote: n === 0 ? 0 : 1 }),
  ping: ({ x, y, n }) => {
    const pingType = clamp(n, PingType.Normal, PingType.Rally);
    return { type: WireCommandType.Ping, pingType, flags: 0, x, y, targetId: 0 };
  },
  cast: orderCast,
} satisfies Record<string, (input: HostInput) => WireOrder | undefined>;

export type HostActionKind = keyof typeof ORDERS;

export function isHostActionKind(kind: string): kind is HostActionKind {
  return Object.hasOwn(ORDERS, kind);
}

/** For joysticks, the position is a direction; for all others it is limited to the map. */
export function orderFor(kind: HostActionKind, input: HostInput): WireOrder | undefined {
  return ORDERS[kind](kind === 'stick' ? input : { ...input, ...onMap(input) });
}

// ---------------------------------------------------------------- walking and attacking

function steer({ hero, x, y }: HostInput): WireOrder | undefined {
  const length = Math.sqrt(x * x + y * y);
  if (length < LEAST_STICK) return undefined;
  const ahead = { x: hero.x + (x / length) * STICK_DISTANCE, y: hero.y + (y / length) * STICK_DISTANCE };
  return { type: WireCommandType.Move, ...onMap(ahead), flags: MoveFlags.ANALOG };
}

function moveTo({ x, y }: Vec2): WireOrder {
  return { type: WireCommandType.Move, x, y, flags: 0 };
}

function attackMove({ x, y }: Vec2): WireOrder {
  return { type: WireCommandType.AttackMove, x, y, flags: 0 };
}

function attackUnit({ id }: InterpolatedUnit, flags: number = AttackUnitFlags.STICKY): WireOrder {
  return { type: WireCommandType.AttackUnit, targetId: id, flags };
}

/** Selects its target automatically. */
function attackByButton(input: HostInput, mode: AttackButtonMode): WireOrder | undefined {
  const { hero, units, self, stick } = input;
  const attackRange = self?.attackRange || DEFAULT_ATTACK_RANGE;
  const target = pickBestTarget(hero, units, {
    mode,
    range: attackSearchRange(mode, attackRange, hero.radius, !!stick),
    priority: 'smart',
    attackDamage: self?.ad ?? 0,
    attackRange,
  });
  return target ? attackUnit(target, stick ? AttackUnitFlags.NO_CHASE : undefined) : undefined;
}

// ---------------------------------------------------------------- the bag

/** One number holds both slots, in three bits each. */
function swapItems({ n }: HostInput): WireOrder | undefined {
  const slotA = n & 7;
  const slotB = (n >> 3) & 7;
  const isSwap = slotA !== slotB && isBagSlot(slotA) && isBagSlot(slotB);
  return isSwap ? { type: WireCommandType.SwapItem, slotA, slotB } : undefined;
}

function isBagSlot(slot: number): boolean {
  return slot >= 0 && slot < INVENTORY_SLOT_COUNT;
}
