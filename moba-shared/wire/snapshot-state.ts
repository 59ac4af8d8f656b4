import type { WireEntity } from '#shared/wire/entity-record';
import { createFogGrid, FOG_GRID_BYTES, type FogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import type { QuantizedEntity } from '#shared/wire/quantized-entity';

/** What one receiver of a stream of frames holds, as its sender remembers it. */
export interface SnapshotEncodeState {
  /** Tick of the last frame. */
  lastTick: number;
  entities: Map<number, QuantizedEntity>;
  /** Copy of the last fog grid. */
  fogGrid: FogGrid;
  hasFog: boolean;
  /** The buffer and version given last: the same pair means an unchanged grid. */
  lastFogRef: FogGrid | undefined;
  lastFogVersion: number;
  lastGlobal: GlobalStats | undefined;
  /** One bit per possible id; all clear between frames. */
  readonly seenBits: Uint32Array;
  /** What one frame will write, in the order of its entities. */
  scratch: SnapshotScratch;
  readonly fogXorScratch: Uint8Array;
}

export interface SnapshotScratch {
  readonly changedIndices: Uint16Array;
  readonly changedMasks: Uint32Array;
  readonly changedFlags: Uint8Array;
  readonly itemSlotMasks: Uint8Array;
}

/** Entities per frame before the scratch lists have to grow. */
export const SNAPSHOT_SCRATCH_CAPACITY = 2048;

export function createSnapshotEncodeState(): SnapshotEncodeState {
  return {
    lastTick: 0,
    entities: new Map(),
    fogGrid: createFogGrid(),
    hasFog: false,
    lastFogRef: undefined,
    lastFogVersion: -1,
    lastGlobal: undefined,
    seenBits: new Uint32Array(2048),
    scratch: createScratch(SNAPSHOT_SCRATCH_CAPACITY),
    fogXorScratch: new Uint8Array(FOG_GRID_BYTES),
  };
}

/** Forgets what the receiver holds, so that the next frame is full. */
export function resetSnapshotEncodeState(state: SnapshotEncodeState): void {
  state.lastTick = 0;
  state.entities.clear();
  state.fogGrid.fill(0);
  state.hasFog = false;
  state.lastFogRef = undefined;
  state.lastFogVersion = -1;
  state.lastGlobal = undefined;
}

/** Scratch lists for that many entities. */
export function ensureScratch(state: SnapshotEncodeState, count: number): SnapshotScratch {
  let capacity = state.scratch.changedIndices.length;
  if (count <= capacity) return state.scratch;
  while (capacity < count) capacity *= 2;
  state.scratch = createScratch(capacity);
  return state.scratch;
}

function createScratch(capacity: number): SnapshotScratch {
  return {
    changedIndices: new Uint16Array(capacity),
    changedMasks: new Uint32Array(capacity),
    changedFlags: new Uint8Array(capacity),
    itemSlotMasks: new Uint8Array(capacity),
  };
}

/** What a receiver has built from the frames of one stream. */
export interface SnapshotDecodeState {
  /** Tick of the last frame. */
  lastTick: number;
  entities: Map<number, WireEntity>;
  /** The same entities as the wire carried them. */
  quantized: Map<number, QuantizedEntity>;
  fogGrid: FogGrid;
  hasFog: boolean;
  globalStats: GlobalStats | undefined;
  /** Nothing arrived yet, or the last frame failed to decode: only a full frame may follow. */
  needsFull: boolean;
}

export function createSnapshotDecodeState(): SnapshotDecodeState {
  return {
    lastTick: 0,
    entities: new Map(),
    quantized: new Map(),
    fogGrid: createFogGrid(),
    hasFog: false,
    globalStats: undefined,
    needsFull: true,
  };
}

export function resetSnapshotDecodeState(state: SnapshotDecodeState): void {
  state.lastTick = 0;
  state.entities.clear();
  state.quantized.clear();
  state.fogGrid.fill(0);
  state.hasFog = false;
  state.globalStats = undefined;
  state.needsFull = true;
}
