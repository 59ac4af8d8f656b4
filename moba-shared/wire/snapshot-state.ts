import type { WireEntity } from '#shared/wire/entity-record';
import { createFogGrid, FOG_GRID_BYTES, type FogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import type { QuantizedEntity } from '#shared/wire/quantized-entity';

/** What the sender knows about one receiver's data. */
export interface SnapshotEncodeState {
  /** Tick of the last frame. */
  lastTick: number;
  entities: Map<number, QuantizedEntity>;
  /** Copy of the last fog grid. */
  fogGrid: FogGrid;
  hasFog: boolean;
  /** The last buffer and version; if both are the same again, the grid has not changed. */
  lastFogRef: FogGrid | undefined;
  lastFogVersion: number;
  lastGlobal: GlobalStats | undefined;
  /** One bit per possible id; all 0 between frames. */
  readonly seenBits: Uint32Array;
  /** The entities that will be written in the current frame, in order. */
  scratch: SnapshotScratch;
  readonly fogXorScratch: Uint8Array;
}

export interface SnapshotScratch {
  readonly changedIndices: Uint16Array;
  readonly changedMasks: Uint32Array;
  readonly changedFlags: Uint8Array;
  readonly itemSlotMasks: Uint8Array;
}

/** Initial size of the temporary lists. */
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

/** Makes the next frame a full one. */
export function resetSnapshotEncodeState(state: SnapshotEncodeState): void {
  state.lastTick = 0;
  state.entities.clear();
  state.fogGrid.fill(0);
  state.hasFog = false;
  state.lastFogRef = undefined;
  state.lastFogVersion = -1;
  state.lastGlobal = undefined;
}

/** Ensures that the temporary lists are large enough. */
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

/** What a receiver has reconstructed from the frames of a stream. */
export interface SnapshotDecodeState {
  /** Tick of the last frame. */
  lastTick: number;
  entities: Map<number, WireEntity>;
  /** The same entities in encoded form. */
  quantized: Map<number, QuantizedEntity>;
  fogGrid: FogGrid;
  hasFog: boolean;
  globalStats: GlobalStats | undefined;
  /** True before the first frame and after an error: only a full frame is accepted. */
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
