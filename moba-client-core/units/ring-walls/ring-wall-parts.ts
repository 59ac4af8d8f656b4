import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  MeshStandardMaterial,
  RingGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { createPictureMaterial } from '#client/effects/toolkit/picture-material';

const GOLD = 0xf5c542;
const SILVER = 0xcbd5e1;
const DUST = 0x9a7b4f;

/** Geometries that all ring walls share. Those that span the whole ring have a radius of 1. */
export interface RingWallShapes {
  shaft: BufferGeometry;
  blades: BufferGeometry;
  shockRing: BufferGeometry;
  dust: BufferGeometry;
}

/** A halberd stands upright on the ground: 2.2 m of shaft, a spear tip, a collar and two side blades. */
export function buildRingWallShapes(): RingWallShapes {
  const sideBlade = (side: number) =>
    new ConeGeometry(0.03, 0.2, 4).rotateX(0.35 * side).translate(0, 2.27, 0.11 * side);
  const blades = [
    new ConeGeometry(0.05, 0.34, 4).translate(0, 2.37, 0),
    new BoxGeometry(0.035, 0.035, 0.24).translate(0, 2.16, 0),
    sideBlade(-1),
    sideBlade(1),
  ];
  return {
    shaft: new CylinderGeometry(0.04, 0.04, 2.2, 6).translate(0, 1.1, 0),
    blades: mergeGeometries(blades)!,
    shockRing: lieDown(new RingGeometry(0.82, 1, 48)),
    dust: lieDown(new CircleGeometry(1, 32)),
  };
}

/** Created separately for each wall, because each fades on its own. */
export function createRingWallMaterials() {
  const metal = { metalness: 0.85, transparent: true };
  return {
    shaft: new MeshStandardMaterial({ ...metal, color: SILVER, roughness: 0.3 }),
    blades: new MeshStandardMaterial({
      ...metal,
      color: GOLD,
      emissive: GOLD,
      emissiveIntensity: 0.55,
      roughness: 0.25,
    }),
    shockRing: createPictureMaterial({ color: GOLD, opacity: 0.85, blending: AdditiveBlending }),
    dust: createPictureMaterial({ color: DUST, opacity: 0.38 }),
  };
}

export type RingWallMaterials = ReturnType<typeof createRingWallMaterials>;

function lieDown(flat: BufferGeometry): BufferGeometry {
  return flat.rotateX(-Math.PI / 2);
}
