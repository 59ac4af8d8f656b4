import { TICK_MS } from '#battle/client/render-clock';
import { type ReplayCaptureInput, ReplayRecorder } from '#shared/replay/replay-recorder';
import type { FogViewMode, MatchMeta } from '#shared/transport/battle-transport';
import type { WireEventRecord } from '#shared/wire/event-record';
import type { GlobalStats } from '#shared/wire/global-stats';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';

/** Tick time and match time part by more than this only when the match was paused or rewound. */
const DRIFT_MS = 180;

/** Records the live match while it is shown. */
export class MatchRecording {
  readonly recorder = new ReplayRecorder();
  /** Tick time minus record time. */
  private recordTimeOffsetMs: number | undefined;
  private readonly input: ReplayCaptureInput = {
    serverTick: 0,
    timeMs: 0,
    matchTimeDeci: 0,
    entities: new Map(),
  };

  /** A welcome that repeats the match goes on with its recording. */
  begin(meta: MatchMeta, isOnline: boolean, view: FogViewMode | undefined, isSameMatch: boolean): void {
    if (!isSameMatch) this.recorder.reset();
    this.recorder.setMatchMeta(meta);
    this.recorder.setRecordingContext({
      source: isOnline ? 'server_live' : 'local_browser',
      recordedView: view,
    });
  }

  dropTimeBase(): void {
    this.recordTimeOffsetMs = undefined;
  }

  capture(
    state: SnapshotDecodeState,
    matchTimeDeci: number,
    globalStats: GlobalStats | undefined,
    freshEvents: readonly WireEventRecord[],
  ): void {
    const { input } = this;
    input.serverTick = state.lastTick;
    input.timeMs = this.recordTime(state.lastTick, matchTimeDeci * 100);
    input.matchTimeDeci = matchTimeDeci;
    input.entities = state.entities;
    input.globalStats = globalStats;
    input.fogGrid = state.hasFog ? state.fogGrid : undefined;
    input.freshEvents = freshEvents;
    this.recorder.capture(input);
  }

  /** Ticks run more evenly than the match time, which travels in tenths of a second. */
  private recordTime(tick: number, matchMs: number): number {
    if (tick <= 0) return matchMs;
    const tickMs = tick * TICK_MS;
    const offset = this.recordTimeOffsetMs;
    if (offset === undefined || Math.abs(tickMs - offset - matchMs) > DRIFT_MS) {
      this.recordTimeOffsetMs = tickMs - matchMs;
    }
    return Math.max(0, Math.round(tickMs - this.recordTimeOffsetMs!));
  }
}
