/*
 * Checks the time steps that `FramePacer` hands out, first for fixed lists of pauses and then in a
 * closed loop with `ResolutionController`. In that loop the pacer's steps and reported display
 * rate steer the scale, and the scale decides how long the next frame takes.
 */
import { expect, test } from 'vitest';
import { FramePacer } from '#client/pacing/frame-pacer';
import { RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { ResolutionController } from '#client/render/resolution-controller';

/** Returns the length of each step in milliseconds, for callbacks after these pauses. */
function stepsOf(pausesMs: readonly number[], fpsCap = 0, keepsTime = false): (number | null)[] {
  const pacer = new FramePacer();
  pacer.keepsTime = keepsTime;
  pacer.setFpsCap(fpsCap);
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
  // The long frame moves the average to 0.92 * 16.7 + 0.08 * 19 = 16.9. The other 2.1 ms are paid
  // back by at most 0.5 ms per frame, which keeps the later steps below 17.5.
  expect(steps[20]).toBeCloseTo(16.9, 1);
  expect(Math.max(...steps.slice(21))).toBeLessThan(17.5);
  const total = steps.reduce((sum, step) => sum + step, 0);
  expect(total).toBeCloseTo(28 * 16.7 + 19, 0);
});

test('accepts jumps and limits the step after a stall', () => {
  expect(stepsOf([16.7, 16.7, 25])[2]).toBeCloseTo(25);
  expect(stepsOf([16.7, 16.7, 2000])[2]).toBe(100);
  expect(stepsOf([300, 2000], 0, true)).toEqual([300, 500]);
});

test('skips callbacks if the frame rate is limited', () => {
  const steps = stepsOf(Array(60).fill(1000 / 60), 30);
  expect(steps.filter((step) => step !== null)).toHaveLength(30);
  // Every second callback is skipped, including the last, so the last real step is the second from
  // the end.
  expect(steps.at(-2) ?? steps.at(-1)).toBeCloseTo(1000 / 30, 0);
});

/** Plays minutes on a simulated device whose frames take longer the sharper the picture is. */
function settle(displayHz: number, fullFrameMs: number) {
  const resolution = new ResolutionController(1);
  const pacer = new FramePacer((rate) => resolution.setFrameRateCeiling(rate));
  const frame = { preset: RENDER_QUALITY_PRESETS.low, hasBloom: false, exportCapture: false };
  const refreshMs = 1000 / displayHz;
  let nowMs = 0;
  let drawnAtMs = 0;
  let late = 0;
  let blurredSec = 0;
  for (let refresh = 1; refresh < 180 * displayHz; refresh++) {
    // One frame may wait for the graphics card while the next is prepared.
    if (drawnAtMs > refresh * refreshMs) {
      // The first minute is left for settling. The other two are counted, hence the division by
      // 120 below.
      if (refresh > 60 * displayHz) late++;
      continue;
    }
    nowMs = refresh * refreshMs;
    drawnAtMs = Math.max(drawnAtMs, nowMs) + 4 + fullFrameMs * resolution.dynamicScale ** 2;
    resolution.step(pacer.next(nowMs)!, frame);
    if (resolution.dynamicScale < 1) blurredSec += 1 / displayHz;
  }
  return { fps: displayHz - late / 120, scale: resolution.dynamicScale, blurredSec };
}

test('a weak device settles at a fluent rate, and a slow display keeps its sharp picture', () => {
  for (const fullFrameMs of [22, 30, 50]) expect(settle(60, fullFrameMs).fps).toBeGreaterThan(45);
  // A frame takes at most 12 of the 33 ms here, so only the display is slow. The pacer accepts
  // that after two reports of 120 callbacks, about 8 s at 30 Hz.
  const { blurredSec, ...settled } = settle(30, 8);
  expect(settled).toEqual({ fps: 30, scale: 1 });
  expect(blurredSec).toBeLessThan(10);
});
