import { FIRST_STAGE_ID, getStageLesson, type LessonMetric } from '#adventure/stage/catalog/stage-lessons';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageRun } from '#adventure/stage/run/stage-run';

/** A condition for a star. `isMet` checks it, and `star-goals` has its text. */
export interface StarGoal {
  /** A skill to practise, or another condition. */
  readonly kind: LessonMetric | 'health' | 'flawless' | 'guard' | 'time' | 'swift' | 'exam' | 'counter';
  /** A number of successes, a share of health, or seconds. */
  readonly needed: number;
}

const STAR_HEALTH = 0.5;
const HALE = 0.65;
/** With at least this score, a lesson gives all stars. */
export const LESSON_SCORE = 80;

/** Returns 1 to 3 stars for a victory. */
export function countStars(run: StageRun, report: LessonReport): number {
  const missed = starGoals(run, report).findIndex(
    (goals) => !goals.every((goal) => isMet(goal, run, report)),
  );
  return missed < 0 ? 3 : 1 + missed;
}

/** The conditions for the second and third star. The first one is given for winning. */
export function starGoals(
  { stage, isFirstLesson = stage.id === FIRST_STAGE_ID }: { stage: StageDefinition; isFirstLesson?: boolean },
  /** Of a victory. */
  report?: LessonReport,
): readonly [two: readonly StarGoal[], three: readonly StarGoal[]] {
  const lesson = getStageLesson(stage.id);
  const inTime = stage.threeStarTimeSec;
  if (!lesson) return [[{ kind: 'health', needed: STAR_HEALTH }], [{ kind: 'time', needed: inTime }]];

  const { twoStarPrimaryCount, threeStarExamCount, threeStarGuardMinHpPct } = lesson.thresholds;
  const practice = { kind: lesson.primaryMetric, needed: twoStarPrimaryCount };
  if (isFirstLesson) return [[practice], [{ kind: 'counter', needed: threeStarExamCount }]];
  const guard = threeStarGuardMinHpPct ? [{ kind: 'guard', needed: threeStarGuardMinHpPct } as const] : [];
  const chances = report?.metrics[lesson.primaryMetric].validCount ?? twoStarPrimaryCount;
  if (chances >= twoStarPrimaryCount)
    return [[practice], [{ kind: 'exam', needed: threeStarExamCount }, ...guard]];
  // Enemies who die early leave too little to practise. Then, health and time count.
  return [
    [{ kind: chances > 0 ? 'flawless' : 'health', needed: STAR_HEALTH }],
    [{ kind: chances > 0 ? 'swift' : 'time', needed: inTime }, ...guard],
  ];
}

function isMet({ kind, needed }: StarGoal, run: StageRun, report: LessonReport): boolean {
  const { successCount, validCount } = report.metrics[report.primaryMetric];
  const health = healthShare(run.player);
  switch (kind) {
    case 'health':
      return health >= needed;
    case 'flawless':
      return successCount === validCount && health >= needed;
    case 'guard':
      return isGuarded(run);
    case 'time':
      return run.timeSec <= needed;
    case 'swift':
      return hasExcelled(run, report) || (health >= HALE && run.timeSec <= needed);
    case 'exam':
      return hasExcelled(run, report);
    case 'counter':
      return run.examCountered;
    default:
      return successCount >= needed;
  }
}

function hasExcelled({ lesson, examEvasionSuccess }: StageRun, { diagnosticScore }: LessonReport): boolean {
  return (
    examEvasionSuccess >= lesson!.thresholds.threeStarExamCount || (diagnosticScore ?? 0) >= LESSON_SCORE
  );
}

/** Whether the cauldron is sound enough for all stars. */
export function isGuarded({ cauldron, lesson }: StageRun): boolean {
  return !cauldron || healthShare(cauldron) >= (lesson?.thresholds.threeStarGuardMinHpPct ?? 0);
}

export function healthShare({ hp, maxHp }: { hp: number; maxHp: number }): number {
  return hp / Math.max(1, maxHp);
}
