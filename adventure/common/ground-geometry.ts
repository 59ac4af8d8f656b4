import { atan2, cos, hypot, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

const LEAST_LENGTH = 0.001;
/** A resting thumb moves a little. */
const STICK_DEAD_ZONE = 0.08;

export function groundDistance(a: ScenePoint, b: ScenePoint): number {
  return hypot(b.x - a.x, b.z - a.z);
}

/** A unit vector; (0, 0) if both points are the same. */
export function directionTo(from: ScenePoint, to: ScenePoint): ScenePoint {
  const length = Math.max(LEAST_LENGTH, groundDistance(from, to));
  return { x: (to.x - from.x) / length, z: (to.z - from.z) / length };
}

export function facingTo(from: ScenePoint, to: ScenePoint): number {
  return atan2(to.x - from.x, to.z - from.z);
}

export function facingVector(facing: number): ScenePoint {
  return { x: sin(facing), z: cos(facing) };
}

export function advanced(from: ScenePoint, direction: ScenePoint, distance: number): ScenePoint {
  return { x: from.x + direction.x * distance, z: from.z + direction.z * distance };
}

export function placeAt(body: ScenePoint, { x, z }: ScenePoint): void {
  body.x = x;
  body.z = z;
}

/** A point on a circle around the centre; the angle is measured from +x towards +z. */
export function pointAround(centre: ScenePoint, angle: number, distance: number): ScenePoint {
  return { x: centre.x + cos(angle) * distance, z: centre.z + sin(angle) * distance };
}

/** Whether the player steers with the stick or the keys. */
export function isTilted({ x, z }: ScenePoint): boolean {
  return hypot(x, z) > STICK_DEAD_ZONE;
}
