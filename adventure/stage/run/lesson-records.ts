import type { LessonMetric } from '#adventure/stage/catalog/stage-lessons';

export type EvasionMethod = 'walk_dodge' | 'shield_absorb' | 'invuln_evade' | 'hit';

/** The player's position when a warning appeared, and a step that would have avoided the attack. */
export interface ReplayHint {
  sx: number;
  sz: number;
  safeExitDx: number;
  safeExitDz: number;
}

/** A situation in which the player can show the skill trained by the lesson. */
export interface OpportunitySpec {
  phase: string;
  metric: LessonMetric;
  participantId: string;
  targetId?: string;
  allowedActions: readonly string[];
  startTick: number;
  criteria: string;
  source?: 'core_event' | 'stage_director';
  replayHint?: ReplayHint;
}

export interface OpportunityResolution {
  /** "invalid" counts neither for nor against the player. */
  outcome: 'success' | 'fail' | 'invalid';
  endTick: number;
  failReason?: string;
  failDetailZh?: string;
  evasionMethod?: EvasionMethod;
  evidenceEventIds?: readonly number[];
  replayHint?: ReplayHint;
}

export interface LessonOpportunity
  extends OpportunitySpec,
    Pick<OpportunityResolution, 'failReason' | 'failDetailZh' | 'evasionMethod'> {
  opportunityId: string;
  lessonId: string;
  outcome: 'pending' | OpportunityResolution['outcome'];
  endTick: number | null;
  evidenceEventIds: number[];
}

export interface LessonEvaluationRequest {
  lessonId: string;
  rulesVersion: string;
  primaryMetric: LessonMetric;
  secondaryMetric?: LessonMetric;
  minPrimaryOpportunities?: number;
  objectiveCompleted: number;
  objectiveTotal: number;
  standardEligible?: boolean;
  tickRate?: number;
}

export interface LessonMetricSummary {
  metric: LessonMetric;
  labelZh: string;
  successCount: number;
  /** Successes and failures. */
  validCount: number;
  invalidCount: number;
  rate: number | null;
  evasionBreakdown?: Record<EvasionMethod, number>;
}

/** A failure and the range of ticks to replay. */
export interface LessonFailure {
  opportunityId: string;
  metric: LessonMetric;
  reason: string;
  detailZh: string;
  tick: number;
  replayStartTick: number;
  replayEndTick: number;
  replayHint?: ReplayHint;
}

export interface LessonReport {
  lessonId: string;
  rulesVersion: string;
  standardEligible: boolean;
  insufficientSample: boolean;
  sampleStatusZh: string;
  /** 0 to 100 with one decimal; null when the sample is too small. */
  diagnosticScore: number | null;
  primaryMetric: LessonMetric;
  secondaryMetric?: LessonMetric;
  objectiveRate: number;
  metrics: Record<LessonMetric, LessonMetricSummary>;
  firstFailure: LessonFailure | null;
  completedSummaryZh: string;
  topPracticeItemZh: string;
  opportunities: LessonOpportunity[];
}
