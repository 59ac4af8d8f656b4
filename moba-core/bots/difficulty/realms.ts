import {
  type BotDifficultyProfile,
  blendBotProfiles,
  type DoomField,
  type TuningField,
  tuneProfile,
} from '#core/bots/difficulty/difficulty-profile';
import {
  type BotRealmId,
  BotRealmIds,
  BotRealmProfiles,
  isBotRealmId,
  RealmMmrThresholds,
} from '#core/bots/difficulty/realm-profiles';
import {
  type BotTierId,
  BotTierProfiles,
  isBotTierId,
  tierProfileWithDoom,
} from '#core/bots/difficulty/tier-profiles';

export interface BotTierSpec {
  tier: BotTierId;
  rankRealm?: BotRealmId;
}

/** Old rank names that are still accepted as difficulty. */
export const LegacyRankTierMap: ReadonlyMap<string, Required<BotTierSpec>> = new Map([
  ['bronze', { tier: 'novice', rankRealm: 'fanchen' }],
  ['silver', { tier: 'normal', rankRealm: 'zhuji' }],
  ['gold', { tier: 'hard', rankRealm: 'jindan' }],
  ['diamond', { tier: 'nightmare', rankRealm: 'huashen' }],
  ['challenger', { tier: 'doom', rankRealm: 'xianzun' }],
]);

/**
 * Parses a difficulty from a launch config or seat: a tier, realm or old rank. Unknown values mean
 * "normal".
 */
export function resolveTierSpec(label?: string): BotTierSpec {
  if (isBotRealmId(label)) return { tier: BotRealmProfiles[label].id, rankRealm: label };
  if (isBotTierId(label)) return { tier: label };
  return { tier: 'normal', ...LegacyRankTierMap.get(label ?? '') };
}

export function realmForMmr(mmr: number): BotRealmId {
  let reached: BotRealmId = 'fanchen';
  for (const realm of BotRealmIds) {
    if (!(mmr >= RealmMmrThresholds[realm])) break;
    reached = realm;
  }
  return reached;
}

/** The profile of a tier or realm; unknown ids give the "normal" tier. */
export function realmProfile(id: string, doomLevel = 1, doomBuff = false): BotDifficultyProfile {
  if (isBotTierId(id)) return tierProfileWithDoom(id, doomLevel, doomBuff);
  if (!isBotRealmId(id)) return BotTierProfiles.normal;
  const profile = BotRealmProfiles[id];
  return doomBuff ? { ...profile, ...doomBonusOf(tierProfileWithDoom('doom', doomLevel)) } : profile;
}

function doomBonusOf(profile: BotDifficultyProfile): Record<DoomField, number> {
  const { doomStatMult, doomGrowthPerMin, doomCdrBonus, doomGoldXpMult } = profile;
  return { doomStatMult, doomGrowthPerMin, doomCdrBonus, doomGoldXpMult };
}

/** Maximum blending towards the next realm; the rest is reserved for that realm itself. */
const MOST_BLEND = 0.85;
const PEAK_FROM_MMR = 2680;
const PEAK_WIDTH_MMR = 140;

/** Values at the upper end of the highest realm. */
const PEAK_TUNING = {
  reactionMs: 75,
  aimLeadAccuracy: 1,
  aimAngleJitterDeg: 0.1,
  dodgeProb: 0.98,
  dodgeFlashProb: 0.9,
  dodgeLeadWindowMs: 580,
  comboBasicRate: 1,
  comboAdvancedRate: 1,
  lastHitRate: 0.995,
  focusPriorityAlpha: 1,
  activeItemUseRate: 1,
  kiteCancelPct: 0.995,
  smiteErrorMs: 10,
  waveControlSkill: 1,
  kitingSkill: 1,
  teamfightSkill: 1,
  macroTempoSkill: 1,
  economyDiscipline: 1,
  objectiveSetupSkill: 1,
  comboCancelSkill: 1,
  adaptBuildSkill: 1,
  mistakeRate: 0,
} satisfies Partial<Record<TuningField, number>>;
const PEAK_FIELDS = Object.keys(PEAK_TUNING) as (keyof typeof PEAK_TUNING)[];

/** The profile for a rating: interpolated between the two nearest realms, or beyond the highest one. */
export function profileForMmr(mmr: number, doomLevel = 1, doomBuff = false): BotDifficultyProfile {
  const realm = realmForMmr(mmr);
  const profile = realmProfile(realm, doomLevel, doomBuff);
  if (mmr <= RealmMmrThresholds.fanchen) return profile;
  const next = BotRealmIds[BotRealmIds.indexOf(realm) + 1];
  if (next) {
    const from = RealmMmrThresholds[realm];
    const progress = (mmr - from) / (RealmMmrThresholds[next] - from);
    return blendBotProfiles(profile, realmProfile(next, doomLevel, doomBuff), MOST_BLEND * progress);
  }
  if (mmr < PEAK_FROM_MMR) return profile;
  return tuneProfile(profile, PEAK_FIELDS, PEAK_TUNING, Math.min(1, (mmr - PEAK_FROM_MMR) / PEAK_WIDTH_MMR));
}
