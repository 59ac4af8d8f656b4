import { type PerspectiveCamera, Plane, Raycaster, Vector2, Vector3 } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { Vec2 } from '#core/model/basics';

/** Differences in height below this count as level, in metres. */
const LEVEL_M = 0.01;

const raycaster = new Raycaster();
const devicePoint = new Vector2();
const level = new Plane(new Vector3(0, 1, 0), 0);
const hit = new Vector3();
const projected = new Vector3();

/**
 * The map point below a screen point. It is found by intersecting with a horizontal plane and adjusting the
 * plane to the height of the ground.
 */
export function groundUnderScreenPoint(camera: PerspectiveCamera, nx: number, ny: number): Vec2 | null {
  rayThroughScreenPoint(camera, nx, ny);
  const point = hitLevel(0);
  if (!point) return null;
  const height = terrainElevationAtCore(point.x, point.y);
  if (Math.abs(height) <= LEVEL_M) return point;
  const raised = hitLevel(height);
  if (!raised) return point;
  const raisedHeight = terrainElevationAtCore(raised.x, raised.y);
  if (Math.abs(raisedHeight - height) <= LEVEL_M) return raised;
  return hitLevel(raisedHeight) ?? raised;
}

/** The next call of a function in this file overwrites the ray. */
export function rayThroughScreenPoint(camera: PerspectiveCamera, nx: number, ny: number): Raycaster {
  raycaster.setFromCamera(devicePoint.set(2 * nx - 1, 1 - 2 * ny), camera);
  return raycaster;
}

export function screenPointOfGround(camera: PerspectiveCamera, point: Vec2, heightM: number): Vec2 | null {
  const y = terrainElevationAtCore(point.x, point.y) + heightM;
  projected.set(point.x / 100, y, -point.y / 100).project(camera);
  const { x, y: up, z: depth } = projected;
  if (!Number.isFinite(x) || !Number.isFinite(up) || !(depth >= -1 && depth <= 1)) return null;
  return { x: (x + 1) / 2, y: (1 - up) / 2 };
}

function hitLevel(height: number): Vec2 | null {
  level.constant = -height;
  return raycaster.ray.intersectPlane(level, hit) && { x: hit.x * 100, y: -hit.z * 100 };
}
