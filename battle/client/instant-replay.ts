import type { BattleClient } from '#battle/client/battle-client';
import { EventInbox } from '#battle/client/event-inbox';
import { takeFrame } from '#battle/client/frame-intake';
import type { HeroFalls } from '#battle/client/hero-falls';
import { TICK_MS } from '#battle/client/render-clock';
import type { BufferedSnapshot } from '#battle/client/snapshot-buffer';
import type { SeenHero } from '#battle/client/unit-sampler';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { FogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { decodeSnapshotFrame, SnapshotBaselineMismatchError } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, type SnapshotDecodeState } from '#shared/wire/snapshot-state';

const DEFAULT_RATE = 0.65;
/** Tolerance by which the recording may be shorter than requested. */
const COVERAGE_SLACK_MS = 150;

export interface InstantReplayOptions {
  /** End of the wanted stretch; given, the replay must cover it. */
  captureEndMs?: number;
  /** What the replay is about; it must have begun before this. */
  momentMs?: number;
  /** The match that the replay must belong to. */
  matchId?: string;
  // State of the live view, for restoring it afterwards.
  wasPaused?: boolean;
  prevPlaybackRate?: number;
  prevFogViewMode?: FogViewMode;
}

export interface InstantReplayExitResult {
  wasPaused: boolean;
  prevPlaybackRate: number;
  prevFogViewMode?: FogViewMode;
}

/** The live view's state before the replay, kept up to date during it. */
interface LiveBackup extends InstantReplayExitResult {
  snapshots: BufferedSnapshot[];
  lastServerTick: number;
  matchTimeSec: number;
  globalStats: GlobalStats | undefined;
  fogGrid: FogGrid | null;
  /** What is known of heroes in the fog: how they were last seen, and their deaths. */
  heroes: SeenHero[];
  falls: ReturnType<HeroFalls['copy']>;
}

/** Shows the last seconds again while the live match continues in the background. */
export class InstantReplay {
  transport: ReplayTransport | null = null;
  readonly inbox = new EventInbox();
  decodeState: SnapshotDecodeState = createSnapshotDecodeState();

  private backup: LiveBackup | null = null;
  private readonly client: BattleClient;

  constructor(client: BattleClient) {
    this.client = client;
  }

  /**
   * Returns false without changing the live view if the recording cannot be played or does not contain the
   * requested time.
   */
  enter(
    bytes: Uint8Array,
    startMs: number,
    rate = DEFAULT_RATE,
    options: InstantReplayOptions = {},
  ): boolean {
    try {
      const replay = new ReplayTransport(bytes);
      if (!coversStretch(replay, startMs, options)) return false;
      this.backup ??= this.backUp(options);
      this.transport?.disconnect();
      this.transport = null;
      this.play(replay, startMs, rate, options.prevFogViewMode);
      this.client.transport.setPaused?.(true);
      if (options.captureEndMs === undefined || this.hasArrivedAt(startMs)) return true;
    } catch {
      // A faulty recording must not affect the match.
    }
    this.exit();
    return false;
  }

  private play(replay: ReplayTransport, startMs: number, rate: number, view: FogViewMode | undefined): void {
    const { client } = this;
    this.decodeState = createSnapshotDecodeState();
    this.inbox.reset();
    this.transport = replay;
    replay.onNotice(() => this.inbox.reset());
    replay.onFogOverride((fogGrid) => client.showFog(fogGrid));
    replay.onFrame((snapshot, events, timeMs) => {
      if (this.transport === replay) {
        takeFrame(client, snapshot, events, timeMs ?? replay.getPlayheadMs(), this);
      }
    });
    client.buffer.clear();
    client.clock.restart();
    client.projectiles.clear();
    replay.setPlaybackRate(rate);
    if (view) replay.setFogViewMode(view);
    replay.seek(Math.max(0, startMs));
  }

  private hasArrivedAt(startMs: number): boolean {
    const playheadMs = this.transport?.getPlayheadMs() ?? Number.NEGATIVE_INFINITY;
    return this.client.buffer.length > 0 && Math.abs(playheadMs - startMs) <= COVERAGE_SLACK_MS;
  }

  private backUp({ wasPaused, prevPlaybackRate, prevFogViewMode }: InstantReplayOptions): LiveBackup {
    const { client } = this;
    return {
      snapshots: client.buffer.take(),
      lastServerTick: client.lastServerTick,
      matchTimeSec: client.matchTimeSec,
      globalStats: client.globalStats,
      fogGrid: client.activeFogGrid?.slice() ?? null,
      heroes: client.sampler.copyHeroes(),
      falls: client.falls.copy(),
      wasPaused: wasPaused ?? client.transport.isPaused?.() ?? false,
      prevPlaybackRate: prevPlaybackRate ?? client.clock.spectatePlaybackRate,
      prevFogViewMode,
    };
  }

  /** Live frames received during the replay only update the decoder and the saved state. */
  noteLiveFrame(snapshot: Uint8Array): void {
    const { client, backup } = this;
    try {
      const frame = decodeSnapshotFrame(snapshot, client.decodeState);
      if (!backup) return;
      backup.lastServerTick = frame.serverTick;
      backup.matchTimeSec = frame.matchTimeDeci / 10;
      backup.globalStats = frame.globalStats ?? backup.globalStats;
      if (frame.fogGrid) backup.fogGrid = frame.fogGrid.slice();
    } catch (error) {
      if (error instanceof SnapshotBaselineMismatchError) client.transport.sendResync?.();
    }
  }

  /**
   * Returns to the current live view; with `resumeMode` "live", also to the newest frame of a delayed one.
   */
  exit({ resumeMode }: { resumeMode?: 'live' } = {}): InstantReplayExitResult {
    const { client, transport, backup } = this;
    this.transport = null;
    this.backup = null;
    if (!backup) return { wasPaused: false, prevPlaybackRate: client.clock.spectatePlaybackRate };
    this.showLive(backup);
    transport?.disconnect();

    const { wasPaused, prevPlaybackRate, prevFogViewMode } = backup;
    if (resumeMode === 'live') {
      client.transport.setSpectateMode?.('live');
      client.transport.setPaused?.(false);
    } else {
      client.transport.setPlaybackRate?.(prevPlaybackRate);
      client.transport.setPaused?.(wasPaused);
      if (prevFogViewMode) client.transport.setFogViewMode?.(prevFogViewMode);
    }
    return { wasPaused, prevPlaybackRate, prevFogViewMode };
  }

  private showLive(backup: LiveBackup): void {
    const { client } = this;
    client.clock.restart();
    client.buffer.clear();
    if (client.decodeState.entities.size > 0) {
      const timeMs =
        client.transport.mode === 'replay' ? client.platform.now() : backup.lastServerTick * TICK_MS;
      client.buffer.store(client.decodeState, timeMs, backup.matchTimeSec);
    } else client.buffer.putBack(backup.snapshots);
    client.lastServerTick = backup.lastServerTick;
    client.matchTimeSec = backup.matchTimeSec;
    client.globalStats = backup.globalStats;
    client.showFog(backup.fogGrid);
    client.sampler.restoreHeroes(backup.heroes);
    client.falls.restore(backup.falls);
    client.projectiles.clear();
    client.delivery.clearHeld();
  }
}

function coversStretch(
  replay: ReplayTransport,
  startMs: number,
  { captureEndMs, momentMs = Infinity, matchId }: InstantReplayOptions,
): boolean {
  // The recording starts anew whenever a spectator changes the view or the time.
  if (replay.getStartMs() > momentMs) return false;
  if (captureEndMs === undefined) return true;
  if (matchId && matchId !== replay.header.matchId) return false;
  return (
    startMs + COVERAGE_SLACK_MS >= replay.getStartMs() &&
    captureEndMs <= replay.getDurationMs() + COVERAGE_SLACK_MS
  );
}
