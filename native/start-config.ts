import { nativeBattleModeIds } from '#battle/native-launch';
import { isBotTierId } from '#core/bots/difficulty/tier-profiles';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import { DEFAULT_LOCALE, isSupportedLocale, type Locale } from '#shared/text/locale';
import { isRecord } from '#shared/text/outside-values';

/** What this module reads of the shell's start. */
export interface BattleStartConfig {
  /** Of the local player, where no server decides it. */
  hero: string;
  modeId: string;
  aiTier: string;
  seed: number;
  spectate: boolean;
  /** Of an online battle; else empty. */
  matchId: string;
  token: string;
  /** Chinese, unless the shell says otherwise. */
  locale: Locale;
  /** "stage", or anything else for the open world; empty for a battle. */
  adventure: string;
  /** The original object, for code that reads further fields. */
  given: Readonly<Record<string, unknown>>;
}

const DEFAULT_MODE = 'classic_5v5';
const DEFAULT_TIER = 'normal';
const SEED_BITS = 0x7fffffff;

/** Unknown modes and tiers become the usual ones. Throws for what is no object in JSON. */
export function readStartConfig(json: string): BattleStartConfig {
  const given: unknown = JSON.parse(json);
  if (!isRecord(given)) throw new TypeError('the start configuration is no JSON object');
  const text = (name: string) => (typeof given[name] === 'string' ? given[name] : '');
  const modeId = text('modeId');
  const aiTier = text('aiTier');
  return {
    hero: text('hero') || DEFAULT_HERO_ID,
    modeId: nativeBattleModeIds.includes(modeId) ? modeId : DEFAULT_MODE,
    aiTier: isBotTierId(aiTier) ? aiTier : DEFAULT_TIER,
    seed: Number.isSafeInteger(given.seed) ? (given.seed as number) : Date.now() & SEED_BITS,
    spectate: given.spectate === true,
    matchId: text('matchId'),
    token: text('token'),
    locale: isSupportedLocale(given.locale) ? given.locale : DEFAULT_LOCALE,
    adventure: text('adventure'),
    given,
  };
}
