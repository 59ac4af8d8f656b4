/*
 * Closes a run and works out what it was worth. finishRun marks the run as finished, invalidates
 * open chances, has the lesson evaluated and then derives stars and rewards from that report.
 * reportOnRun adapts the evaluator's report: ordinary stages may get advice about the cauldron,
 * hero trials a summary of their combo segments.
 */
import { fixed2 } from '#adventure/common/run-arithmetic';
import type { TrialSegmentResult } from '#adventure/stage/catalog/combo-lessons';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { countStars, healthShare, isGuarded } from '#adventure/stage/run/star-rules';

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
  /**
   * A replay of the same run must arrive at this same value for a claimed result to be accepted.
   */
  verificationHash: string;
  rewardSpiritStones: number;
  rewardExp: number;
  /** Set for trials of heroes with a combo lesson. */
  trialSegments?: TrialSegmentResult[];
}

/**
 * The shares of the stage's rewards that a lost run still pays: of 100 stones and 100 experience,
 * 20 and 25.
 */
const DEFEAT_PAYS = { stones: 0.2, exp: 0.25 };

export function finishRun(run: StageRun, victory: boolean): void {
  const { stage } = run;
  run.finished = true;
  // This has to precede the report, so that chances still open at the end are already invalidated
  // when the evaluator counts.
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
  // Stages without a lesson are measured by orb walking.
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
  if (!stage.isHeroTrial) {
    // Advice about the cauldron only takes the place of the report's own when there is no failure
    // to practise and the sample was large enough.
    const isFlawless = !report.firstFailure && !report.insufficientSample;
    return isFlawless && !isGuarded(run) ? { ...report, topPracticeItemZh: adviseGuard(run) } : report;
  }
  const results = judgeSegments(run);
  // A trial without a combo to judge keeps its general report but cannot enter the standard
  // scores.
  if (!comboLesson || !results) return { ...report, standardEligible: false };
  // The first failed segment, or -1 if all passed. The index fits both lists, because
  // judgeSegments returns one result per segment in the same order.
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

/**
 * Needs a run with a cauldron. Rounding down means that a share of 0.599 is shown as 59%.
 */
function adviseGuard({ cauldron }: StageRun): string {
  return `仙鼎只剩 ${Math.floor(100 * healthShare(cauldron!))}%：先斩砸鼎的妖兽`;
}

/**
 * Undefined, not an empty list, when the run has no combo lesson; reportOnRun relies on this to
 * tell the cases apart.
 */
function judgeSegments(run: StageRun): TrialSegmentResult[] | undefined {
  return run.comboLesson?.segments.map((_, index) => run.getTrialSegmentResult(index)!);
}
