import type { CasterDirector } from '#app/caster/caster-director';
import type { ActiveCasterLine, CasterQueuedLine } from '#app/caster/desk/caster-line';
import { CASTER_PERSONAS, type CasterId } from '#app/caster/desk/personas';
import { captureCasterGameState } from '#app/caster/log/game-state';
import type { AudioOutcome, TtsMode } from '#app/caster/log/log-entries';
import { stopCasterSpeech } from '#app/caster/voice/line-player';
import { hasPlatformVoice, speakWithWebSpeech } from '#app/caster/voice/platform-speech';
import { type CasterVoiceResult, casterVoice } from '#app/caster/voice/voice-service';
import type { CasterTurn } from '#battle/services/local-ai-client';
import { clamp } from '#core/kernel/geometry';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

/** At higher playback rates there are only short subtitles, without voices and cheers. */
const MOST_VOICED_RATE = 2.2;
const VOICE_GAIN = 1.08;
const SPEECH_RATE = 1.12;
const BREATH_MS = 95;
const PLANNED_BREATH_MS = 65;
/**
 * After this time the platform's own voice is used, so that a slow service does not silence the commentary.
 */
const VOICE_PATIENCE_MS = { ahead: 6000, now: 3000, afterAhead: 500 };
/** The next line does not wait for a voice that takes this many times as long as its text should. */
const MOST_DRAWL = 2;
const FAR_FROM_CAMERA = 2200;
const TRANSCRIPT_LINES = 24;

type Voicing = Partial<Pick<CasterVoiceResult, 'buffer' | 'synthMs' | 'decodeMs'>> & { mode: TtsMode };

/** Says one line at a time: waits for its voice, shows it and ends it. */
export class LinePlayback {
  current: CasterQueuedLine | undefined;
  /** Undefined while `current` waits for its voice. */
  activeLine: ActiveCasterLine | undefined;
  /** Increased whenever a line starts or stops, so that timers of earlier lines have no effect. */
  playSeq = 0;
  private activeStopHandle: { stop(): void } | null | undefined;
  private deadline: { atMs: number; act(): void } | undefined;
  private timers: PlatformTimer[] = [];

  constructor(private readonly desk: CasterDirector) {}

  get busy(): boolean {
    return this.current !== undefined;
  }

  /** From then on, the current line would no longer be started. In seconds of the match. */
  get activeEndSec(): number {
    return this.current ? (this.current.enqueuedAtMatchMs + this.current.maxAgeMs) / 1000 : Infinity;
  }

  get isFastForward(): boolean {
    return this.desk.playbackRate > MOST_VOICED_RATE;
  }

  private get isVoiced(): boolean {
    return this.desk.voiceEnabled && !this.isFastForward;
  }

  /** Undefined while nobody would hear a voice. */
  private get context(): AudioContext | undefined {
    const { audio } = this.desk.engine;
    return this.isVoiced && audio.getCasterLevel() > 0 ? audio.getAudioContext() : undefined;
  }

  prefetch(line: CasterQueuedLine | undefined): void {
    const { context } = this;
    if (context && line && !line.buildText) casterVoice.prefetchCasterVoice(context, requestOf(line));
  }

  /**
   * Requests the voice for a line in advance; the result is stored by the service. Does nothing if voices
   * are disabled or unavailable.
   */
  async voiceAhead({ text, caster, emotion }: CasterTurn): Promise<AudioBuffer | undefined> {
    const { context, desk } = this;
    if (!context) return undefined;
    const patience = new Promise<undefined>((giveUp) => {
      desk.engine.platform.setTimeout(() => giveUp(undefined), VOICE_PATIENCE_MS.ahead);
    });
    const voice = casterVoice.synthesizeCasterVoice(context, { text, caster, emotion });
    return (await Promise.race([voice, patience]))?.buffer;
  }

  prepare(line: CasterQueuedLine): void {
    const { context, desk } = this;
    const seq = ++this.playSeq;
    this.current = line;
    const buffer = line.planned?.audioBuffer;
    if (buffer && this.isVoiced) {
      this.start(line, { mode: 'prebaked_buffer', buffer, synthMs: 0, decodeMs: 0 });
      return;
    }
    if (!context) {
      this.start(line, { mode: this.isVoiced ? 'webspeech' : 'text_only' });
      return;
    }
    const goOn = (voice?: CasterVoiceResult): void => {
      if (seq !== this.playSeq || this.activeLine) return;
      const reason = desk.canBroadcast() ? desk.queue.reasonToDrop(line, 'voiced') : 'invalidated';
      if (reason) {
        desk.queue.drop(line, reason);
        this.finish();
      } else this.start(line, { ...voice, mode: voice?.buffer ? 'dynamic_tts' : 'webspeech' });
    };
    this.setDeadline(VOICE_PATIENCE_MS[line.planned ? 'afterAhead' : 'now'], goOn);
    void casterVoice.synthesizeCasterVoice(context, requestOf(line)).then(goOn);
    // What was planned while the sound was muted has no voice yet.
    this.prefetch(desk.queue.waiting[0] ?? desk.schedule.lines[0]);
  }

  /** Timers are delayed in a hidden page, so the time is also checked with every snapshot. */
  catchUp(): void {
    if (this.deadline && this.desk.wallMs >= this.deadline.atMs) this.deadline.act();
  }

  /** Leaves the queue as it is and does not start its next line. */
  stopCurrentPlaybackOnly(abortPendingTts = false): void {
    const wasOnAir = this.activeLine !== undefined;
    this.desk.releasePendingHeadline(this.current?.headlineKey);
    this.activeStopHandle?.stop();
    stopCasterSpeech({ abortPendingTts });
    this.clear();
    if (wasOnAir) this.desk.onLineChange(null);
  }

  /** Plays the voice of the current line again. The line still ends at the same time. */
  async replayActiveLine(): Promise<void> {
    const { context, activeLine: line, playSeq } = this;
    if (!line || !context) return;
    const { buffer } = await casterVoice.synthesizeCasterVoice(context, requestOf(line));
    if (playSeq !== this.playSeq || !this.desk.canBroadcast()) return;
    this.voice(line, { buffer, mode: buffer ? 'dynamic_tts' : 'webspeech' });
  }

  private start(chosen: CasterQueuedLine, voicing: Voicing): void {
    const { desk } = this;
    const durationMs = this.durationOf(chosen, voicing);
    const text = this.cueCamera(chosen, durationMs, voicing);
    if (text === undefined) {
      desk.queue.drop(chosen, 'camera_rejected');
      this.finish();
      return;
    }
    const line = { ...chosen, text };
    desk.state.spoken.set(
      desk.script.normalizeLineText(desk.queue.maskHeroes(chosen.text)),
      desk.state.lastMatchTimeSec,
    );
    if (line.headlineKey) desk.state.headlines.set(line.headlineKey, 'aired');
    if (line.triggerCheer && !this.isFastForward)
      desk.engine.audio.playStadiumCheer(line.priority >= 4 ? 1 : 0.7);
    const audioOutcome = this.voice(line, voicing);
    const active = this.markPlaying(line, durationMs);
    line.whenSaid?.();
    this.logShown(line, active, { ...voicing, audioOutcome });
    this.setDeadline(durationMs + (line.planned ? PLANNED_BREATH_MS : BREATH_MS), () => this.finish());
    if (this.context && desk.queue.waiting.length > 0) {
      this.after(Math.max(250, durationMs - 1150), () => this.prefetch(desk.queue.settleHead()));
    }
    desk.onLineChange(active);
  }

  private durationOf({ text, planned }: CasterQueuedLine, { mode, buffer }: Voicing): number {
    const { characterMs } = this.desk.script;
    const spokenMs = estimateSpokenMs(text, characterMs.spoken);
    if (buffer) return clamp(buffer.duration * 1000, planned ? 1500 : 1700, MOST_DRAWL * spokenMs);
    if (mode === 'webspeech') return spokenMs;
    if (planned) return 1000 * lineExposureSec(planned.audioDurationSec);
    const readingMs = clamp(text.length * characterMs.read, 2300, 5000);
    return this.isFastForward ? Math.min(1900, Math.round(readingMs * 0.55)) : readingMs;
  }

  /**
   * Returns the text to say, or undefined for an unimportant remark about something the camera will not show.
   */
  private cueCamera(line: CasterQueuedLine, durationMs: number, { buffer }: Voicing): string | undefined {
    const { engine, playbackEpoch: epoch, playbackRate, state } = this.desk;
    const { cameraCue: cue, text } = line;
    const holdWallSec = Math.max(3.5, (durationMs * playbackRate) / 1000 + 1.8);
    if (!cue || engine.cueDirectorCommentaryFocusWithReceipt({ ...cue, epoch, holdWallSec }).accepted)
      return text;
    const director = state.latest?.hud.spectatorDirector;
    const steers = !director || (director.enabled && !director.manualOverride && director.style !== 'pov');
    if (steers && !line.headlineKey && (cue.priority <= 2 || !cue.moveCamera)) return undefined;
    const isFar = cue.moveCamera && state.latest?.isOnCamera(cue, FAR_FROM_CAMERA) === false;
    return isFar && !buffer ? this.desk.script.remarks.elsewhere(text) : text;
  }

  private voice(
    { text, casterId }: { text: string; casterId: CasterId },
    { mode, buffer }: Voicing,
  ): AudioOutcome {
    const { audio } = this.desk.engine;
    const readiness = audio.getCasterPlaybackReadiness();
    this.activeStopHandle?.stop();
    this.activeStopHandle = buffer && audio.playCasterBuffer(buffer, VOICE_GAIN, casterId);
    // The platform has only one voice, which the announcer would otherwise interrupt.
    const isSpoken = !buffer && mode !== 'text_only' && readiness !== 'muted' && hasPlatformVoice(text);
    audio.setCasterAudioAvailable(isSpoken || Boolean(this.activeStopHandle));
    if (this.activeStopHandle) return 'played';
    if (buffer) return readiness === 'ready' ? 'failed' : readiness;
    if (mode === 'text_only') return mode;
    if (readiness === 'muted') return readiness;
    const { gender } = CASTER_PERSONAS[casterId];
    speakWithWebSpeech(text, SPEECH_RATE, gender, undefined, audio.getCasterLevel());
    return 'unknown';
  }

  private markPlaying(line: CasterQueuedLine, durationMs: number): ActiveCasterLine {
    const { casterId, emotion, text, clauseOffsets, eventId = line.headlineKey, source = 'fallback' } = line;
    const { nameZh, roleZh, gender, emblem, accentColor } = CASTER_PERSONAS[casterId];
    const [casterName, casterRole] = [nameZh, roleZh].map(this.desk.script.name) as [string, string];
    const { discourse, recentTranscript, lastMatchTimeSec: nowSec } = this.desk.state;
    this.activeLine = {
      id: `${line.key}_${this.playSeq}`,
      casterId,
      casterName,
      casterRole,
      gender,
      emblem,
      accentColor,
      emotion,
      text,
      eventId,
      clauseOffsets,
      durationMs,
      source,
      startedAtMs: this.desk.wallMs,
    };
    discourse.recordSpoken(this.desk.queue.maskHeroes(text), nowSec);
    discourse.recordCaster(casterId);
    if (recentTranscript.push({ ...this.activeLine, startedAtMatchSec: nowSec }) > TRANSCRIPT_LINES) {
      recentTranscript.shift();
    }
    return this.activeLine;
  }

  private logShown(
    line: CasterQueuedLine,
    { id, source, casterId, casterName, emotion, text, durationMs, eventId, clauseOffsets }: ActiveCasterLine,
    { mode, synthMs, decodeMs, audioOutcome }: Voicing & { audioOutcome: AudioOutcome },
  ): void {
    const { sessionLogger, state, playbackEpoch, wallMs } = this.desk;
    sessionLogger.logLineShown({
      lineId: id,
      source,
      casterId,
      casterName,
      emotion,
      text,
      durationMs,
      eventId,
      clauseOffsets,
      pipeline: line.planned ? 'lookahead' : 'realtime',
      scheduledAtMatchSec: line.planned?.atMatchSec,
      priority: line.priority,
      ttsMode: mode,
      matchSec: state.lastMatchTimeSec,
      eventKey: line.key,
      occurredTick: line.occurredTick,
      epoch: playbackEpoch,
      queueWaitMs: line.planned ? undefined : Math.max(0, wallMs - line.enqueuedWallMs),
      ttsSynthMs: synthMs,
      decodeMs,
      audioStartWallMs: audioOutcome === 'played' ? Date.now() : undefined,
      audioOutcome,
      cameraReason: (line.cameraCue ?? line.planned?.shot)?.reasonZh,
      gameState: captureCasterGameState(state.latest),
    });
  }

  /** Planned lines that are due come before the queue. */
  private finish(): void {
    const wasPlanned = this.current?.planned !== undefined;
    this.clear();
    if (wasPlanned) this.desk.onLineChange(null);
    this.desk.schedule.dispatchDueLookaheadLines();
    this.desk.queue.pumpNext();
  }

  private clear(): void {
    this.playSeq++;
    this.clearTimers();
    this.current = this.activeLine = this.deadline = undefined;
  }

  private setDeadline(delayMs: number, act: () => void): void {
    this.clearTimers();
    this.deadline = { atMs: this.desk.wallMs + delayMs, act };
    this.after(delayMs, act);
  }

  private after(delayMs: number, act: () => void): void {
    this.timers.push(this.desk.engine.platform.setTimeout(act, delayMs));
  }

  private clearTimers(): void {
    for (const timer of this.timers) this.desk.engine.platform.clearTimeout(timer);
    this.timers = [];
  }
}

/** Estimates how long a platform voice takes for a text, given the time per character. */
export function estimateSpokenMs(text: string, characterMs: number): number {
  return Math.max(2000, 400 + text.length * characterMs);
}

/** How long a planned line occupies the speaker, in seconds of the viewer's time. */
export function lineExposureSec(audioSec: number): number {
  return Math.max(1.5, audioSec) + 0.1;
}

function requestOf({ text, casterId, emotion }: Pick<CasterQueuedLine, 'text' | 'casterId' | 'emotion'>) {
  return { text, caster: casterId, emotion };
}
