import { HERO_PAIR_LINES } from '#app/caster/script/zh/hero-pairs';
import { lineOpener, lineStem, normalizeLineText } from '#app/caster/script/zh/line-forms';
import { CASTER_VERSES, CLIMAX_VERSES } from '#app/caster/script/zh/verses';

/** From the double kill on. */
export const MULTI_KILLS = ['双杀', '三杀', '四杀', '五杀'];

/** How a language sounds, whatever is said in it. */
export const SPEECH = {
  locale: 'zh-CN' as 'zh-CN' | 'en-US',
  /** The name by which a thing of the game is called. */
  name: (text: string) => text,
  multiKills: MULTI_KILLS,
  /** What a character takes, read and spoken. */
  characterMs: { read: 135, spoken: 175 },
  /** A longer line of the language model doesn't fit under the picture. */
  longestLine: 90,
  /** How lines speak of what not every match has. */
  speaksOf: {
    mates: /队友|抱团|落单|被抓|都等着/,
    jungle: /野区|打野/,
    dragons: /小龙|龙\d/,
    recall: /回城|回家/,
  },
  normalizeLineText,
  lineOpener,
  lineStem,
  pairLines: HERO_PAIR_LINES,
  casterVerses: CASTER_VERSES,
  climaxVerses: CLIMAX_VERSES,
};
