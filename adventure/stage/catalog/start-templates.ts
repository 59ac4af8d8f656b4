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

const LEVELS_PER_CHAPTER = 3;
/**
 * Enough for six finished items: the difficulty of full waves depends on how the gold is spent, not on the
 * level.
 */
const CAMPAIGN_GOLD = 17_500;

/** Used from the second chapter. The first chapter starts like a low tower floor. */
function startByChapter(stageId: string): StageStart | undefined {
  const chapter = Number(/^c([2-6])_s[1-6]$/.exec(stageId)?.[1]);
  return chapter ? { level: LEVELS_PER_CHAPTER * chapter, gold: CAMPAIGN_GOLD } : undefined;
}

function startByFloor(stageId: string): StageStart {
  const floor = Number(/^tower_f(\d+)$/.exec(stageId)?.[1] ?? 0);
  if (floor >= 15) return { level: 18, gold: 8000 };
  if (floor >= 10) return { level: 16, gold: 5200 };
  if (floor >= 5 || stageId.startsWith('daily_')) return { level: 11, gold: 3200 };
  return { level: 6, gold: 1500 };
}
