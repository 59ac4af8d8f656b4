import { nativeBattleModeIds } from '#battle/native-launch';
import { isBotTierId } from '#core/bots/difficulty/tier-profiles';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { RunePage } from '#core/model/runes';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import type { ChosenLineUp } from '#native/rosters';
import { DEFAULT_LOCALE, isSupportedLocale, type Locale } from '#shared/text/locale';
import { isRecord, listOf } from '#shared/text/outside-values';

/** What this module reads of the shell's start. */
export interface BattleStartConfig {
  /** Of the local player, where no server decides it. */
  hero: string;
  modeId: string;
  aiTier: string;
  /** Of a local match that the page has prepared. */
  chosen: ChosenLineUp;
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
    chosen: readLineUp(given),
    seed: Number.isSafeInteger(given.seed) ? (given.seed as number) : Date.now() & SEED_BITS,
    spectate: given.spectate === true,
    matchId: text('matchId'),
    token: text('token'),
    locale: isSupportedLocale(given.locale) ? given.locale : DEFAULT_LOCALE,
    adventure: text('adventure'),
    given,
  };
}

/** Choices that cannot be played are left out. */
function readLineUp(given: Readonly<Record<string, unknown>>): ChosenLineUp {
  const chosen: ChosenLineUp = {};
  const isLane = (lane: unknown): lane is SeatRole => SEAT_ROLES.includes(lane as SeatRole);
  const spells = listOf(given.spells).map(String);
  if (spells.length === 2 && spells.every((id) => SUMMONER_SPELL_RUNTIME.has(id)))
    chosen.localSpells = spells;
  if (isLane(given.localLane)) chosen.localRole = given.localLane;
  if (isRecord(given.runePage) && validateRunePage(given.runePage as unknown as RunePage).valid)
    chosen.localRunePage = given.runePage as unknown as RunePage;
  for (const side of ['ally', 'enemy'] as const) {
    const heroes = listOf(given[`${side}Heroes`]).map(String);
    const lanes = listOf(given[`${side}Lanes`]);
    if (heroes.length > 0) chosen[`${side}Heroes`] = heroes;
    if (heroes.length > 0 && lanes.every(isLane)) chosen[`${side}Lanes`] = [...lanes];
  }
  return chosen;
}
