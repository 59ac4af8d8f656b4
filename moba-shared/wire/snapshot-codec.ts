import { TICKS_PER_SECOND } from '#core/model/basics';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import { type EntityRecordParts, readEntityRecord, writeEntityRecord } from '#shared/wire/entity-codec';
import type { WireEntity } from '#shared/wire/entity-record';
import { type FogGrid, readFogBlock, writeFogBlock } from '#shared/wire/fog-codec';
import {
  type GlobalStats,
  globalStatsEqual,
  readGlobalStats,
  writeGlobalStats,
} from '#shared/wire/global-stats';
import {
  createQuantizedEntity,
  diffEntityFieldMask,
  hasSameIdentity,
  heldItemSlots,
  newEntityFieldMask,
  updateQuantizedEntity,
} from '#shared/wire/quantized-entity';
import { clampU16 } from '#shared/wire/quantizers';
import {
  createSnapshotDecodeState,
  ensureScratch,
  resetSnapshotDecodeState,
  resetSnapshotEncodeState,
  type SnapshotDecodeState,
  type SnapshotEncodeState,
  type SnapshotScratch,
} from '#shared/wire/snapshot-state';
import { EntityKind, type WireTeam } from '#shared/wire/wire-enums';

/*
 * A frame contains the state of the battle at one tick for one receiver. A full frame contains everything,
 * a delta frame only the changes since the previous frame, whose tick it names.
 */

const FRAME_FULL = 1;
const FRAME_FOG = 2;
const FRAME_GLOBAL = 4;
const FLAGS_OFFSET = 4;

const CREATE = 1;
const SELF = 2;

export interface SnapshotFrameInput {
  serverTick: number;
  forceFull?: boolean;
  /** The receiver's last command that was executed. */
  ackCmdSeq: number;
  /** Tenths of a second. */
  matchTimeDeci: number;
  /** Written in this order; ids must be unique. */
  entities: readonly WireEntity[];
  /** If given, only these entities are included. */
  visibleIds?: ReadonlySet<number> | undefined;
  /** Hides gold and other details of enemy heroes. */
  viewerTeam?: WireTeam | undefined;
  /** Details are only sent for this hero. */
  viewerHeroId?: number | undefined;
  fogGrid?: FogGrid | undefined;
  /** If buffer and version are the same as before, the grid is not compared. */
  fogVersion?: number | undefined;
  globalStats?: GlobalStats | undefined;
}

/** Used for every frame, one after the other. */
const writer = new WireWriter(4096);

/**
 * Encodes one frame for the receiver described by the state; without a state, always a full one. If
 * encoding fails, the state is reset, so that the next frame is full.
 */
export function encodeSnapshotFrame(
  input: SnapshotFrameInput,
  state?: SnapshotEncodeState,
): Uint8Array<ArrayBuffer> {
  const isFull = input.forceFull || !state || (state.lastTick === 0 && state.entities.size === 0);
  const baseTick = isFull ? 0 : state.lastTick;
  if (input.serverTick < baseTick) {
    throw new RangeError(`增量帧 serverTick(${input.serverTick}) 小于 baseTick(${baseTick})`);
  }
  if (!state) return encodeFull(input, undefined);
  try {
    return isFull ? encodeFull(input, state) : encodeDelta(input, state);
  } catch (error) {
    resetSnapshotEncodeState(state);
    state.seenBits.fill(0);
    throw error;
  }
}

function encodeFull(
  input: SnapshotFrameInput,
  state: SnapshotEncodeState | undefined,
): Uint8Array<ArrayBuffer> {
  if (state) resetSnapshotEncodeState(state);
  const { entities, visibleIds } = input;
  writeHeader(input, FRAME_FULL);
  writer.varint(0);
  writer.varint(visibleIds ? countVisible(entities, visibleIds) : entities.length);
  for (const entity of entities) {
    if (!visibleIds || visibleIds.has(entity.id)) writeNewEntity(entity, input, state);
  }
  writeFog(input, state, true);
  writeGlobal(input, state, true);
  if (state) state.lastTick = input.serverTick;
  return writer.bytes();
}

function countVisible(entities: readonly WireEntity[], visibleIds: ReadonlySet<number>): number {
  let count = 0;
  for (const entity of entities) if (visibleIds.has(entity.id)) count++;
  return count;
}

function encodeDelta(input: SnapshotFrameInput, state: SnapshotEncodeState): Uint8Array<ArrayBuffer> {
  const scratch = ensureScratch(state, input.entities.length);
  const changed = findChanges(input, state, scratch);
  const removed = takeRemoved(state);

  writeHeader(input, 0, input.serverTick - state.lastTick);
  writer.varint(removed.length);
  for (let i = 0; i < removed.length; i++) writer.u16(removed[i]!);
  writer.varint(changed);
  for (let i = 0; i < changed; i++) writeChange(input, state, scratch, i);
  writeFog(input, state, false);
  writeGlobal(input, state, false);
  state.lastTick = input.serverTick;
  return writer.bytes();
}

function writeHeader(input: SnapshotFrameInput, flags: number, tickDelta?: number): void {
  writer.pos = 0;
  writer.u32(input.serverTick).u8(flags);
  if (tickDelta !== undefined) writer.varint(tickDelta);
  writer.u16(input.ackCmdSeq).u16(clampU16(input.matchTimeDeci));
}

/** Collects the entities to write, marks all present ids and returns the number of changed entities. */
function findChanges(
  input: SnapshotFrameInput,
  state: SnapshotEncodeState,
  scratch: SnapshotScratch,
): number {
  const { entities, visibleIds } = input;
  let count = 0;
  for (let index = 0; index < entities.length; index++) {
    const entity = entities[index]!;
    if (visibleIds && !visibleIds.has(entity.id)) continue;
    const id = entity.id & 65535;
    state.seenBits[id >> 5]! |= 1 << (id & 31);

    const baseline = state.entities.get(id);
    if (!baseline || !hasSameIdentity(entity, baseline)) {
      scratch.changedIndices[count] = index;
      scratch.changedFlags[count++] = CREATE;
      continue;
    }
    const hideGold = hidesGold(input, entity);
    const { mask, itemSlotMask, selfChanged } = diffEntityFieldMask(entity, baseline, hideGold);
    const sendsSelf = selfChanged && showsSelf(input, entity, hideGold);
    if (mask === 0 && !sendsSelf && entity.alive === baseline.alive) continue;
    scratch.changedIndices[count] = index;
    scratch.changedMasks[count] = mask;
    scratch.itemSlotMasks[count] = itemSlotMask;
    scratch.changedFlags[count++] = sendsSelf ? SELF : 0;
  }
  return count;
}

const REMOVED: number[] = [];

/** Removes entities that are no longer in the frame and clears the marks. The returned list is reused. */
function takeRemoved(state: SnapshotEncodeState): readonly number[] {
  REMOVED.length = 0;
  for (const id of state.entities.keys()) {
    if (((state.seenBits[id >> 5]! >> (id & 31)) & 1) === 0) REMOVED.push(id);
  }
  for (let i = 0; i < REMOVED.length; i++) state.entities.delete(REMOVED[i]!);
  state.seenBits.fill(0);
  return REMOVED;
}

const PARTS: EntityRecordParts = { mask: 0, itemSlotMask: 0, hideGold: false, sendSelf: false };

function writeChange(
  input: SnapshotFrameInput,
  state: SnapshotEncodeState,
  scratch: SnapshotScratch,
  index: number,
): void {
  const entity = input.entities[scratch.changedIndices[index]!]!;
  const flags = scratch.changedFlags[index]!;
  if (flags & CREATE) {
    writeNewEntity(entity, input, state);
    return;
  }
  const baseline = state.entities.get(entity.id & 65535)!;
  PARTS.mask = scratch.changedMasks[index]!;
  PARTS.itemSlotMask = scratch.itemSlotMasks[index]!;
  PARTS.hideGold = hidesGold(input, entity);
  PARTS.sendSelf = (flags & SELF) !== 0;
  writeEntityRecord(writer, entity, baseline, PARTS);
  updateQuantizedEntity(baseline, entity, PARTS.hideGold, showsSelf(input, entity, PARTS.hideGold));
}

function writeNewEntity(
  entity: WireEntity,
  input: SnapshotFrameInput,
  state: SnapshotEncodeState | undefined,
): void {
  PARTS.hideGold = hidesGold(input, entity);
  PARTS.sendSelf = showsSelf(input, entity, PARTS.hideGold);
  PARTS.mask = newEntityFieldMask(entity, PARTS.hideGold);
  PARTS.itemSlotMask = heldItemSlots(entity);
  writeEntityRecord(writer, entity, undefined, PARTS);
  state?.entities.set(entity.id & 65535, createQuantizedEntity(entity, PARTS.hideGold, PARTS.sendSelf));
}

function hidesGold({ viewerTeam }: SnapshotFrameInput, entity: WireEntity): boolean {
  return viewerTeam !== undefined && entity.kind === EntityKind.Hero && entity.team !== viewerTeam;
}

function showsSelf({ viewerHeroId }: SnapshotFrameInput, entity: WireEntity, hideGold: boolean): boolean {
  if (hideGold || entity.selfDetail === undefined) return false;
  return viewerHeroId === undefined || viewerHeroId === entity.id;
}

function writeFog(
  { fogGrid, fogVersion }: SnapshotFrameInput,
  state: SnapshotEncodeState | undefined,
  isFull: boolean,
): void {
  if (!fogGrid) return;
  const previous = state?.hasFog ? state.fogGrid : undefined;
  const isSameVersion = fogVersion !== undefined && fogVersion === state?.lastFogVersion;
  if (!isFull && previous && isSameVersion && fogGrid === state?.lastFogRef) return;
  if (writeFogBlock(writer, fogGrid, previous, isFull, state?.fogXorScratch)) {
    writer.buf[FLAGS_OFFSET]! |= FRAME_FOG;
  }
  if (!state) return;
  state.fogGrid.set(fogGrid);
  state.hasFog = true;
  state.lastFogRef = fogGrid;
  state.lastFogVersion = fogVersion ?? -1;
}

function writeGlobal(
  { globalStats }: SnapshotFrameInput,
  state: SnapshotEncodeState | undefined,
  isFull: boolean,
): void {
  if (!globalStats || (!isFull && globalStatsEqual(globalStats, state?.lastGlobal))) return;
  writer.buf[FLAGS_OFFSET]! |= FRAME_GLOBAL;
  writeGlobalStats(writer, globalStats);
  if (state) state.lastGlobal = { ...globalStats };
}

/**
 * Entities and grid belong to the decoder state and are modified by the next frame; copy them to keep them.
 * Lists and details inside an entity are replaced rather than modified, so a shallow copy of the entity is
 * sufficient.
 */
export interface DecodedSnapshotFrame {
  serverTick: number;
  /** The tick on which this frame is based; 0 for a full frame. */
  baseTick: number;
  isFull: boolean;
  ackCmdSeq: number;
  matchTimeDeci: number;
  removedIds: number[];
  /** Entities that were not in the state before. */
  addedEntities: WireEntity[];
  updatedEntities: WireEntity[];
  fogUpdated: boolean;
  fogGrid: FogGrid | undefined;
  /** Only set if included in the frame. */
  globalStats: GlobalStats | undefined;
}

/** A delta frame is not based on the receiver's last frame; a full frame is needed. */
export class SnapshotBaselineMismatchError extends Error {
  override readonly name = 'SnapshotBaselineMismatchError';
  readonly expectedTick: number;
  readonly receivedTick: number;

  constructor(expectedTick: number, receivedTick: number) {
    super(`快照基线不匹配：期望 ${expectedTick}，收到 ${receivedTick}`);
    this.expectedTick = expectedTick;
    this.receivedTick = receivedTick;
  }
}

/**
 * Applies one frame to the state. After a failed frame, all delta frames are refused until the next full
 * one.
 */
export function decodeSnapshotFrame(bytes: Uint8Array, state?: SnapshotDecodeState): DecodedSnapshotFrame {
  try {
    return decodeFrame(new WireReader(bytes), state);
  } catch (error) {
    if (state && !(error instanceof SnapshotBaselineMismatchError)) state.needsFull = true;
    throw error;
  }
}

/**
 * Much more than any match needs. Limits memory use, because a few bytes of input can create an entity that
 * needs kilobytes.
 */
const MOST_ENTITIES = 8192;
/** The match time is sent up to this value, which a long practice exceeds. */
const MOST_TIME_DECI = 65535;

function decodeFrame(reader: WireReader, given: SnapshotDecodeState | undefined): DecodedSnapshotFrame {
  const serverTick = reader.u32();
  const flags = reader.u8();
  const isFull = (flags & FRAME_FULL) !== 0;
  if (!isFull && !given) throw new RangeError('解码增量快照帧必须提供 SnapshotDecodeState');
  const state = given ?? createSnapshotDecodeState();
  const baseTick = isFull ? 0 : serverTick - reader.varint();
  if (!isFull && (state.needsFull || baseTick !== state.lastTick)) {
    throw new SnapshotBaselineMismatchError(state.lastTick, baseTick);
  }
  const ackCmdSeq = reader.u16();
  const sentTimeDeci = reader.u16();
  const matchTimeDeci =
    sentTimeDeci < MOST_TIME_DECI
      ? sentTimeDeci
      : Math.max(sentTimeDeci, Math.round((serverTick * 10) / TICKS_PER_SECOND));
  if (isFull) resetSnapshotDecodeState(state);

  const removedIds: number[] = [];
  for (let left = reader.varint(); left > 0; left--) {
    const id = reader.u16();
    state.entities.delete(id);
    state.quantized.delete(id);
    removedIds.push(id);
  }

  const addedEntities: WireEntity[] = [];
  const updatedEntities: WireEntity[] = [];
  for (let left = reader.varint(); left > 0; left--) {
    const knownBefore = state.entities.size;
    const entity = readEntityRecord(reader, state);
    if (state.entities.size > MOST_ENTITIES) {
      throw new RangeError(`快照实体数超过上限 ${MOST_ENTITIES}`);
    }
    (state.entities.size > knownBefore ? addedEntities : updatedEntities).push(entity);
  }

  const fogUpdated = (flags & FRAME_FOG) !== 0;
  if (fogUpdated) {
    readFogBlock(reader, state.fogGrid);
    state.hasFog = true;
  }
  const globalStats = (flags & FRAME_GLOBAL) !== 0 ? readGlobalStats(reader) : undefined;
  if (globalStats) state.globalStats = globalStats;
  if (!reader.eof) throw new RangeError(`快照帧存在 ${reader.remaining} 字节冗余尾部`);
  state.lastTick = serverTick;
  state.needsFull = false;
  return {
    serverTick,
    baseTick,
    isFull,
    ackCmdSeq,
    matchTimeDeci,
    removedIds,
    addedEntities,
    updatedEntities,
    fogUpdated,
    fogGrid: fogUpdated ? state.fogGrid : undefined,
    globalStats,
  };
}
