import type { SkillKey } from '#core/model/basics';

/** The skills that lessons measure, in the order shown in reports. */
export const METRIC_LABELS_ZH = {
  orb_walk: '有效走砍',
  skillshot_prediction: '预判命中',
  evasion: '有效规避',
  interrupt_rescue: '打断与救援',
  item_build: '出装判断',
  map_support: '读图与支援',
} as const;

export type LessonMetric = keyof typeof METRIC_LABELS_ZH;

export interface StageStart {
  readonly level: number;
  readonly gold: number;
  readonly recommendedFirstSkill?: SkillKey;
}

/** A stage with a lesson trains one skill. Its enemies come in small groups. */
export interface StageLesson {
  /** Id of the stage. */
  readonly lessonId: string;
  readonly coreSituationZh: string;
  readonly primaryMetric: LessonMetric;
  readonly secondaryMetric?: LessonMetric;
  /** With fewer opportunities, there is no score. */
  readonly minPrimaryOpportunities: number;
  readonly thresholds: {
    /** Required successes of the primary metric. */
    readonly twoStarPrimaryCount: number;
    /** Required dodges after the first wave. */
    readonly threeStarExamCount: number;
    /** Minimum health of the cauldron at the end. */
    readonly threeStarGuardMinHpPct?: number;
  };
  readonly startTemplate?: StageStart;
}

/** The first stage follows a script: its waves, attacks and final test are fixed. */
export const FIRST_STAGE_ID = 'c1_s1';

const USUAL = { minPrimaryOpportunities: 3, thresholds: { twoStarPrimaryCount: 3, threeStarExamCount: 2 } };

/** The cauldron only survives small groups of enemies, so every escort stage has a lesson. */
const ESCORT: Omit<StageLesson, 'lessonId'> = {
  ...USUAL,
  coreSituationZh: '先斩砸鼎的妖兽：出手，侧移，再出手',
  primaryMetric: 'orb_walk',
  secondaryMetric: 'evasion',
  thresholds: { ...USUAL.thresholds, threeStarGuardMinHpPct: 0.6 },
};

const ESCORT_STAGES = ['c2_s2', 'c3_s5', 'c5_s2', 'c6_s4'];

/** A pillar holds most of a pack off. */
const PACK: Omit<StageLesson, 'lessonId'> = {
  ...USUAL,
  coreSituationZh: '血少就绕着石柱走：妖兽追不上，箭也射不穿，趁隙出手',
  primaryMetric: 'orb_walk',
  secondaryMetric: 'evasion',
  thresholds: { ...USUAL.thresholds, twoStarPrimaryCount: 8 },
};

/** Including those of elites. */
const BOSS_STAGES = /s[36]$|c6_s5/;
const BOSS: Omit<StageLesson, 'lessonId'> = {
  ...USUAL,
  coreSituationZh: '把石柱留在身前：躲开预警，引首领撞柱，趁它破防出手',
  primaryMetric: 'evasion',
  secondaryMetric: 'orb_walk',
};

const stageLessons: readonly StageLesson[] = [
  {
    ...USUAL,
    lessonId: FIRST_STAGE_ID,
    coreSituationZh: '普攻出手后立即侧移，躲开妖狼冲扑再反击',
    primaryMetric: 'orb_walk',
    secondaryMetric: 'evasion',
    startTemplate: { level: 1, gold: 450 },
  },
  {
    ...USUAL,
    lessonId: 'c1_s2',
    coreSituationZh: '边打边撤，先解决后排弓妖',
    primaryMetric: 'orb_walk',
    secondaryMetric: 'skillshot_prediction',
  },
  {
    ...USUAL,
    lessonId: 'c1_s3',
    coreSituationZh: '预警亮起就撤向侧面，把魔王的冲锋引向石柱',
    primaryMetric: 'evasion',
    secondaryMetric: 'interrupt_rescue',
  },
  {
    ...USUAL,
    lessonId: 'c1_s4',
    coreSituationZh: '围攻之中先保命：侧移躲扇斩，用位移或护盾化解重锤',
    primaryMetric: 'evasion',
    secondaryMetric: 'orb_walk',
  },
  {
    ...USUAL,
    lessonId: 'c1_s5',
    coreSituationZh: '边打边撤，每次普攻之后都换个位置',
    primaryMetric: 'orb_walk',
    secondaryMetric: 'evasion',
  },
  {
    ...USUAL,
    lessonId: 'c1_s6',
    coreSituationZh: '背靠石柱引巨灵神冲锋，趁它撞柱破防全力输出',
    primaryMetric: 'interrupt_rescue',
    secondaryMetric: 'evasion',
    startTemplate: { level: 7, gold: 5200 },
  },
  ...[2, 3, 4, 5, 6].flatMap((chapter) =>
    [1, 2, 3, 4, 5, 6].map((index) => {
      const lessonId = `c${chapter}_s${index}`;
      if (ESCORT_STAGES.includes(lessonId)) return { ...ESCORT, lessonId };
      return { ...(BOSS_STAGES.test(lessonId) ? BOSS : PACK), lessonId };
    }),
  ),
];

export function getStageLesson(stageId: string): StageLesson | undefined {
  return stageLessons.find(({ lessonId }) => lessonId === stageId);
}
