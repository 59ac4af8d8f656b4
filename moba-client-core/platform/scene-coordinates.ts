/**
 * Converts between the flat map of the simulation and the 3D scene. 100 map units are one metre, for heights
 * as well. Scene x = map x, scene z = -map y, and scene y points up.
 */

import { MAP_EXTENT } from '#core/map/layout-geometry';

export { MAP_EXTENT };
export const SCENE_MAP_EXTENT_M = MAP_EXTENT / 100;

export interface ScenePoint {
  x: number;
  y: number;
  z: number;
}

export function coreToScene(x: number, y: number, height = 0): ScenePoint {
  return { x: x / 100, y: height / 100, z: -y / 100 };
}

/** The result's `z` is the height in map units. */
export function sceneToCore(x: number, y: number, z: number): ScenePoint {
  return { x: x * 100, y: -z * 100, z: y * 100 };
}

/** The same direction as an angle in [-PI, PI). */
export function wrapAngle(angle: number): number {
  const turn = Math.PI * 2;
  let rest = (angle + Math.PI) % turn;
  if (rest < 0) rest += turn;
  return rest - Math.PI;
}

/** The shortest rotation from one angle to another, with its sign. */
export function wrapAngleDelta(from: number, to: number): number {
  return wrapAngle(to - from);
}

/** The yaw for a model that faces +z, so that it looks in the unit's direction. */
export function coreFacingToSceneYaw(facing: number): number {
  return wrapAngle(facing + Math.PI / 2);
}
