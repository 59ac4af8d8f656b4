import { expect, test } from 'vitest';
import { TrialLessonEvaluator } from '#adventure/stage/run/lesson-evaluator';

const CHANCE = { phase: 'wave_1', participantId: 'player', allowedActions: [], startTick: 0, criteria: '' };
const REQUEST = {
  lessonId: 'l',
  rulesVersion: 'v',
  primaryMetric: 'orb_walk',
  secondaryMetric: 'evasion',
  objectiveCompleted: 1,
  objectiveTotal: 1,
} as const;

test.each([
  ['', '', 1, null, '本段有效练习样本不足'],
  ['++-+', '', 1, 82.1, '3/4 次有效走砍'],
  ['++-+', '+-', 0, 52.5, '3/4 次有效走砍，1/2 次有效规避'],
])(
  'steps "%s" and escapes "%s" with objective %i score %s',
  (orb_walk, evasion, objectiveCompleted, diagnosticScore, completedSummaryZh) => {
    const ledger = new TrialLessonEvaluator('l', 'v');
    for (const [metric, marks] of [
      ['orb_walk', orb_walk],
      ['evasion', evasion],
    ] as const) {
      for (const mark of marks)
        ledger.recordResolved({ ...CHANCE, metric, outcome: mark === '+' ? 'success' : 'fail', endTick: 1 });
    }
    expect(ledger.evaluate({ ...REQUEST, objectiveCompleted })).toMatchObject({
      diagnosticScore,
      completedSummaryZh,
    });
  },
);

test('the first result stays, the earliest failure is replayed, and unfinished steps do not count', () => {
  const ledger = new TrialLessonEvaluator('l', 'v');
  const [late, early] = [0, 1, 2].map(
    () => ledger.openOpportunity({ ...CHANCE, metric: 'evasion' }).opportunityId,
  );
  ledger.resolveOpportunity(late!, { outcome: 'fail', endTick: 200, evasionMethod: 'hit' });
  ledger.resolveOpportunity(early!, {
    outcome: 'fail',
    endTick: 40,
    evasionMethod: 'hit',
    failDetailZh: '太慢',
  });
  ledger.resolveOpportunity(early!, { outcome: 'success', endTick: 41 });
  ledger.invalidatePending(300);
  expect(ledger.evaluate(REQUEST)).toMatchObject({
    metrics: { evasion: { successCount: 0, validCount: 2, invalidCount: 1, evasionBreakdown: { hit: 2 } } },
    firstFailure: { opportunityId: early, replayStartTick: 0, replayEndTick: 130 },
    topPracticeItemZh: '有效规避：太慢',
  });
});
