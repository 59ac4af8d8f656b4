export interface IntimacyLevel {
  readonly level: number;
  readonly minPoints: number;
  readonly nameZh: string;
  readonly nameEn: string;
  /** Description of what the level unlocks. */
  readonly perkZh: string;
  readonly color: string;
  /** Extra gold from online matches on the same team, in percent of what the match pays. */
  readonly teamGoldPct: number;
}

export interface IntimacyStanding extends IntimacyLevel {
  readonly points: number;
  /** Null for the last level. */
  readonly nextMinPoints: number | null;
  /** Progress to the next level, from 0 to 100. */
  readonly progressPct: number;
}

/** From this level on, both friends have the frame "frame_bond". */
export const BOND_FRAME_LEVEL = 5;

export const INTIMACY_LEVELS: readonly IntimacyLevel[] = [
  {
    level: 1,
    minPoints: 0,
    nameZh: '初识仙缘',
    nameEn: 'First Fate',
    perkZh: '可互赠每日灵露与同队作战',
    teamGoldPct: 0,
    color: '#94a3b8',
  },
  {
    level: 2,
    minPoints: 100,
    nameZh: '志同道合',
    nameEn: 'Kindred Spirits',
    perkZh: '解锁缔结亲密关系（仙侣/金兰/红颜/师徒/同门）',
    teamGoldPct: 0,
    color: '#38bdf8',
  },
  {
    level: 3,
    minPoints: 300,
    nameZh: '生死之交',
    nameEn: 'Sworn Bond',
    perkZh: '解锁开黑 +5% 灵石加成',
    teamGoldPct: 5,
    color: '#34d399',
  },
  {
    level: 4,
    minPoints: 600,
    nameZh: '灵犀相通',
    nameEn: 'Soul Resonance',
    perkZh: '开黑 +5% 灵石加成',
    teamGoldPct: 5,
    color: '#c084fc',
  },
  {
    level: 5,
    minPoints: 1200,
    nameZh: '三生羁绊',
    nameEn: 'Eternal Vow',
    perkZh: '解锁鎏金仙缘名片边框与开黑 +10% 灵石加成',
    teamGoldPct: 10,
    color: '#fbbf24',
  },
  {
    level: 6,
    minPoints: 2000,
    nameZh: '问道同心',
    nameEn: 'Celestial Harmony',
    perkZh: '开黑 +10% 灵石加成',
    teamGoldPct: 10,
    color: '#f472b6',
  },
];

/** The level for a number of points. Invalid and negative numbers count as 0. */
export function intimacyLevelFor(rawPoints?: number | null): IntimacyStanding {
  const points = Math.max(0, Math.floor(Number(rawPoints) || 0));
  const index = INTIMACY_LEVELS.findLastIndex(({ minPoints }) => minPoints <= points);
  const level = INTIMACY_LEVELS[index]!;
  const next = INTIMACY_LEVELS[index + 1];
  if (!next) return { ...level, points, nextMinPoints: null, progressPct: 100 };
  const progressPct = Math.round((100 * (points - level.minPoints)) / (next.minPoints - level.minPoints));
  return { ...level, points, nextMinPoints: next.minPoints, progressPct };
}
