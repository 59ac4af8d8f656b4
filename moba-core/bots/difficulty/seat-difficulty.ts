import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { type BotRealmId, BotRealmProfiles } from '#core/bots/difficulty/realm-profiles';
import { profileForMmr, realmForMmr, realmProfile } from '#core/bots/difficulty/realms';
import { type BotTierId, tierProfileWithDoom } from '#core/bots/difficulty/tier-profiles';
import type { SeatController } from '#core/model/systems';

export type DifficultySource = 'takeover' | 'doomsday' | 'tier' | 'realm' | 'decision_mmr';

/** What is known about a seat's difficulty; the tier defaults to "normal". */
export interface BotDifficultySpec {
  /** Determines which fields are used; by default the most precise one. */
  source?: DifficultySource;
  tier?: BotTierId;
  rankRealm?: BotRealmId;
  /** The rating that determines how the bot plays. */
  decisionMmr?: number;
  /** Used if `decisionMmr` is absent. */
  mmr?: number;
  /** The rating shown to players. */
  displayMmr?: number;
  /** 1, 3 or 9. */
  doomLevel?: number;
  doomBuffEnabled?: boolean;
  controller?: SeatController;
}

export interface ResolvedBotDifficulty {
  source: DifficultySource;
  tier: BotTierId;
  rankRealm?: BotRealmId;
  decisionMmr?: number;
  displayMmr?: number;
  doomLevel: number;
  doomBuffEnabled: boolean;
  /** The profile that the bot uses. */
  params: BotDifficultyProfile;
}

/** Determines a seat's difficulty; called once per seat. */
export function resolveBotDifficulty(spec: BotDifficultySpec): ResolvedBotDifficulty {
  const { source, rankRealm, doomBuffEnabled } = spec;
  if (spec.controller === 'AI_TAKEOVER' || source === 'takeover') return byTakeover(spec);
  if (source === 'doomsday') {
    return { ...byTier({ ...spec, tier: 'doom' }, doomBuffEnabled ?? true), source };
  }
  if (source === 'tier') return byTier(spec, false);
  if (source === 'realm') return byRealmOrTier(spec);

  const mmr = spec.decisionMmr ?? spec.mmr;
  const isRated = mmr !== undefined && Number.isFinite(mmr);
  if (source === 'decision_mmr') {
    return isRated ? byRating({ ...spec, rankRealm: undefined }, mmr, false) : byRealmOrTier(spec);
  }
  if (isRated) return byRating(spec, mmr, doomBuffEnabled ?? false);
  if (rankRealm) return byRealm(spec, rankRealm, spec.tier ?? 'normal', doomBuffEnabled ?? false);
  return byTier(spec, doomBuffEnabled ?? true);
}

/** A bot replacing an absent player always plays at "normal" difficulty. */
function byTakeover({ displayMmr }: BotDifficultySpec): ResolvedBotDifficulty {
  return { ...byTier({ tier: 'normal', displayMmr }, false), source: 'takeover' };
}

function byTier(spec: BotDifficultySpec, doomBuffEnabled: boolean): ResolvedBotDifficulty {
  const { tier = 'normal', displayMmr, doomLevel = 1 } = spec;
  const params = tierProfileWithDoom(tier, doomLevel, doomBuffEnabled);
  return { source: 'tier', tier, displayMmr, doomLevel, doomBuffEnabled, params };
}

function byRealmOrTier(spec: BotDifficultySpec): ResolvedBotDifficulty {
  const { rankRealm } = spec;
  return rankRealm ? byRealm(spec, rankRealm, BotRealmProfiles[rankRealm].id, false) : byTier(spec, false);
}

function byRealm(
  { displayMmr, doomLevel = 1 }: BotDifficultySpec,
  rankRealm: BotRealmId,
  tier: BotTierId,
  doomBuffEnabled: boolean,
): ResolvedBotDifficulty {
  const params = realmProfile(rankRealm, doomLevel, doomBuffEnabled);
  return { source: 'realm', tier, rankRealm, displayMmr, doomLevel, doomBuffEnabled, params };
}

/** The profile depends on the rating; a given realm is only used as a label. */
function byRating(spec: BotDifficultySpec, mmr: number, doomBuffEnabled: boolean): ResolvedBotDifficulty {
  const { doomLevel = 1, displayMmr = mmr, rankRealm = realmForMmr(mmr) } = spec;
  return {
    source: 'decision_mmr',
    tier: BotRealmProfiles[rankRealm].id,
    rankRealm,
    decisionMmr: mmr,
    displayMmr,
    doomLevel,
    doomBuffEnabled,
    params: profileForMmr(mmr, doomLevel, doomBuffEnabled),
  };
}
