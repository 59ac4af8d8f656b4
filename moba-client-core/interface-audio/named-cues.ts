/*
 * Describes the sounds of common game events as data: a cue with its loudness and variation, and
 * the tones that join it when no recording exists. The table is checked against `NamedCue` but
 * keeps its literal keys, so a misspelled event fails to compile.
 */
import type { SfxCue } from '#client/sound/sound-cues';

/**
 * Read by position, so the order of the entries matters. A missing delay counts as 0.
 */
export type Tone = readonly [
  startHz: number,
  endHz: number,
  sec: number,
  wave: OscillatorType,
  gain: number,
  delaySec?: number,
];

export interface NamedCue {
  id: SfxCue;
  volume: number;
  jitter: number;
  /** Played together with the generated sound when there is no file. */
  tones: readonly Tone[];
}

// biome-ignore format: a table
export const NAMED_CUES = {
  attack: { id: 'aa_sword_slash', volume: 0.78, jitter: 0.05, tones: [[320, 120, 0.11, 'triangle', 0.09]] },
  skill: { id: 'cast_blade', volume: 0.82, jitter: 0.04, tones: [[460, 240, 0.18, 'triangle', 0.1]] },
  ult: { id: 'ult_impact_slam', volume: 0.92, jitter: 0.04, tones: [[180, 620, 0.28, 'sawtooth', 0.12], [540, 220, 0.32, 'sine', 0.1]] },
  hit: { id: 'hit_blade', volume: 0.72, jitter: 0.06, tones: [[210, 55, 0.1, 'sawtooth', 0.07]] },
  crit: { id: 'attack_crit', volume: 0.88, jitter: 0.06, tones: [[150, 55, 0.22, 'sawtooth', 0.14]] },
  explosion: { id: 'ult_inferno', volume: 0.9, jitter: 0.04, tones: [[130, 38, 0.34, 'sawtooth', 0.16], [260, 65, 0.24, 'square', 0.08]] },
  kill: { id: 'kill', volume: 0.9, jitter: 0.02, tones: [[440, 660, 0.16, 'triangle', 0.12], [660, 880, 0.24, 'triangle', 0.13, 0.1]] },
  buy: { id: 'buy_item', volume: 0.85, jitter: 0.02, tones: [[680, 1020, 0.12, 'sine', 0.1]] },
  victory: { id: 'victory', volume: 0.95, jitter: 0, tones: tune([440, 554, 659, 880]) },
  defeat: { id: 'defeat', volume: 0.95, jitter: 0, tones: tune([392, 349, 311, 261]) },
} as const satisfies Record<string, NamedCue>;

/**
 * Notes start 0.12 s apart and last 0.26 s, so neighbours overlap. Each glides up by 2 percent,
 * such as 440 to 448.8 Hz, and four notes end after 0.62 s.
 */
function tune(notes: readonly number[]): Tone[] {
  return notes.map((freq, index) => [freq, 1.02 * freq, 0.26, 'triangle', 0.12, 0.12 * index]);
}
