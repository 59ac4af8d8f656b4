/*
 * Writes generated music ahead of time on the audio clock, while a timer only tops up the supply.
 * The first pass through a melody is played note by note and then rendered offline into a buffer,
 * which replaces the notes at the next start of the melody after it is ready. The current output
 * node also serves as the identity of a run: stopping replaces it, which silences notes already
 * written and tells an unfinished recording to give up.
 */
import { attempt } from '#client/platform/attempt';
import { createGain, holdLevel } from '#client/sound/audio-context';
import { type BgmStyle, bgmStyleForId, REST, SCORES, type Score } from '#client/sound/music-scores';
import { createBufferSource } from '#client/sound/sound-buffers';
import { triggerBellChime, triggerGuzhengPluck, triggerNoise, triggerTone } from '#client/sound/tone-kit';

const BEATS_PER_CHORD = 8;
const LEAD_SEC = 0.04;
/** Notes are written this far ahead, so that the music goes on while the page is busy. */
const AHEAD_SEC = 10;
const TICK_MS = 400;
const FADE_IN_SEC = 0.05;
const FADE_OUT_SEC = 0.5;

interface Beat {
  bus: AudioNode;
  score: Score;
  /** Position within the melody. */
  step: number;
  /**
   * In seconds on the clock of the context that owns the bus; an offline recording starts at 0.
   */
  startTime: number;
}

/** Generates music with strings and drums: one melody for each style, repeated. */
export class ProceduralMusic {
  private timer: ReturnType<typeof setInterval> | undefined;
  private style: BgmStyle = 'battle_normal';
  /** Replaced with every stop, so that the notes already written can fade out. */
  private output: GainNode;
  private recording: AudioBuffer | undefined;
  /**
   * Counts on across repetitions and is reduced to a melody position where needed. 0 means that
   * nothing has been written since the last stop.
   */
  private bgmStep = 0;
  private nextBeatTime = 0;

  constructor(
    private readonly bus: AudioNode,
    private readonly gain: number,
    private readonly isAudible: () => boolean,
  ) {
    this.output = createGain(bus, 0);
  }

  start(bgmId: string): void {
    this.stop();
    this.style = bgmStyleForId(bgmId);
    this.fade(this.gain, FADE_IN_SEC);
    this.scheduleBgmBeats();
    this.timer = setInterval(() => this.scheduleBgmBeats(), TICK_MS);
  }

  stop(): void {
    clearInterval(this.timer);
    // Nothing has been written to this output yet, so it can be used again.
    if (this.bgmStep === 0) return;
    // Up to ten seconds of notes are already written. They play on into the old output, which
    // fades to silence, while the next start gets a fresh one.
    this.fade(0, FADE_OUT_SEC);
    this.output = createGain(this.bus, 0);
    this.recording = undefined;
    this.bgmStep = this.nextBeatTime = 0;
  }

  private fade(gain: number, sec: number): void {
    const { output } = this;
    const now = output.context.currentTime;
    attempt(() => holdLevel(output.gain, now).linearRampToValueAtTime(gain, now + sec));
  }

  private scheduleBgmBeats(): void {
    const { style, output } = this;
    // The step is kept while nothing is written, so the melody later goes on where it left off.
    if (!this.isAudible() || globalThis.document?.hidden) return;
    const { state, currentTime } = output.context;
    if (state !== 'running') return;
    // After a pause the next beat would lie in the past. Moving it just ahead of the clock keeps
    // the missed beats from sounding all at once.
    this.nextBeatTime = Math.max(this.nextBeatTime, currentTime + LEAD_SEC);
    const { melody, beatMs } = SCORES[style];
    while (this.nextBeatTime < currentTime + AHEAD_SEC) {
      // A recording can only take over at the start of the melody. At 640 ms a beat, it is
      // requested once step 32 is reached and is usually ready for step 64, so the second pass is
      // still played as notes.
      const recording = this.bgmStep % melody.length === 0 ? this.recording : undefined;
      // The extra gain node is needed because a buffer source disconnects its nodes when it ends,
      // which would cut the output off from the bus.
      if (recording) createBufferSource(recording, [createGain(output, 1)]).start(this.nextBeatTime);
      else playBeat(style, output, this.nextBeatTime, this.bgmStep);
      const beats = recording ? melody.length : 1;
      this.bgmStep += beats;
      this.nextBeatTime += (beats * beatMs) / 1000;
      // True once per run, since the step only grows until the next stop. If recording fails, the
      // music goes on as notes.
      if (this.bgmStep === melody.length) void this.record().catch(() => {});
    }
  }

  /** To repeat a recording takes next to nothing of the processor, unlike to play its notes again. */
  private async record(): Promise<void> {
    const { style, output } = this;
    const { melody, beatMs } = SCORES[style];
    const { sampleRate } = output.context;
    // The last note fades during one more beat.
    const length = Math.ceil(((melody.length + 1) * beatMs * sampleRate) / 1000);
    // Uses the sample rate of the live context. The gain of the music is left out here, as the
    // output applies it on playback.
    const studio = new OfflineAudioContext(1, length, sampleRate);
    for (const step of melody.keys()) {
      playBeat(style, studio.destination, (step * beatMs) / 1000, step);
      // To write all notes at once would cost a slow phone a picture of the battle.
      await new Promise((resolve) => setTimeout(resolve, TICK_MS));
      // The music was stopped or restarted during the wait, so this recording belongs to an old
      // run.
      if (output !== this.output) return;
    }
    const recording = await studio.startRendering();
    // Rendering takes time too, so the run is checked once more before its result is kept.
    if (output === this.output) this.recording = recording;
  }
}

function playBeat(style: BgmStyle, bus: AudioNode, startTime: number, count: number): void {
  const score = SCORES[style];
  const beat = { bus, score, startTime, step: count % score.melody.length };
  attempt(() => {
    playStrings(beat);
    if (beat.step % BEATS_PER_CHORD === 0) playPads(beat);
    PERCUSSION[style](beat);
  });
}

function playStrings({ bus, score, step, startTime }: Beat): void {
  const freq = score.melody[step]!;
  // A rest on the first beat of a chord also drops the lower octave below.
  if (freq === REST) return;
  const note = { startTime, duration: score.pluckSec, gain: score.pluckGain };
  triggerGuzhengPluck(bus, { ...note, freq }, step % 4 === 0);
  if (step % BEATS_PER_CHORD !== 0) return;
  triggerGuzhengPluck(bus, {
    freq: freq / 2,
    startTime: startTime + 0.02,
    duration: 1.15 * note.duration,
    gain: 0.065,
  });
}

function playPads({ bus, score, step, startTime }: Beat): void {
  // Steps 24 to 31 give index 3, the last of four chords. A melody of more than 32 beats would
  // need more of them.
  const [lower, upper] = score.pads[Math.floor(step / BEATS_PER_CHORD)]!;
  const pad = { filterType: 'lowpass', startTime, duration: score.padSec } as const;
  triggerTone(bus, { ...pad, type: 'sine', startFreq: lower, attack: 0.7, gain: 0.11, filterFreq: 680 });
  const later = { startTime: startTime + 0.05, duration: 0.95 * score.padSec };
  triggerTone(bus, {
    ...pad,
    ...later,
    type: 'triangle',
    startFreq: upper,
    attack: 0.85,
    gain: 0.05,
    filterFreq: 840,
  });
}

/**
 * Drawn from the position in the melody, so the pattern starts afresh with each repetition.
 */
const PERCUSSION: Readonly<Record<BgmStyle, (beat: Beat) => void>> = {
  battle_normal({ bus, step, startTime }) {
    const drum = { type: 'sine', filterType: 'lowpass', startTime, attack: 0.008 } as const;
    if (step % 4 === 0)
      triggerTone(bus, { ...drum, startFreq: 96, endFreq: 44, duration: 0.24, gain: 0.15, filterFreq: 220 });
    if (step % 4 === 2)
      triggerTone(bus, { ...drum, startFreq: 82, endFreq: 42, duration: 0.18, gain: 0.085, filterFreq: 200 });
  },
  battle_intense({ bus, step, startTime }) {
    const drum = {
      type: 'sine',
      filterType: 'lowpass',
      filterFreq: 260,
      endFreq: 42,
      startTime,
      attack: 0.006,
    } as const;
    const tick = {
      filterType: 'bandpass',
      filterFreq: 1450,
      filterQ: 4.5,
      startTime,
      attack: 0.002,
    } as const;
    // In every four beats, 0 is a strong drum, 2 a weaker one, and 1 and 3 are ticks.
    if (step % 2 === 1) triggerNoise(bus, { ...tick, duration: 0.04, gain: 0.055 });
    else if (step % 4 === 0) triggerTone(bus, { ...drum, startFreq: 105, duration: 0.22, gain: 0.2 });
    else triggerTone(bus, { ...drum, startFreq: 86, duration: 0.15, gain: 0.12 });
  },
  lobby({ bus, step, startTime }) {
    if (step % BEATS_PER_CHORD === 0)
      triggerBellChime(bus, { freq: 523.25, startTime, duration: 1.4, gain: 0.04 });
  },
  // The draft shares its score with the normal battle and differs from it by having no drums.
  draft() {},
};
