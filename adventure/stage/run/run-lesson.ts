import { groundDistance } from '#adventure/common/ground-geometry';
import type { LessonMetric } from '#adventure/stage/catalog/stage-lessons';
import type { OpportunityResolution, OpportunitySpec } from '#adventure/stage/run/lesson-records';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { SkillKey } from '#core/model/basics';

/* Functions for recording a run's lesson, shared by both kinds of hero. */

export type Verdict = Omit<OpportunityResolution, 'endTick'>;

type Chance = Omit<OpportunitySpec, 'phase' | 'metric' | 'participantId' | 'startTick'> & {
  startTick?: number;
};

export const SUCCESS: Verdict = { outcome: 'success' };

const ORB_WALK_STEP = 0.35;
const ESCAPES_BEFORE_COUNTER = 2;

export function failure(failReason: string, failDetailZh: string): Verdict {
  return { outcome: 'fail', failReason, failDetailZh };
}

/** Returns the id with which to record its result. */
export function openChance(run: StageRun, metric: LessonMetric, chance: Chance): string {
  const spec = {
    phase: `wave_${run.spawnedWaves}`,
    metric,
    participantId: 'player',
    startTick: run.tickCount,
  };
  return run.evaluator.openOpportunity({ ...spec, ...chance }).opportunityId;
}

export function settleChance(run: StageRun, opportunityId: string | undefined, verdict: Verdict): void {
  if (opportunityId) run.evaluator.resolveOpportunity(opportunityId, { ...verdict, endTick: run.tickCount });
}

/** Only records the cast if there is an enemy to aim at. */
export function openAimChance(
  run: StageRun,
  target: StageEnemy | null,
  { slot, criteria }: { slot: SkillKey; criteria: string },
): string | undefined {
  if (!target) return undefined;
  return openChance(run, 'skillshot_prediction', {
    targetId: target.id,
    allowedActions: [`cast_${slot}`],
    criteria,
  });
}

// ---------------------------------------------------------------- walking between attacks

export function beginOrbWalk(run: StageRun): void {
  run.lastAttackTick = run.tickCount;
  run.lastAttackPos = { x: run.player.x, z: run.player.z };
  run.awaitingOrbWalkMove = true;
}

export function hasLeftAttackPos({ player, lastAttackPos }: StageRun): boolean {
  return lastAttackPos !== null && groundDistance(player, lastAttackPos) >= ORB_WALK_STEP;
}

/** Evaluates the last attack if that has not been done yet. */
export function endOrbWalk(
  run: StageRun,
  verdict: Verdict,
  about: Pick<Chance, 'criteria' | 'targetId'>,
): void {
  if (!run.awaitingOrbWalkMove) return;
  run.awaitingOrbWalkMove = false;
  const chance = { ...about, allowedActions: ['attack', 'move'], startTick: run.lastAttackTick };
  settleChance(run, openChance(run, 'orb_walk', chance), verdict);
}

// ---------------------------------------------------------------- the exam

/** The first wave is for practice and does not count. */
export function isExamWave(run: StageRun): boolean {
  return run.spawnedWaves >= 2;
}

/** A hit soon after the second escape in a row passes the first stage's exam. */
export function noteCounterAttack(run: StageRun): void {
  if (run.counterAttackUntil >= run.tickCount && run.examEvasionSuccess >= ESCAPES_BEFORE_COUNTER) {
    run.examCountered = true;
  }
}
