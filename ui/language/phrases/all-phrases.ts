import type { Phrases } from '#shared/text/phrase-book';
import { ACCOUNT_PHRASES } from '#ui/language/phrases/account';
import { BATTLE_PHRASES } from '#ui/language/phrases/battle';
import { CATALOG_PHRASES } from '#ui/language/phrases/catalogs';
import { COMMON_PHRASES } from '#ui/language/phrases/common';
import { CONTENT_PHRASES } from '#ui/language/phrases/content';
import { ECONOMY_PHRASES } from '#ui/language/phrases/economy';
import { HERO_PHRASES } from '#ui/language/phrases/heroes';
import { INSPECTOR_PHRASES } from '#ui/language/phrases/inspector';
import { LOBBY_PHRASES } from '#ui/language/phrases/lobby';
import { MATCH_STORY_PHRASES } from '#ui/language/phrases/match-stories';
import { OPEN_WORLD_PHRASES } from '#ui/language/phrases/open-world';
import { SOCIAL_PHRASES } from '#ui/language/phrases/social';
import { TRIAL_PHRASES } from '#ui/language/phrases/trials';

/**
 * English for texts that reach the page as ready-made Chinese. Loaded only when English is selected. Where
 * two tables hold the same text, the later one wins.
 */
export const PHRASES: readonly Phrases[] = [
  INSPECTOR_PHRASES,
  CATALOG_PHRASES,
  CONTENT_PHRASES,
  COMMON_PHRASES,
  ACCOUNT_PHRASES,
  ECONOMY_PHRASES,
  SOCIAL_PHRASES,
  LOBBY_PHRASES,
  BATTLE_PHRASES,
  MATCH_STORY_PHRASES,
  HERO_PHRASES,
  TRIAL_PHRASES,
  OPEN_WORLD_PHRASES,
];
