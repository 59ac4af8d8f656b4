import type { Object3D } from 'three';
import { MAP_EXTENT, SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import type { MapLayout } from '#core/model/map-layout';

/** Length of the single lane relative to the classic middle lane. */
const STRIP_SCALE = 107 / 164.289;
const STRIP_CENTRE = { x: 64, z: -14 };

/** Moves and scales an object that was made for the classic map so that it fits another one. */
export function applyS38VariantTransform(object: Object3D, { variant, width }: MapLayout): void {
  object.position.set(0, 0, 0);
  object.rotation.set(0, 0, 0);
  object.scale.set(1, 1, 1);
  if (variant === 'classic_3v3') {
    object.scale.set(width / MAP_EXTENT, 1, width / MAP_EXTENT);
  } else if (variant === 'aram') {
    // Rotates the object so that the classic middle lane lies along the single lane.
    object.scale.set(STRIP_SCALE, 1, STRIP_SCALE);
    object.rotation.y = -Math.PI / 4;
    object.position.set(STRIP_CENTRE.x - STRIP_SCALE * SCENE_MAP_EXTENT_M * Math.SQRT1_2, 0, STRIP_CENTRE.z);
  }
}
