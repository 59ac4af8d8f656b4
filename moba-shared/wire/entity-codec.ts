/*
 * Writes entities of a snapshot as compact records and reads them back into a store. The writer
 * sends the fields that the caller has selected in a mask, as differences if the receiver already
 * knows the entity. The reader keeps each entity twice: the quantized form is the base to which
 * the next differences are added, and the client form is derived from it. This works only if the
 * baseline of the writer equals the quantized form of the reader, so records must be applied in
 * the order that the sender assumed. Fields carry no tags, so `writeEntityRecord` and `readFields`
 * must handle them in the same order.
 */
import type { WireReader, WireWriter } from '#shared/wire/byte-io';
import { blankEntity, WIRE_ITEM_SLOTS, type WireBuff, type WireEntity } from '#shared/wire/entity-record';
import {
  EntityFieldMask,
  hashWireBuffs,
  QuantizedEntity,
  wireGold,
  wireItem,
} from '#shared/wire/quantized-entity';
import {
  clampU16,
  dequantizeAngle8,
  dequantizePos,
  quantizeAngle8,
  quantizeAnimRate,
  quantizeHeight,
  quantizePos,
} from '#shared/wire/quantizers';
import { hashSelfDetail, readSelfDetail, writeSelfDetail } from '#shared/wire/self-detail';
import type { AnimState, EntityKind, ShieldType, WireTeam } from '#shared/wire/wire-enums';

/*
 * Format of one entity: u16 id, a head byte, identity data if the entity is new to the receiver, the field
 * mask, the fields, and details for its own player. Changes of position, health and resource are sent as
 * small differences.
 */

const HEAD_CREATE = 1;
/**
 * Bits 1 to 3 of the head byte hold the kind, so the flags use bit 0 and the bits from 4 up. A
 * new, living entity of kind 2 without details gives 1 + 4 + 32 = 37.
 */
const HEAD_SELF = 16;
const HEAD_ALIVE = 32;

/**
 * What the caller has decided to send of one entity. `itemSlotMask` matters only if `mask`
 * contains ITEMS, and must fit in eight bits: its low byte is sent, but a value would be written
 * for higher bits too. `sendSelf` has no effect on an entity without `selfDetail`.
 */
export interface EntityRecordParts {
  mask: number;
  itemSlotMask: number;
  hideGold: boolean;
  sendSelf: boolean;
}

/** With a baseline only differences are written, otherwise the whole entity. */
export function writeEntityRecord(
  writer: WireWriter,
  entity: WireEntity,
  baseline: QuantizedEntity | undefined,
  { mask, itemSlotMask, hideGold, sendSelf }: EntityRecordParts,
): void {
  // The head bit and the block at the end both depend on this one value, so they cannot disagree.
  const self = sendSelf ? entity.selfDetail : undefined;
  writer.u16(entity.id);
  writer.u8(
    (baseline ? 0 : HEAD_CREATE) |
      ((entity.kind & 7) << 1) |
      (self ? HEAD_SELF : 0) |
      (entity.alive ? HEAD_ALIVE : 0),
  );
  // Identity is sent once, when the entity is created; later records cannot change it. Team and
  // subtype share a byte: team 2 with subtype 5 gives 128 + 5 = 133.
  if (!baseline) {
    writer.u8(((entity.team & 3) << 6) | (entity.subType & 63));
    writer.u16(entity.templateIdx).u16(entity.ownerId).u8(entity.radius);
  }
  writer.varint(mask);

  if (mask & EntityFieldMask.X) writeValue(writer, quantizePos(entity.x), baseline?.qx);
  if (mask & EntityFieldMask.Y) writeValue(writer, quantizePos(entity.y), baseline?.qy);
  if (mask & EntityFieldMask.FACING) writer.u8(quantizeAngle8(entity.facing));
  // The value is limited before the difference is taken, so that the difference refers to what the
  // receiver will hold and not to the raw number.
  if (mask & EntityFieldMask.HP) writeValue(writer, clampU16(entity.hp), baseline?.hp);
  if (mask & EntityFieldMask.ANIM) writer.u8(entity.animState).u8(quantizeAnimRate(entity.animRate));
  if (mask & EntityFieldMask.MP) writeValue(writer, clampU16(entity.mp), baseline?.mp);
  if (mask & EntityFieldMask.SHIELD) writer.u16(clampU16(entity.shield)).u8(entity.shieldType);
  if (mask & EntityFieldMask.CC) writer.u32(entity.ccFlags);
  // Height is sent in full even with a baseline; it is signed, hence the signed varint.
  if (mask & EntityFieldMask.Z) writer.svarint(quantizeHeight(entity.z));
  if (mask & EntityFieldMask.MAX_HP) writer.u16(clampU16(entity.maxHp));
  if (mask & EntityFieldMask.MAX_MP) writer.u16(clampU16(entity.maxMp));
  if (mask & EntityFieldMask.LEVEL) writer.u8(entity.level);
  if (mask & EntityFieldMask.KDA) writer.u8(entity.kills).u8(entity.deaths).u8(entity.assists);
  if (mask & EntityFieldMask.RESPAWN) writer.u16(clampU16(entity.respawnDeci));
  if (mask & EntityFieldMask.GOLD_CS) writer.varint(wireGold(entity, hideGold)).u16(clampU16(entity.cs));
  if (mask & EntityFieldMask.ITEMS) {
    writer.u8(itemSlotMask);
    // Ends after the highest set bit. With mask 5 (binary 101), slots 0 and 2 are written and slot
    // 1 is passed over; the reader walks through the mask in the same way.
    for (let slot = 0; itemSlotMask >> slot !== 0; slot++) {
      if ((itemSlotMask >> slot) & 1) writer.u16(wireItem(entity, slot));
    }
  }
  if (mask & EntityFieldMask.CAST) writer.u16(entity.castSkillId).u8(entity.castRemainDeci);
  if (mask & EntityFieldMask.BUFFS) writeBuffs(writer, entity.buffs);
  if (self) writeSelfDetail(writer, self);
}

function writeValue(writer: WireWriter, value: number, known: number | undefined): void {
  // A small change fits in one byte instead of two: from 990 to 1000 is +10, sent as 20. The test
  // is for `undefined` and not for 0, since 0 is a valid known value.
  if (known === undefined) writer.u16(value);
  else writer.svarint(value - known);
}

function writeBuffs(writer: WireWriter, buffs: readonly WireBuff[]): void {
  // The count is a single byte, so icons after the first 255 are left out.
  const count = Math.min(255, buffs.length);
  writer.u8(count);
  for (let i = 0; i < count; i++) {
    const buff = buffs[i]!;
    writer.u16(buff.iconId).u8(buff.remDeci).u8(buff.stacks);
  }
}

/** Received entities in two forms: as used by the client, and as sent in the network format. */
export interface EntityStore {
  entities: Map<number, WireEntity>;
  quantized: Map<number, QuantizedEntity>;
}

/** Reads one record into the store and returns the entity, which later records modify. */
export function readEntityRecord(reader: WireReader, store: EntityStore): WireEntity {
  const id = reader.u16();
  const head = reader.u8();
  const isNew = (head & HEAD_CREATE) !== 0;
  // A creating record replaces what the store held under this id, so nothing from an earlier
  // entity with the same number remains.
  if (isNew) createFromRecord(reader, store, id, head);
  const entity = store.entities.get(id);
  const known = store.quantized.get(id);
  // Differences mean nothing without a base, so a record for an unknown entity ends the reading
  // here.
  if (!entity || !known) throw new RangeError(`增量快照引用了未登记的实体 id=${id}`);
  entity.alive = known.alive = (head & HEAD_ALIVE) !== 0;
  readFields(reader, entity, known, isNew);
  // Without the bit, the entity keeps the details it received last. The signature is renewed
  // together with them, so that both describe the same state.
  if ((head & HEAD_SELF) !== 0) {
    entity.selfDetail = readSelfDetail(reader);
    known.selfSig = hashSelfDetail(entity.selfDetail);
  }
  return entity;
}

function createFromRecord(reader: WireReader, store: EntityStore, id: number, head: number): void {
  const known = new QuantizedEntity(id);
  known.kind = ((head >> 1) & 7) as EntityKind;
  const identity = reader.u8();
  known.team = (identity >> 6) as WireTeam;
  known.subType = identity & 63;
  known.templateIdx = reader.u16();
  known.ownerId = reader.u16();
  known.radius = reader.u8();
  store.quantized.set(id, known);
  // Fields missing from the mask of a new entity keep these defaults, for example an `animRate` of
  // 1.
  const entity = blankEntity();
  entity.id = id;
  entity.kind = known.kind;
  entity.team = known.team;
  entity.subType = known.subType;
  entity.templateIdx = known.templateIdx;
  entity.ownerId = known.ownerId;
  entity.radius = known.radius;
  store.entities.set(id, entity);
}

function readFields(reader: WireReader, entity: WireEntity, known: QuantizedEntity, isNew: boolean): void {
  const mask = reader.varint();
  if (mask & EntityFieldMask.X) {
    // The sum is formed in whole quantized units and wraps within 16 bits. The client position is
    // calculated afresh from it each time, so rounding errors do not add up over many records.
    known.qx = isNew ? reader.u16() : (known.qx + reader.svarint()) & 65535;
    entity.x = dequantizePos(known.qx);
  }
  if (mask & EntityFieldMask.Y) {
    known.qy = isNew ? reader.u16() : (known.qy + reader.svarint()) & 65535;
    entity.y = dequantizePos(known.qy);
  }
  if (mask & EntityFieldMask.FACING) {
    known.qFacing = reader.u8();
    entity.facing = dequantizeAngle8(known.qFacing);
  }
  if (mask & EntityFieldMask.HP) {
    // Health and resource go through `clampU16`, as in the writer, and do not wrap as positions
    // do.
    entity.hp = known.hp = isNew ? reader.u16() : clampU16(known.hp + reader.svarint());
  }
  if (mask & EntityFieldMask.ANIM) {
    entity.animState = known.animState = reader.u8() as AnimState;
    known.qAnimRate = reader.u8();
    // The byte counts 64ths of normal speed: 64 is 1, and 96 is 1.5.
    entity.animRate = known.qAnimRate / 64;
  }
  if (mask & EntityFieldMask.MP) {
    entity.mp = known.mp = isNew ? reader.u16() : clampU16(known.mp + reader.svarint());
  }
  if (mask & EntityFieldMask.SHIELD) {
    entity.shield = known.shield = reader.u16();
    entity.shieldType = known.shieldType = reader.u8() as ShieldType;
  }
  if (mask & EntityFieldMask.CC) entity.ccFlags = known.ccFlags = reader.u32();
  if (mask & EntityFieldMask.Z) {
    // Replaces the old height instead of adding to it. `signedAmount` throws on numbers too large
    // to be sent again without loss.
    known.qz = reader.signedAmount('z');
    entity.z = known.qz / 3;
  }
  if (mask & EntityFieldMask.MAX_HP) entity.maxHp = known.maxHp = reader.u16();
  if (mask & EntityFieldMask.MAX_MP) entity.maxMp = known.maxMp = reader.u16();
  if (mask & EntityFieldMask.LEVEL) entity.level = known.level = reader.u8();
  if (mask & EntityFieldMask.KDA) {
    entity.kills = known.kills = reader.u8();
    entity.deaths = known.deaths = reader.u8();
    entity.assists = known.assists = reader.u8();
  }
  if (mask & EntityFieldMask.RESPAWN) entity.respawnDeci = known.respawnDeci = reader.u16();
  if (mask & EntityFieldMask.GOLD_CS) {
    entity.gold = known.gold = reader.amount('gold');
    entity.cs = known.cs = reader.u16();
  }
  if (mask & EntityFieldMask.ITEMS) {
    const slots = reader.u8();
    for (let slot = 0; slots >> slot !== 0; slot++) {
      if (((slots >> slot) & 1) === 0) continue;
      const item = reader.u16();
      // A value for a slot beyond the inventory is read and dropped. Skipping the read would shift
      // every field after it.
      if (slot < WIRE_ITEM_SLOTS) known.items[slot] = item;
    }
    // Slots that were not sent keep their known items. The entity gets a new array, so later
    // changes to `known.items` do not reach into it.
    entity.items = known.items.slice();
  }
  if (mask & EntityFieldMask.CAST) {
    entity.castSkillId = known.castSkillId = reader.u16();
    entity.castRemainDeci = known.castRemainDeci = reader.u8();
  }
  if (mask & EntityFieldMask.BUFFS) {
    // The list is sent whole and replaces the old one. Count and signature are updated with it,
    // which keeps the quantized form comparable without storing the list there.
    entity.buffs = readBuffs(reader);
    known.buffCount = entity.buffs.length;
    known.buffsSig = hashWireBuffs(entity.buffs);
  }
}

function readBuffs(reader: WireReader): WireBuff[] {
  const buffs: WireBuff[] = [];
  for (let left = reader.u8(); left > 0; left--) {
    // The properties are read in the order in which `writeBuffs` writes them: icon, then the two
    // single bytes.
    buffs.push({ iconId: reader.u16(), remDeci: reader.u8(), stacks: reader.u8() });
  }
  return buffs;
}
