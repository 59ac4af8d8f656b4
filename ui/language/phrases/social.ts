import type { Phrases } from '#shared/text/phrase-book';

/** Friends, chat, sects, titles and the Tribunal. */
export const SOCIAL_PHRASES: Phrases = {
  宗主: 'Sect Master',
  副宗主: 'Vice Master',
  长老: 'Elder',
  初入仙途: 'First Steps',
  穹沙剑仙: 'Sword Immortal',
};
