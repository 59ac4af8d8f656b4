import {
  BOSS_STAGES,
  ESCORT_STAGES,
  getStageLesson,
  type StageStart,
} from '#adventure/stage/catalog/stage-lessons';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { clamp } from '#core/kernel/geometry';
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
  [2, { level: 5, bossLevel: 7, gold: [900, 1500, 3000, 1700, 2600, 6000] }],
  [3, { level: 6, bossLevel: 8, gold: [2300, 2600, 4900, 3000, 8000, 8400] }],
  [4, { level: 8, bossLevel: 10, gold: [3200, 3900, 6300, 4400, 5500, 9500] }],
  [5, { level: 10, bossLevel: 13, gold: [3700, 10_000, 7200, 4800, 6000, 9900] }],
  [6, { level: 12, bossLevel: 16, gold: [5200, 5800, 8500, 12_500, 9900, 9900] }],
]);
const LAST_STAGE = 6;

/**
 * Heroes are made for teams, and some of them fare much better alone against a pack than others. Both are
 * factors.
 */
const HERO_MEANS: ReadonlyMap<string, { gold: number; level?: number }> = new Map([
  ['pk_jianxian', { gold: 0.3, level: 0.5 }],
  ['vagner', { gold: 1.35 }],
  ['lyra', { gold: 1.5, level: 1.25 }],
  ['libai', { gold: 0.85 }],
  ['agis', { gold: 1.2 }],
  ['orik', { gold: 0.9 }],
  ['vespera', { gold: 2, level: 1.25 }],
  ['kazim', { gold: 0.9 }],
  ['wukong_jade', { gold: 1.45 }],
  ['lan_zephyr', { gold: 0.8 }],
]);
/** Enough for a first item, and for all that fit into six slots. */
const GOLD = { least: 500, most: 17_500 };

function startByChapter(stageId: string, heroId = ''): StageStart | undefined {
  const [, chapter, stage] = /^c([2-6])_s([1-6])$/.exec(stageId)?.map(Number) ?? [];
  const start = CAMPAIGN_STARTS.get(chapter ?? 0);
  if (!start || !stage) return undefined;
  const isLast = stage === LAST_STAGE;
  const { gold, level = 1 } = HERO_MEANS.get(heroId) ?? { gold: 1 };
  return {
    level: Math.min(HERO_LEVEL_CAP, Math.ceil((isLast ? start.bossLevel : start.level) * level)),
    gold: clamp(
      Math.round(start.gold[stage - 1]! * Math.max(leastShare(stageId), gold)),
      GOLD.least,
      GOLD.most,
    ),
  };
}

/** Being good against packs helps little against a single strong enemy, or if the pack attacks a cauldron. */
function leastShare(stageId: string): number {
  if (stageId.endsWith(`s${LAST_STAGE}`) || ESCORT_STAGES.includes(stageId)) return 1;
  return BOSS_STAGES.test(stageId) ? 0.85 : 0;
}

function startByFloor(stageId: string): StageStart {
  const floor = Number(/^tower_f(\d+)$/.exec(stageId)?.[1] ?? 0);
  if (floor >= 15) return { level: 18, gold: 8000 };
  if (floor >= 10) return { level: 16, gold: 5200 };
  if (floor >= 5 || stageId.startsWith('daily_')) return { level: 11, gold: 3200 };
  return { level: 6, gold: 1500 };
}
