import type { Phrases } from '#shared/text/phrase-book';
import { ADVENTURE_PANEL_PHRASES } from '#ui/language/phrases/adventure-panels';
import { BATTLE_PHRASES } from '#ui/language/phrases/battle';
import { CATALOG_PHRASES } from '#ui/language/phrases/catalogs';
import { COMMON_PHRASES } from '#ui/language/phrases/common';
import { CONTENT_PHRASES } from '#ui/language/phrases/content';
import { OPEN_WORLD_PHRASES } from '#ui/language/phrases/open-world';
import { TRIAL_PHRASES } from '#ui/language/phrases/trials';

/**
 * English for the battles and adventures of the native shells. Where two tables hold the same text, the later
 * one wins.
 */
export const SHELL_PHRASES: readonly Phrases[] = [
  CATALOG_PHRASES,
  CONTENT_PHRASES,
  COMMON_PHRASES,
  BATTLE_PHRASES,
  TRIAL_PHRASES,
  OPEN_WORLD_PHRASES,
  ADVENTURE_PANEL_PHRASES,
];
