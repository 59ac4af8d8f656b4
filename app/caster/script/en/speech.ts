/*
 * Gathers the English speech settings, line helpers and verses into one object whose shape the
 * Chinese speech texts dictate.
 */
import { HERO_PAIR_LINES } from '#app/caster/script/en/hero-pairs';
import { lineOpener, lineStem, normalizeLineText } from '#app/caster/script/en/line-forms';
import { nameInEnglish } from '#app/caster/script/en/names';
import { CASTER_VERSES, CLIMAX_VERSES } from '#app/caster/script/en/verses';
import type { Speech } from '#app/caster/script/script';

/**
 * Starts at two kills, so a count of n stands at index n - 2: five kills are at index 3.
 */
export const MULTI_KILLS = ['double kill', 'triple kill', 'quadra kill', 'penta kill'];

/**
 * The `speaksOf` patterns can overlap: "the lane is free" matches both `sieges` and `lanes`. None
 * has the `g` flag, so repeated tests keep no position.
 */
export const SPEECH: Speech = {
  locale: 'en-US',
  name: nameInEnglish,
  multiKills: MULTI_KILLS,
  characterMs: { read: 50, spoken: 62 },
  longestLine: 200,
  speaksOf: {
    mates: /team-?mate|teamfight|friend|gank|everybody was|wander off/i,
    jungle: /jungl/i,
    dragons: /dragons/i,
    sieges: /turret|minion|\b(waves?|lanes?)\b|can they take|take something|push now|farm (up|for)/i,
    recall: /recall|go home/i,
    lanes: /rotate|their lanes|lane is free|flank|move first|opens up the map/i,
  },
  normalizeLineText,
  lineOpener,
  lineStem,
  pairLines: HERO_PAIR_LINES,
  casterVerses: CASTER_VERSES,
  climaxVerses: CLIMAX_VERSES,
};
