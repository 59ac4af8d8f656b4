/*
 * Puts the conditions for the second and third star into words, as a list for a stage or as one
 * line of progress during a run. starGoals supplies the goals of both stars, TEXTS words a single
 * goal by its kind, and tellGoals joins the results. The texts are built at each call, so they
 * follow the language in use at that moment.
 */
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { healthShare, LESSON_SCORE, type StarGoal, starGoals } from '#adventure/stage/run/star-rules';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import styles from './star-goals.module.css';

const inTime = (seconds: number) => say(`并在 ${seconds} 秒内通关`, `And win within ${seconds}s`);

const TEXTS: Partial<Record<StarGoal['kind'], (needed: number) => string>> = {
  // A share is a fraction, so 0.5 reads as 50%. The other kinds take whole counts or seconds.
  health: (share) => say(`剩余气血不低于 ${100 * share}%`, `Keep ${100 * share}% health`),
  time: inTime,
  swift: inTime,
  orb_walk: (n) => say(`普攻后立即侧移 ${n} 次`, `Step aside after ${n} attacks`),
  evasion: (n) => say(`躲开预警 ${n} 次`, `Dodge ${n} warnings`),
  interrupt_rescue: (n) =>
    say(`引首领撞柱 ${n} 次，或保有半数气血`, `Lure the boss into ${n} pillars, or keep 50% health`),
  flawless: (share) =>
    say(`机会虽少，无一失误，气血 ${100 * share}%`, `Few chances, no mistakes, ${100 * share}% health`),
  counter: (n) =>
    say(`第二波：连续走位躲开 ${n} 次冲扑，随即反击`, `Wave 2: sidestep ${n} lunges in a row, hit back`),
  exam: (n) =>
    say(`第二波起躲开 ${n} 次，或评分 ${LESSON_SCORE}`, `From wave 2, dodge ${n}, or score ${LESSON_SCORE}`),
  guard: (share) => say(`仙鼎留有 ${100 * share}%`, `cauldron at ${100 * share}%`),
};

/**
 * TEXTS is partial, so the assertion relies on starGoals giving only kinds that have an entry
 * there. Any other kind would throw here.
 */
function tellGoals(goals: readonly StarGoal[]): string {
  return goals.map(({ kind, needed }) => TEXTS[kind]!(needed)).join(' · ');
}

/** The next star that can be reached in this run, and the progress towards it. */
export function nextStarGoal(run: StageRun): string {
  const { lesson, evaluator, cauldron } = run;
  const [two, three] = starGoals(run);
  if (!lesson) return `★★ ${tellGoals(two)}  ★★★ ${tellGoals(three)}`;
  const { twoStarPrimaryCount, threeStarExamCount } = lesson.thresholds;
  // Once the exam is passed, later hits no longer count against it.
  const escapes = run.examCountered
    ? threeStarExamCount
    : Math.min(run.examEvasionSuccess, threeStarExamCount);
  const { success } = evaluator.countMetric(lesson.primaryMetric);
  // The second star comes first: the third is not mentioned until the primary metric has reached
  // its count.
  if (success < twoStarPrimaryCount) return `★★ ${tellGoals(two)} · ${success}/${twoStarPrimaryCount}`;
  // With enough dodges, only the cauldron's health is still open. slice(1) drops the first goal,
  // which therefore has to be the one about dodging. Rounding down keeps the display from
  // promising too much: a share of 0.799 shows as 79%.
  if (cauldron && escapes === threeStarExamCount)
    return `★★★ ${tellGoals(three.slice(1))} · ${say('现', 'now')} ${Math.floor(100 * healthShare(cauldron))}%`;
  return `★★★ ${tellGoals(three)} · ${escapes}/${threeStarExamCount}`;
}

interface StarGoalsProps {
  stage: StageDefinition;
  /** Of a finished run. */
  won?: { stars: number; report: LessonReport };
}

export function StarGoals({ stage, won }: StarGoalsProps) {
  // tellGoals uses the plain say function, so this call is what ties the component to changes of
  // language.
  useI18n();
  // The first list of goals belongs to two stars, hence index + 2: a run won with 2 stars marks
  // the first item and not the second. With 0 stars the report is not passed on, and the goals are
  // those of the stage alone.
  return (
    <ul className={styles.goals}>
      {starGoals({ stage }, won?.stars ? won.report : undefined).map((goals, index) => (
        <li key={goals[0]!.kind} data-won={won !== undefined && won.stars >= index + 2}>
          <b>{'★'.repeat(index + 2)}</b> {tellGoals(goals)}
        </li>
      ))}
    </ul>
  );
}
