/*
 * Translates batches of player commands and their acknowledgements between objects and bytes. A
 * batch is a six-byte header followed by commands without length fields or separators, so the type
 * byte alone tells the decoder how many bytes belong to a command. Each encoder therefore has to
 * write exactly the fields, in exactly the order, that its decoder reads. Both decoders for
 * commands throw on unknown kinds, and the batch decoder also refuses leftover bytes. Positions
 * and angles are rounded to 16 bits on the way out and converted back on the way in.
 */
import { PING_KINDS } from '#core/model/unit-command';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import type { CmdAck, CommandBatch, WireCastTarget, WireCommand } from '#shared/wire/command-record';
import { dequantizeAngle16, dequantizePos, quantizeAngle16, quantizePos } from '#shared/wire/quantizers';
import {
  CastTargetKind,
  type CmdRejectCode,
  MAX_BATCH_COMMANDS,
  WireCommandType,
} from '#shared/wire/wire-enums';

/** Size of the largest command, a cast with a vector. */
export const COMMAND_MAX_BYTES = 14;

/** Appends the batch to the writer's content and returns all bytes. */
export function encodeCommandBatch(
  { sessionEpoch, clientTick, commands }: CommandBatch,
  writer = new WireWriter(6 + COMMAND_MAX_BYTES * commands.length),
): Uint8Array<ArrayBuffer> {
  // One byte, four bytes and one byte make up the 6 in the default capacity. The number of
  // commands is not checked here; a batch that is empty or has more than `MAX_BATCH_COMMANDS` is
  // refused by `decodeCommandBatch`.
  writer.u8(sessionEpoch).u32(clientTick).u8(commands.length);
  for (const command of commands) encodeWireCommand(writer, command);
  return writer.bytes();
}

/** Throws if any part of the batch is malformed. */
export function decodeCommandBatch(bytes: Uint8Array): CommandBatch {
  const reader = new WireReader(bytes);
  const sessionEpoch = reader.u8();
  const clientTick = reader.u32();
  const count = reader.u8();
  // Checked before the loop, so that a bad count is reported as such and not as a shortage of
  // bytes.
  if (count < 1 || count > MAX_BATCH_COMMANDS) throw new RangeError(`批量指令数越界：${count}`);
  const commands: WireCommand[] = [];
  for (let i = 0; i < count; i++) commands.push(decodeWireCommand(reader));
  // After the last command the input must be used up. This also catches a sender whose command is
  // longer than this decoder expects, when that command comes last.
  if (!reader.eof) throw new RangeError(`批量指令包存在 ${reader.remaining} 字节冗余尾部`);
  return { sessionEpoch, clientTick, commands };
}

export function encodeWireCommand(writer: WireWriter, command: WireCommand): void {
  // Only the low 16 bits of the sequence number are sent, so 65543 arrives as 7. Code that matches
  // acknowledgements to commands must allow for this wrap.
  writer.u8(command.type).u16(command.seq);
  switch (command.type) {
    case WireCommandType.Move:
    case WireCommandType.AttackMove:
      writer.u16(quantizePos(command.x)).u16(quantizePos(command.y)).u8(command.flags);
      return;
    case WireCommandType.AttackUnit:
      writer.u16(command.targetId).u8(command.flags);
      return;
    case WireCommandType.Cast:
      writer.u8(command.slot).u8(command.flags);
      encodeCastTarget(writer, command.target);
      return;
    case WireCommandType.LevelUp:
    case WireCommandType.UseItem:
      writer.u8(command.slot);
      return;
    case WireCommandType.Buy:
      writer.u16(command.itemId);
      return;
    case WireCommandType.Sell:
      writer.u8(command.invSlot);
      return;
    case WireCommandType.Ping:
      // The byte for `flags` is written as 0 whatever the command holds. It still has to be there,
      // because the decoder reads a byte at this place before the position.
      writer.u8(command.pingType).u8(0);
      writer.u16(quantizePos(command.x)).u16(quantizePos(command.y)).u16(command.targetId);
      return;
    case WireCommandType.Emote:
      writer.u8(command.emoteId);
      return;
    case WireCommandType.BuyWard:
      writer.u8(command.wardKind);
      return;
    case WireCommandType.SwapItem:
      writer.u8(command.slotA).u8(command.slotB);
      return;
    case WireCommandType.Surrender:
      // Any vote other than 0 is sent as 1, as the decoder accepts no larger value.
      writer.u8(command.vote ? 1 : 0);
      return;
    // Stop, Hold, Undo, Recall and Activity consist of type and sequence number alone. A new
    // command with fields needs its own case here, or its fields would be left out without an
    // error.
    default:
      return;
  }
}

function encodeCastTarget(writer: WireWriter, target: WireCastTarget): void {
  writer.u8(target.kind);
  switch (target.kind) {
    case CastTargetKind.Unit:
      writer.u16(target.targetId);
      return;
    case CastTargetKind.Point:
      writer.u16(quantizePos(target.x)).u16(quantizePos(target.y));
      return;
    case CastTargetKind.Direction:
      // The angle is sent as a fraction of a full turn in 16 bits: -π/2 is three quarters of a
      // turn and becomes 0xc000.
      writer.u16(quantizeAngle16(target.angle));
      return;
    case CastTargetKind.Vector:
      writer.u16(quantizePos(target.x1)).u16(quantizePos(target.y1));
      writer.u16(quantizePos(target.x2)).u16(quantizePos(target.y2));
      return;
    // Self needs nothing beyond its kind byte.
    default:
      return;
  }
}

/** Slots, flags, ids and items are not checked here; the world does that when it executes the command. */
export function decodeWireCommand(reader: WireReader): WireCommand {
  // The cast checks nothing; an unknown number is caught by the default case below.
  const type = reader.u8() as WireCommandType;
  const seq = reader.u16();
  switch (type) {
    case WireCommandType.Move:
    case WireCommandType.AttackMove:
      // The properties of an object literal are evaluated from left to right, so their order here
      // is the order of the bytes. Rearranging them, here or in the other cases, would change the
      // format.
      return { type, seq, x: readPos(reader), y: readPos(reader), flags: reader.u8() };
    case WireCommandType.AttackUnit:
      return { type, seq, targetId: reader.u16(), flags: reader.u8() };
    case WireCommandType.Cast:
      return { type, seq, slot: reader.u8(), flags: reader.u8(), target: decodeCastTarget(reader) };
    case WireCommandType.LevelUp:
    case WireCommandType.UseItem:
      return { type, seq, slot: reader.u8() };
    case WireCommandType.Buy:
      return { type, seq, itemId: reader.u16() };
    case WireCommandType.Sell:
      return { type, seq, invSlot: reader.u8() };
    case WireCommandType.Ping: {
      const pingType = reader.u8();
      // The range starts at 1, so 0 is refused as well.
      if (pingType < 1 || pingType > PING_KINDS) throw new RangeError(`非法信号类型 pingType=${pingType}`);
      const flags = reader.u8();
      return { type, seq, pingType, flags, x: readPos(reader), y: readPos(reader), targetId: reader.u16() };
    }
    case WireCommandType.Emote:
      return { type, seq, emoteId: reader.u8() };
    case WireCommandType.BuyWard: {
      const wardKind = reader.u8();
      // Unlike the ping type, 0 is a valid value here.
      if (wardKind > 3) throw new RangeError(`非法守卫购买类型 wardKind=${wardKind}`);
      return { type, seq, wardKind };
    }
    case WireCommandType.SwapItem:
      return { type, seq, slotA: reader.u8(), slotB: reader.u8() };
    case WireCommandType.Surrender: {
      const vote = reader.u8();
      if (vote > 1) throw new RangeError(`非法投降投票值 vote=${vote}`);
      return { type, seq, vote };
    }
    case WireCommandType.Stop:
    case WireCommandType.Hold:
    case WireCommandType.Undo:
    case WireCommandType.Recall:
    case WireCommandType.Activity:
      return { type, seq };
    default:
      // The number is shown in hexadecimal, as in a dump of the bytes: 19 appears as 0x13.
      throw new RangeError(`未知指令类型 cmdType=0x${(type as number).toString(16)}`);
  }
}

function decodeCastTarget(reader: WireReader): WireCastTarget {
  const kind = reader.u8() as CastTargetKind;
  switch (kind) {
    case CastTargetKind.Self:
      return { kind };
    case CastTargetKind.Unit:
      return { kind, targetId: reader.u16() };
    case CastTargetKind.Point:
      return { kind, x: readPos(reader), y: readPos(reader) };
    case CastTargetKind.Direction:
      // The result need not equal the angle that was sent: 0xc000 is read as 1.5π even if the
      // sender gave -π/2. Compare directions, not raw numbers.
      return { kind, angle: dequantizeAngle16(reader.u16()) };
    case CastTargetKind.Vector:
      return { kind, x1: readPos(reader), y1: readPos(reader), x2: readPos(reader), y2: readPos(reader) };
    default:
      throw new RangeError(`未知施法目标类型 kind=${kind as number}`);
  }
}

function readPos(reader: WireReader): number {
  // Multiples of a third of a unit come out: 301 gives 100.33.
  return dequantizePos(reader.u16());
}

/**
 * The content of an acknowledgement: u16 sequence number, u8 code, and an optional varint. This layout is
 * fixed, because the game server uses it as well.
 */
export function decodeCmdAck(bytes: Uint8Array): CmdAck {
  const reader = new WireReader(bytes);
  const seq = reader.u16();
  const code = reader.u8() as CmdRejectCode;
  // The end of the input after the code means that no number was sent. `encodeCmdAck` does write
  // it, even when it is 0, so the short form comes from other senders.
  return { seq, code, extra: reader.eof ? 0 : reader.varint() };
}

/**
 * `extra` must be finite and not negative, since `varint` throws otherwise. Small values take one
 * byte; 300 takes two.
 */
export function encodeCmdAck(writer: WireWriter, { seq, code, extra }: CmdAck): void {
  writer.u16(seq).u8(code).varint(extra);
}
