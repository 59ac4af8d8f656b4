import {
  FIRST_STAGE_ID,
  getStageLesson,
  type LessonMetric,
  type StageLesson,
} from '#adventure/stage/catalog/stage-lessons';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import { healthShare, LESSON_SCORE, STAR_HEALTH } from '#adventure/stage/run/run-result';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import styles from './star-goals.module.css';

/** The texts for the second star of a lesson. They contain the required number. */
const SKILLS: Partial<Record<LessonMetric, (times: number) => string>> = {
  orb_walk: (n) => say(`普攻后立即侧移 ${n} 次`, `Step aside after ${n} attacks`),
  evasion: (n) => say(`躲开预警 ${n} 次`, `Dodge ${n} warnings`),
  interrupt_rescue: (n) =>
    say(`引首领撞柱 ${n} 次，或保有半数气血`, `Lure the boss into ${n} pillars, or keep 50% health`),
};

/** The conditions for the second and third star. The first one is given for winning. */
function starGoalsOf(
  { id, threeStarTimeSec }: StageDefinition,
  /** Of a victory. */
  report?: LessonReport,
): readonly [two: string, three: string] {
  const lesson = getStageLesson(id);
  const health = 100 * STAR_HEALTH;
  const inTime = say(`并在 ${threeStarTimeSec} 秒内通关`, `And win within ${threeStarTimeSec}s`);
  if (!lesson) return [say(`剩余气血不低于 ${health}%`, `Keep ${health}% health`), inTime];

  const { twoStarPrimaryCount, threeStarExamCount: escapes } = lesson.thresholds;
  const isFirst = id === FIRST_STAGE_ID;
  // Enemies who die early leave too little to practise. Then, health and time have counted.
  const practice = report?.metrics[lesson.primaryMetric];
  const hadFewChances = practice && practice.validCount < twoStarPrimaryCount && !isFirst;
  const exam = isFirst
    ? say(
        `第二波：连续走位躲开 ${escapes} 次冲扑，随即反击`,
        `Wave 2: sidestep ${escapes} lunges in a row, hit back`,
      )
    : say(
        `第二波起躲开 ${escapes} 次，或评分 ${LESSON_SCORE}`,
        `From wave 2, dodge ${escapes}, or score ${LESSON_SCORE}`,
      );
  const guard = guardGoalOf(lesson);
  const third = hadFewChances ? inTime : exam;
  return [
    hadFewChances
      ? say(`机会虽少，无一失误，气血 ${health}%`, `Few chances, no mistakes, ${health}% health`)
      : SKILLS[lesson.primaryMetric]!(twoStarPrimaryCount),
    guard ? `${third} · ${guard}` : third,
  ];
}

function guardGoalOf({ thresholds: { threeStarGuardMinHpPct: share } }: StageLesson): string | undefined {
  return share ? say(`仙鼎留有 ${100 * share}%`, `cauldron at ${100 * share}%`) : undefined;
}

/** The next star that can be reached in this run, and the progress towards it. */
export function nextStarGoal(run: StageRun): string {
  const { stage, lesson, evaluator, cauldron } = run;
  const [two, three] = starGoalsOf(stage);
  if (!lesson) return `★★ ${two}  ★★★ ${three}`;
  const { twoStarPrimaryCount, threeStarExamCount } = lesson.thresholds;
  // Once the exam is passed, later hits no longer count against it.
  const escapes = run.examCountered
    ? threeStarExamCount
    : Math.min(run.examEvasionSuccess, threeStarExamCount);
  const { success } = evaluator.countMetric(lesson.primaryMetric);
  if (success < twoStarPrimaryCount) return `★★ ${two} · ${success}/${twoStarPrimaryCount}`;
  if (cauldron && escapes === threeStarExamCount)
    return `★★★ ${guardGoalOf(lesson)} · ${say('现', 'now')} ${Math.floor(100 * healthShare(cauldron))}%`;
  return `★★★ ${three} · ${escapes}/${threeStarExamCount}`;
}

interface StarGoalsProps {
  stage: StageDefinition;
  /** Of a finished run. */
  won?: { stars: number; report: LessonReport };
}

export function StarGoals({ stage, won }: StarGoalsProps) {
  useI18n();
  return (
    <ul className={styles.goals}>
      {starGoalsOf(stage, won?.stars ? won.report : undefined).map((goal, index) => (
        <li key={goal} data-won={won !== undefined && won.stars >= index + 2}>
          <b>{'★'.repeat(index + 2)}</b> {goal}
        </li>
      ))}
    </ul>
  );
}
