import type { Phrases } from '#shared/text/phrase-book';

/** What is told of a match afterwards or from above: objectives, highlights, films, the chronicle, the inspector. */
export const MATCH_STORY_PHRASES: Phrases = {
  天庭: 'Celestial',
  妖盟: 'Demon',
  一塔: 'outer turret',
  二塔: 'inner turret',
  高地塔: 'inhibitor turret',
  门牙塔: 'nexus turret',
  '{side}拿下{objective}': '{side} took {objective}',
};
