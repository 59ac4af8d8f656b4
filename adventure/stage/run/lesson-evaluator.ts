import { type LessonMetric, METRIC_LABELS_ZH } from '#adventure/stage/catalog/stage-lessons';
import type {
  LessonEvaluationRequest,
  LessonFailure,
  LessonMetricSummary,
  LessonOpportunity,
  LessonReport,
  OpportunityResolution,
  OpportunitySpec,
} from '#adventure/stage/run/lesson-records';
import { clamp01 } from '#core/kernel/geometry';
import { TICKS_PER_SECOND } from '#core/model/basics';

const METRICS = Object.keys(METRIC_LABELS_ZH) as LessonMetric[];
const REPLAY_MARGIN_SEC = 3;

/** Records every opportunity to practise a lesson's skill, its result, and the final report. */
export class TrialLessonEvaluator {
  private readonly ledger: LessonOpportunity[] = [];
  private readonly byId = new Map<string, LessonOpportunity>();

  constructor(
    readonly lessonId: string,
    readonly rulesVersion: string,
  ) {}

  openOpportunity(spec: OpportunitySpec): LessonOpportunity {
    const record: LessonOpportunity = {
      ...spec,
      opportunityId: `${this.lessonId}_opp_${this.ledger.length + 1}`,
      lessonId: this.lessonId,
      allowedActions: [...spec.allowedActions],
      source: spec.source ?? 'core_event',
      outcome: 'pending',
      endTick: null,
      evidenceEventIds: [],
    };
    this.ledger.push(record);
    this.byId.set(record.opportunityId, record);
    return record;
  }

  /** Only the first result of an opportunity counts. */
  resolveOpportunity(opportunityId: string, resolution: OpportunityResolution): LessonOpportunity | null {
    const record = this.byId.get(opportunityId) ?? null;
    if (record?.outcome !== 'pending') return record;
    const { outcome, endTick, failReason, failDetailZh, evasionMethod, evidenceEventIds = [] } = resolution;
    Object.assign(record, { outcome, endTick, failReason, failDetailZh, evasionMethod });
    record.evidenceEventIds.push(...evidenceEventIds);
    record.replayHint = resolution.replayHint ?? record.replayHint;
    return record;
  }

  recordResolved(spec: OpportunitySpec & OpportunityResolution): LessonOpportunity {
    const record = this.openOpportunity(spec);
    this.resolveOpportunity(record.opportunityId, spec);
    return record;
  }

  invalidatePending(tick: number, failDetailZh = '目标失效或本段中断'): void {
    for (const { opportunityId } of this.ledger) {
      this.resolveOpportunity(opportunityId, { outcome: 'invalid', endTick: tick, failDetailZh });
    }
  }

  getOpportunities(): readonly LessonOpportunity[] {
    return this.ledger;
  }

  countMetric(metric: LessonMetric): { success: number; valid: number; invalid: number } {
    const counts = { pending: 0, success: 0, fail: 0, invalid: 0 };
    for (const record of this.ledger) if (record.metric === metric) counts[record.outcome]++;
    return { success: counts.success, valid: counts.success + counts.fail, invalid: counts.invalid };
  }

  evaluate(request: LessonEvaluationRequest): LessonReport {
    const { lessonId, rulesVersion, primaryMetric, secondaryMetric, standardEligible = true } = request;
    const metrics = Object.fromEntries(
      METRICS.map((metric) => [metric, this.summarise(metric)]),
    ) as LessonReport['metrics'];
    const primary = metrics[primaryMetric];
    const secondary = secondaryMetric && metrics[secondaryMetric];
    const { objectiveCompleted, objectiveTotal } = request;
    const objectiveRate = objectiveTotal > 0 ? clamp01(objectiveCompleted / objectiveTotal) : 0;
    const needed = Math.max(1, request.minPrimaryOpportunities ?? 1);
    const insufficientSample = primary.validCount < needed;
    const firstFailure = this.findFirstFailure(request.tickRate ?? TICKS_PER_SECOND);

    const achieved = [primary, secondary].flatMap((summary) =>
      summary?.validCount ? [`${summary.successCount}/${summary.validCount} 次${summary.labelZh}`] : [],
    );
    const withoutFailure = insufficientSample
      ? `补齐至少 ${needed} 次${primary.labelZh}有效练习`
      : '本段关键动作全部达标';
    const sampleStatusZh = insufficientSample ? '样本不足' : '标准有效样本';
    return {
      lessonId,
      rulesVersion,
      standardEligible,
      insufficientSample,
      sampleStatusZh: standardEligible ? sampleStatusZh : '本轮不计标准成绩',
      diagnosticScore: insufficientSample
        ? null
        : score(primary.rate!, secondary?.rate ?? null, objectiveRate),
      primaryMetric,
      secondaryMetric,
      objectiveRate,
      metrics,
      firstFailure,
      completedSummaryZh:
        achieved.join('，') || (insufficientSample ? '本段有效练习样本不足' : '已完成本段目标'),
      topPracticeItemZh: firstFailure
        ? `${METRIC_LABELS_ZH[firstFailure.metric]}：${firstFailure.detailZh}`
        : withoutFailure,
      opportunities: [...this.ledger],
    };
  }

  private summarise(metric: LessonMetric): LessonMetricSummary {
    const { success, valid, invalid } = this.countMetric(metric);
    const summary: LessonMetricSummary = {
      metric,
      labelZh: METRIC_LABELS_ZH[metric],
      successCount: success,
      validCount: valid,
      invalidCount: invalid,
      rate: valid > 0 ? success / valid : null,
    };
    if (metric !== 'evasion') return summary;
    const evasionBreakdown = { walk_dodge: 0, shield_absorb: 0, invuln_evade: 0, hit: 0 };
    for (const { metric: measured, outcome, evasionMethod } of this.ledger) {
      const isValid = outcome === 'success' || outcome === 'fail';
      if (measured === metric && isValid && evasionMethod) evasionBreakdown[evasionMethod]++;
    }
    return { ...summary, evasionBreakdown };
  }

  private findFirstFailure(tickRate: number): LessonFailure | null {
    const tickOf = ({ endTick, startTick }: LessonOpportunity) => endTick ?? startTick;
    let first: LessonOpportunity | undefined;
    for (const record of this.ledger) {
      if (record.outcome === 'fail' && (!first || tickOf(record) < tickOf(first))) first = record;
    }
    if (!first) return null;
    const tick = tickOf(first);
    return {
      opportunityId: first.opportunityId,
      metric: first.metric,
      reason: first.failReason ?? 'incomplete_record',
      detailZh: first.failDetailZh ?? '本段记录不完整',
      tick,
      replayStartTick: Math.max(0, tick - REPLAY_MARGIN_SEC * tickRate),
      replayEndTick: tick + REPLAY_MARGIN_SEC * tickRate,
      replayHint: first.replayHint,
    };
  }
}

/** Without a second metric the other two share its weight. */
function score(primary: number, secondary: number | null, objective: number): number {
  const share =
    secondary === null
      ? (0.5 / 0.7) * primary + (0.2 / 0.7) * objective
      : 0.5 * primary + 0.3 * secondary + 0.2 * objective;
  return Math.round(1000 * share) / 10;
}
