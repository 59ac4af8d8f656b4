/*
 * Checks that recorded inputs merge into compact rows, decode to the same input and pass
 * validation, and that malformed rows are refused.
 */
import { expect, test } from 'vitest';
import {
  isStageInputTrace,
  recordStageInput,
  type StageInput,
  type StageInputTrace,
} from '#adventure/stage/run/input-trace';

const walk = { moveX: 0.6, moveZ: -0.8, attack: true };

// Action bits add up: W is skill 2, so levelling it gives 2 << 7 = 256, and dodge adds 2, which
// makes 258. In the first case the aim is dropped because nothing is cast, so all three inputs
// merge into one row.
test.each<[StageInput[], StageInputTrace]>([
  [[walk, walk, { ...walk, aimX: 3 }], [[3, 600, -800, 1, null, null]]],
  [[{ castSkill: 'Q', aimX: 3.25, aimZ: -1.5 }], [[1, 0, 0, 4, 3250, -1500]]],
  [[{ castSpellSlot: 1, targetId: 'se_2' }], [[1, 0, 0, 64, null, null, { targetId: 'se_2' }]]],
  [[{ levelUpSkill: 'W', dodge: true, sellItemSlot: 0 }], [[1, 0, 0, 258, null, null, { sellItemSlot: 0 }]]],
  [[{ moveX: -0.0005 }, { moveZ: Number.NaN, targetId: '' }], [[2, 0, 0, 0, null, null]]],
])('inputs are kept as records that JSON carries unchanged: %j', (inputs, expected) => {
  const trace: StageInputTrace = [];
  for (const input of inputs) recordStageInput(trace, input);
  expect(trace).toEqual(expected);
  expect(isStageInputTrace(trace)).toBe(true);
});

test('an input comes back whole', () => {
  const input: StageInput = {
    ...walk,
    dodge: true,
    castSkill: 'R',
    castSpellSlot: 0,
    levelUpSkill: 'E',
    aimX: -2.5,
    swapItemSlots: [0, 3],
  };
  expect(recordStageInput([], input)).toEqual(input);
});

// JSON.parse makes "__proto__" an ordinary own key, so the check sees it and finds no rule for it.
test.each([
  '{}',
  '[null]',
  '[[0,0,0,0,null,null]]',
  '[[1,"0",0,0,null,null]]',
  '[[1,0,0,0,null,null,null]]',
  '[[1,0,0,0,null,null,{"swapItemSlots":1}]]',
  '[[1,0,0,0,null,null,{"__proto__":{}}]]',
])('%s is not a valid trace', (json) => {
  expect(isStageInputTrace(JSON.parse(json))).toBe(false);
});
