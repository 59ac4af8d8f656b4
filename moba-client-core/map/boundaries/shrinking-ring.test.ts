/*
 * Drives one ring through its life: no zone, a first zone, shrinking, and closed. It reads the
 * wall's uniforms and the ground height of its first column, which lies to the east, so the slope
 * turns the radius into a height.
 */
import type { Mesh, ShaderMaterial } from 'three';
import { afterEach, expect, it } from 'vitest';
import { createShrinkingRing } from '#client/map/boundaries/shrinking-ring';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import { createRoyaleZone } from '#core/map/royale-ring';

afterEach(() => setTerrainElevationSampler(null));

it('follows the ring over the terrain, turns to crimson while it shrinks, and hides a closed one', () => {
  // A slope: 1 m higher for every 100 m to the east.
  setTerrainElevationSampler((x) => x / 10_000);
  const ring = createShrinkingRing();
  const zone = createRoyaleZone(7400, 7400);
  ring.setZone(null, 0.1);
  expect(ring.group.children).toEqual([]);
  ring.setZone(zone, 0.1);
  const wall = ring.group.getObjectByName('RoyalePoisonWall') as Mesh<Mesh['geometry'], ShaderMaterial>;
  const look = () => Object.values(wall.material.uniforms).map(({ value }) => Number(value.toFixed(2)));
  const eastM = () => wall.geometry.getAttribute('ground').getX(0);
  // The east point is at 7400 + 11000 = 18400 units, hence 1.84 m.
  expect([look(), eastM()]).toEqual([[0.1, 0, 110], expect.closeTo(1.84)]);

  zone.shrinking = true;
  // A frame counts as a quarter of a second at most.
  ring.setZone(zone, 1);
  // 0.1 + 0.25 * 1.85 = 0.5625 seconds of shader time.
  expect(look()).toEqual([0.56, 1, 110]);
  for (; zone.currentRadius > 2000; zone.currentRadius -= 50) ring.setZone(zone, 1 / 60);
  // The radius has stopped at 2000, and 12 frames of 16 columns refit all 192.
  for (let frame = 0; frame < 12; frame += 1) ring.setZone(zone, 1 / 60);
  expect(eastM()).toBeCloseTo(0.94);
  ring.setZone({ ...zone, currentRadius: 0 }, 0.1);
  expect(ring.group.visible).toBe(false);
});
