import { Object3D } from 'three';
import type { Crowd } from '#client/scenery/sky-realm/realm-batches';
import { roundedSquareRadius } from '#client/scenery/sky-realm/realm-places';
import { polarPoint } from '#client/scenery/sky-realm/sky-flights';
import type { SeededRandom } from '#core/kernel/random-streams';

export const RIM_CLOUDS = 64;

/**
 * Places clouds around the edge of the battlefield, alternating between an inner and an outer ring. Only
 * their shader moves them.
 */
export function placeRimClouds(clouds: Crowd, rng: SeededRandom): void {
  const pose = new Object3D();
  for (let k = 0; k < RIM_CLOUDS; k += 1) {
    const isInner = k % 2 === 0;
    const angle = (2 * Math.PI * k) / RIM_CLOUDS + rng.range(-0.06, 0.06);
    const out = roundedSquareRadius(78, angle) + (isInner ? rng.range(18, 36) : rng.range(38, 82));
    const height = isInner ? rng.range(-9.8, -4.8) : rng.range(-16.5, -9.5);
    const size = isInner ? rng.range(1.85, 3.2) : rng.range(2.5, 4.5);
    pose.position.copy(polarPoint(angle, out, height));
    pose.rotation.y = rng.range(0, 2 * Math.PI);
    pose.scale.set(size * rng.range(1.2, 1.6), 0.52 * size, size * rng.range(0.95, 1.3));
    pose.updateMatrix();
    // The inner ring comes first: where only half of the clouds are drawn, they still surround the whole edge.
    clouds.placeAt((isInner ? k : k + RIM_CLOUDS - 1) / 2, pose.matrix);
  }
}
