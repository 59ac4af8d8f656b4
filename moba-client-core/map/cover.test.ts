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
  const eye = new Vector3(0, Math.sin(pitch), Math.cos(pitch)).multiplyScalar(18).add(feet);
  return cover.hides(feet, eye);
}

it.each([
  ['behind a rock', 'classic_5v5', 7379, 2064, [true, true]],
  ['further behind it', 'classic_5v5', 7379, 2264, [false, false]],
  ['behind a large pine', 'classic_5v5', 5723, 2742, [false, true]],
  ['behind a brazier', 'classic_5v5', 8445, 7817, [false, true]],
  ['behind a gate of the small map', 'classic_3v3', 2600, 2090, [true, true]],
  ['on the single lane', 'aram', 5910, 1200, [false, false]],
])('knows who is hidden from players and from a low camera %s', (_, variant, x, y, hidden) => {
  const cover = new Cover(buildMapLayout(variant));
  expect([PLAYER, DIRECTOR].map((pitch) => isHidden(cover, x, y, pitch))).toEqual(hidden);
});

it('knows the trees that grow on the terrain', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { map } = openMap({ variant: 'classic_3v3' });
  const isBehindPine = () => isHidden(map.cover, 5659, 9744, 30);
  expect(isBehindPine()).toBe(false);
  await map.load();
  expect(isBehindPine()).toBe(true);
  map.dispose();
  vi.restoreAllMocks();
});
