/*
 * Defines combo lessons and checks a player's casts against them. A lesson is split into segments,
 * and a segment into ordered steps that each name a slot and what its cast must achieve.
 * checkComboSegment walks through steps and casts together and stops at the first step that is
 * missing or had no effect, whose feedback it returns.
 */
import type { SkillKey } from '#core/model/basics';

/** "A" is an auto attack. */
export type ComboSlot = SkillKey | 'A';

/** A hero's signature combo, drilled segment by segment in its trial. */
export interface HeroComboLesson {
  readonly heroId: string;
  readonly heroNameZh: string;
  readonly standardPoolEligible: boolean;
  readonly summaryZh: string;
  readonly segments: readonly ComboSegment[];
}

export interface ComboSegment {
  readonly segmentId: string;
  /** Also used as the name of its target. */
  readonly titleZh: string;
  readonly goalZh: string;
  readonly targetTrajectory: 'stationary' | 'moving' | 'reversing' | 'multi_target';
  /** The hero begins the segment with at most this share of its health. */
  readonly setupHeroHpRatio?: number;
  readonly steps: readonly ComboStep[];
}

/**
 * A requirement that is left out is not checked, so a step without any passes with every cast of
 * its slot.
 */
export interface ComboStep {
  readonly stepId: string;
  readonly slot: ComboSlot;
  readonly requireHit?: boolean;
  readonly requireEffectiveHeal?: boolean;
  readonly requireMarkOrReset?: boolean;
  readonly requireDamageAbsorb?: boolean;
  readonly emptyCastFeedbackZh: string;
}

/** The result of one cast. */
export interface ComboCast {
  slot: ComboSlot;
  hitTarget: boolean;
  effectiveHealAmount?: number;
  appliedOrConsumedMark?: boolean;
  absorbedDamage?: number;
}

/**
 * The step index starts at 0 and is null after a pass, whereas the feedback for a missing step
 * counts from 1.
 */
export interface TrialSegmentResult {
  passed: boolean;
  firstErrorStepIdx: number | null;
  feedbackZh: string;
}

const JIANXIAN_LESSON: HeroComboLesson = {
  heroId: 'pk_jianxian',
  heroNameZh: '玄霄',
  standardPoolEligible: true,
  summaryZh: 'Q 破风重剑普攻重置 + E 旋风剑轮连段 → 换向跟进持续压制 → 多目标选敌 R 天穹断剑终结并撤离',
  segments: [
    {
      segmentId: 'stage1',
      titleZh: '第一段 · 破风旋轮',
      goalZh: '利用普攻接 Q 重置与 E 旋风剑轮建立有效连段',
      targetTrajectory: 'stationary',
      steps: [
        hitWith('A', 'jx_s1_a', '起手普攻未命中目标'),
        hitWith('Q', 'jx_s1_q', 'Q 破风重剑未命中目标，请贴身重置普攻'),
        hitWith('E', 'jx_s1_e', 'E 旋风剑轮未命中目标'),
      ],
    },
    {
      segmentId: 'stage2',
      titleZh: '第二段 · 变向追击',
      goalZh: '移动靶换向后跟进贴身，保持 E 旋风剑轮连续命中',
      targetTrajectory: 'reversing',
      steps: [
        hitWith('Q', 'jx_s2_q', '靶位换向后未及时开 Q 加速跟进命中'),
        hitWith('E', 'jx_s2_e', 'E 旋风未能跟随换向目标持续命中'),
      ],
    },
    {
      segmentId: 'graduation',
      titleZh: '毕业挑战 · 断剑收割',
      goalZh: '从多名目标中选对残血可终结目标，用 R 天穹断剑完成斩杀后撤离',
      targetTrajectory: 'multi_target',
      steps: [hitWith('R', 'jx_g_r', 'R 天穹断剑未命中正确的低血量终结目标')],
    },
  ],
};

/**
 * Keyed by the lesson's own heroId, so key and lesson can't disagree.
 */
export const heroComboLessons: ReadonlyMap<string, HeroComboLesson> = new Map([
  [JIANXIAN_LESSON.heroId, JIANXIAN_LESSON],
]);

export function getHeroComboLesson(heroId: string): HeroComboLesson | undefined {
  return heroComboLessons.get(heroId);
}

/** Each step is checked against the next cast of its slot; casts of other slots in between are ignored. */
export function checkComboSegment(segment: ComboSegment, casts: readonly ComboCast[]): TrialSegmentResult {
  // Only moves forward, so a cast can't serve two steps and the order matters. For the steps A, Q,
  // E and the casts A, E, Q, the search for Q skips the E, and the third step then finds no cast
  // left.
  let cursor = 0;
  for (const [index, step] of segment.steps.entries()) {
    while (cursor < casts.length && casts[cursor]!.slot !== step.slot) cursor++;
    // Undefined once the casts have run out. The cursor moves past the cast even if it turns out
    // to be empty.
    const cast = casts[cursor++];
    if (!cast) return failedAt(index, `缺少第 ${index + 1} 步操作（${step.slot}）`);
    // The first cast of the slot decides: a miss fails the segment even if a later cast of the
    // same slot hits.
    if (isEmptyCast(step, cast)) return failedAt(index, step.emptyCastFeedbackZh);
  }
  return { passed: true, firstErrorStepIdx: null, feedbackZh: '本段考核通过' };
}

export function failedAt(firstErrorStepIdx: number, feedbackZh: string): TrialSegmentResult {
  return { passed: false, firstErrorStepIdx, feedbackZh };
}

/**
 * One unmet requirement is enough. Amounts that were not reported count as 0 and therefore fail.
 * The conversion is needed because the expression is undefined when the last flag is not set.
 */
function isEmptyCast(step: ComboStep, cast: ComboCast): boolean {
  return Boolean(
    (step.requireHit && !cast.hitTarget) ||
      (step.requireEffectiveHeal && (cast.effectiveHealAmount ?? 0) <= 0) ||
      (step.requireMarkOrReset && !cast.appliedOrConsumedMark) ||
      (step.requireDamageAbsorb && (cast.absorbedDamage ?? 0) <= 0),
  );
}

function hitWith(slot: ComboSlot, stepId: string, emptyCastFeedbackZh: string): ComboStep {
  return { stepId, slot, requireHit: true, emptyCastFeedbackZh };
}
