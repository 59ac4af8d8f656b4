/*
 * Checks StillPicture with hand-fed frames of 0.4 s, changing the pace, the match time, the camera
 * and a disturbance in turn.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { StillPicture } from '#client/pacing/still-picture';

test('a paused picture is not redrawn until the camera, the match or the player changes something', () => {
  const still = new StillPicture();
  const camera = new PerspectiveCamera();
  // After a change, four unchanged frames reach 1.6 s, above the 1.5 s limit, so five are enough.
  const rests = (pace: number, timeSec = 9) => {
    let isResting = false;
    for (let frame = 0; frame < 5; frame++) isResting = still.rests(camera, { pace, timeSec }, 0.4);
    return isResting;
  };
  const next = (timeSec = 9) => still.rests(camera, { pace: 0, timeSec }, 0.4);
  expect([rests(1), rests(0)]).toEqual([false, true]);
  camera.position.x = 3;
  expect([next(), rests(0), next(8), rests(0, 8)]).toEqual([false, true, false, true]);
  // The director's camera comes to rest so slowly.
  camera.position.x += 1e-5;
  // 1e-5 is below the 1e-4 threshold.
  expect(next(8)).toBe(true);
  still.disturb();
  expect(next(8)).toBe(false);
});
