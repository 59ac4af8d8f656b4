import { HERO_PAIR_LINES } from '#app/caster/script/zh/hero-pairs';
import { lineOpener, lineStem, normalizeLineText } from '#app/caster/script/zh/line-forms';
import { CASTER_VERSES, CLIMAX_VERSES } from '#app/caster/script/zh/verses';

/** Starting with the double kill. */
export const MULTI_KILLS = ['双杀', '三杀', '四杀', '五杀'];

/** General properties of the language, independent of single texts. */
export const SPEECH = {
  locale: 'zh-CN' as 'zh-CN' | 'en-US',
  /** The name of a thing or player in this language. A name that ends with a digit is kept apart from numbers. */
  name: (text: string) => text.replace(/\d$/, '$& '),
  multiKills: MULTI_KILLS,
  /** Milliseconds per character for reading and for speaking. */
  characterMs: { read: 135, spoken: 175 },
  /** Longer lines of the language model do not fit into the subtitle. */
  longestLine: 90,
  /** Words that mention features which some matches do not have. */
  speaksOf: {
    mates: /队友|抱团|一波团|落单|被抓|都等着/,
    jungle: /野区|打野/,
    dragons: /小龙|龙\d/,
    sieges: /塔|兵线|漏兵|推线|现在推|先发育|能换到|拿点东西/,
    recall: /回城|回家/,
    lanes: /转线|支援|绕后|边路/,
  },
  normalizeLineText,
  lineOpener,
  lineStem,
  pairLines: HERO_PAIR_LINES,
  casterVerses: CASTER_VERSES,
  climaxVerses: CLIMAX_VERSES,
};
