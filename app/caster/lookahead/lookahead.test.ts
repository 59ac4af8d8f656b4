/*
 * Checks the timing of planned commentary with worked examples: where turns are placed around a
 * climax or before a deadline, and which stretch of time and which heroes a foreseen fight covers.
 * The plans are partial objects, cast to the full type.
 */
import { expect, test } from 'vitest';
import { placeTurns } from '#app/caster/lookahead/placement';
import type { LookaheadPlan } from '#app/caster/lookahead/plan';
import { foreseeFightShot } from '#app/caster/lookahead/storyboard-shot';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';

const ARC = { planKind: 'action_arc', climaxSec: 100, briefing: { event: 'first_blood' } };
const CALM = { planKind: 'calm', cursorSec: 100, deadlineSec: 106 };

test.each([
  ['a build-up ends a gap before the climax', ARC, '小心', 90, [96.75, 100.25, 103.75]],
  ['a build-up without room is left out', ARC, '小心', 98, [100.25, 103.75]],
  ['a first turn that tells the result waits for it', ARC, '一血', 90, [100.25, 103.75, 107.25]],
  ['calm talk stops at its deadline', CALM, '闲聊', 90, [100]],
])('%s', (_, plan, text, playheadSec, startsSec) => {
  // Three turns of 3 seconds with a gap of 0.5 start 3.5 seconds apart, hence 96.75, 100.25 and
  // 103.75. In the calm case a second turn would run from 103.5 to 106.5, past the deadline of
  // 106, so one remains.
  const turns = (['tension', 'hype', 'calm'] as const).map(
    (emotion) => ({ caster: 'lingxi', emotion, text, exposureSec: 3 }) as const,
  );
  const { placed } = placeTurns(plan as LookaheadPlan, turns, { playheadSec, gapSec: 0.5, result: /一血/ });
  expect(placed.map(({ atSec }) => atSec)).toEqual(startsSec);
});

test('a fight is reserved from before its first skirmish until after its last kill, without events elsewhere', () => {
  const at = { x: 0, y: 0, detail: '' };
  const events: LookaheadEvent[] = [
    { ...at, kind: 'skirmish_start', timeSec: 106, heroIds: [1, 2, 3] },
    { ...at, kind: 'kill', timeSec: 110, actorId: 1, targetId: 2, isFirstBlood: true },
    { ...at, kind: 'kill', timeSec: 111, actorId: 3, targetId: 1 },
    { ...at, kind: 'kill', timeSec: 112, actorId: 8, targetId: 9, x: 5000 },
  ];
  // The last kill is 5000 units away between other heroes, so the fight ends 2.6 seconds after the
  // kill at 111, and heroes 8 and 9 are not in focus. The camera starts 3.2 seconds before the
  // skirmish at 106.
  expect(foreseeFightShot(events, 100, () => '中路')?.shot).toMatchObject({
    camStartSec: 102.8,
    endSec: 113.6,
    focusHeroIds: [1, 2, 3],
    primaryHeroId: 1,
  });
});
