export type BgmStyle = 'battle_normal' | 'battle_intense' | 'draft' | 'lobby';

export interface Score {
  gain: number;
  /** How far the notes are scheduled ahead. */
  aheadSec: number;
  beatMs: number;
  /** Frequencies in Hz, one note per beat. */
  melody: readonly number[];
  /** The chord changes every eight beats. */
  pads: readonly (readonly [lowerHz: number, upperHz: number])[];
  /** The five notes that the flute uses, and their octave. */
  scale: readonly number[];
  pluckSec: number;
  pluckGain: number;
  padSec: number;
  /** After how many beats the chord is played again. */
  beatsPerPad: 4 | 8;
}

export const REST = 0;

const BGM_MELODY_NORMAL = [
  587.33,
  REST,
  698.46,
  783.99,
  880,
  REST,
  783.99,
  698.46,
  587.33,
  523.25,
  440,
  REST,
  523.25,
  587.33,
  REST,
  REST,
  880,
  REST,
  1046.5,
  880,
  783.99,
  REST,
  698.46,
  587.33,
  523.25,
  REST,
  587.33,
  698.46,
  587.33,
  REST,
  440,
  REST,
];
const BGM_MELODY_INTENSE = [
  587.33,
  880,
  783.99,
  698.46,
  880,
  1046.5,
  880,
  REST,
  783.99,
  698.46,
  587.33,
  523.25,
  587.33,
  698.46,
  880,
  REST,
  1174.66,
  1046.5,
  880,
  783.99,
  1046.5,
  880,
  783.99,
  698.46,
  587.33,
  783.99,
  698.46,
  523.25,
  587.33,
  REST,
  440,
  523.25,
];
const BGM_MELODY_LOBBY = [
  523.25,
  REST,
  659.25,
  783.99,
  880,
  REST,
  783.99,
  REST,
  659.25,
  587.33,
  523.25,
  REST,
  440,
  523.25,
  REST,
  REST,
  783.99,
  REST,
  880,
  1046.5,
  880,
  REST,
  783.99,
  659.25,
  587.33,
  REST,
  659.25,
  523.25,
  523.25,
  REST,
  REST,
  REST,
];

// biome-ignore format: a line of music
const BGM_PAD_CHORDS = [[146.83, 220], [130.81, 196], [174.61, 261.63], [110, 146.83]] as const;
// biome-ignore format: a line of music
const BGM_PAD_CHORDS_LOBBY = [[130.81, 196], [110, 164.81], [146.83, 220], [130.81, 196]] as const;

const D_MINOR_PENTATONIC = [440, 523.25, 587.33, 698.46, 783.99, 880];
const C_MAJOR_PENTATONIC = [392, 440, 523.25, 587.33, 659.25, 783.99];

const MARCH: Score = {
  gain: 1,
  aheadSec: 2,
  beatMs: 640,
  melody: BGM_MELODY_NORMAL,
  pads: BGM_PAD_CHORDS,
  scale: D_MINOR_PENTATONIC,
  pluckSec: 1.15,
  pluckGain: 0.115,
  padSec: 4.6,
  beatsPerPad: 8,
};

/**
 * Where there is nothing else to hear, music is louder and has no pauses, not even while the page loads the
 * next scene and is busy for seconds.
 */
const QUIET_PLACE = { gain: 1.35, beatsPerPad: 4, aheadSec: 10 } as const;

export const SCORES: Readonly<Record<BgmStyle, Score>> = {
  battle_normal: MARCH,
  draft: { ...MARCH, ...QUIET_PLACE },
  battle_intense: {
    ...MARCH,
    beatMs: 500,
    melody: BGM_MELODY_INTENSE,
    pluckSec: 0.78,
    pluckGain: 0.14,
    padSec: 3.8,
  },
  lobby: {
    ...QUIET_PLACE,
    beatMs: 840,
    melody: BGM_MELODY_LOBBY,
    pads: BGM_PAD_CHORDS_LOBBY,
    scale: C_MAJOR_PENTATONIC,
    pluckSec: 1.55,
    pluckGain: 0.115,
    padSec: 5.6,
  },
};

/** How one pass through the melody is played. */
export interface Verse {
  strings: 'melody' | 'low' | 'ripples' | 'none';
  /** The flute improvises its phrases. */
  hasFlute: boolean;
}

/**
 * A melody of twenty seconds would become boring if it was simply repeated, so other verses are played in
 * between.
 */
export const VERSES: readonly Verse[] = [
  { strings: 'melody', hasFlute: false },
  { strings: 'ripples', hasFlute: true },
  { strings: 'low', hasFlute: false },
  { strings: 'melody', hasFlute: true },
  { strings: 'none', hasFlute: true },
  { strings: 'ripples', hasFlute: false },
  { strings: 'low', hasFlute: true },
];

/** Lengths in beats of the flute's notes over one chord. The rest of the eight beats is a pause. */
export const FLUTE_RHYTHMS: readonly (readonly number[])[] = [
  [2, 1, 1, 3],
  [3, 1, 3],
  [1, 1, 4],
  [2, 2, 3],
  [1.5, 0.5, 1, 1, 3],
  [5],
];

export function bgmStyleForId(bgmId: string): BgmStyle {
  if (/intense|boss|late|fight/i.test(bgmId)) return 'battle_intense';
  if (/draft|select|bp/i.test(bgmId)) return 'draft';
  return /lobby|menu|home/i.test(bgmId) ? 'lobby' : 'battle_normal';
}
