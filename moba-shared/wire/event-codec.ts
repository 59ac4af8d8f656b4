/*
 * Packs numbered match events into one byte block and unpacks them again. A block is a count
 * followed by the events, each with the differences of its number and tick from the event before,
 * a type byte and the fields of that type. No lengths or field names are stored, so the writing
 * and the reading switch must agree field by field. Positions and angles are quantized to 16 bits
 * on the way out and restored on the way in. Joining blocks goes through both directions, because
 * the differences in a block count from its own start.
 */
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import type { WireEvent, WireEventRecord } from '#shared/wire/event-record';
import {
  clampU16,
  dequantizeAngle16,
  dequantizePos,
  quantizeAngle16,
  quantizePos,
  wholeAmount,
} from '#shared/wire/quantizers';
import { WireEventType } from '#shared/wire/wire-enums';

/** Encodes the events of a frame, sorted by number; the list itself is not changed. */
export function encodeEventBlock(
  records: readonly WireEventRecord[],
  writer = new WireWriter(8 + 14 * records.length),
): Uint8Array<ArrayBuffer> {
  // The sort is stable, so events with equal numbers keep their given order. A list already in
  // order is used as it is, without a copy.
  const ordered = isOrdered(records) ? records : records.toSorted((a, b) => a.eventSeq - b.eventSeq);
  writer.varint(ordered.length);
  let lastSeq = 0;
  let lastTick = 0;
  // Numbers and ticks are stored as differences, which keeps the varints short. Records (3, 101),
  // (3, 99), (5, 100) give number steps 3, 0, 2 and tick steps 101, -2, 1. Ticks need the signed
  // form because the order follows the numbers alone.
  for (const { eventSeq, tick, event } of ordered) {
    // After sorting, this catches a first number below zero, as the comparison starts from 0. The
    // step is written unsigned and could not express it.
    if (eventSeq < lastSeq) throw new RangeError(`事件序号非单调：${eventSeq} < ${lastSeq}`);
    writer.varint(eventSeq - lastSeq).svarint(tick - lastTick);
    writeEvent(writer, event);
    lastSeq = eventSeq;
    lastTick = tick;
  }
  return writer.bytes();
}

/** Throws if any part of the block is malformed. Field values are not checked. */
export function decodeEventBlock(bytes: Uint8Array): WireEventRecord[] {
  const reader = new WireReader(bytes);
  const count = reader.varint();
  const records: WireEventRecord[] = [];
  let eventSeq = 0;
  let tick = 0;
  for (let i = 0; i < count; i++) {
    // Both running totals must be updated before the record is built. The text passed along names
    // the field in the error for a value out of range.
    eventSeq += reader.amount('eventSeq');
    tick += reader.signedAmount('tick');
    records.push({ eventSeq, tick, event: readEvent(reader) });
  }
  // Bytes left over mean that the count or some field was misread, so the whole block is refused.
  if (!reader.eof) throw new RangeError(`事件包存在 ${reader.remaining} 字节冗余尾部`);
  return records;
}

/** The events of several frames as one block. */
export function joinEventBlocks(blocks: readonly Uint8Array[]): Uint8Array | null {
  // No blocks give null, and a single block is handed back as the same array without being decoded
  // or checked.
  if (blocks.length < 2) return blocks[0] ?? null;
  // Encoding again sorts across the blocks; events with equal numbers stay in the order of their
  // blocks.
  return encodeEventBlock(blocks.flatMap((block) => decodeEventBlock(block)));
}

/**
 * Equal neighbours count as ordered, and so do lists with no or one record.
 */
function isOrdered(records: readonly WireEventRecord[]): boolean {
  for (let i = 1; i < records.length; i++) {
    if (records[i]!.eventSeq < records[i - 1]!.eventSeq) return false;
  }
  return true;
}

/**
 * Any change to the order or width of a field here needs the same change in `readEvent`, or
 * everything after that field is misread.
 */
function writeEvent(writer: WireWriter, event: WireEvent): void {
  writer.u8(event.type);
  switch (event.type) {
    case WireEventType.Damage:
      // The amount is an unsigned varint, so it is first made a whole number of at least 0: 12.5
      // becomes 13 and -4 becomes 0.
      writer.u16(event.targetId).u16(event.sourceId).varint(wholeAmount(event.amount));
      writer.u8(event.damageType).u8(event.flags);
      return;
    case WireEventType.Crit:
      writer.u16(event.targetId).u16(event.sourceId).varint(wholeAmount(event.amount)).u8(event.damageType);
      return;
    case WireEventType.Kill:
      writer.u16(event.victimId).u16(event.killerId);
      writer.u8(event.multiKill).u8(event.streak).u8(event.flags);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.Assist: {
      // The count is one byte. The same limit governs the loop, so a list of 300 is written as 255
      // and exactly 255 ids follow.
      const count = Math.min(255, event.assistIds.length);
      writer.u16(event.victimId).u16(event.killerId).u8(count);
      for (let i = 0; i < count; i++) writer.u16(event.assistIds[i]!);
      return;
    }
    case WireEventType.Cast:
      writer.u16(event.casterId).u16(event.skillId).u8(event.slot);
      writePoint(writer, event.x, event.y);
      writer.u16(quantizeAngle16(event.angle));
      return;
    case WireEventType.MissileSpawn:
      writer.u16(event.missileId).u16(event.ownerId).u16(event.vfxId);
      writePoint(writer, event.x, event.y);
      // Speed and range are clamped because a plain 16-bit write wraps: 65537 would arrive as 1.
      writer.u16(quantizeAngle16(event.angle)).u16(clampU16(event.speed)).u16(clampU16(event.maxRange));
      // A missing target is sent as 0, and the reader turns 0 back into a missing field.
      writer.u16(event.targetId ?? 0);
      return;
    case WireEventType.MissileHit:
      writer.u16(event.missileId).u16(event.targetId).u8(event.reason);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.WardPlace:
      writer.u16(event.wardId).u16(event.ownerId).u8(event.wardKind).u8(event.team);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.WardDestroy:
      writer.u16(event.wardId).u16(event.killerId).u8(event.reason).varint(wholeAmount(event.gold));
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.ObjectiveKill:
      writer.u8(event.objectiveKind).u8(event.team).u16(event.killerId).u8(event.subKind);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.TowerDestroy:
      writer.u16(event.towerId).u8(event.team).u16(event.killerId).u8(event.lane).u8(event.tier);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.LevelUp:
      writer.u16(event.entityId).u8(event.level);
      return;
    case WireEventType.Gold:
      // Gold can be lost as well as gained, so it is signed and not raised to 0 like other
      // amounts. NaN and infinities become 0.
      writer
        .u16(event.entityId)
        .svarint(Number.isFinite(event.amount) ? event.amount : 0)
        .u8(event.reason);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.Ping:
      writer.u16(event.senderId).u8(event.pingType).u8(event.flags);
      writePoint(writer, event.x, event.y);
      writer.u16(event.targetId);
      return;
    case WireEventType.Recall:
      writer.u16(event.entityId).u8(event.phase);
      writePoint(writer, event.x, event.y);
      return;
    case WireEventType.GameOver:
      writer.u8(event.winner).u8(event.reason).u16(clampU16(event.durationDeci));
      return;
    case WireEventType.Heal:
      writer.u16(event.targetId).u16(event.sourceId).varint(wholeAmount(event.amount)).u8(event.flags);
      return;
    case WireEventType.Emote:
      writer.u16(event.senderId).u8(event.emoteId);
      return;
    default:
      // This fails type checking when an event type is added without a case above; at run time it
      // does nothing.
      event satisfies never;
  }
}

// The fields must be read in exactly this order.
function readEvent(r: WireReader): WireEvent {
  // The cast checks nothing; an unknown byte ends up in the default case.
  const type = r.u8() as WireEventType;
  switch (type) {
    case WireEventType.Damage:
      // Properties are evaluated from top to bottom, so their order in these literals is the order
      // of reading. Rearranging them changes the result.
      return {
        type,
        targetId: r.u16(),
        sourceId: r.u16(),
        amount: r.amount('amount'),
        damageType: r.u8(),
        flags: r.u8(),
      };
    case WireEventType.Crit:
      return { type, targetId: r.u16(), sourceId: r.u16(), amount: r.amount('amount'), damageType: r.u8() };
    case WireEventType.Kill:
      return {
        type,
        victimId: r.u16(),
        killerId: r.u16(),
        multiKill: r.u8(),
        streak: r.u8(),
        flags: r.u8(),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.Assist: {
      const victimId = r.u16();
      const killerId = r.u16();
      const assistIds: number[] = [];
      // The count is read once, when the loop starts; 0 gives an empty list.
      for (let left = r.u8(); left > 0; left--) assistIds.push(r.u16());
      return { type, victimId, killerId, assistIds };
    }
    case WireEventType.Cast:
      return {
        type,
        casterId: r.u16(),
        skillId: r.u16(),
        slot: r.u8(),
        x: readPos(r),
        y: readPos(r),
        angle: dequantizeAngle16(r.u16()),
      };
    case WireEventType.MissileSpawn: {
      // The target comes last in the bytes, so the other fields are collected before it is known
      // whether to add one.
      const spawn = {
        type,
        missileId: r.u16(),
        ownerId: r.u16(),
        vfxId: r.u16(),
        x: readPos(r),
        y: readPos(r),
        angle: dequantizeAngle16(r.u16()),
        speed: r.u16(),
        maxRange: r.u16(),
      };
      const targetId = r.u16();
      return targetId === 0 ? spawn : { ...spawn, targetId };
    }
    case WireEventType.MissileHit:
      return { type, missileId: r.u16(), targetId: r.u16(), reason: r.u8(), x: readPos(r), y: readPos(r) };
    case WireEventType.WardPlace:
      return {
        type,
        wardId: r.u16(),
        ownerId: r.u16(),
        wardKind: r.u8(),
        team: r.u8(),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.WardDestroy:
      return {
        type,
        wardId: r.u16(),
        killerId: r.u16(),
        reason: r.u8(),
        gold: r.amount('gold'),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.ObjectiveKill:
      return {
        type,
        objectiveKind: r.u8(),
        team: r.u8(),
        killerId: r.u16(),
        subKind: r.u8(),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.TowerDestroy:
      return {
        type,
        towerId: r.u16(),
        team: r.u8(),
        killerId: r.u16(),
        lane: r.u8(),
        tier: r.u8(),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.LevelUp:
      return { type, entityId: r.u16(), level: r.u8() };
    case WireEventType.Gold:
      return {
        type,
        entityId: r.u16(),
        amount: r.signedAmount('amount'),
        reason: r.u8(),
        x: readPos(r),
        y: readPos(r),
      };
    case WireEventType.Ping:
      return {
        type,
        senderId: r.u16(),
        pingType: r.u8(),
        flags: r.u8(),
        x: readPos(r),
        y: readPos(r),
        targetId: r.u16(),
      };
    case WireEventType.Recall:
      return { type, entityId: r.u16(), phase: r.u8(), x: readPos(r), y: readPos(r) };
    case WireEventType.GameOver:
      return { type, winner: r.u8(), reason: r.u8(), durationDeci: r.u16() };
    case WireEventType.Heal:
      return { type, targetId: r.u16(), sourceId: r.u16(), amount: r.amount('amount'), flags: r.u8() };
    case WireEventType.Emote:
      return { type, senderId: r.u16(), emoteId: r.u8() };
    default:
      // Without a stored length an unknown event cannot be skipped, so the whole block fails.
      throw new RangeError(`未知事件类型 type=${type satisfies never}`);
  }
}

function writePoint(writer: WireWriter, x: number, y: number): void {
  writer.u16(quantizePos(x)).u16(quantizePos(y));
}

/**
 * Reads a single coordinate. Callers use it twice, x before y, to match `writePoint`.
 */
function readPos(reader: WireReader): number {
  return dequantizePos(reader.u16());
}
