/*
 * Decides which fields of an entity a receiver needs, by comparing values in their encoded form. A
 * new entity gets its mask from `newEntityFieldMask`; a known one is checked with
 * `hasSameIdentity` and `diffEntityFieldMask` against its `QuantizedEntity`.
 * `updateQuantizedEntity` then brings that record up to date, which must happen after the
 * comparison or the changes would be lost. Recording and comparing have to apply the same
 * conversions to each field, otherwise an unchanged field would be reported again and again.
 */
import { WIRE_ITEM_SLOTS, type WireBuff, type WireEntity } from '#shared/wire/entity-record';
import {
  clampU16,
  quantizeAngle8,
  quantizeAnimRate,
  quantizeHeight,
  quantizePos,
} from '#shared/wire/quantizers';
import { hashSelfDetail } from '#shared/wire/self-detail';
import type { AnimState, EntityKind, ShieldType, WireTeam } from '#shared/wire/wire-enums';

/**
 * What `quantizeAnimRate` returns for a rate of 1.
 */
const NORMAL_ANIM_RATE = 64;
/**
 * `| 0` turns the basis into a signed 32-bit number, the form in which `Math.imul` returns its
 * results.
 */
const FNV_BASIS = 2166136261 | 0;
const FNV_PRIME = 16777619;

/**
 * The last values sent for an entity, exactly as encoded. Encoders keep one for each entity and receiver,
 * decoders one for each entity and stream. A new one contains the default values, which are never sent.
 */
export class QuantizedEntity {
  readonly id: number;
  kind: EntityKind = 0;
  team: WireTeam = 0;
  subType = 0;
  templateIdx = 0;
  ownerId = 0;
  radius = 0;
  alive = true;
  qx = 0;
  qy = 0;
  qz = 0;
  qFacing = 0;
  hp = 0;
  maxHp = 0;
  mp = 0;
  maxMp = 0;
  shield = 0;
  shieldType: ShieldType = 0;
  ccFlags = 0;
  animState: AnimState = 0;
  /**
   * Unlike the other numbers this default is not 0, because `newEntityFieldMask` leaves out the
   * animation of an entity at normal speed.
   */
  qAnimRate = NORMAL_ANIM_RATE;
  level = 0;
  kills = 0;
  deaths = 0;
  assists = 0;
  respawnDeci = 0;
  gold = 0;
  cs = 0;
  items = [0, 0, 0, 0, 0, 0, 0];
  castSkillId = 0;
  castRemainDeci = 0;
  /** `hashWireBuffs` of the buff list. */
  buffsSig = FNV_BASIS >>> 0;
  /**
   * Kept beside the hash, which does not cover the length of the list.
   */
  buffCount = 0;
  /** `hashSelfDetail` of the details the receiver has; 0 if none. */
  selfSig = 0;

  constructor(id: number) {
    // Keeps the low 16 bits, so ids that are 65536 apart would coincide.
    this.id = id & 65535;
  }
}

/** Bits of the mask before an entity's fields; the fields follow in ascending order. */
export const EntityFieldMask = {
  X: 1,
  Y: 2,
  FACING: 4,
  HP: 8,
  ANIM: 16,
  MP: 32,
  SHIELD: 64,
  CC: 128,
  Z: 256,
  MAX_HP: 512,
  MAX_MP: 1024,
  LEVEL: 2048,
  KDA: 4096,
  RESPAWN: 8192,
  GOLD_CS: 16384,
  ITEMS: 32768,
  CAST: 65536,
  BUFFS: 131072,
} as const;

export function createQuantizedEntity(
  entity: WireEntity,
  hideGold: boolean,
  withSelf: boolean,
): QuantizedEntity {
  const record = new QuantizedEntity(entity.id);
  updateQuantizedEntity(record, entity, hideGold, withSelf);
  return record;
}

/**
 * Overwrites the whole record with the entity's encoded values, whichever fields were sent. Pass
 * the same `hideGold` as for the comparison, or gold would appear to change in every frame.
 */
export function updateQuantizedEntity(
  record: QuantizedEntity,
  entity: WireEntity,
  hideGold: boolean,
  withSelf: boolean,
): void {
  record.kind = entity.kind;
  record.team = entity.team;
  record.subType = entity.subType & 63;
  record.templateIdx = entity.templateIdx & 65535;
  record.ownerId = entity.ownerId & 65535;
  record.radius = entity.radius & 255;
  record.alive = entity.alive;
  record.qx = quantizePos(entity.x);
  record.qy = quantizePos(entity.y);
  record.qz = quantizeHeight(entity.z);
  record.qFacing = quantizeAngle8(entity.facing);
  record.hp = clampU16(entity.hp);
  record.maxHp = clampU16(entity.maxHp);
  record.mp = clampU16(entity.mp);
  record.maxMp = clampU16(entity.maxMp);
  record.shield = clampU16(entity.shield);
  record.shieldType = entity.shieldType;
  // Makes the flags unsigned, so that a set bit 31 gives 2147483648 instead of a negative number
  // that would differ from the compared value.
  record.ccFlags = entity.ccFlags >>> 0;
  record.animState = entity.animState;
  record.qAnimRate = quantizeAnimRate(entity.animRate);
  record.level = entity.level & 255;
  record.kills = entity.kills & 255;
  record.deaths = entity.deaths & 255;
  record.assists = entity.assists & 255;
  record.respawnDeci = clampU16(entity.respawnDeci);
  record.gold = wireGold(entity, hideGold);
  record.cs = clampU16(entity.cs);
  for (let slot = 0; slot < WIRE_ITEM_SLOTS; slot++) record.items[slot] = wireItem(entity, slot);
  record.castSkillId = entity.castSkillId & 65535;
  record.castRemainDeci = entity.castRemainDeci & 255;
  record.buffsSig = hashWireBuffs(entity.buffs);
  record.buffCount = entity.buffs.length;
  // 0 is the mark for a receiver without details. `hashSelfDetail` does not return it for existing
  // ones, so they count as changed once they may be sent.
  record.selfSig = withSelf ? hashSelfDetail(entity.selfDetail) : 0;
}

/** The fields that differ from the defaults, and those included for every new entity. */
export function newEntityFieldMask(entity: WireEntity, hideGold: boolean): number {
  const { X, Y, FACING, HP, MAX_HP, ANIM, MP, MAX_MP, SHIELD, CC, Z } = EntityFieldMask;
  const { LEVEL, KDA, RESPAWN, GOLD_CS, ITEMS, CAST, BUFFS } = EntityFieldMask;
  // X, Y, FACING, HP and MAX_HP are included even if they equal the defaults, which gives 527 as
  // the smallest mask.
  let mask = X | Y | FACING | HP | MAX_HP;
  // Compares the rounded rate: 1.001 becomes 64 and needs no field.
  if (entity.animState !== 0 || quantizeAnimRate(entity.animRate) !== NORMAL_ANIM_RATE) mask |= ANIM;
  // Either value brings in both here, whereas `diffEntityFieldMask` reports them separately.
  if (entity.mp > 0 || entity.maxMp > 0) mask |= MP | MAX_MP;
  if (entity.shield > 0) mask |= SHIELD;
  if (entity.ccFlags !== 0) mask |= CC;
  if (quantizeHeight(entity.z) !== 0) mask |= Z;
  if (entity.level > 0) mask |= LEVEL;
  if (entity.kills > 0 || entity.deaths > 0 || entity.assists > 0) mask |= KDA;
  if (entity.respawnDeci > 0) mask |= RESPAWN;
  // Uses the visible gold, so a hidden amount does not set the bit; the minion score alone still
  // can.
  if (wireGold(entity, hideGold) > 0 || entity.cs > 0) mask |= GOLD_CS;
  if (heldItemSlots(entity) !== 0) mask |= ITEMS;
  if (entity.castSkillId !== 0 || entity.castRemainDeci !== 0) mask |= CAST;
  if (entity.buffs.length > 0) mask |= BUFFS;
  return mask;
}

export interface EntityDiff {
  mask: number;
  /** One bit per item slot. */
  itemSlotMask: number;
  /**
   * Not part of the mask, which has no bit for the details.
   */
  selfChanged: boolean;
}

/**
 * The single result object of `diffEntityFieldMask`. Callers must read or copy it before comparing
 * the next entity.
 */
const DIFF: EntityDiff = { mask: 0, itemSlotMask: 0, selfChanged: false };

/**
 * The fields whose encoded values have changed for the receiver. Runs for every entity in every frame, so
 * the result is reused by the next call.
 */
export function diffEntityFieldMask(
  entity: WireEntity,
  baseline: QuantizedEntity,
  hideGold: boolean,
): Readonly<EntityDiff> {
  let mask = 0;
  // Movement below the rounding step is no change: 3010 and 3010.1 both become 9030.
  if (quantizePos(entity.x) !== baseline.qx) mask |= EntityFieldMask.X;
  if (quantizePos(entity.y) !== baseline.qy) mask |= EntityFieldMask.Y;
  if (quantizeAngle8(entity.facing) !== baseline.qFacing) mask |= EntityFieldMask.FACING;
  if (clampU16(entity.hp) !== baseline.hp) mask |= EntityFieldMask.HP;
  // State and rate share one bit, so a change in either sends both.
  if (entity.animState !== baseline.animState || quantizeAnimRate(entity.animRate) !== baseline.qAnimRate) {
    mask |= EntityFieldMask.ANIM;
  }
  if (clampU16(entity.mp) !== baseline.mp) mask |= EntityFieldMask.MP;
  if (clampU16(entity.shield) !== baseline.shield || entity.shieldType !== baseline.shieldType) {
    mask |= EntityFieldMask.SHIELD;
  }
  if (entity.ccFlags >>> 0 !== baseline.ccFlags) mask |= EntityFieldMask.CC;
  if (quantizeHeight(entity.z) !== baseline.qz) mask |= EntityFieldMask.Z;
  if (clampU16(entity.maxHp) !== baseline.maxHp) mask |= EntityFieldMask.MAX_HP;
  if (clampU16(entity.maxMp) !== baseline.maxMp) mask |= EntityFieldMask.MAX_MP;
  if ((entity.level & 255) !== baseline.level) mask |= EntityFieldMask.LEVEL;
  if (
    (entity.kills & 255) !== baseline.kills ||
    (entity.deaths & 255) !== baseline.deaths ||
    (entity.assists & 255) !== baseline.assists
  ) {
    mask |= EntityFieldMask.KDA;
  }
  if (clampU16(entity.respawnDeci) !== baseline.respawnDeci) mask |= EntityFieldMask.RESPAWN;
  if (wireGold(entity, hideGold) !== baseline.gold || clampU16(entity.cs) !== baseline.cs) {
    mask |= EntityFieldMask.GOLD_CS;
  }
  let itemSlotMask = 0;
  for (let slot = 0; slot < WIRE_ITEM_SLOTS; slot++) {
    // An emptied slot also sets its bit, because its 0 differs from the recorded item.
    if (wireItem(entity, slot) !== baseline.items[slot]) itemSlotMask |= 1 << slot;
  }
  if (itemSlotMask !== 0) mask |= EntityFieldMask.ITEMS;
  if (
    (entity.castSkillId & 65535) !== baseline.castSkillId ||
    (entity.castRemainDeci & 255) !== baseline.castRemainDeci
  ) {
    mask |= EntityFieldMask.CAST;
  }
  // Lists of different length need no hashing. For equal lengths the hash decides, and it also
  // changes when buffs swap places.
  if (entity.buffs.length !== baseline.buffCount || hashWireBuffs(entity.buffs) !== baseline.buffsSig) {
    mask |= EntityFieldMask.BUFFS;
  }
  DIFF.mask = mask;
  DIFF.itemSlotMask = itemSlotMask;
  // Whether the receiver may see the details is not known here. With a recorded hash of 0 this is
  // true whenever the entity has details, so the caller has to apply the viewer's rights. Missing
  // details count as no change.
  DIFF.selfChanged =
    entity.selfDetail !== undefined && hashSelfDetail(entity.selfDetail) !== baseline.selfSig;
  return DIFF;
}

/** An entity whose identity changed is sent as a new one. */
export function hasSameIdentity(entity: WireEntity, baseline: QuantizedEntity): boolean {
  // None of these fields has a bit in `EntityFieldMask`, so a list of changed fields could not
  // express a new value. They are cut to the same widths as in the record.
  return (
    (entity.ownerId & 65535) === baseline.ownerId &&
    (entity.subType & 63) === baseline.subType &&
    (entity.templateIdx & 65535) === baseline.templateIdx &&
    (entity.radius & 255) === baseline.radius &&
    entity.team === baseline.team
  );
}

/** One bit for each slot that contains an item. */
export function heldItemSlots(entity: WireEntity): number {
  let slots = 0;
  // Items in slots 1 and 6 give 2 + 64 = 66.
  for (let slot = 0; slot < WIRE_ITEM_SLOTS; slot++) if (wireItem(entity, slot) !== 0) slots |= 1 << slot;
  return slots;
}

export function wireItem(entity: WireEntity, slot: number): number {
  // Lists shorter than the number of slots read as empty slots.
  return (entity.items[slot] ?? 0) & 65535;
}

/** Invalid amounts of gold count as 0. */
export function wireGold(entity: WireEntity, hideGold: boolean): number {
  const { gold } = entity;
  // NaN fails the comparison with 0 and becomes 0 too. Unlike `cs`, gold is not limited to 16 bits
  // here.
  return !hideGold && gold > 0 && gold < Infinity ? Math.round(gold) : 0;
}

/** Hash of a buff list's content; does not include its length. */
export function hashWireBuffs(buffs: readonly WireBuff[]): number {
  let h = FNV_BASIS;
  for (let i = 0; i < buffs.length; i++) {
    const buff = buffs[i]!;
    // Each value is cut to its encoded width first, so differences that the receiver could not see
    // leave the hash alone.
    h = Math.imul(h ^ (buff.iconId & 65535), FNV_PRIME);
    h = Math.imul(h ^ (buff.remDeci & 255), FNV_PRIME);
    h = Math.imul(h ^ (buff.stacks & 255), FNV_PRIME);
  }
  // Unsigned like the default of `buffsSig`, which an empty list therefore matches.
  return h >>> 0;
}
