import { TICK_MS } from '#battle/client/render-clock';
import { type RecordedPast, type ReplayCaptureInput, ReplayRecorder } from '#shared/replay/replay-recorder';
import type { FogViewMode, MatchMeta } from '#shared/transport/battle-transport';
import type { WireEventRecord } from '#shared/wire/event-record';
import type { GlobalStats } from '#shared/wire/global-stats';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';

/** A larger difference between tick time and match time means that the match was paused or rewound. */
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

  /** If the welcome refers to the same match, its recording continues. */
  begin(meta: MatchMeta, isOnline: boolean, view: FogViewMode | undefined, isSameMatch: boolean): void {
    if (!isSameMatch) this.recorder.reset();
    this.recorder.setMatchMeta(meta);
    this.recorder.setRecordingContext({
      source: isOnline ? 'server_live' : 'local_browser',
      recordedView: view,
    });
  }

  /** Continues what was recorded before the match's page was closed. */
  resume(past: RecordedPast): void {
    this.recorder.takeOver(past);
    this.recordTimeOffsetMs = 0;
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

  /** Ticks are more regular than the match time, which is sent in tenths of a second. */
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
