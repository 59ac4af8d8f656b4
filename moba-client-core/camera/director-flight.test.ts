/*
 * Checks the director's flights and the scripted shots through the public methods of
 * `BattleCamera`. Frames last 0.02 s, so the expected distances follow from the speed limits
 * multiplied by that time.
 */
import { expect, test } from 'vitest';
import { BattleCamera } from '#client/camera/battle-camera';
import type { DirectorPose } from '#client/camera/camera-poses';

const POSE: DirectorPose = {
  focusX: 3000,
  focusY: 3000,
  distanceM: 20,
  pitchDeg: 55,
  yawRad: 0,
  smoothPosRate: 3.2,
  smoothAngleRate: 2,
  transitionHint: 'glide',
};

/**
 * The first pose is taken over at once, so that later frames start at rest from a known place.
 * `drive` gives true only if the director had control in each of its frames.
 */
function directed(first: Partial<DirectorPose> = {}) {
  const view = new BattleCamera({ mode: 'free' });
  const drive = (pose: Partial<DirectorPose>, frames = 1) =>
    Array.from({ length: frames }, () => view.driveDirectorPose({ ...POSE, ...pose }, 0.02)).every(Boolean);
  drive(first);
  return { view, drive };
}

// A cut over 1500 is too short and becomes a flight. Its limit is 1950 + 3 * 1000 = 4950 units per
// second, or 99 per frame. For a glide over 5000 it is 15450, or 309 per frame.
test.each([
  ['cut', 5000, 5000, 5000],
  ['cut', 1500, 1, 99],
  ['glide', 5000, 1, 309],
] as const)('a %s over %i moves %i to %i in its first frame', (transitionHint, way, least, most) => {
  const { view, drive } = directed();
  drive({ transitionHint, focusX: 3000 + way });
  expect(view.focusCoreX - 3000).toBeGreaterThanOrEqual(least);
  expect(view.focusCoreX - 3000).toBeLessThanOrEqual(most);
});

test('a curved flight passes closer to the middle of the map, and arrives', () => {
  const { view, drive } = directed();
  drive({ focusX: 12_000, arcBendScale: 1 }, 25);
  expect(view.focusCoreY).toBeGreaterThan(3050);
  drive({ focusX: 12_000, arcBendScale: 1 }, 300);
  expect(view.getFocusCore()).toEqual({ x: expect.closeTo(12_000, 0), y: expect.closeTo(3000, 0) });
});

test('it turns in the shorter direction, shakes once per id, and stops when keys are used', () => {
  const { view, drive } = directed({ yawRad: 3 });
  const broadcastShake = { id: 1, intensityM: 0.5, durationSec: 1 };
  drive({ yawRad: -3, broadcastShake }, 10);
  // At 0.42 rad per second, ten frames turn by 0.084 at most, so the angle stays below pi and does
  // not wrap.
  expect(view.yawRad).toBeGreaterThan(3);
  expect(view.shake.amplitudeM).toBe(0.24);
  view.shake.step(0.35);
  drive({ broadcastShake });
  expect(view.shake.amplitudeM).toBe(0);
  view.setFreeKeys({ w: true });
  expect(drive({})).toBe(false);
});

test.each([
  ['blue', 10.62],
  ['red', -10.62],
] as const)('a scripted shot ends where the flipped view of %s stands', (viewerTeam, back) => {
  const view = new BattleCamera({ viewerTeam, flipRedSide: true });
  const point = { x: 5000, y: 5000 };
  const { camPos, lookAt } = view.getStandardGameplayPose(point);
  // These are 19 m at 56 degrees: 19 * cos = 10.62 back and 19 * sin = 15.75 up.
  expect([camPos.z - lookAt.z, camPos.y]).toEqual([expect.closeTo(back), expect.closeTo(15.75)]);
  view.applyCinematicOverride({ x: 0, y: 50, z: 0 }, { x: 10, y: 0, z: -20 }, 90, 0.02);
  expect([view.getFocusCore(), view.camera.fov]).toEqual([{ x: 1000, y: 2000 }, 68]);
  view.endCinematicOverride(point);
  expect(view.camera.position.distanceTo(camPos)).toBeCloseTo(0);
  expect(view.camera.fov).toBe(40);
});
