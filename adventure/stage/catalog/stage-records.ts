export type StageKind = 'campaign' | 'tower' | 'daily' | 'hero_trial';

export type ArenaTheme = 'jade' | 'flame' | 'celestial';

/**
 * Every stage is won by defeating all waves. When the time is over, "survive" stages are won and all others
 * lost.
 */
export type StageObjective = 'clear_waves' | 'defeat_boss' | 'escort' | 'survive';

export type StageEnemyKind = 'imp' | 'archer' | 'guardian' | 'elite' | 'boss';

/** A campaign stage, a tower floor, the daily stage or a hero's trial. */
export interface StageDefinition {
  readonly id: string;
  /** 0 for trials. In the tower, ten floors count as a chapter. */
  readonly chapter: number;
  /** Position in the chapter or list, starting at 1, or the floor of the tower. */
  readonly index: number;
  readonly titleZh: string;
  readonly titleEn: string;
  readonly chapterTitleZh: string;
  readonly chapterTitleEn: string;
  readonly descZh: string;
  readonly descEn: string;
  readonly arenaTheme: ArenaTheme;
  readonly staminaCost: number;
  readonly recommendedPower: number;
  readonly objective: StageObjective;
  readonly timeLimitSec: number;
  readonly threeStarTimeSec: number;
  readonly arenaRadius: number;
  readonly themeColor: string;
  readonly rewardSpiritStones: number;
  readonly firstClearBonusStones: number;
  readonly rewardExp: number;
  /** Also set for elite stages. */
  readonly isBossStage: boolean;
  readonly isHeroTrial?: boolean;
  readonly requiredHeroId?: string;
  readonly waves: readonly StageWave[];
}

export interface StageWave {
  /** Time since the start of the run. The wave starts earlier if all enemies are defeated. */
  readonly delaySec: number;
  readonly enemies: readonly StageEnemySpec[];
}

/** A group of equal enemies. Units are metres and seconds. */
export interface StageEnemySpec {
  readonly kind: StageEnemyKind;
  readonly name: string;
  readonly nameEn?: string;
  readonly modelId: string;
  readonly modelScale: number;
  readonly count: number;
  readonly hp: number;
  readonly ad: number;
  readonly speed: number;
  readonly range: number;
  readonly radius: number;
  readonly color: string;
  readonly isBoss?: boolean;
}

/** Values that are the same in every stage. Size and colour of bosses depend on the stage. */
export const ENEMY_KINDS = {
  imp: { kind: 'imp', range: 2.5, radius: 0.95, color: '#fb7185' },
  archer: { kind: 'archer', range: 9, radius: 0.9, color: '#c084fc' },
  guardian: { kind: 'guardian', range: 2.8, radius: 1.15, color: '#f59e0b' },
  elite: { kind: 'elite', count: 1, range: 3.4, radius: 1.25, color: '#ef4444' },
  boss: { kind: 'boss', count: 1, isBoss: true },
} as const satisfies Record<StageEnemyKind, Partial<StageEnemySpec>>;

const ARENA_THEMES: readonly ArenaTheme[] = ['jade', 'flame', 'celestial'];

/** The themes alternate. */
export function arenaThemeAt(position: number): ArenaTheme {
  return ARENA_THEMES[position % ARENA_THEMES.length]!;
}

export function stageArenaAssetId(theme: string): string {
  if (theme === 'flame') return 'stage_arena_flame';
  return theme === 'celestial' ? 'stage_arena_celestial' : 'stage_arena_jade';
}
