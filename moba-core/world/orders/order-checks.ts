/*
 * Validates the fields of an order at run time and names the first bad one in a short text, or
 * gives null. The order's `type` selects the checks, and `??` chains them, so the first text found
 * ends the chain and later fields are not looked at. Casts first need what their targetKind
 * demands; they and item uses then share a check of the parts that may be absent. Whether a target
 * or item exists is not decided here, only whether the values have a usable form.
 */
import { PING_KINDS, type UnitCommand } from '#core/model/unit-command';

/**
 * Orders come from players, partly over the network, so their fields are checked here before any rule uses
 * them.
 */

/** The first invalid field of an order, or null if the order is valid. */
export function findOrderFault(command: UnitCommand): string | null {
  // The static type promises a record, but the value may really be null or a string, and reading
  // `type` of null would throw.
  if (typeof command !== 'object' || command === null) return 'the order is no record';
  switch (command.type) {
    case 'Stop':
    case 'Hold':
    case 'Undo':
    case 'Recall':
    case 'Activity':
      return null;
    case 'Move':
    case 'AttackMove':
      return number('x', command.x) ?? number('y', command.y);
    case 'AttackUnit':
      return whole('targetId', command.targetId, 0);
    case 'Cast':
      return findAimFault(command);
    case 'UseItem':
      // Both ways of counting item slots pass: 8 and 2 mean the same inventory slot, see
      // inventorySlotOf.
      return whole('slot', command.slot, 0, 12) ?? findLooseAimFault(command);
    case 'LevelUp':
      return whole('slot', command.slot, 0, 3);
    case 'Buy':
      // Checks only form and length, so 'toString' passes as an id here.
      return typeof command.itemId === 'string' && command.itemId.length > 0 && command.itemId.length <= 128
        ? null
        : 'itemId is no item id';
    case 'Sell':
      return whole('invSlot', command.invSlot, 0, 5);
    case 'SwapItem':
      return whole('a', command.a, 0, 5) ?? whole('b', command.b, 0, 5);
    case 'BuyWard':
      return whole('kind', command.kind, 0, 3);
    case 'Ping':
      return (
        whole('pingType', command.pingType, 1, PING_KINDS) ??
        number('x', command.x) ??
        number('y', command.y) ??
        optional(whole, 'targetId', command.targetId)
      );
    case 'Emote':
      return whole('emoteId', command.emoteId, 0, 255);
    default:
      return `unknown order ${String((command as { type: unknown }).type)}`;
  }
}

type CastOrder = Extract<UnitCommand, { type: 'Cast' }>;
type Aim = Pick<CastOrder, 'x' | 'y' | 'x2' | 'y2' | 'angle' | 'targetId'>;

function findAimFault(command: CastOrder): string | null {
  const slotFault = whole('slot', command.slot, 0, 12);
  if (slotFault) return slotFault;
  switch (command.targetKind) {
    case 'none':
      return findLooseAimFault(command);
    case 'unit':
      return whole('targetId', command.targetId, 0) ?? findLooseAimFault(command);
    case 'direction':
      return number('angle', command.angle) ?? findLooseAimFault(command);
    case 'point':
      return number('x', command.x) ?? number('y', command.y) ?? findLooseAimFault(command);
    case 'vector':
      return (
        number('x', command.x) ??
        number('y', command.y) ??
        number('x2', command.x2) ??
        number('y2', command.y2) ??
        findLooseAimFault(command)
      );
    default:
      // The switch compares strictly, so names that objects inherit, such as 'toString', end up
      // here too.
      return `unknown targetKind ${String(command.targetKind)}`;
  }
}

/** Optional parts of a target must also be valid if present. */
function findLooseAimFault(aim: Aim): string | null {
  return (
    optional(number, 'x', aim.x) ??
    optional(number, 'y', aim.y) ??
    optional(number, 'x2', aim.x2) ??
    optional(number, 'y2', aim.y2) ??
    optional(number, 'angle', aim.angle) ??
    optional(whole, 'targetId', aim.targetId)
  );
}

type Check = (name: string, value: unknown) => string | null;

function optional(check: Check, name: string, value: unknown): string | null {
  // Null counts as absent, just like undefined.
  return value === undefined || value === null ? null : check(name, value);
}

function number(name: string, value: unknown): string | null {
  // Number.isFinite converts nothing, so the text '5' fails as NaN and the infinities do.
  return Number.isFinite(value) ? null : `${name} is ${String(value)}`;
}

function whole(name: string, value: unknown, lowest = 0, highest = Number.MAX_SAFE_INTEGER): string | null {
  // Both bounds are included. Fractions and numeric strings fail at isInteger, before the
  // comparisons.
  const isSound = Number.isInteger(value) && (value as number) >= lowest && (value as number) <= highest;
  return isSound ? null : `${name} is ${String(value)}`;
}
