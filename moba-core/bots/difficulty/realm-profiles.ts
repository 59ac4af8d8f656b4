/*
 * Builds one complete bot profile for each realm when the module loads. A realm's position in the
 * id list selects its column in the tuning table, and its label row names the tier it belongs to.
 * The tier profile serves as the base, over which the realm's own numbers, neutral doom values and
 * labels are laid. The id order therefore ties the tables together: moving or inserting a realm
 * means changing each tuning row in the same way.
 */
import type { BotDifficultyProfile, TuningField } from '#core/bots/difficulty/difficulty-profile';
import {
  type BotTierId,
  BotTierProfiles,
  NO_DOOM_BONUS,
  readColumn,
} from '#core/bots/difficulty/tier-profiles';

/** The ten realms, a finer scale than the tiers, lowest first. */
export const BotRealmIds = [
  'fanchen',
  'lianqi',
  'zhuji',
  'jindan',
  'yuanying',
  'huashen',
  'lianxu',
  'dujie',
  'dacheng',
  'xianzun',
] as const;
/**
 * Derived from the list, so a new id makes the records keyed by realm fail to compile until they
 * have an entry for it. The length of the tuning rows is not checked that way.
 */
export type BotRealmId = (typeof BotRealmIds)[number];

/**
 * Accepts any value, so labels from a config can be passed in directly; undefined and the empty
 * string give false. The comparison is exact, including case.
 */
export function isBotRealmId(value: unknown): value is BotRealmId {
  return (BotRealmIds as readonly unknown[]).includes(value);
}

/** The lowest rating of each realm. */
export const RealmMmrThresholds: Readonly<Record<BotRealmId, number>> = {
  fanchen: 800,
  lianqi: 1000,
  zhuji: 1200,
  jindan: 1400,
  yuanying: 1600,
  huashen: 1800,
  lianxu: 2000,
  dujie: 2200,
  dacheng: 2350,
  xianzun: 2550,
};

/**
 * The tier becomes the `id` of the realm's profile and thus the tier reported for a seat that is
 * given only a realm. It does not affect the realm's strength, whose numbers come from the table
 * below.
 */
const REALMS: Readonly<Record<BotRealmId, readonly [tier: BotTierId, name: string, rankBand: string]>> = {
  fanchen: ['novice', '凡尘', '初入仙途'],
  lianqi: ['novice', '炼气', '引气入体'],
  zhuji: ['normal', '筑基', '道基初成'],
  jindan: ['hard', '金丹', '凝丹聚气'],
  yuanying: ['hard', '元婴', '神识通玄'],
  huashen: ['nightmare', '化神', '法相天成'],
  lianxu: ['nightmare', '炼虚', '破虚合道'],
  dujie: ['nightmare', '渡劫', '纵横赛场'],
  dacheng: ['doom', '大乘', '赛区宗师级'],
  xianzun: ['doom', '仙尊', '天下论道巅峰级'],
};

/** One column for each realm. */
const REALM_TUNING: Readonly<Record<TuningField | 'situationalSlots', readonly number[]>> = {
  decisionHz: [3, 4, 5, 6.2, 7.2, 7.8, 8.3, 8.8, 9.4, 10],
  reactionMs: [650, 500, 380, 285, 240, 220, 195, 170, 140, 108],
  aimLeadAccuracy: [0.14, 0.28, 0.44, 0.59, 0.72, 0.76, 0.82, 0.87, 0.93, 0.98],
  aimAngleJitterDeg: [18, 13, 9, 6.2, 4.2, 3.4, 2.5, 1.8, 1.1, 0.5],
  dodgeProb: [0.15, 0.3, 0.48, 0.6, 0.7, 0.76, 0.81, 0.86, 0.91, 0.95],
  dodgeFlashProb: [0, 0.03, 0.08, 0.18, 0.32, 0.46, 0.56, 0.66, 0.74, 0.82],
  dodgeLeadWindowMs: [120, 175, 235, 295, 355, 405, 435, 465, 505, 545],
  comboBasicRate: [0.18, 0.34, 0.5, 0.64, 0.75, 0.8, 0.85, 0.9, 0.95, 0.985],
  comboAdvancedRate: [0, 0.02, 0.08, 0.19, 0.36, 0.46, 0.58, 0.7, 0.84, 0.94],
  lastHitRate: [0.28, 0.44, 0.54, 0.66, 0.76, 0.8, 0.84, 0.88, 0.93, 0.965],
  lastHitCannonBonus: [0.04, 0.06, 0.08, 0.1, 0.09, 0.07, 0.065, 0.06, 0.04, 0.03],
  tradeAwareness: [0.12, 0.24, 0.38, 0.54, 0.68, 0.76, 0.82, 0.87, 0.93, 0.97],
  minionAggroWeight: [0.15, 0.32, 0.52, 0.7, 0.84, 0.92, 0.95, 0.98, 1, 1],
  wardPerMinTarget: [0.08, 0.2, 0.36, 0.54, 0.72, 0.86, 0.94, 1.04, 1.18, 1.32],
  controlWardBuyRate: [0, 0.05, 0.18, 0.36, 0.54, 0.68, 0.76, 0.84, 0.92, 0.98],
  sweepWardAwareness: [0, 0.08, 0.22, 0.4, 0.58, 0.72, 0.8, 0.87, 0.95, 1],
  roamResponseSec: [11, 8.6, 6.4, 4.7, 3.4, 2.5, 2, 1.5, 1, 0.55],
  focusPriorityAlpha: [0.16, 0.3, 0.46, 0.6, 0.73, 0.78, 0.84, 0.89, 0.95, 0.985],
  kiteCancelPct: [0, 0.14, 0.26, 0.44, 0.6, 0.7, 0.78, 0.85, 0.92, 0.975],
  buildCompletionRate: [0.6, 0.75, 0.85, 0.92, 0.96, 0.98, 1, 1, 1, 1],
  situationalSlots: [0, 0, 2, 2, 2, 2, 3, 3, 4, 4],
  activeItemUseRate: [0, 0.1, 0.26, 0.44, 0.6, 0.68, 0.76, 0.83, 0.91, 0.96],
  smiteErrorMs: [480, 360, 260, 180, 120, 85, 65, 48, 34, 22],
  waveControlSkill: [0.06, 0.22, 0.34, 0.52, 0.68, 0.76, 0.82, 0.88, 0.94, 0.985],
  kitingSkill: [0.04, 0.22, 0.31, 0.49, 0.65, 0.74, 0.8, 0.86, 0.93, 0.98],
  bushAmbushSkill: [0, 0.08, 0.25, 0.36, 0.54, 0.68, 0.75, 0.83, 0.91, 0.97],
  antiFacecheckSkill: [0.04, 0.17, 0.3, 0.48, 0.64, 0.75, 0.81, 0.87, 0.93, 0.985],
  gankSkill: [0.06, 0.22, 0.32, 0.5, 0.66, 0.76, 0.82, 0.88, 0.94, 0.985],
  teamfightSkill: [0.1, 0.22, 0.38, 0.54, 0.68, 0.75, 0.81, 0.87, 0.93, 0.98],
  diveSkill: [0.04, 0.13, 0.26, 0.42, 0.58, 0.7, 0.78, 0.85, 0.92, 0.975],
  macroTempoSkill: [0.08, 0.2, 0.36, 0.52, 0.67, 0.75, 0.81, 0.87, 0.93, 0.98],
  economyDiscipline: [0.14, 0.28, 0.46, 0.6, 0.73, 0.8, 0.85, 0.9, 0.95, 0.985],
  retreatCaution: [0.14, 0.28, 0.46, 0.6, 0.72, 0.78, 0.83, 0.88, 0.93, 0.97],
  pokeSpacingSkill: [0.05, 0.16, 0.32, 0.48, 0.64, 0.74, 0.81, 0.87, 0.93, 0.975],
  visionControlSkill: [0.04, 0.15, 0.3, 0.48, 0.66, 0.76, 0.83, 0.89, 0.94, 0.985],
  tpMacroSkill: [0, 0.04, 0.18, 0.36, 0.56, 0.7, 0.78, 0.85, 0.92, 0.975],
  objectiveSetupSkill: [0.05, 0.16, 0.3, 0.48, 0.66, 0.76, 0.83, 0.89, 0.94, 0.985],
  comboCancelSkill: [0, 0.06, 0.2, 0.38, 0.56, 0.68, 0.76, 0.84, 0.92, 0.975],
  adaptBuildSkill: [0.05, 0.16, 0.32, 0.5, 0.66, 0.76, 0.83, 0.89, 0.94, 0.98],
  mistakeRate: [0.48, 0.35, 0.24, 0.16, 0.11, 0.08, 0.06, 0.04, 0.02, 0],
};

/**
 * Must stay below the two tables, because `realmRecord` reads them as soon as this line runs. The
 * function itself may follow, since function declarations are hoisted. `Object.fromEntries` loses
 * the key type, hence the cast.
 */
export const BotRealmProfiles = Object.fromEntries(
  BotRealmIds.map((realm, column) => [realm, realmRecord(realm, column)]),
) as Readonly<Record<BotRealmId, BotDifficultyProfile>>;

/**
 * The order of the spreads matters, as later ones replace earlier ones. For dujie, column 7, the
 * base is "nightmare" with a reaction time of 125 ms, which the realm's column replaces with 170.
 * In the end only `id` remains from the tier.
 */
function realmRecord(rankRealm: BotRealmId, column: number): BotDifficultyProfile {
  const [tier, name, rankBandLabel] = REALMS[rankRealm];
  // The neutral bonus has to follow the tier: dacheng and xianzun are based on "doom" and would
  // otherwise keep its stat multiplier of 1.25. Callers that want the bonus for a realm add it to
  // a copy afterwards.
  return {
    ...BotTierProfiles[tier],
    ...readColumn(REALM_TUNING, column),
    ...NO_DOOM_BONUS,
    rankRealm,
    name,
    realmLabel: `${name}境`,
    rankBandLabel,
  };
}
