import { getStageLesson, type StageStart } from '#adventure/stage/catalog/stage-lessons';
import type { SkillKey } from '#core/model/basics';

export interface StageStartTemplate extends StageStart {
  /**
   * The hero's initial skills in the order of learning. The player chooses how to use further skill points.
   */
  readonly skillPlan: readonly SkillKey[];
}

/** The level, skills and gold with which a stage is started, independent of the player's own heroes. */
export function resolveStageStartTemplate(stageId: string, heroId?: string): StageStartTemplate {
  const start =
    getStageLesson(stageId)?.startTemplate ?? startByChapter(stageId, heroId) ?? startByFloor(stageId);
  const plan = new Set<SkillKey>([start.recommendedFirstSkill ?? 'Q']);
  if (start.level >= 3) plan.add('Q').add('W').add('E');
  if (start.level >= 6) plan.add('R');
  return { ...start, skillPlan: [...plan] };
}

interface CampaignStart {
  level: number;
  /** For the last stage of the chapter. */
  bossLevel: number;
  /** One entry for each stage. */
  gold: readonly number[];
}

/**
 * The first chapter starts like a low tower floor. From the second, the gold is enough for whoever uses the
 * pillars and dodges, but not for standing still; `tools/stages.ts` plays both.
 */
const CAMPAIGN_STARTS: ReadonlyMap<number, CampaignStart> = new Map([
  [2, { level: 5, bossLevel: 7, gold: [1400, 850, 3500, 2700, 3700, 6900] }],
  [3, { level: 6, bossLevel: 8, gold: [4000, 4200, 6300, 5200, 6300, 10_200] }],
  [4, { level: 8, bossLevel: 10, gold: [5300, 6000, 8900, 6800, 8500, 12_000] }],
  [5, { level: 10, bossLevel: 13, gold: [7000, 7000, 10_200, 7900, 9400, 12_000] }],
  [6, { level: 12, bossLevel: 16, gold: [9200, 9600, 12_700, 9600, 12_000, 12_000] }],
]);
const LAST_STAGE = 6;

/**
 * All heroes start at the same level, and most with the same gold. Only who fights alone much better or worse than
 * the others gets less or more.
 */
const GOLD_SHARES: ReadonlyMap<string, number> = new Map([
  ['pk_jianxian', 0.9],
  ['lan_zephyr', 0.9],
  ['aeria_frost_archer', 0.9],
  ['agis', 1.35],
  ['wukong_jade', 1.35],
  ['lyra', 1.75],
  ['vagner', 1.2],
  ['vespera', 2.6],
]);
/** Enough for all that fits into six slots. */
const MOST_GOLD = 17_500;

function startByChapter(stageId: string, heroId = ''): StageStart | undefined {
  const [, chapter, stage] = /^c([2-6])_s([1-6])$/.exec(stageId)?.map(Number) ?? [];
  const start = CAMPAIGN_STARTS.get(chapter ?? 0);
  if (!start || !stage) return undefined;
  const isLast = stage === LAST_STAGE;
  return {
    level: isLast ? start.bossLevel : start.level,
    gold: Math.min(MOST_GOLD, Math.round(start.gold[stage - 1]! * (GOLD_SHARES.get(heroId) ?? 1))),
  };
}

function startByFloor(stageId: string): StageStart {
  const floor = Number(/^tower_f(\d+)$/.exec(stageId)?.[1] ?? 0);
  if (floor >= 15) return { level: 18, gold: 8000 };
  if (floor >= 10) return { level: 16, gold: 5200 };
  if (floor >= 5 || stageId.startsWith('daily_')) return { level: 11, gold: 3200 };
  return { level: 6, gold: 1500 };
}
