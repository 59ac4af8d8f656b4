/*
 * Translates between the network form of player commands and the core model. In one direction a
 * decoded command becomes an order, with its flag bits unpacked into booleans and its numeric
 * target kinds turned into names; in the other, the result code of an order becomes a network
 * code. Both directions are plain mappings without state, and nothing here checks whether an order
 * is allowed in the match.
 */
import type { CastAimKind, CommandCode, UnitCommand } from '#core/model/unit-command';
import {
  AttackMoveFlags,
  AttackUnitFlags,
  CastFlags,
  MoveFlags,
  type WireCastTarget,
  type WireCommand,
} from '#shared/wire/command-record';
import { wireIndexToItemId } from '#shared/wire/id-tables';
import { CastTargetKind, CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

/**
 * Converts a command into an order for the world. Undefined for surrender votes, which the host handles,
 * and for unknown items.
 */
export function translateV4ToCoreCommand(command: WireCommand): UnitCommand | undefined {
  // Copied unchanged into each order, so that an order can be matched to the command it came from.
  const { seq } = command;
  switch (command.type) {
    case WireCommandType.Move: {
      const { x, y, flags } = command;
      return {
        type: 'Move',
        seq,
        x,
        y,
        queue: has(flags, MoveFlags.QUEUE),
        analog: has(flags, MoveFlags.ANALOG),
      };
    }
    case WireCommandType.AttackUnit: {
      const { targetId, flags } = command;
      const sticky = has(flags, AttackUnitFlags.STICKY);
      return { type: 'AttackUnit', seq, targetId, sticky, noChase: has(flags, AttackUnitFlags.NO_CHASE) };
    }
    case WireCommandType.AttackMove: {
      const { x, y, flags } = command;
      return {
        type: 'AttackMove',
        seq,
        x,
        y,
        championsOnly: has(flags, AttackMoveFlags.CHAMPIONS_ONLY),
        queue: has(flags, AttackMoveFlags.QUEUE),
        nearestToSelf: has(flags, AttackMoveFlags.NEAREST_TO_SELF),
      };
    }
    case WireCommandType.Cast: {
      const { slot, flags, target } = command;
      // The spread adds just the fields that belong to the target's kind, so a cast without a
      // target carries no coordinates at all.
      return {
        type: 'Cast',
        seq,
        slot,
        ...aimOf(target),
        quick: has(flags, CastFlags.QUICK),
        selfCast: has(flags, CastFlags.SELF_CAST),
        flashBuffer: has(flags, CastFlags.FLASH_BUFFER),
      };
    }
    case WireCommandType.LevelUp:
      return { type: 'LevelUp', seq, slot: command.slot };
    case WireCommandType.UseItem:
      return { type: 'UseItem', seq, slot: command.slot };
    case WireCommandType.Buy: {
      // Items travel as an index into a shared table. An index without an item gives no order,
      // which the caller must expect.
      const itemId = wireIndexToItemId(command.itemId);
      return itemId === undefined ? undefined : { type: 'Buy', seq, itemId };
    }
    case WireCommandType.Sell:
      return { type: 'Sell', seq, invSlot: command.invSlot };
    case WireCommandType.Ping: {
      const { pingType, x, y, targetId } = command;
      // On the wire 0 stands for "no target"; the order leaves the field out instead, so that 0 is
      // not taken for a unit's id.
      return { type: 'Ping', seq, pingType, x, y, ...(targetId !== 0 && { targetId }) };
    }
    case WireCommandType.Emote:
      return { type: 'Emote', seq, emoteId: command.emoteId };
    case WireCommandType.BuyWard:
      return { type: 'BuyWard', seq, kind: command.wardKind };
    case WireCommandType.SwapItem:
      return { type: 'SwapItem', seq, a: command.slotA, b: command.slotB };
    case WireCommandType.Stop:
      return { type: 'Stop', seq };
    case WireCommandType.Hold:
      return { type: 'Hold', seq };
    case WireCommandType.Undo:
      return { type: 'Undo', seq };
    case WireCommandType.Recall:
      return { type: 'Recall', seq };
    case WireCommandType.Activity:
      return { type: 'Activity', seq };
    default:
      return undefined;
  }
}

/**
 * One result type for all kinds, with everything but targetKind optional. For a vector, the first
 * point goes into x and y, the same fields a point target uses, and the second into x2 and y2.
 */
function aimOf(target: WireCastTarget): {
  targetKind: CastAimKind;
  targetId?: number;
  x?: number;
  y?: number;
  angle?: number;
  x2?: number;
  y2?: number;
} {
  switch (target.kind) {
    case CastTargetKind.Unit:
      return { targetKind: 'unit', targetId: target.targetId };
    case CastTargetKind.Point:
      return { targetKind: 'point', x: target.x, y: target.y };
    case CastTargetKind.Direction:
      return { targetKind: 'direction', angle: target.angle };
    case CastTargetKind.Vector:
      return { targetKind: 'vector', x: target.x1, y: target.y1, x2: target.x2, y2: target.y2 };
    // Any other kind ends up as 'none', so an unfamiliar number turns into a cast without aim
    // rather than an error.
    default:
      return { targetKind: 'none' };
  }
}

/**
 * Tests the bit with a mask, so further bits in the same number do not matter: flags 5 contains 1
 * and 4, but not 2.
 */
function has(flags: number, flag: number): boolean {
  return (flags & flag) !== 0;
}

/**
 * Built with CommandCode as key type, so a misspelt code does not compile, but exposed with string
 * keys because the lookup takes any string. A code missing from the list does not cause a compile
 * error; it is reported as BadArg.
 */
const REJECT_CODES: ReadonlyMap<string, CmdRejectCode> = new Map<CommandCode, CmdRejectCode>([
  ['OK', CmdRejectCode.Ok],
  ['E_DEAD', CmdRejectCode.Dead],
  ['E_STATE', CmdRejectCode.InvalidState],
  ['E_COOLDOWN', CmdRejectCode.Cooldown],
  ['E_NO_RESOURCE', CmdRejectCode.NoResource],
  ['E_NO_TARGET', CmdRejectCode.NoTarget],
  ['E_NOT_VISIBLE', CmdRejectCode.NotVisible],
  ['E_OUT_OF_RANGE', CmdRejectCode.OutOfRange],
  ['E_NOT_LEARNED', CmdRejectCode.NotLearned],
  ['E_NO_POINTS', CmdRejectCode.NoPoints],
  ['E_NOT_IN_SHOP', CmdRejectCode.NotInShop],
  ['E_NO_GOLD', CmdRejectCode.NoGold],
  ['E_INV_FULL', CmdRejectCode.InvFull],
  ['E_NOT_OWNED', CmdRejectCode.NotOwned],
  ['E_UNDO_EMPTY', CmdRejectCode.UndoEmpty],
  ['E_WARD_LIMIT', CmdRejectCode.WardLimit],
  ['E_FORBIDDEN_MODE', CmdRejectCode.ForbiddenMode],
  ['E_PING_LIMIT', CmdRejectCode.PingLimit],
]);

/** The network code for a refused order; unlisted codes become "bad argument". */
export function coreResultToRejectCode(code: string): CmdRejectCode {
  // Uses ?? rather than ||, so a listed code whose number is 0 would still be returned instead of
  // turning into BadArg.
  return REJECT_CODES.get(code) ?? CmdRejectCode.BadArg;
}
