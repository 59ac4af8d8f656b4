import type { Phrases } from '#shared/text/phrase-book';

/** Modes, parties, rooms, matchmaking, drafts and ranks. */
export const LOBBY_PHRASES: Phrases = {
  定级中: 'In placement',
  天庭神将: 'Celestial Champion',
  妖盟战将: 'Demon Champion',
};
