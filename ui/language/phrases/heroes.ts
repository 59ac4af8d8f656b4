import type { Phrases } from '#shared/text/phrase-book';

/** Guides, roles, builds, runes and inscriptions, beyond the names that the catalogs hold themselves. */
export const HERO_PHRASES: Phrases = {
  坦克: 'Tank',
  战士: 'Fighter',
  刺客: 'Assassin',
  法师: 'Mage',
  射手: 'Marksman',
  辅助: 'Support',
  英雄尚未开放: "This hero isn't available yet",
};
