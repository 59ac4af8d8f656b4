/*
 * Judges a combo segment from the casts and hits that `StageRun` has recorded. Each cast of the
 * opening slot is extended to an attempt, which the lesson's own check grades; the swordsman's
 * drill can then still turn a pass into a fault. Nothing is stored here, so the verdict is worked
 * out anew from the run's current state on each call.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import {
  type ComboSegment,
  checkComboSegment,
  failedAt,
  type TrialSegmentResult,
} from '#adventure/stage/catalog/combo-lessons';
import type { StageEnemy, TrialCast } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';

/**
 * Counted from the opening cast, not from the previous one: 6 s at 30 ticks per second. A cast
 * exactly 180 ticks later still belongs to the attempt.
 */
const ATTEMPT_TICKS = 180;

/**
 * The swordsman's drill has additional conditions: to follow a moving target, and to kill one and then move
 * away.
 */
const SWORDSMAN = {
  heroId: 'pk_jianxian',
  chase: { segment: 1, spinHits: 2, notBeforeTick: 25 },
  execution: { segment: 2, causeId: 'pk_jianxian_r', retreatM: 2 },
};

/**
 * Returns the first successful attempt, otherwise the mistake in the last one. Each cast of the first step
 * starts an attempt.
 */
export function judgeTrialSegment(run: StageRun, segmentIndex: number): TrialSegmentResult | undefined {
  const segment = run.comboLesson?.segments[segmentIndex];
  if (!segment) return undefined;
  // Waves count from 1, so segment 0 takes the casts made during wave 1. Other runs have no wave
  // per segment, and all their casts are considered.
  const casts = run.nativeDrill
    ? run.trialCasts.filter(({ wave }) => wave === segmentIndex + 1)
    : run.trialCasts;
  // Without any opening cast, the verdict on an empty attempt is returned.
  let answer = checkComboSegment(segment, []);
  for (const [index, cast] of casts.entries()) {
    if (cast.slot !== segment.steps[0]?.slot) continue;
    const attempt = gatherAttempt(segment, casts, index);
    answer = checkComboSegment(segment, attempt);
    // A fault replaces the pass, so the loop goes on and a later attempt can still succeed.
    if (answer.passed && isSwordsmanDrill(run))
      answer = findSwordsmanFault(run, segmentIndex, attempt) ?? answer;
    if (answer.passed) break;
  }
  return answer;
}

/** Whether the killing hit fulfils the condition of the last segment. */
export function isDrillExecution(run: StageRun, causeId: string, victim: StageEnemy): boolean {
  const { execution } = SWORDSMAN;
  if (!isSwordsmanDrill(run) || run.spawnedWaves !== execution.segment + 1) return false;
  // The victim must be the enemy spawned last; dead enemies stay in the list, so its place does
  // not shift.
  return causeId === execution.causeId && victim === run.enemies.at(-1);
}

function gatherAttempt({ steps }: ComboSegment, casts: readonly TrialCast[], start: number): TrialCast[] {
  const opening = casts[start]!;
  const attempt = [opening];
  for (let index = start + 1; index < casts.length && attempt.length < steps.length; index++) {
    const cast = casts[index]!;
    // With steps Q, E and casts Q, Q, E, the first attempt ends as Q alone and the second becomes
    // Q, E. Casts of other slots in between are skipped without ending the attempt.
    const beginsAnew = cast.slot === opening.slot && attempt.length === 1;
    if (beginsAnew || cast.tick - opening.tick > ATTEMPT_TICKS) break;
    if (cast.slot === steps[attempt.length]!.slot) attempt.push(cast);
  }
  return attempt;
}

function isSwordsmanDrill(run: StageRun): boolean {
  return run.nativeDrill && run.player.heroId === SWORDSMAN.heroId;
}

function findSwordsmanFault(
  { player, executionPos }: StageRun,
  segmentIndex: number,
  [opening, spin]: readonly TrialCast[],
): TrialSegmentResult | undefined {
  const { chase, execution } = SWORDSMAN;
  if (segmentIndex === chase.segment) {
    // `hitIds` gets one entry per hit, so two hits on the same target suffice.
    const hasFollowed = spin!.hitIds.length >= chase.spinHits && opening!.waveTick >= chase.notBeforeTick;
    if (!hasFollowed) return failedAt(1, '换向后跟紧目标，保持旋风至少两次命中');
  }
  if (segmentIndex === execution.segment) {
    if (!executionPos) return failedAt(0, '选择残血目标，用 R 完成斩杀');
    // Uses the player's present position, so the same attempt passes once the player is at least 2
    // m away.
    if (groundDistance(player, executionPos) < execution.retreatM)
      return failedAt(0, '已完成终结，继续后撤两米');
  }
  return undefined;
}
