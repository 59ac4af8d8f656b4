import { fixed2 } from '#adventure/common/run-arithmetic';
import type { TrialSegmentResult } from '#adventure/stage/catalog/combo-lessons';
import type { StageLesson } from '#adventure/stage/catalog/stage-lessons';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageRun } from '#adventure/stage/run/stage-run';

export interface StageRunResult
  extends Pick<
    LessonReport,
    'rulesVersion' | 'lessonId' | 'diagnosticScore' | 'completedSummaryZh' | 'topPracticeItemZh'
  > {
  victory: boolean;
  /** 1 to 3 for a victory, else 0. */
  stars: number;
  elapsedSec: number;
  kills: number;
  /** 0 to 100. */
  remainingHpPct: number;
  verificationHash: string;
  rewardSpiritStones: number;
  rewardExp: number;
  /** Set for trials of heroes with a combo lesson. */
  trialSegments?: TrialSegmentResult[];
}

const DEFEAT_PAYS = { stones: 0.2, exp: 0.25 };
/** Minimum share of the hero's health for an additional star. */
export const STAR_HEALTH = 0.5;
const HALE = 0.65;
/** With at least this score, a lesson gives all stars. */
export const LESSON_SCORE = 80;

export function finishRun(run: StageRun, victory: boolean): void {
  const { stage } = run;
  run.finished = true;
  run.evaluator.invalidatePending(run.tickCount, '关卡结算结束');
  const report = reportOnRun(run, victory);
  run.result = {
    victory,
    stars: victory ? countStars(run, report) : 0,
    elapsedSec: fixed2(run.timeSec),
    kills: run.player.kills,
    remainingHpPct: Math.round(healthShare(run.player) * 100),
    verificationHash: run.computeHash(),
    rewardSpiritStones: Math.round(stage.rewardSpiritStones * (victory ? 1 : DEFEAT_PAYS.stones)),
    rewardExp: Math.round(stage.rewardExp * (victory ? 1 : DEFEAT_PAYS.exp)),
    rulesVersion: run.rulesVersion,
    lessonId: stage.id,
    diagnosticScore: report.diagnosticScore,
    completedSummaryZh: report.completedSummaryZh,
    topPracticeItemZh: report.topPracticeItemZh,
    trialSegments: judgeSegments(run),
  };
}

/** The lesson's report; a trial's tells of its combo instead. Blessings keep a run out of the standard scores. */
export function reportOnRun(run: StageRun, victory: boolean): LessonReport {
  const { lesson, stage, comboLesson } = run;
  const report = run.evaluator.evaluate({
    lessonId: stage.id,
    rulesVersion: run.rulesVersion,
    primaryMetric: lesson?.primaryMetric ?? 'orb_walk',
    secondaryMetric: lesson?.secondaryMetric,
    minPrimaryOpportunities: lesson?.minPrimaryOpportunities,
    objectiveCompleted: victory ? 1 : 0,
    objectiveTotal: 1,
    standardEligible: run.blessings.length === 0,
  });
  if (!stage.isHeroTrial) return report;
  const results = judgeSegments(run);
  if (!comboLesson || !results) return { ...report, standardEligible: false };
  const failed = results.findIndex(({ passed }) => !passed);
  return {
    ...report,
    standardEligible: report.standardEligible && failed < 0 && run.nativeDrill,
    completedSummaryZh: `试炼连段通过 ${results.filter(({ passed }) => passed).length}/${results.length}`,
    topPracticeItemZh:
      failed < 0
        ? report.topPracticeItemZh
        : `${comboLesson.segments[failed]!.titleZh} · ${results[failed]!.feedbackZh}`,
  };
}

function judgeSegments(run: StageRun): TrialSegmentResult[] | undefined {
  return run.comboLesson?.segments.map((_, index) => run.getTrialSegmentResult(index)!);
}

// ---------------------------------------------------------------- stars

function countStars(run: StageRun, report: LessonReport): number {
  const { lesson } = run;
  if (!lesson) return healthShare(run.player) < STAR_HEALTH ? 1 : isInTime(run) ? 3 : 2;
  if (!run.isFirstLesson) return countLessonStars(run, lesson, report);
  if (report.metrics.orb_walk.successCount < lesson.thresholds.twoStarPrimaryCount) return 1;
  return run.examCountered ? 3 : 2;
}

/** If there were too few opportunities and no failures, health and time determine the stars. */
function countLessonStars(
  run: StageRun,
  { primaryMetric, thresholds }: StageLesson,
  report: LessonReport,
): number {
  const { twoStarPrimaryCount, threeStarExamCount } = thresholds;
  const { successCount, validCount } = report.metrics[primaryMetric];
  const health = healthShare(run.player);
  const isFewButFlawless = validCount < twoStarPrimaryCount && successCount === validCount;
  if (successCount < twoStarPrimaryCount && !(isFewButFlawless && health >= STAR_HEALTH)) return 1;
  if (!isGuarded(run)) return 2;
  if (validCount === 0) return isInTime(run) ? 3 : 2;
  const hasExcelled =
    run.examEvasionSuccess >= threeStarExamCount ||
    (report.diagnosticScore ?? 0) >= LESSON_SCORE ||
    (isFewButFlawless && health >= HALE && isInTime(run));
  return hasExcelled ? 3 : 2;
}

/** Whether the cauldron is sound enough for all stars. */
function isGuarded({ cauldron, lesson }: StageRun): boolean {
  return !cauldron || healthShare(cauldron) >= (lesson?.thresholds.threeStarGuardMinHpPct ?? 0);
}

export function healthShare({ hp, maxHp }: { hp: number; maxHp: number }): number {
  return hp / Math.max(1, maxHp);
}

function isInTime({ timeSec, stage }: StageRun): boolean {
  return timeSec <= stage.threeStarTimeSec;
}
