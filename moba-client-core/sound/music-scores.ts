/**
 * Holds the notes and timing of the generated music as plain data, and picks a style from the id
 * of a piece. A score's melody and pads run in parallel: each of the melodies has 32 beats, which
 * match four chords of eight beats. Changing the length of one therefore requires changing the
 * other. The durations are independent of the beat, so a faster score needs shorter ones to keep
 * its notes apart.
 */
export type BgmStyle = 'battle_normal' | 'battle_intense' | 'draft' | 'lobby';

export interface Score {
  beatMs: number;
  /** Frequencies in Hz, one note per beat. */
  melody: readonly number[];
  /** The chord changes every eight beats. */
  pads: readonly (readonly [lowerHz: number, upperHz: number])[];
  pluckSec: number;
  pluckGain: number;
  /**
   * Shorter than the eight beats of a chord, so that chords don't pile up: 4.6 of 5.12 seconds in
   * the march, 3.8 of 4 in the intense battle.
   */
  padSec: number;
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

const MARCH: Score = {
  beatMs: 640,
  melody: BGM_MELODY_NORMAL,
  pads: BGM_PAD_CHORDS,
  pluckSec: 1.15,
  pluckGain: 0.115,
  padSec: 4.6,
};

export const SCORES: Readonly<Record<BgmStyle, Score>> = {
  battle_normal: MARCH,
  draft: MARCH,
  battle_intense: {
    ...MARCH,
    beatMs: 500,
    melody: BGM_MELODY_INTENSE,
    pluckSec: 0.78,
    pluckGain: 0.14,
    padSec: 3.8,
  },
  lobby: {
    beatMs: 840,
    melody: BGM_MELODY_LOBBY,
    pads: BGM_PAD_CHORDS_LOBBY,
    pluckSec: 1.55,
    pluckGain: 0.115,
    padSec: 5.6,
  },
};

/**
 * The order of the tests decides when several words match: "lobby_fight" gives battle_intense.
 * Matching ignores case and finds parts of words, and an id without a match gets battle_normal.
 */
export function bgmStyleForId(bgmId: string): BgmStyle {
  if (/intense|boss|late|fight/i.test(bgmId)) return 'battle_intense';
  if (/draft|select|bp/i.test(bgmId)) return 'draft';
  return /lobby|menu|home/i.test(bgmId) ? 'lobby' : 'battle_normal';
}
