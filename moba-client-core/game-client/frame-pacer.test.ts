/*
 * Checks how the pacer turns uneven callback times into step lengths, using a simulated clock that
 * advances by the listed pauses.
 */
import { expect, test } from 'vitest';
import { FramePacer } from '#client/game-client/frame-pacer';

/** Returns the length of each step in milliseconds, for callbacks after these pauses. */
function stepsOf(pausesMs: readonly number[], fpsCap = 0): (number | null)[] {
  const pacer = new FramePacer();
  pacer.fpsCap = fpsCap;
  let nowMs = 1000;
  pacer.restart(nowMs);
  return pausesMs.map((pause) => {
    nowMs += pause;
    const step = pacer.next(nowMs);
    return step === null ? null : step * 1000;
  });
}

test('evens out irregular frames and makes up for the difference', () => {
  const steps = stepsOf([...Array(20).fill(16.7), 19, ...Array(8).fill(16.7)]) as number[];
  // Index 20 is the pause of 19 ms. Its step grows only to about 16.9, and the steps after it
  // carry the rest, each below 17.5.
  expect(steps[20]).toBeCloseTo(16.9, 1);
  expect(Math.max(...steps.slice(21))).toBeLessThan(17.5);
  const total = steps.reduce((sum, step) => sum + step, 0);
  expect(total).toBeCloseTo(28 * 16.7 + 19, 0);
});

test('accepts jumps and limits the step after a stall', () => {
  expect(stepsOf([16.7, 16.7, 25])[2]).toBeCloseTo(25);
  expect(stepsOf([16.7, 16.7, 2000])[2]).toBe(100);
});

test('skips callbacks if the frame rate is limited', () => {
  const steps = stepsOf(Array(60).fill(1000 / 60), 30);
  expect(steps.filter((step) => step !== null)).toHaveLength(30);
  // Either of the last two callbacks may be the skipped one, whose step is null.
  expect(steps.at(-2) ?? steps.at(-1)).toBeCloseTo(1000 / 30, 0);
});
