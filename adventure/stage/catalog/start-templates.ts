import { getStageLesson, type StageStart } from '#adventure/stage/catalog/stage-lessons';
import type { SkillKey } from '#core/model/basics';

export interface StageStartTemplate extends StageStart {
  /**
   * The hero's initial skills in the order of learning. The player chooses how to use further skill points.
   */
  readonly skillPlan: readonly SkillKey[];
}

/** The level, skills and gold with which a stage is started, independent of the player's own heroes. */
export function resolveStageStartTemplate(stageId: string): StageStartTemplate {
  const start = getStageLesson(stageId)?.startTemplate ?? startByChapter(stageId) ?? startByFloor(stageId);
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
 * The first chapter starts like a low tower floor. From the second, the gold is enough for every hero who uses the
 * pillars and dodges; `tools/stages.ts` plays them all. Escorts need most of it, because the cauldron can't dodge.
 */
const CAMPAIGN_STARTS: ReadonlyMap<number, CampaignStart> = new Map([
  [2, { level: 6, bossLevel: 8, gold: [1000, 2200, 5000, 2800, 5500, 8000] }],
  [3, { level: 9, bossLevel: 11, gold: [2300, 2600, 6200, 3200, 12_500, 9000] }],
  [4, { level: 11, bossLevel: 13, gold: [2800, 5400, 8500, 5400, 8000, 12_500] }],
  [5, { level: 13, bossLevel: 15, gold: [3600, 13_700, 9000, 5400, 6500, 16_500] }],
  [6, { level: 15, bossLevel: 18, gold: [5400, 6700, 12_600, 16_500, 16_500, 16_500] }],
]);
const LAST_STAGE = 6;

function startByChapter(stageId: string): StageStart | undefined {
  const [, chapter, stage] = /^c([2-6])_s([1-6])$/.exec(stageId)?.map(Number) ?? [];
  const start = CAMPAIGN_STARTS.get(chapter ?? 0);
  if (!start || !stage) return undefined;
  const isLast = stage === LAST_STAGE;
  return {
    level: isLast ? start.bossLevel : start.level,
    gold: start.gold[stage - 1]!,
  };
}

function startByFloor(stageId: string): StageStart {
  const floor = Number(/^tower_f(\d+)$/.exec(stageId)?.[1] ?? 0);
  if (floor >= 15) return { level: 18, gold: 8000 };
  if (floor >= 10) return { level: 16, gold: 5200 };
  if (floor >= 5 || stageId.startsWith('daily_')) return { level: 11, gold: 3200 };
  return { level: 6, gold: 1500 };
}
