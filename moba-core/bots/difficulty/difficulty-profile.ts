import type { BotRealmId } from '#core/bots/difficulty/realm-profiles';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import { clamp01 } from '#core/kernel/geometry';

/**
 * How well a bot plays, as one flat record used by all of its routines. Profiles are shared and must not be
 * changed. Unless a unit is given, values range from 0 to 1, and higher means stronger.
 */
export interface BotDifficultyProfile extends Readonly<Record<TuningField | DoomField, number>> {
  /** The tier; for a realm's profile, the tier it belongs to. */
  readonly id: BotTierId;
  readonly name: string;
  readonly realmLabel: string;
  readonly rankBandLabel: string;
  readonly rankRealm?: BotRealmId;
  /** Items of the planned build that may be replaced to counter enemies, 0 to 4. */
  readonly situationalSlots: number;
}

/** Bonuses for bots of the doom mode; they have no effect elsewhere. */
export type DoomField = 'doomStatMult' | 'doomGrowthPerMin' | 'doomCdrBonus' | 'doomGoldXpMult';

/** The fields that are interpolated when two profiles are blended. */
export const TUNING_FIELDS = [
  'decisionHz',
  'reactionMs',
  'aimLeadAccuracy',
  'aimAngleJitterDeg',
  'dodgeProb',
  'dodgeFlashProb',
  'dodgeLeadWindowMs',
  'comboBasicRate',
  'comboAdvancedRate',
  'lastHitRate',
  'lastHitCannonBonus',
  'tradeAwareness',
  'minionAggroWeight',
  'wardPerMinTarget',
  'controlWardBuyRate',
  'sweepWardAwareness',
  'roamResponseSec',
  'focusPriorityAlpha',
  'kiteCancelPct',
  'buildCompletionRate',
  'activeItemUseRate',
  'smiteErrorMs',
  'waveControlSkill',
  'kitingSkill',
  'bushAmbushSkill',
  'antiFacecheckSkill',
  'gankSkill',
  'teamfightSkill',
  'diveSkill',
  'macroTempoSkill',
  'economyDiscipline',
  'retreatCaution',
  'pokeSpacingSkill',
  'visionControlSkill',
  'tpMacroSkill',
  'objectiveSetupSkill',
  'comboCancelSkill',
  'adaptBuildSkill',
  'mistakeRate',
] as const;
export type TuningField = (typeof TUNING_FIELDS)[number];

/** Rounded to whole milliseconds. */
const MILLISECOND_FIELDS = ['reactionMs', 'dodgeLeadWindowMs', 'smiteErrorMs'] as const;

/**
 * A copy of the first profile with its values moved towards the second by `t`; labels and realm are kept.
 */
export function blendBotProfiles(
  a: BotDifficultyProfile,
  b: BotDifficultyProfile,
  t: number,
): BotDifficultyProfile {
  return tuneProfile(a, TUNING_FIELDS, b, t);
}

/** A copy of the profile with the given fields moved towards their targets by `t`. */
export function tuneProfile<Field extends TuningField>(
  profile: BotDifficultyProfile,
  fields: readonly Field[],
  targets: Readonly<Record<Field, number>>,
  t: number,
): BotDifficultyProfile {
  const tuned = { ...profile } as Record<TuningField, number> & BotDifficultyProfile;
  for (const field of fields) tuned[field] = profile[field] + (targets[field] - profile[field]) * t;
  for (const field of MILLISECOND_FIELDS) tuned[field] = Math.floor(tuned[field] + 0.5);
  return tuned;
}

const REALM_SKILL: ReadonlyMap<string, number> = new Map([
  ['fanchen', 0.05],
  ['lianqi', 0.16],
  ['zhuji', 0.3],
  ['jindan', 0.44],
  ['yuanying', 0.56],
  ['huashen', 0.68],
  ['lianxu', 0.78],
  ['dujie', 0.86],
  ['dacheng', 0.94],
  ['xianzun', 1],
]);

const TIER_SKILL: ReadonlyMap<string, number> = new Map([
  ['novice', 0.1],
  ['normal', 0.32],
  ['hard', 0.55],
  ['nightmare', 0.8],
  ['doom', 1],
]);

/** Overall strength of a profile from 0 to 1; a team's skill is the average. */
export function profileSkillScalar({ id, rankRealm }: BotDifficultyProfile): number {
  return REALM_SKILL.get(rankRealm ?? '') ?? TIER_SKILL.get(id) ?? 0.5;
}

/** Abilities derived from several fields of a profile; from 0 to 1 except `utilityNoise`. */
export interface BotCognitionFactors {
  /** How much hidden enemies are taken into account. */
  fogInference: number;
  /** How much earlier deaths to an opponent are taken into account. */
  matchupAdaptation: number;
  winConAwareness: number;
  /** Strength of the random noise in the commander's scores. */
  utilityNoise: number;
  /** How strongly a team on the single-lane map focuses on fighting. */
  aramTunnelBias: number;
  cooldownTrackSkill: number;
}

export function deriveBotCognition(profile: BotDifficultyProfile): BotCognitionFactors {
  const { macroTempoSkill, tradeAwareness } = profile;
  return {
    fogInference: clamp01(0.55 * profile.antiFacecheckSkill + 0.45 * profile.visionControlSkill),
    matchupAdaptation: clamp01(0.7 * tradeAwareness + 0.3 * profile.retreatCaution),
    winConAwareness: clamp01(0.65 * macroTempoSkill + 0.35 * profile.teamfightSkill),
    utilityNoise: Math.max(0, 18 * profile.mistakeRate),
    aramTunnelBias: clamp01((0.52 - macroTempoSkill) * 1.9),
    cooldownTrackSkill: clamp01(0.45 * tradeAwareness + 0.35 * macroTempoSkill + 0.2 * profile.tpMacroSkill),
  };
}
