import type { GameClient } from '#client/game-client/game-client';
import type { Vec2 } from '#core/model/basics';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { DirectorStyle, HighlightMoment } from '#shared/view/spectate-records';

export interface HighlightReplayOptions {
  rate?: number;
  style?: DirectorStyle;
  /** Keeps showing the last frame until the replay is stopped. */
  holdAtEnd?: boolean;
  extendEndSec?: number;
  /** How much of a video of it the recording must contain, in real seconds. */
  captureDurationSec?: number;
  /** A replay file to play instead of the match's own recording. */
  replayBytes?: Uint8Array;
}

export interface HighlightReplayStop {
  /** Continues with the live match afterwards, instead of the time that was shown before. */
  resumeMode?: 'live';
}

/** The viewer's settings before the replay. The playback position is only kept for a video. */
interface ViewerState {
  style: DirectorStyle;
  /** Where he looked himself, if the director was off. */
  ownView: (Vec2 & { followedId: number | null }) | null;
  rate: number;
  paused: boolean;
  playheadMs?: number;
}

interface Stretch {
  startMs: number;
  captureEndMs: number | undefined;
  rate: number;
}

const SLACK_MS = 150;
const HOLD_SEC = 60;

/**
 * Shows a highlight again in slow motion with the camera locked on it, by jumping within a replay file or
 * from the recording.
 */
export class HighlightReplay {
  active: {
    highlight: HighlightMoment;
    endSec: number;
    holdAtEnd: boolean;
    heldAtEnd: boolean;
    before: ViewerState;
  } | null = null;

  constructor(private readonly client: GameClient) {}

  /** Returns false, and changes nothing, if it cannot be played. */
  start(highlight: HighlightMoment, options: HighlightReplayOptions = {}): boolean {
    const { director, camera, audio } = this.client;
    const {
      rate = 0.65,
      style = 'cinematic',
      holdAtEnd = false,
      extendEndSec = 0,
      captureDurationSec,
    } = options;
    const { file } = this;
    const startMs = highlight.startSec * 1000;
    const captureEndMs =
      captureDurationSec === undefined ? undefined : startMs + captureDurationSec * rate * 1000;
    if (captureEndMs !== undefined && !this.canCapture(highlight, captureEndMs)) return false;
    // If another replay is running, the recording must not continue in its slow motion.
    const first = this.active?.before;
    const ownView = { ...camera.getFocusCore(), followedId: camera.getFollowEntityId() };
    const before = {
      ownView: first ? first.ownView : director.isEnabled() ? null : ownView,
      rate: first?.rate ?? file?.getPlaybackRate() ?? 1,
      paused: first?.paused ?? file?.isPaused() ?? false,
      playheadMs: captureEndMs === undefined ? undefined : file?.getPlayheadMs(),
      // The current one on purpose, even if the first replay has set it.
      style: director.getStyle(),
    };
    const stretch = { startMs, captureEndMs, rate };
    if (!(file ? seekFile(file, stretch) : this.enterRecording(highlight, stretch, options.replayBytes)))
      return false;

    const endSec = Math.max(highlight.endSec, extendEndSec);
    const { focusCoreX: x, focusCoreY: y, focusHeroId: heroId = null, titleZh, titleEn } = highlight;
    this.active = { highlight, endSec, holdAtEnd, heldAtEnd: false, before };
    this.player!.staysAtEnd = holdAtEnd;
    this.client.presentAtRate(rate);
    director.setStyle(style);
    director.setHighlightFocusOverride({
      x,
      y,
      heroId,
      untilSec: endSec + (holdAtEnd ? HOLD_SEC : 0),
      labelZh: `精彩回放 · ${titleZh}`,
      labelEn: `Instant Replay · ${titleEn}`,
    });
    camera.jumpToCore(x, y);
    audio.playBroadcastStinger('highlight');
    return true;
  }

  stop(options: HighlightReplayStop = {}): void {
    const { director, camera, session } = this.client;
    const { file } = this;
    const before = this.active?.before;
    if (file) file.staysAtEnd = false;
    this.active = null;
    director.setHighlightFocusOverride(null);
    if (before) director.setStyle(before.style);
    if (before?.ownView) {
      const { x, y, followedId } = before.ownView;
      director.notifyManualOverride();
      camera.jumpToCore(x, y);
      camera.followEntity(followedId);
    }
    if (session.isInInstantReplay())
      this.client.presentAtRate(session.exitInstantReplay(options).prevPlaybackRate);
    if (!before || !file) return;
    const isLive = options.resumeMode === 'live';
    if (before.playheadMs !== undefined && !isLive) file.seek(before.playheadMs);
    file.setPlaybackRate(before.rate);
    this.client.presentAtRate(before.rate);
    file.setPaused(before.paused && !isLive);
  }

  /** Called every frame. The recording of a running match may end before the highlight does. */
  step(): void {
    const { active, player } = this;
    if (!active || active.heldAtEnd) return;
    if (player && player.getPlayheadMs() < Math.min(active.endSec * 1000, player.getDurationMs())) return;
    if (player && active.holdAtEnd) {
      active.heldAtEnd = true;
      // After the last frame nothing happens anyway, but who died in it still has to fall.
      player.setPaused(player.getPlayheadMs() < player.getDurationMs());
    } else this.stop();
  }

  /** What plays the active highlight: the watched replay file, or the recording of a running match. */
  get player(): ReplayTransport | null {
    return this.active && (this.file ?? this.client.session.instantReplay.transport);
  }

  private get file(): ReplayTransport | undefined {
    const { transport } = this.client.session;
    return transport instanceof ReplayTransport ? transport : undefined;
  }

  private canCapture({ startSec, timeSec, matchId }: HighlightMoment, endMs: number): boolean {
    const ownId = this.client.session.getMatchId();
    const isSound = Number.isFinite(endMs) && startSec >= 0 && endMs > startSec * 1000;
    return (
      isSound && timeSec >= startSec && timeSec * 1000 <= endMs && (!matchId || !ownId || matchId === ownId)
    );
  }

  private enterRecording(
    highlight: HighlightMoment,
    { startMs, captureEndMs, rate }: Stretch,
    given: Uint8Array | undefined,
  ): boolean {
    const { session, camera } = this.client;
    const bytes = given ?? session.exportRecordedReplay();
    const matchId = highlight.matchId ?? session.getMatchId();
    return (
      bytes !== null &&
      session.enterInstantReplay(bytes, startMs, rate, {
        prevFogViewMode: camera.getFogViewMode(),
        captureEndMs,
        momentMs: highlight.timeSec * 1000,
        matchId,
      })
    );
  }
}

function seekFile(file: ReplayTransport, { startMs, captureEndMs, rate }: Stretch): boolean {
  const isCapture = captureEndMs !== undefined;
  if (isCapture && (startMs < file.getStartMs() - SLACK_MS || captureEndMs > file.getDurationMs() + SLACK_MS))
    return false;
  const playheadMs = file.getPlayheadMs();
  file.seek(Math.max(0, startMs));
  if (isCapture && Math.abs(file.getPlayheadMs() - startMs) > SLACK_MS) {
    file.seek(playheadMs);
    return false;
  }
  file.setPaused(false);
  file.setPlaybackRate(rate);
  return true;
}
