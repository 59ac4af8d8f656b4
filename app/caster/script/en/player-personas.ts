/*
 * Provides two five-player line-ups, blue and red, each in the order top, jungle, mid, marksman,
 * support, as plain records built by player().
 */
import type { CasterScript } from '#app/caster/script/script';

/** Invented players for the bots. */
export const PERSONAS: CasterScript['personas'] = {
  blue: [
    player('Qing', 'top', 'never backs down in lane, loves to split', 'strong tea before every match'),
    player('Lan', 'jungle', 'odd paths, dragon timers to the second', 'notebooks full of jungle maps'),
    player('Shuo', 'mid', 'steady with a mean streak, quick to roam', 'plays Go on days off'),
    player('Yu', 'marksman', 'tidy farm, brave in fights', 'owns more keyboards than suitcases'),
    player('He', 'support', 'wards everything, never hesitates', 'orders the late-night snacks'),
  ],
  red: [
    player('Cang', 'top', 'takes the pressure, waits for the late game', 'has three cats'),
    player('Ye', 'jungle', 'loves to invade, plays fast', 'never reads the comments'),
    player('Jin', 'mid', 'flashy, likes a risk', 'beautiful handwriting'),
    player('Shuang', 'marksman', 'careful feet, cold finish', 'runs five kilometres every night'),
    player('Mo', 'support', 'keeps people alive, clear calls', 'three words an interview, at most'),
  ],
};

/**
 * Gives names to four positional strings. As all four have the same type, the compiler does not
 * notice two swapped arguments, so keep the order handle, role, style, trait. The two fields
 * ending in Zh hold English text here.
 */
function player(handle: string, roleHint: string, playstyleZh: string, offGameTraitZh: string) {
  return { handle, roleHint, playstyleZh, offGameTraitZh };
}
