/* Ranks of the open world. In each table, the first row whose condition is met applies. */

export type StyleRank = 'D' | 'C' | 'B' | 'A' | 'S' | 'SS' | 'SSS';

export interface StyleRankInfo {
  rank: StyleRank;
  labelZh: string;
  labelEn: string;
  color: string;
  lootBonusPct: number;
}

export interface HeroMasteryTier {
  tierZh: string;
  tierEn: string;
  color: string;
  level: number;
}

export interface RealmTitle {
  zh: string;
  en: string;
}

/**
 * Rows must run from the highest threshold to the lowest. With a low row first, the search would
 * stop there and the higher ranks could not be reached.
 */
type Ladder<Row> = readonly (readonly [from: number, row: Readonly<Row>])[];

const STYLE_RANKS: Ladder<StyleRankInfo> = [
  [1150, { rank: 'SSS', labelZh: '绝世无双', labelEn: 'Peerless', color: '#f43f5e', lootBonusPct: 50 }],
  [820, { rank: 'SS', labelZh: '登峰造极', labelEn: 'Masterful', color: '#e879f9', lootBonusPct: 35 }],
  [540, { rank: 'S', labelZh: '出神入化', labelEn: 'Sublime', color: '#fbbf24', lootBonusPct: 25 }],
  [320, { rank: 'A', labelZh: '行云流水', labelEn: 'Flowing', color: '#38bdf8', lootBonusPct: 18 }],
  [170, { rank: 'B', labelZh: '游刃有余', labelEn: 'Smooth', color: '#34d399', lootBonusPct: 10 }],
  [65, { rank: 'C', labelZh: '渐入佳境', labelEn: 'Getting there', color: '#a3e635', lootBonusPct: 5 }],
  [0, { rank: 'D', labelZh: '初试锋芒', labelEn: 'Warming up', color: '#94a3b8', lootBonusPct: 0 }],
];

const MASTERY_TIERS: Ladder<HeroMasteryTier> = [
  [1200, { tierZh: '无双宗师', tierEn: 'Peerless', color: '#f43f5e', level: 4 }],
  [550, { tierZh: '登峰造极', tierEn: 'Master', color: '#fbbf24', level: 3 }],
  [200, { tierZh: '炉火纯青', tierEn: 'Adept', color: '#a78bfa', level: 2 }],
  [40, { tierZh: '融会贯通', tierEn: 'Skilled', color: '#38bdf8', level: 1 }],
  [0, { tierZh: '初窥门径', tierEn: 'Initiate', color: '#94a3b8', level: 0 }],
];

/**
 * Starts at 1, not 0, so a level below 1 matches no row and gets the last title through the
 * fallback in climb. Level 12 misses 18 and 16, then meets 11: Nascent Soul.
 */
const REALM_TITLES: Ladder<RealmTitle> = [
  [18, { zh: '大乘圆满', en: 'Grand Ascension' }],
  [16, { zh: '渡劫期', en: 'Tribulation' }],
  [11, { zh: '元婴期', en: 'Nascent Soul' }],
  [6, { zh: '金丹期', en: 'Golden Core' }],
  [1, { zh: '云游初境', en: 'Cloud Wanderer' }],
];

export const styleRankOrder: Readonly<Record<StyleRank, number>> = {
  D: 0,
  C: 1,
  B: 2,
  A: 3,
  S: 4,
  SS: 5,
  SSS: 6,
};

/**
 * Object.hasOwn ignores inherited keys, so 'constructor' is refused.
 */
export function isStyleRank(value: unknown): value is StyleRank {
  return typeof value === 'string' && Object.hasOwn(styleRankOrder, value);
}

/**
 * Compares by position, as the letters themselves would sort 'D' after 'A'. Without an earlier
 * rank b wins, and on a tie either result is the same.
 */
export function betterStyleRank(a: StyleRank | undefined, b: StyleRank): StyleRank {
  return a !== undefined && styleRankOrder[a] >= styleRankOrder[b] ? a : b;
}

export function getStyleRank(points: number): Readonly<StyleRankInfo> {
  return climb(STYLE_RANKS, points);
}

export function getHeroMasteryTier(points: number): Readonly<HeroMasteryTier> {
  return climb(MASTERY_TIERS, points);
}

export function getRealmTitle(level: number): Readonly<RealmTitle> {
  return climb(REALM_TITLES, level);
}

/**
 * Thresholds are inclusive. For 600 style points, 1150 and 820 fail and 540 matches, giving S with
 * a bonus of 25. A negative value or NaN matches nothing and falls back to the lowest row. The
 * assertion holds as long as no ladder is empty.
 */
function climb<Row>(ladder: Ladder<Row>, value: number): Readonly<Row> {
  return (ladder.find(([from]) => value >= from) ?? ladder.at(-1)!)[1];
}
