import { VICTORY_KEY } from '#app/caster/calls/headline-keys';
import { answerViewer } from '#app/caster/chat/viewer-answers';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import { type CasterStyle, normalizeCasterStyle } from '#app/caster/desk/caster-styles';
import { LinePlayback } from '#app/caster/desk/line-playback';
import { LineQueue } from '#app/caster/desk/line-queue';
import { LineWriter } from '#app/caster/language-model/line-writer';
import type { CasterMatchContext } from '#app/caster/log/log-entries';
import { CasterSessionLogger } from '#app/caster/log/session-logger';
import { LineSchedule } from '#app/caster/lookahead/line-schedule';
import { Planner } from '#app/caster/lookahead/planner';
import { Storyboard } from '#app/caster/lookahead/storyboard';
import { freshMatchState, type MatchState } from '#app/caster/match-state';
import { Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import { SnapshotFilter } from '#app/caster/snapshot-filter';
import { processHud } from '#app/caster/snapshot-routine';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import { LocalAiClient } from '#battle/services/local-ai-client';
import type { GameClient } from '#client/game-client/game-client';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

const HEALTH_PROBE_MS = 18_000;
/** If two snapshots are farther apart than this in the viewer's time, something was skipped. */
const LONGEST_STEP_SEC = 2;
/** A line that has no more than this left has been understood. */
const UNDERSTOOD_MS = 800;

export type LookaheadStatus = ReturnType<CasterDirector['getLookaheadStatus']>;

/** The commentary of a spectated match: reads every snapshot and decides who says what, and when. */
export class CasterDirector {
  enabled = true;
  voiceEnabled = true;
  style: CasterStyle = 'trio_finals';
  paused = false;
  playbackRate = 1;
  mutedForRecording = false;
  instantReplay = false;
  disposed = false;

  state: MatchState;
  readonly queue = new LineQueue(this);
  readonly playback = new LinePlayback(this);
  readonly planner = new Planner(this);
  readonly schedule = new LineSchedule(this);
  readonly storyboard = new Storyboard(this);
  /** Increased with every interruption, so that replies to older requests are ignored. */
  generation = 0;
  /** Increased with every reset; included in camera cues and log entries. */
  playbackEpoch = 0;

  sessionLogger = new CasterSessionLogger();
  matchContext: CasterMatchContext | undefined;
  readonly localAi = new LocalAiClient();
  /** Lets the language model word the headlines while it is available. */
  readonly writer = new LineWriter(this);

  private readonly snapshots = new SnapshotFilter();
  private lastHealthProbeWallMs = -Infinity;

  constructor(
    readonly engine: GameClient,
    readonly onLineChange: (line: ActiveCasterLine | null) => void,
    public script: CasterScript,
  ) {
    this.state = freshMatchState(script);
    engine.setDirectorEpoch(this.playbackEpoch);
  }

  get wallMs(): number {
    return this.engine.platform.now();
  }

  get localLlmOnline(): boolean {
    return this.localAi.isLocalAiHealthy();
  }

  /** In the finals style, facts are stated in one sentence. */
  get isBrief(): boolean {
    return this.style === 'trio_finals';
  }

  // ---------------------------------------------------------------- input from the match

  /** Returns the snapshot as far as viewers may know it, also while the commentary is off. */
  ingestHud(hud: HudSnapshot, blue: string, red: string): HudSnapshot | undefined {
    if (this.disposed || !Number.isFinite(hud.matchTimeSec)) return undefined;
    this.syncInstantReplay();
    if (this.instantReplay || this.paused || isDocumentHidden()) return undefined;
    if ((this.state.viewMode ?? hud.fogViewMode) !== hud.fogViewMode) this.resetMatchState();
    if (hud.matchTimeSec < this.state.lastMatchTimeSec) this.resetMatchState(false);
    this.state.viewMode = hud.fogViewMode;
    this.state.lastMatchTimeSec = hud.matchTimeSec;

    const told = this.snapshots.filter(hud);
    if (!this.canBroadcast()) return told;
    const { camera, placeNameMap } = this.engine;
    const stepSec = hud.matchTimeSec - (this.state.latest?.nowSec ?? -Infinity);
    const moment = new Moment(told, {
      script: this.script,
      map: placeNameMap,
      teamNames: { blue, red },
      camera: { ...camera.getFocusCore() },
      followsOn: stepSec <= LONGEST_STEP_SEC * Math.max(1, this.playbackRate),
    });
    processHud(this, moment);
    return told;
  }

  /** Data about the future of a delayed broadcast; not used for the view of a single team. */
  ingestLookaheadBeat(beat: LookaheadBeat, blue: string, red: string): void {
    const { state, engine } = this;
    const isOver = state.headlines.has(VICTORY_KEY);
    if (
      this.disposed ||
      isOver ||
      this.paused ||
      engine.isInInstantReplay() ||
      engine.camera.getFogViewMode() !== 'all'
    )
      return;
    // A hidden page receives this data but no snapshots, so the playback position is taken from it.
    state.foresight.take(
      beat,
      { blue, red },
      this.canBroadcast() ? state.lastMatchTimeSec : beat.displayTimeSec,
    );
    this.planner.pumpLookaheadProducer();
  }

  getLookaheadStatus() {
    const { foresight, lastMatchTimeSec: displayTimeSec } = this.state;
    const { enabled, plannedUntilSec, latestSimTimeSec: simTimeSec, beats } = foresight;
    const { lines } = this.schedule;
    return {
      enabled,
      simTimeSec,
      displayTimeSec,
      plannedUntilSec,
      delaySec: beats.at(-1)?.delaySec ?? 0,
      scheduledCount: lines.length,
      preVoicedCount: lines.filter(({ planned }) => planned.audioBuffer).length,
    };
  }

  syncInstantReplay(): void {
    const wasReplaying = this.instantReplay;
    this.instantReplay = this.engine.isInInstantReplay();
    if (this.instantReplay && !wasReplaying) this.interruptAll();
  }

  setMatchLogContext(context: CasterMatchContext): void {
    if (this.matchContext && this.matchContext.matchId !== context.matchId) {
      this.sessionLogger.end(this.state.latest?.hud);
      this.sessionLogger = new CasterSessionLogger();
      this.resetMatchState();
    }
    this.matchContext = context;
    const { style, voiceEnabled, localLlmOnline } = this;
    this.sessionLogger.start(context, { style, voiceEnabled, localLlmOnline });
  }

  async refreshLocalLlmHealth(force = false): Promise<void> {
    if (this.disposed || (!force && this.wallMs - this.lastHealthProbeWallMs < HEALTH_PROBE_MS)) return;
    this.lastHealthProbeWallMs = this.wallMs;
    const wasOnline = this.localLlmOnline;
    const { ok } = await this.localAi.probeLocalAiHealth(force);
    if (!this.disposed && ok !== wasOnline) this.sessionLogger.updateLocalLlmOnline(ok);
  }

  // ---------------------------------------------------------------- the viewer's settings

  setEnabled(enabled: boolean): void {
    if (this.enabled && !enabled) this.interruptAll();
    this.enabled = enabled;
  }

  setVoiceEnabled(voiceEnabled: boolean): void {
    if (this.voiceEnabled && !voiceEnabled) this.breakOff(true);
    this.voiceEnabled = voiceEnabled;
  }

  /** After a change of language, earlier texts no longer count as repetitions. */
  setScript(script: CasterScript): void {
    if (script === this.script) return;
    this.script = script;
    this.resetMatchState(false);
  }

  setStyle(style: string): void {
    this.style = normalizeCasterStyle(style);
  }

  /** Lines that are waiting are said after the pause. */
  setPaused(paused: boolean): void {
    if (paused && !this.paused) this.breakOff();
    this.paused = paused;
  }

  setPlaybackRate(rate: number): void {
    const wasFast = this.playback.isFastForward;
    this.playbackRate = rate;
    if (this.playback.isFastForward && !wasFast) this.breakOff(true);
  }

  /**
   * A line that the viewer has cut short returns to the queue. A headline is said again, because its event would
   * not be reported anew; small talk is skipped there as a repetition.
   */
  private breakOff(abortPendingTts = false): void {
    const { current, activeLine } = this.playback;
    const leftMs = activeLine ? activeLine.startedAtMs + activeLine.durationMs - this.wallMs : Infinity;
    this.playback.stopCurrentPlaybackOnly(abortPendingTts);
    if (!current || leftMs <= UNDERSTOOD_MS) return;
    if (current.headlineKey) this.reserveHeadline(current.headlineKey);
    this.queue.waiting.unshift(current);
  }

  setMutedForRecording(muted: boolean): void {
    if (muted && !this.mutedForRecording) this.interruptAll();
    this.mutedForRecording = muted;
  }

  /** Returns whether the casters respond to the viewer's message. */
  respondToViewerChat(text: string): boolean {
    return answerViewer(this, text.trim());
  }

  replayActiveLineOnUnlock(): void {
    if (!this.canBroadcast() || !this.voiceEnabled) return;
    this.engine.audio.unlock();
    void this.playback.replayActiveLine();
  }

  // ---------------------------------------------------------------- questions of the producers

  canBroadcast(generation = this.generation): boolean {
    const isSilenced = this.disposed || !this.enabled || this.mutedForRecording || this.paused;
    return generation === this.generation && !isSilenced && !isDocumentHidden();
  }

  /** Returns false if the event has been announced, is being announced or has a planned line. */
  reserveHeadline(key: string): boolean {
    const { headlines } = this.state;
    if (headlines.has(key) || this.schedule.lines.some(({ headlineKey }) => headlineKey === key))
      return false;
    headlines.set(key, 'pending');
    return true;
  }

  releasePendingHeadline(key: string | undefined): void {
    if (key && this.state.headlines.get(key) === 'pending') this.state.headlines.delete(key);
  }

  // ---------------------------------------------------------------- resetting

  interruptAll(): void {
    const { state, engine } = this;
    this.generation++;
    this.writer.interrupt();
    for (const key of state.headlines.keys()) this.releasePendingHeadline(key);
    this.queue.waiting = [];
    this.planner.interrupt();
    this.schedule.lines = [];
    this.storyboard.clear();
    state.foresight.forgetPlans(state.lastMatchTimeSec);
    state.latest = undefined;
    engine.setDirectorStoryboardActive(false);
    engine.releaseDirectorCommentaryFocus();
    engine.audio.setCasterAudioAvailable(false);
    this.playback.stopCurrentPlaybackOnly(true);
  }

  /** With `clearHistory`, the director of the camera forgets the match as well. */
  resetMatchState(clearHistory = true, epoch = this.playbackEpoch + 1): void {
    if (this.disposed) return;
    this.playbackEpoch = epoch;
    this.engine.setDirectorEpoch(epoch);
    this.interruptAll();
    this.snapshots.startTimeline();
    if (clearHistory) this.engine.director.reset();
    this.state = freshMatchState(this.script);
  }

  dispose(): void {
    if (this.disposed) return;
    this.sessionLogger.end(this.state.latest?.hud);
    this.interruptAll();
    this.disposed = true;
  }
}

function isDocumentHidden(): boolean {
  return globalThis.document?.hidden === true;
}
