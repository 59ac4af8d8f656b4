import type { PlayTeam } from '#core/model/basics';
import {
  applyVisibilityPatch,
  decodeReplayChunk,
  encodeReplayChunk,
  encodeVisibilityPatch,
  type RecordedFrame,
  type ReplayFrame,
  type TeamIds,
} from '#shared/replay/replay-chunk';
import {
  LATE_START_MS,
  REPLAY_CHUNK_MAX_BYTES,
  REPLAY_CHUNK_MAX_FRAMES,
  REPLAY_CHUNK_PREFIX_BYTES,
  ReplayCodec,
  type ReplayKeyframeEntry,
  type ReplayMarker,
  type ViewPrecision,
  writeReplayFile,
} from '#shared/replay/replay-file';
import { markerOfEvent } from '#shared/replay/replay-markers';
import type { FogViewMode, MatchMeta } from '#shared/transport/battle-transport';
import { WireWriter } from '#shared/wire/byte-io';
import type { WireEntity } from '#shared/wire/entity-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEventRecord } from '#shared/wire/event-record';
import { createFogGrid, type FogGrid, writeFogBlock } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState, resetSnapshotEncodeState } from '#shared/wire/snapshot-state';

export interface ReplayRecorderOptions {
  /** Length of a chunk. Playback can start at the beginning of each one. */
  keyframeIntervalMs?: number;
  /** Minimum interval between frames without events. */
  minSampleMs?: number;
  /** If finished chunks need more memory, the oldest are deleted. */
  maxBodyBytes?: number;
}

/** A decoded frame and its context. */
export interface ReplayCaptureInput {
  serverTick: number;
  /** Match clock in milliseconds. */
  timeMs: number;
  matchTimeDeci: number;
  entities: ReadonlyMap<number, WireEntity> | readonly WireEntity[];
  fogGrid?: FogGrid | null;
  /** Only from hosts that see everything; allows watching the replay from each team's view. */
  teamFog?: Record<PlayTeam, FogGrid>;
  /** As `teamFog`: what each team's view contains. */
  teamIds?: TeamIds;
  globalStats?: GlobalStats | null;
  /** Events received with the frame for the first time. */
  freshEvents?: readonly WireEventRecord[] | null;
  /** Encoded events; only used if `freshEvents` is absent. */
  eventsBytes?: Uint8Array | null;
}

export interface ReplayRecordingContext {
  /** "local_browser" or "server_live". */
  source?: string;
  viewPrecision?: ViewPrecision;
  /** The recorded view; a recording contains only one. */
  recordedView?: FogViewMode;
}

/** A recording so far. Another recorder can continue it, also in another thread. */
export interface RecordedPast {
  chunks: SealedChunk[];
  markers: ReplayMarker[];
  frameCount: number;
  eventSeq: number;
  endTimeMs: number;
  wasTruncated: boolean;
}

interface SealedChunk {
  tick: number;
  timeMs: number;
  frameCount: number;
  /** The chunk as stored in the file: length, then payload. */
  bytes: Uint8Array;
}

const NEVER_MS = -99999;

/**
 * Records the battle shown by a client, up to a maximum size; the oldest parts are deleted. Frames are
 * encoded again and divided into chunks that can be played independently.
 */
export class ReplayRecorder {
  private readonly keyframeIntervalMs: number;
  private readonly minSampleMs: number;
  private readonly maxBodyBytes: number;

  private readonly baseline = createSnapshotEncodeState();
  private readonly entityScratch: WireEntity[] = [];
  private readonly lastFog = { blue: createFogGrid(), red: createFogGrid() };
  private readonly fogScratch = createFogGrid();
  private readonly lastIds = { blue: new Set<number>(), red: new Set<number>() };
  private matchMeta: MatchMeta | null = null;
  private recordedSource = 'local_browser';
  private recordedViewPrecision: ViewPrecision = 'single_pov';
  private recordedView: FogViewMode | undefined;

  private sealedChunks: SealedChunk[] = [];
  private sealedBodyBytes = 0;
  private activeFrames: RecordedFrame[] = [];
  private activeBytes = 0;
  private activeStartTimeMs = 0;
  private activeStartTick = 0;
  private lastSampleTimeMs = NEVER_MS;
  private latestTimeMs = 0;
  private totalFrames = 0;
  private eventSeq = 0;
  private markers: ReplayMarker[] = [];
  private wasTruncated = false;

  constructor(options: ReplayRecorderOptions = {}) {
    this.keyframeIntervalMs = options.keyframeIntervalMs ?? 4000;
    this.minSampleMs = options.minSampleMs ?? 50;
    this.maxBodyBytes = options.maxBodyBytes ?? 29_360_128;
  }

  /** Sets the description of the match; it is copied. */
  setMatchMeta({ matchId, mapId, modeId, players }: MatchMeta): void {
    this.matchMeta = { matchId, mapId, modeId, players: players.map((player) => ({ ...player })) };
  }

  setRecordingContext({ source, viewPrecision, recordedView }: ReplayRecordingContext): void {
    if (source) this.recordedSource = source;
    if (viewPrecision) this.recordedViewPrecision = viewPrecision;
    if (!recordedView) return;
    const isOtherView = this.recordedView !== undefined && this.recordedView !== recordedView;
    if (isOtherView && this.totalFrames > 0) this.reset();
    this.recordedView = recordedView;
    this.recordedViewPrecision = recordedView === 'all' ? 'omni_only' : 'single_pov';
  }

  /** Clears everything except the match description and the source. */
  reset(): void {
    resetSnapshotEncodeState(this.baseline);
    this.recordedViewPrecision = 'single_pov';
    this.recordedView = undefined;
    this.sealedChunks = [];
    this.sealedBodyBytes = 0;
    this.activeFrames = [];
    this.activeBytes = 0;
    this.activeStartTimeMs = 0;
    this.activeStartTick = 0;
    this.lastSampleTimeMs = NEVER_MS;
    this.latestTimeMs = 0;
    this.totalFrames = 0;
    this.eventSeq = 0;
    this.markers = [];
    this.wasTruncated = false;
  }

  /** Ends this recording, so that another recorder can continue it. */
  handOver(): RecordedPast {
    if (this.activeFrames.length > 0) this.sealActiveChunk();
    const { sealedChunks: chunks, markers, totalFrames: frameCount, eventSeq, wasTruncated } = this;
    return { chunks, markers, frameCount, eventSeq, endTimeMs: this.latestTimeMs, wasTruncated };
  }

  /** Only for a recorder that has no frames yet. */
  takeOver({ chunks, markers, frameCount, eventSeq, endTimeMs, wasTruncated }: RecordedPast): void {
    this.sealedChunks = chunks;
    this.sealedBodyBytes = chunks.reduce((sum, { bytes }) => sum + bytes.length, 0);
    this.markers = markers;
    this.totalFrames = frameCount;
    this.eventSeq = eventSeq;
    this.latestTimeMs = endTimeMs;
    this.wasTruncated = wasTruncated;
  }

  /** Records the frame, unless it contains no events and too little time has passed since the last one. */
  capture(input: ReplayCaptureInput): void {
    const { serverTick, matchTimeDeci, freshEvents, eventsBytes } = input;
    if (this.totalFrames > 0 && serverTick < this.baseline.lastTick) this.reset();
    const timeMs = Math.max(0, Math.round(input.timeMs) || 0);
    const hasEvents = !!freshEvents?.length || !!eventsBytes?.length;
    if (this.isChunkFull(timeMs)) this.sealActiveChunk();
    else if (
      this.activeFrames.length > 0 &&
      !hasEvents &&
      timeMs - this.lastSampleTimeMs < this.minSampleMs
    ) {
      return;
    }

    const isKeyframe = this.activeFrames.length === 0;
    if (isKeyframe) {
      resetSnapshotEncodeState(this.baseline);
      this.activeStartTimeMs = timeMs;
      this.activeStartTick = serverTick;
    }
    // Encoded before the snapshot, because a frame that is not stored must not change the baseline.
    const events = this.encodeEvents(freshEvents, eventsBytes, timeMs);
    this.entityScratch.length = 0;
    for (const entity of input.entities.values()) this.entityScratch.push(entity);
    const snapshot = encodeSnapshotFrame(
      {
        serverTick,
        ackCmdSeq: 0,
        matchTimeDeci,
        forceFull: isKeyframe,
        entities: this.entityScratch,
        fogGrid: this.recordedView === 'all' ? undefined : (input.fogGrid ?? undefined),
        globalStats: input.globalStats ?? undefined,
      },
      this.baseline,
    );

    const blueFogPatch = this.encodeFog('blue', input, isKeyframe);
    const redFogPatch = this.encodeFog('red', input, isKeyframe);
    const visibilityPatch = this.encodeTeamIds(input, isKeyframe);
    const patches = { blueFogPatch, redFogPatch, visibilityPatch };
    this.activeFrames.push({ timeMs, serverTick, isKeyframe, snapshot, events, ...patches });
    this.activeBytes += snapshot.length + (events?.length ?? 0);
    this.lastSampleTimeMs = timeMs;
    this.latestTimeMs = Math.max(this.latestTimeMs, timeMs);
    this.totalFrames++;
  }

  addMarker(marker: ReplayMarker): void {
    this.markers.push(marker);
  }

  getFrameCount(): number {
    return this.totalFrames;
  }

  getStartMs(): number {
    return this.sealedChunks[0]?.timeMs ?? this.activeStartTimeMs;
  }

  getDurationMs(): number {
    return this.latestTimeMs;
  }

  /** The frames of the chunk that contains this time, if recorded. */
  readChunk(timeMs: number): ReplayFrame[] {
    const { sealedChunks } = this;
    const isSealed = timeMs < this.activeStartTimeMs || this.activeFrames.length === 0;
    const sealed = isSealed
      ? (sealedChunks.findLast((chunk) => chunk.timeMs <= timeMs) ?? sealedChunks[0])
      : undefined;
    const chunk = sealed ?? this.encodeActiveChunk();
    return decodeReplayChunk({ body: chunk.bytes, codec: ReplayCodec.Stored }, indexChunks([chunk])[0]!);
  }

  /**
   * Creates a replay file from the recorded data, or returns null if there is none. Recording continues.
   */
  exportBytes(winner: PlayTeam | null = null): Uint8Array<ArrayBuffer> | null {
    const chunks = [...this.sealedChunks];
    if (this.activeFrames.length > 0) chunks.push(this.encodeActiveChunk());
    const first = chunks[0];
    const last = chunks.at(-1);
    if (!first || !last) return null;

    const { latestTimeMs, recordedView } = this;
    const { matchId, mapId, modeId, players } = this.matchMeta ?? unknownMatch();
    const startTimeMs = first.timeMs;
    const isExact = this.recordedViewPrecision === 'exact_visibility';
    const header = {
      version: 1,
      matchId,
      mapId,
      modeId,
      durationMs: Math.max(latestTimeMs, last.timeMs + 100),
      startTimeMs,
      truncated: this.wasTruncated || startTimeMs > LATE_START_MS,
      source: this.recordedSource,
      viewPrecision: this.recordedViewPrecision,
      recordedView,
      hasDualFog: isExact || this.recordedViewPrecision === 'terrain_fog_approx',
      hasExactVisibility: isExact,
      winner,
      players,
      markers: this.markers.filter(({ timeMs }) => timeMs >= startTimeMs && timeMs <= latestTimeMs),
      keyframes: indexChunks(chunks),
    };
    return writeReplayFile(
      header,
      chunks.map(({ bytes }) => bytes),
    );
  }

  // ---------------------------------------------------------------- chunks

  /** Either enough time has passed, or a larger chunk could not be read. */
  private isChunkFull(timeMs: number): boolean {
    const { activeFrames } = this;
    if (activeFrames.length === 0) return false;
    return (
      timeMs - this.activeStartTimeMs >= this.keyframeIntervalMs ||
      activeFrames.length >= REPLAY_CHUNK_MAX_FRAMES ||
      this.activeBytes > REPLAY_CHUNK_MAX_BYTES / 2
    );
  }

  private sealActiveChunk(): void {
    const chunk = this.encodeActiveChunk();
    this.sealedChunks.push(chunk);
    this.sealedBodyBytes += chunk.bytes.length;
    this.activeFrames = [];
    this.activeBytes = 0;
    while (this.sealedBodyBytes > this.maxBodyBytes && this.sealedChunks.length > 2) this.dropOldestChunk();
  }

  private encodeActiveChunk(): SealedChunk {
    const { activeFrames, activeStartTick, activeStartTimeMs } = this;
    const payload = encodeReplayChunk(activeFrames);
    const writer = new WireWriter(REPLAY_CHUNK_PREFIX_BYTES + payload.length);
    return {
      tick: activeStartTick,
      timeMs: activeStartTimeMs,
      frameCount: activeFrames.length,
      bytes: writer.u32(payload.length).raw(payload).bytes(),
    };
  }

  private dropOldestChunk(): void {
    const dropped = this.sealedChunks.shift()!;
    this.sealedBodyBytes -= dropped.bytes.length;
    this.wasTruncated = true;
    const startMs = this.sealedChunks[0]!.timeMs;
    const firstKept = this.markers.findIndex(({ timeMs }) => timeMs >= startMs);
    this.markers.splice(0, firstKept < 0 ? this.markers.length : firstKept);
  }

  private encodeFog(team: PlayTeam, { teamFog }: ReplayCaptureInput, isKeyframe: boolean): Uint8Array | null {
    if (!teamFog) return null;
    const writer = new WireWriter(64);
    const hasChanged = writeFogBlock(writer, teamFog[team], this.lastFog[team], isKeyframe, this.fogScratch);
    this.lastFog[team].set(teamFog[team]);
    return hasChanged ? writer.bytes() : null;
  }

  private encodeTeamIds({ teamIds }: ReplayCaptureInput, isKeyframe: boolean): Uint8Array | null {
    if (!teamIds) return null;
    const { lastIds } = this;
    const patch = encodeVisibilityPatch(teamIds, isKeyframe ? undefined : lastIds);
    if (patch) applyVisibilityPatch(patch, lastIds.blue, lastIds.red);
    return patch;
  }

  // ---------------------------------------------------------------- events

  /** Renumbers the events, starting at 1. */
  private encodeEvents(
    fresh: readonly WireEventRecord[] | null | undefined,
    encoded: Uint8Array | null | undefined,
    timeMs: number,
  ): Uint8Array | null {
    if (!fresh?.length) return encoded?.length ? encoded.slice() : null;
    const renumbered: WireEventRecord[] = [];
    for (const record of fresh) {
      const marker = markerOfEvent(record, timeMs, this.matchMeta?.players ?? []);
      if (marker) this.addMarker(marker);
      renumbered.push({ ...record, eventSeq: ++this.eventSeq });
    }
    return encodeEventBlock(renumbered);
  }
}

function unknownMatch(): MatchMeta {
  return { matchId: `local_${Date.now()}`, mapId: 'classic_5v5', modeId: 'classic_5v5', players: [] };
}

function indexChunks(chunks: readonly SealedChunk[]): ReplayKeyframeEntry[] {
  let byteOffset = 0;
  return chunks.map(({ tick, timeMs, frameCount, bytes }, index) => {
    const entry = { index, tick, timeMs, byteOffset, byteLength: bytes.length, frameCount };
    byteOffset += bytes.length;
    return entry;
  });
}
