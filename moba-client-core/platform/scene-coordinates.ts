/**
 * The one conversion between the simulation's flat map and the 3D scene: 100 map units are one
 * metre, heights included; scene x = map x, scene z = -map y, scene y points up.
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

/** The signed shortest turn from one angle to another. */
export function wrapAngleDelta(from: number, to: number): number {
  return wrapAngle(to - from);
}

/** Yaw that turns a model whose front is its own +z to a unit's facing. */
export function coreFacingToSceneYaw(facing: number): number {
  return wrapAngle(facing + Math.PI / 2);
}
