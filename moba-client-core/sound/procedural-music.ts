import { attempt } from '#client/platform/attempt';
import { createGain, holdLevel } from '#client/sound/audio-context';
import {
  type BgmStyle,
  bgmStyleForId,
  FLUTE_RHYTHMS,
  REST,
  SCORES,
  type Score,
  VERSES,
  type Verse,
} from '#client/sound/music-scores';
import {
  triggerBellChime,
  triggerFlute,
  triggerGuzhengPluck,
  triggerNoise,
  triggerTone,
} from '#client/sound/tone-kit';
import { clamp } from '#core/kernel/geometry';

const BEATS_PER_CHORD = 8;
const BEATS_PER_VERSE = 32;
const LEAD_SEC = 0.04;
const TICK_MS = 400;
const FADE_IN_SEC = 0.05;
const FADE_OUT_SEC = 0.5;
const FLUTE_GAIN = 0.034;

interface Beat {
  bus: AudioNode;
  score: Score;
  /** Position within the verse. */
  step: number;
  startTime: number;
}

/** One of the pieces that the band can play. */
interface Piece {
  output: GainNode;
  /** A piece that is played again continues with its next verse. */
  beatsPlayed: number;
  nextBeatTime: number;
}

/** Generates music with strings, flute and drums. */
export class ProceduralMusic {
  private timer: ReturnType<typeof setInterval> | undefined;
  private style: BgmStyle = 'battle_normal';
  private readonly pieces: Readonly<Record<BgmStyle, Piece>>;

  constructor(
    bus: AudioNode,
    private readonly gain: number,
    private readonly isAudible: () => boolean,
  ) {
    const createPiece = (): Piece => ({ output: createGain(bus, 0), beatsPlayed: 0, nextBeatTime: 0 });
    this.pieces = {
      battle_normal: createPiece(),
      battle_intense: createPiece(),
      draft: createPiece(),
      lobby: createPiece(),
    };
  }

  start(bgmId: string): void {
    this.stop();
    this.style = bgmStyleForId(bgmId);
    this.fade(this.gain * SCORES[this.style].gain, FADE_IN_SEC);
    this.scheduleBeats();
    this.timer = setInterval(() => this.scheduleBeats(), TICK_MS);
  }

  /** The notes that are already scheduled fade out. */
  stop(): void {
    clearInterval(this.timer);
    const piece = this.pieces[this.style];
    piece.beatsPlayed = BEATS_PER_VERSE * Math.ceil(piece.beatsPlayed / BEATS_PER_VERSE);
    this.fade(0, FADE_OUT_SEC);
  }

  private fade(gain: number, sec: number): void {
    const { output } = this.pieces[this.style];
    const now = output.context.currentTime;
    attempt(() => holdLevel(output.gain, now).linearRampToValueAtTime(gain, now + sec));
  }

  /** Schedules the next seconds, so that the music continues while the page is busy. */
  private scheduleBeats(): void {
    const { style } = this;
    const { beatMs, aheadSec } = SCORES[style];
    const piece = this.pieces[style];
    const { state, currentTime } = piece.output.context;
    if (state !== 'running' || !this.isAudible() || globalThis.document?.hidden) return;
    piece.nextBeatTime = Math.max(piece.nextBeatTime, currentTime + LEAD_SEC);
    for (; piece.nextBeatTime < currentTime + aheadSec; piece.nextBeatTime += beatMs / 1000)
      playBeat(style, piece.output, piece.nextBeatTime, piece.beatsPlayed++);
  }
}

function playBeat(style: BgmStyle, bus: AudioNode, startTime: number, count: number): void {
  const verse = VERSES[Math.floor(count / BEATS_PER_VERSE) % VERSES.length]!;
  const beat = { bus, score: SCORES[style], startTime, step: count % BEATS_PER_VERSE };
  attempt(() => {
    // Music for fights always contains the melody.
    playStrings(beat, style === 'battle_intense' && verse.strings !== 'low' ? 'melody' : verse.strings);
    PERCUSSION[style](beat);
    if (style === 'battle_intense') playOffbeat(beat);
    if (beat.step % beat.score.beatsPerPad === 0) playPads(beat);
    if (beat.step % BEATS_PER_CHORD === 0 && verse.hasFlute) playFlutePhrase(beat);
  });
}

function playStrings(beat: Beat, manner: Verse['strings']): void {
  const { bus, score, step, startTime } = beat;
  const note = { startTime, duration: score.pluckSec, gain: score.pluckGain };
  if (manner === 'ripples') {
    const [lower, upper] = chordOf(beat);
    const freq = [2 * lower, 2 * upper, 4 * lower, REST, 2 * upper, 4 * lower, 4 * upper, REST][
      step % BEATS_PER_CHORD
    ];
    if (freq)
      triggerGuzhengPluck(bus, { ...note, freq, duration: 1.5 * note.duration, gain: 0.7 * note.gain });
    return;
  }
  const freq = score.melody[step]! * (manner === 'low' ? 0.5 : 1);
  if (freq === REST || manner === 'none') return;
  triggerGuzhengPluck(bus, { ...note, freq }, step % 4 === 0);
  if (step % BEATS_PER_CHORD !== 0) return;
  triggerGuzhengPluck(bus, {
    freq: freq / 2,
    startTime: startTime + 0.02,
    duration: 1.15 * note.duration,
    gain: 0.065,
  });
}

/**
 * Low notes between the beats make fight music more driving. They are also audible on phone speakers, which
 * hardly reproduce the drums.
 */
function playOffbeat(beat: Beat): void {
  const startTime = beat.startTime + beat.score.beatMs / 2000;
  const freq = 2 * chordOf(beat)[beat.step % 4 === 3 ? 1 : 0];
  triggerGuzhengPluck(beat.bus, { freq, startTime, duration: 0.4, gain: 0.12 });
}

function playPads(beat: Beat): void {
  const { bus, score, startTime } = beat;
  const [lower, upper] = chordOf(beat);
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

/** A phrase ends on a note of the chord. The notes before it are chosen backwards, in steps of the scale. */
function playFlutePhrase(beat: Beat): void {
  const { bus, score } = beat;
  const { scale, beatMs } = score;
  const rhythm = anyOf(FLUTE_RHYTHMS);
  const goal = anyOf(chordOf(beat));
  let degree = scale.findIndex((freq) => Math.abs(Math.sin(Math.PI * Math.log2(freq / goal))) < 0.02);
  let beats = rhythm.reduce((sum, length) => sum + length);
  for (const length of rhythm.toReversed()) {
    beats -= length;
    const startTime = beat.startTime + (beats * beatMs) / 1000;
    triggerFlute(bus, {
      freq: scale[degree]!,
      startTime,
      duration: (length * beatMs) / 1000,
      gain: FLUTE_GAIN,
    });
    degree = clamp(degree + anyOf([-2, -1, -1, 1, 1, 2]), 0, scale.length - 1);
  }
}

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
    if (step % 2 === 1) triggerNoise(bus, { ...tick, duration: 0.04, gain: 0.055 });
    else if (step % 4 === 0) triggerTone(bus, { ...drum, startFreq: 105, duration: 0.22, gain: 0.2 });
    else triggerTone(bus, { ...drum, startFreq: 86, duration: 0.15, gain: 0.12 });
  },
  lobby({ bus, step, startTime }) {
    if (step % BEATS_PER_CHORD === 0)
      triggerBellChime(bus, { freq: 523.25, startTime, duration: 1.4, gain: 0.04 });
  },
  draft() {},
};

function chordOf({ score, step }: Beat): Score['pads'][number] {
  return score.pads[Math.floor(step / BEATS_PER_CHORD)]!;
}

function anyOf<T>(choices: readonly T[]): T {
  return choices[Math.floor(Math.random() * choices.length)]!;
}
