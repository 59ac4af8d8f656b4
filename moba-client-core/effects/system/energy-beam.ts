/*
 * Shows a straight beam between two map points for a fraction of a second. The spawn function
 * turns both ends into scene points, takes a pooled mesh from the stage and stretches it once.
 * After that the pose function only thins and fades it, so the beam does not follow units that
 * move.
 */
import { type BufferGeometry, Mesh, type MeshBasicMaterial, type Object3D, Vector3 } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { createPaintMaterial, SHAPES } from '#client/effects/system/shared-shapes';

const SHORTEST_M = 0.05;
const OPACITY = 0.92;

/** A beam between two points on the map. Each end has its own height above the ground. */
export function spawnEnergyBeam(
  stage: EffectStage,
  fromCoreX: number,
  fromCoreY: number,
  fromHeightM: number,
  toCoreX: number,
  toCoreY: number,
  toHeightM: number,
  colorHex: number,
  lifeSec = 0.28,
  widthScale = 1,
): void {
  const from = groundPoint(fromCoreX, fromCoreY, fromHeightM);
  const to = groundPoint(toCoreX, toCoreY, toHeightM);
  // Ends that nearly coincide give no usable direction for the rotation, so no beam is taken.
  if (from.distanceTo(to) < SHORTEST_M) return;
  const beam = stage.take(ENERGY_BEAM, lifeSec);
  beam.width = widthScale;
  beam.root.material.color.setHex(colorHex);
  stretchBetween(beam.root, from, to);
}

const ALONG = new Vector3(0, 0, 1);
const WAY = new Vector3();

/** Stretches a body that is one metre long on its z axis between two points. */
export function stretchBetween(body: Object3D, from: Vector3, to: Vector3): void {
  body.position.lerpVectors(from, to, 0.5);
  // The length has to be read before normalize() on the next line, which changes WAY in place.
  body.scale.z = WAY.subVectors(to, from).length();
  body.quaternion.setFromUnitVectors(ALONG, WAY.normalize());
}

export const ENERGY_BEAM: EffectKind<{ root: Mesh<BufferGeometry, MeshBasicMaterial>; width: number }> = {
  spares: 12,
  create: () => ({ root: ordered(new Mesh(SHAPES.beamGeo, createPaintMaterial(0, OPACITY)), 24), width: 1 }),
  // The z scale is left alone, because it holds the beam's length. At t = 0.5 a beam of width 1
  // has opacity 0.46 and thickness 0.7.
  pose({ root, width }, t) {
    root.material.opacity = OPACITY * (1 - t);
    root.scale.x = root.scale.y = width * (1 - 0.6 * t);
  },
};
