/*
 * Holds the numbers of the five tiers and turns each table column into a shared profile when the
 * module loads. Callers get a tier through `tierProfileWithDoom`, which hands out the shared
 * object or, if the doom values must differ, a changed copy. The realm profiles are built from the
 * same parts: tier profile, column reader and neutral doom values.
 */
import type { BotDifficultyProfile, DoomField, TuningField } from '#core/bots/difficulty/difficulty-profile';

/** The five tiers, weakest first. */
export const BotTierIds = ['novice', 'normal', 'hard', 'nightmare', 'doom'] as const;
/**
 * The position in the list is also the column in the tuning table, so both must keep the same
 * order.
 */
export type BotTierId = (typeof BotTierIds)[number];

/**
 * Compares exactly and accepts any value; a realm id such as "zhuji" gives false.
 */
export function isBotTierId(value: unknown): value is BotTierId {
  return (BotTierIds as readonly unknown[]).includes(value);
}

/**
 * With this as the key type, a field without a row in the table is a compile error.
 */
type NumberField = TuningField | DoomField | 'situationalSlots';

/** One column for each tier. */
const TIER_TUNING: Readonly<Record<NumberField, readonly number[]>> = {
  decisionHz: [3.3, 5, 6.7, 8.6, 10],
  reactionMs: [600, 380, 250, 125, 55],
  aimLeadAccuracy: [0.18, 0.42, 0.66, 0.88, 0.99],
  aimAngleJitterDeg: [16, 9, 5, 1.6, 0.2],
  dodgeProb: [0.18, 0.48, 0.68, 0.85, 0.96],
  dodgeFlashProb: [0, 0.08, 0.28, 0.65, 0.92],
  dodgeLeadWindowMs: [140, 230, 325, 445, 550],
  comboBasicRate: [0.22, 0.48, 0.7, 0.9, 0.99],
  comboAdvancedRate: [0, 0.06, 0.28, 0.75, 0.97],
  lastHitRate: [0.32, 0.52, 0.72, 0.88, 0.97],
  lastHitCannonBonus: [0.05, 0.08, 0.1, 0.06, 0.03],
  tradeAwareness: [0.15, 0.38, 0.64, 0.86, 0.98],
  minionAggroWeight: [0.2, 0.5, 0.8, 1, 1],
  wardPerMinTarget: [0.1, 0.35, 0.65, 1, 1.32],
  controlWardBuyRate: [0, 0.16, 0.46, 0.82, 0.98],
  sweepWardAwareness: [0, 0.22, 0.52, 0.88, 1],
  roamResponseSec: [10, 6.5, 4, 1.7, 0.55],
  focusPriorityAlpha: [0.2, 0.45, 0.68, 0.9, 1],
  kiteCancelPct: [0, 0.25, 0.54, 0.84, 0.98],
  buildCompletionRate: [0.65, 0.85, 0.95, 1, 1],
  situationalSlots: [0, 2, 3, 4, 4],
  activeItemUseRate: [0, 0.25, 0.55, 0.86, 0.97],
  smiteErrorMs: [450, 260, 135, 45, 18],
  doomStatMult: [1, 1, 1, 1, 1.25],
  doomGrowthPerMin: [0, 0, 0, 0, 0.025],
  doomCdrBonus: [0, 0, 0, 0, 0.2],
  doomGoldXpMult: [1, 1, 1, 1, 1.35],
  waveControlSkill: [0.08, 0.32, 0.64, 0.88, 0.99],
  kitingSkill: [0.05, 0.3, 0.62, 0.87, 0.99],
  bushAmbushSkill: [0, 0.25, 0.5, 0.83, 0.97],
  antiFacecheckSkill: [0.05, 0.3, 0.62, 0.87, 0.99],
  gankSkill: [0.08, 0.3, 0.62, 0.88, 0.99],
  teamfightSkill: [0.12, 0.38, 0.65, 0.88, 0.99],
  diveSkill: [0.05, 0.25, 0.55, 0.85, 0.98],
  macroTempoSkill: [0.12, 0.36, 0.64, 0.88, 0.99],
  economyDiscipline: [0.18, 0.46, 0.7, 0.89, 0.99],
  retreatCaution: [0.18, 0.46, 0.7, 0.88, 0.97],
  pokeSpacingSkill: [0.08, 0.32, 0.6, 0.87, 0.98],
  visionControlSkill: [0.06, 0.3, 0.6, 0.88, 0.99],
  tpMacroSkill: [0.02, 0.18, 0.52, 0.84, 0.98],
  objectiveSetupSkill: [0.08, 0.3, 0.6, 0.88, 0.99],
  comboCancelSkill: [0.02, 0.2, 0.52, 0.84, 0.98],
  adaptBuildSkill: [0.08, 0.32, 0.62, 0.88, 0.98],
  mistakeRate: [0.44, 0.24, 0.11, 0.03, 0],
};

const LABELS = {
  novice: { name: '入门', realmLabel: '凡尘/炼气', rankBandLabel: '初阶练手级' },
  normal: { name: '普通', realmLabel: '筑基', rankBandLabel: '稳健对线级' },
  hard: { name: '困难', realmLabel: '金丹/元婴', rankBandLabel: '进阶运营级' },
  nightmare: { name: '噩梦', realmLabel: '化神/渡劫', rankBandLabel: '高段巅峰级' },
  doom: { name: '末日', realmLabel: '末日天劫', rankBandLabel: '天劫首领级' },
};

/**
 * Evaluated at once, so the table, labels and ids it reads must be declared above; the two
 * functions it needs are hoisted.
 */
export const BotTierProfiles: Readonly<Record<BotTierId, BotDifficultyProfile>> = {
  novice: tierProfile('novice'),
  normal: tierProfile('normal'),
  hard: tierProfile('hard'),
  nightmare: tierProfile('nightmare'),
  doom: tierProfile('doom'),
};

/**
 * For "hard" the column is 2, which gives a reaction time of 250 ms and 6.7 decisions per second.
 */
function tierProfile(id: BotTierId): BotDifficultyProfile {
  return { id, ...LABELS[id], ...readColumn(TIER_TUNING, BotTierIds.indexOf(id)) };
}

/** One column of a table in which each row is a field of the profile. */
export function readColumn<Field extends string>(
  table: Readonly<Record<Field, readonly number[]>>,
  column: number,
): Record<Field, number> {
  const entries = Object.entries<readonly number[]>(table);
  // A row shorter than `column` yields undefined, which the cast hides from the compiler.
  return Object.fromEntries(entries.map(([field, row]) => [field, row[column]])) as Record<Field, number>;
}

/** Bonuses for doom levels 3 and 9; other levels use those of the tier itself. */
const DOOM_BONUSES: ReadonlyMap<number, Partial<Record<DoomField, number>>> = new Map([
  [3, { doomStatMult: 1.45, doomCdrBonus: 0.3, doomGoldXpMult: 1.55 }],
  [9, { doomStatMult: 1.7, doomCdrBonus: 0.4, doomGoldXpMult: 1.8 }],
]);

/**
 * Neutral values: 1 for the multipliers and 0 for the added amounts. They have to be spread after
 * a tier's values to replace them.
 */
export const NO_DOOM_BONUS: Readonly<Record<DoomField, number>> = {
  doomStatMult: 1,
  doomGrowthPerMin: 0,
  doomCdrBonus: 0,
  doomGoldXpMult: 1,
};

/**
 * The result may be the shared profile, so callers must copy it before changing anything. The
 * bonus is on by default here, whereas `realmProfile` leaves it off unless asked.
 */
export function tierProfileWithDoom(id: BotTierId, doomLevel = 1, doomBuff = true): BotDifficultyProfile {
  const profile = BotTierProfiles[id];
  // The other tiers have neutral doom values in the table already, so level and switch make no
  // difference to them.
  if (id !== 'doom') return profile;
  // The doom column itself contains a bonus, so switching it off means overwriting those values.
  if (!doomBuff) return { ...profile, ...NO_DOOM_BONUS };
  const bonus = DOOM_BONUSES.get(doomLevel);
  // At level 9 the stat multiplier rises from 1.25 to 1.7, while growth stays at 0.025 because the
  // bonus does not mention it. Level 1 has no entry and keeps 1.25.
  return bonus ? { ...profile, ...bonus } : profile;
}
