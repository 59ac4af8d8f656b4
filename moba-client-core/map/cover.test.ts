/*
 * Checks whom the cover hides by placing an eye 18 m from a body at a given pitch. The first cases
 * need only the map layout; the others compare a bare layout with a loaded map, whose cover also
 * knows plants and pillars.
 */
import { MathUtils, Vector3 } from 'three';
import { expect, it, vi } from 'vitest';
import { Cover } from '#client/map/cover';
import { openMap } from '#client/testing/open-map';
import { buildMapLayout } from '#core/map/map-layouts';

const PLAYER = 56;
const DIRECTOR = 40;

/** Looks from the south, as all cameras do at first. */
function isHidden(cover: Cover, x: number, y: number, pitchDeg: number): boolean {
  const feet = new Vector3(x / 100, 0, -y / 100);
  const pitch = MathUtils.degToRad(pitchDeg);
  // At 56 degrees the eye is about 14.9 m up and 10.1 m away, at 40 degrees 11.6 m up and 13.8 m
  // away, so the lower camera is blocked more easily.
  const eye = new Vector3(0, Math.sin(pitch), Math.cos(pitch)).multiplyScalar(18).add(feet);
  return cover.hides(feet, eye);
}

it.each([
  ['behind a rock', 'classic_5v5', 7379, 2064, [true, true]],
  ['further behind it', 'classic_5v5', 7379, 2264, [false, false]],
  ['behind a large pine', 'classic_5v5', 5723, 2742, [false, true]],
  ['behind a brazier', 'classic_5v5', 8445, 7817, [false, true]],
  ['behind a gate of the small map', 'classic_3v3', 2600, 2090, [true, true]],
])('knows who is hidden from players and from a low camera %s', (_, variant, x, y, hidden) => {
  const cover = new Cover(buildMapLayout(variant));
  expect([PLAYER, DIRECTOR].map((pitch) => isHidden(cover, x, y, pitch))).toEqual(hidden);
});

it.each([
  ['trees that grow on the terrain', 'classic_3v3', 5659, 9744],
  ['pillars along the single lane', 'aram', 2803, 968],
])('knows the %s', async (_, variant, x, y) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { map } = openMap({ variant });
  expect(isHidden(new Cover(map.riftMap), x, y, 30)).toBe(false);
  await map.load();
  expect(isHidden(map.cover, x, y, 30)).toBe(true);
  map.dispose();
  vi.restoreAllMocks();
});
