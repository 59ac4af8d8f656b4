import { clamp } from '#core/kernel/geometry';
import {
  decodeReplayChunk,
  defaultDecompressor,
  type ReplayDecompressor,
  type ReplayFrame,
} from '#shared/replay/replay-chunk';
import {
  LATE_START_MS,
  openReplayFile,
  type ReplayFile,
  ReplayFileFlags,
  type ReplayFileHeader,
  type ReplayMarker,
  replayStartMs,
  type ViewPrecision,
} from '#shared/replay/replay-file';
import { type ProjectedFrame, ReplayProjection } from '#shared/replay/replay-projection';
import type { BattleTransport, FogViewMode, TransportStats } from '#shared/transport/battle-transport';
import { TransportCallbacks } from '#shared/transport/transport-callbacks';
import type { FogGrid } from '#shared/wire/fog-codec';

const CACHED_CHUNKS = 4;
/** Limits the work per display frame after a jump on the timeline. */
const MAX_FRAMES_PER_STEP = 24;

/** Which parts of its match a replay contains. */
export interface ReplayCoverage {
  startTick: number;
  endTick: number;
  startTimeMs: number;
  endTimeMs: number;
  /** Whether the start of the match is missing. */
  hasGaps: boolean;
  viewPrecision: ViewPrecision;
  hasDualFog: boolean;
  truncated: boolean;
}

export interface ReplayConnectOptions {
  initialFogView?: FogViewMode;
}

/**
 * Plays a replay file as if it were a live match watched by a spectator. Frames are delivered during
 * `step`, `seek`, `connect` and `setFogViewMode`; callbacks may call these again. Orders, pings and votes
 * are ignored.
 */
export class ReplayTransport extends TransportCallbacks implements BattleTransport {
  readonly mode = 'replay';
  readonly header: ReplayFileHeader;

  private readonly file: ReplayFile;
  private readonly decompressor: ReplayDecompressor;
  private projection: ReplayProjection;
  /** Least recently used first. */
  private readonly chunkCache = new Map<number, ReplayFrame[]>();
  private readonly teamMarkers: ReplayMarker[];

  /** The next stored frame to play. */
  private currentChunkIndex = 0;
  private currentFrameIndex = 0;
  private playheadMs = 0;
  private playbackRate = 1;
  private paused = false;
  private fogViewMode: FogViewMode;
  /** Increased whenever playback restarts from a full frame. */
  private playbackEpoch = 1;
  private overEmitted = false;
  /** Shows the last frame for as long as the viewer likes, instead of reporting the end. */
  staysAtEnd = false;

  private fogCallback?: (fogGrid: FogGrid | null) => void;

  /** Throws for a malformed file. */
  constructor(bytes: Uint8Array, decompressor: ReplayDecompressor = defaultDecompressor) {
    super();
    this.file = openReplayFile(bytes);
    this.header = this.file.header;
    this.decompressor = decompressor;
    this.projection = new ReplayProjection(this.header);
    this.fogViewMode = this.header.recordedView ?? 'all';
    this.teamMarkers = this.header.markers
      .filter(({ kind }) => kind !== 'teamfight')
      .map(({ kind, timeMs, team }) => ({ kind, timeMs, team, x: 0, y: 0 }));
  }

  async connect({ initialFogView }: ReplayConnectOptions = {}): Promise<void> {
    const { matchId, mapId, modeId, players, recordedView } = this.header;
    this.fogViewMode = recordedView ?? initialFogView ?? this.fogViewMode;
    this.stateCallback?.('connected');
    this.welcomeCallback?.({
      playerId: 'spectator',
      heroEntityId: 0,
      team: 'blue',
      phase: 'replay',
      serverTime: 0,
      sessionEpoch: this.playbackEpoch,
      matchMeta: { matchId, mapId, modeId, players },
    });
    this.seek(this.getStartMs());
    this.noticeCallback?.('spectate_vision', this.fogViewMode);
  }

  /** Seeking and stepping remain possible. */
  disconnect(): void {
    this.chunkCache.clear();
    this.stateCallback?.('closed');
  }

  // ---------------------------------------------------------------- playback

  /**
   * Plays all frames that are due. A malformed chunk throws once; playback then continues with the next
   * chunk, which starts with a full frame.
   */
  step(dtSec: number): void {
    const { durationMs, keyframes } = this.header;
    if (this.paused) return;
    this.playheadMs = Math.min(durationMs, this.playheadMs + (dtSec * 1000 * this.playbackRate || 0));
    const epoch = this.playbackEpoch;
    for (let played = 0; played < MAX_FRAMES_PER_STEP; played++) {
      const frame = this.takeDueFrame();
      if (!frame) break;
      this.playFrame(frame);
      // A callback jumped to another time or changed the view.
      if (epoch !== this.playbackEpoch) return;
    }
    const isAtEnd = this.playheadMs >= durationMs && this.currentChunkIndex >= keyframes.length;
    if (isAtEnd && !this.overEmitted && !this.staysAtEnd) this.emitOver();
  }

  /** The next stored frame if its time has been reached. */
  private takeDueFrame(): ReplayFrame | undefined {
    while (this.currentChunkIndex < this.header.keyframes.length) {
      const frames = this.orSkipChunk(() => this.loadChunk(this.currentChunkIndex));
      const frame = frames[this.currentFrameIndex];
      if (frame) {
        if (frame.timeMs > this.playheadMs) return undefined;
        this.currentFrameIndex++;
        return frame;
      }
      this.skipChunk();
    }
    return undefined;
  }

  private playFrame(frame: ReplayFrame): void {
    const { projection, fogViewMode } = this;
    const shown = this.orSkipChunk((): ProjectedFrame => {
      projection.apply(frame);
      if (projection.isStoredView(fogViewMode)) return frame;
      return projection.project(fogViewMode, frame.events, frame.isKeyframe);
    });
    this.frameCallback?.(shown.snapshot, shown.events, frame.timeMs);
    this.emitActiveFog();
  }

  private orSkipChunk<Result>(read: () => Result): Result {
    try {
      return read();
    } catch (error) {
      this.skipChunk();
      throw error;
    }
  }

  private skipChunk(): void {
    this.currentChunkIndex++;
    this.currentFrameIndex = 0;
  }

  private emitOver(): void {
    const { winner, durationMs } = this.header;
    this.overEmitted = true;
    this.paused = true;
    this.overCallback?.({
      winner,
      invalid: false,
      reason: 'replay_end',
      durationSec: durationMs / 1000,
      mvpPlayerId: null,
    });
  }

  /**
   * Jumps to the last frame at or before the time and sends it as a full one. If its chunk is malformed,
   * the position does not change.
   */
  seek(timeMs: number): void {
    const target = Math.min(this.header.durationMs, Math.max(this.getStartMs(), timeMs || 0));
    const chunkIndex = this.findKeyframeIndex(target);
    const frames = this.loadChunk(chunkIndex);
    const later = frames.findIndex((frame, index) => index > 0 && frame.timeMs > target);
    const count = later < 0 ? frames.length : later;
    const last = frames[count - 1];
    if (!last) return;

    const projection = new ReplayProjection(this.header);
    for (let i = 0; i < count; i++) projection.apply(frames[i]!);
    this.projection = projection;
    this.currentChunkIndex = chunkIndex;
    this.currentFrameIndex = count;
    this.playheadMs = last.timeMs;
    this.overEmitted = false;
    this.restartStream(last.events);
  }

  /**
   * The first frame of each chunk up to the playhead, newest first, in the chosen view. A viewer who jumps to
   * a time learns from them what the view has shown before.
   */
  *earlierFrames(): Generator<{ snapshot: Uint8Array; timeMs: number }> {
    const { file, header, chunkCache, decompressor, fogViewMode } = this;
    for (let index = this.findKeyframeIndex(this.playheadMs); index >= 0; index--) {
      const entry = header.keyframes[index]!;
      const [first] = chunkCache.get(index) ?? decodeReplayChunk(file, entry, decompressor);
      if (!first) continue;
      const projection = new ReplayProjection(header);
      projection.apply(first);
      yield { snapshot: projection.project(fogViewMode, null, true).snapshot, timeMs: first.timeMs };
    }
  }

  /** Has no effect on a file that contains only one view. */
  setFogViewMode(mode: FogViewMode): void {
    const view = this.header.recordedView ?? mode;
    if (view !== this.fogViewMode || !this.projection.lastApplied) {
      this.fogViewMode = view;
      this.projection.restart();
      this.restartStream(null);
    } else this.emitActiveFog();
    this.noticeCallback?.('spectate_vision', view);
  }

  /** Resets the client and sends it the latest frame completely. */
  private restartStream(events: Uint8Array | null): void {
    const { projection } = this;
    const epoch = ++this.playbackEpoch;
    this.noticeCallback?.('replay_timeline_reset', String(epoch));
    if (epoch !== this.playbackEpoch) return;
    if (projection.lastApplied) {
      const { snapshot, events: known } = projection.project(this.fogViewMode, events, true);
      this.frameCallback?.(snapshot, known, projection.lastApplied.timeMs);
      if (epoch !== this.playbackEpoch) return;
    }
    this.emitActiveFog();
  }

  emitActiveFog(): void {
    this.fogCallback?.(this.projection.fogOf(this.fogViewMode));
  }

  // ---------------------------------------------------------------- chunks

  /** The last chunk that starts at or before the time. */
  findKeyframeIndex(timeMs: number): number {
    const { keyframes } = this.header;
    let low = 0;
    let high = keyframes.length - 1;
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (keyframes[middle]!.timeMs <= timeMs) low = middle;
      else high = middle - 1;
    }
    return low;
  }

  /** The frames of a chunk; the same list while it is cached, empty for an invalid index. */
  loadChunk(index: number): ReplayFrame[] {
    const entry = this.header.keyframes[index];
    if (!entry) return [];
    const { chunkCache } = this;
    const frames = chunkCache.get(index) ?? decodeReplayChunk(this.file, entry, this.decompressor);
    chunkCache.delete(index);
    for (const oldest of chunkCache.keys()) {
      if (chunkCache.size < CACHED_CHUNKS) break;
      chunkCache.delete(oldest);
    }
    chunkCache.set(index, frames);
    return frames;
  }

  // ---------------------------------------------------------------- controls and queries

  setPaused(paused: boolean): void {
    this.paused = paused;
  }

  isPaused(): boolean {
    return this.paused;
  }

  setPlaybackRate(rate: number): void {
    this.playbackRate = clamp(rate, 0.25, 8);
  }

  getPlaybackRate(): number {
    return this.playbackRate;
  }

  getPlayheadMs(): number {
    return this.playheadMs;
  }

  getStartMs(): number {
    return replayStartMs(this.header);
  }

  getDurationMs(): number {
    return this.header.durationMs;
  }

  /** For a team's view, positions and the units involved are removed. */
  getMarkers(): ReplayMarker[] {
    return this.fogViewMode === 'all' ? this.header.markers : this.teamMarkers;
  }

  /** What the shown view will see, with positions. A file of one team's view contains nothing else. */
  getComing(): readonly ReplayMarker[] {
    return this.fogViewMode === 'all' || this.header.recordedView ? this.header.markers : [];
  }

  getEpoch(): number {
    return this.playbackEpoch;
  }

  getCoverage(): ReplayCoverage {
    const { header } = this;
    const { keyframes } = header;
    const { fileFlags } = this.file;
    const startTimeMs = this.getStartMs();
    const isTruncated = !!header.truncated || startTimeMs > LATE_START_MS;
    const hasDualFog = header.hasDualFog ?? (fileFlags & ReplayFileFlags.DUAL_FOG) !== 0;
    const isExact = header.hasExactVisibility ?? (fileFlags & ReplayFileFlags.EXACT_VISIBILITY) !== 0;
    const bothTeams = isExact ? 'exact_visibility' : hasDualFog ? 'terrain_fog_approx' : 'omni_only';
    return {
      startTick: keyframes[0]?.tick ?? 0,
      endTick: this.loadChunk(keyframes.length - 1).at(-1)?.serverTick ?? 0,
      startTimeMs,
      endTimeMs: header.durationMs,
      hasGaps: isTruncated,
      viewPrecision: header.viewPrecision ?? bothTeams,
      hasDualFog,
      truncated: isTruncated,
    };
  }

  getStats(): TransportStats {
    return { mode: this.mode, rttMs: 0, downBytesPerSec: 0, upBytesPerSec: 0, tickMs: 0 };
  }

  // ---------------------------------------------------------------- ignored orders

  sendCmdBatch(): void {}
  sendLoadProgress(): void {}
  sendAck(): void {}
  sendPing(): void {}
  sendVote(): void {}

  onFogOverride(callback: (fogGrid: FogGrid | null) => void): void {
    this.fogCallback = callback;
  }
}
