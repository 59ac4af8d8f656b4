import type { Phrases } from '#shared/text/phrase-book';

/** Friends, chat, sects, titles and the Tribunal. */
export const SOCIAL_PHRASES: Phrases = {
  初入仙途: 'First Steps',
  穹沙剑仙: 'Sword Immortal',
};
