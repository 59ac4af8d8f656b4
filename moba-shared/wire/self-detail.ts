/*
 * Writes, reads and hashes the private details of a hero. The format has no field names, so
 * `writeSelfDetail` and `readSelfDetail` must keep the same order and widths. `hashSelfDetail`
 * lets an encoder remember one number instead of a copy, and has to cover each field so that a
 * change to it is noticed.
 */
import type { WireReader, WireWriter } from '#shared/wire/byte-io';
import { clampU16, wholeAmount } from '#shared/wire/quantizers';

/** Details about a hero that are only sent to its own player and to spectators. */
export interface SelfDetail {
  /** Ranks of Q, W, E, R. */
  skillLevels: number[];
  /** Tenths of a second: four skills, two summoner spells, inventory slots 0 to 6 (6 = trinket). */
  cooldownsDeci: number[];
  skillPoints: number;
  ad: number;
  ap: number;
  armor: number;
  mr: number;
  /** Attack speed × 100. */
  asCenti: number;
  ms: number;
  critPct: number;
  cdrPct: number;
  attackRange: number;
  /** 1 = ranged. */
  rangeType: number;
  undoDepth: number;
  wardCount: number;
}

/**
 * Four skills, two summoner spells and seven inventory slots.
 */
const MAX_COOLDOWNS = 13;
const FNV_BASIS = 2166136261 | 0;
const FNV_PRIME = 16777619;

export function writeSelfDetail(writer: WireWriter, detail: SelfDetail): void {
  for (let i = 0; i < 4; i++) writer.u8(detail.skillLevels[i] ?? 0);
  // Longer lists are cut, and the count is written first so that the reader knows where the list
  // ends.
  const count = Math.min(MAX_COOLDOWNS, detail.cooldownsDeci.length);
  writer.u8(count);
  for (let i = 0; i < count; i++) writer.varint(wholeAmount(detail.cooldownsDeci[i]!));
  writer.u8(detail.skillPoints);
  writer.u16(clampU16(detail.ad)).u16(clampU16(detail.ap));
  writer.u16(clampU16(detail.armor)).u16(clampU16(detail.mr));
  writer.u16(clampU16(detail.asCenti)).u16(clampU16(detail.ms));
  writer.u8(detail.critPct).u8(detail.cdrPct);
  writer.u16(clampU16(detail.attackRange));
  // Range type in bit 7, undo depth in bits 3-6, wards in bits 0-2: 1, 2 and 3 give 128 + 16 + 3 =
  // 147. Higher bits of each value are dropped.
  writer.u8(((detail.rangeType & 1) << 7) | ((detail.undoDepth & 15) << 3) | (detail.wardCount & 7));
}

export function readSelfDetail(reader: WireReader): SelfDetail {
  const skillLevels = [reader.u8(), reader.u8(), reader.u8(), reader.u8()];
  const cooldownsDeci: number[] = [];
  for (let left = reader.u8(); left > 0; left--) cooldownsDeci.push(reader.amount('cooldownsDeci'));
  // Properties are evaluated from top to bottom, so their order here is the order of the bytes;
  // rearranging them would misread the data.
  const detail = {
    skillLevels,
    cooldownsDeci,
    skillPoints: reader.u8(),
    ad: reader.u16(),
    ap: reader.u16(),
    armor: reader.u16(),
    mr: reader.u16(),
    asCenti: reader.u16(),
    ms: reader.u16(),
    critPct: reader.u8(),
    cdrPct: reader.u8(),
    attackRange: reader.u16(),
  };
  const last = reader.u8();
  return { ...detail, rangeType: last >> 7, undoDepth: (last >> 3) & 15, wardCount: last & 7 };
}

/** Hash used by encoders to detect changes; 0 only if there are no details. */
export function hashSelfDetail(detail: SelfDetail | undefined): number {
  if (!detail) return 0;
  const { skillLevels, cooldownsDeci } = detail;
  let h = FNV_BASIS;
  for (let i = 0; i < 4; i++) h = mix(h, (skillLevels[i] ?? 0) & 255);
  h = mix(h, cooldownsDeci.length);
  // Invalid cooldowns hash as 0, just as they are written, so NaN does not look like a change from
  // 0.
  for (let i = 0; i < cooldownsDeci.length; i++) h = mix(h, wholeAmount(cooldownsDeci[i]!) & 65535);
  h = mix(h, detail.skillPoints & 255);
  h = mix(h, clampU16(detail.ad));
  h = mix(h, clampU16(detail.ap));
  h = mix(h, clampU16(detail.armor));
  h = mix(h, clampU16(detail.mr));
  h = mix(h, clampU16(detail.asCenti));
  h = mix(h, clampU16(detail.ms));
  h = mix(h, detail.critPct & 255);
  h = mix(h, detail.cdrPct & 255);
  h = mix(h, clampU16(detail.attackRange));
  h = mix(h, detail.rangeType & 1);
  h = mix(h, detail.undoDepth & 255);
  h = mix(h, detail.wardCount & 255);
  // Existing details that happen to hash to 0 become 1, which keeps 0 free for "none".
  return h >>> 0 || 1;
}

/**
 * The multiplication makes the result depend on the order of the values, so swapping two different
 * stats normally changes the hash. `Math.imul` keeps it within 32 bits.
 */
function mix(hash: number, value: number): number {
  return Math.imul(hash ^ value, FNV_PRIME);
}
