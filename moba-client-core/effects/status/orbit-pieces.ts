/*
 * Makes glowing beads and a faceted standard material for other effects to build on. The beads
 * share one sphere geometry and one shell material, so a single write to the returned time uniform
 * animates the whole ring, while the caller attaches the meshes to a group and moves them.
 */
import { type BufferGeometry, MeshStandardMaterial, SphereGeometry } from 'three';
import { createPiece, putOnCircle, several } from '#client/effects/status/part-rig';
import { createFresnelShellMaterial } from '#client/effects/toolkit/volume-materials';

export const RIBBON_ORDER = 31;
export const MOTE_ORDER = 33;

export interface MotePlan {
  count: number;
  sizeM: number;
  orbitM: number;
  primaryHex: number;
  coreHex: number;
}

/** Glowing beads, evenly spaced around the unit, and the time uniform of their shared material. */
export function createMotes({ count, sizeM, orbitM, primaryHex, coreHex }: MotePlan) {
  const sphere: BufferGeometry = new SphereGeometry(sizeM, 10, 8);
  const shell = createFresnelShellMaterial(primaryHex, coreHex, 0.96);
  // With a count of 4 the beads start at 0, 90, 180 and 270 degrees, at height 0.
  const motes = several(count, (_, angle) =>
    putOnCircle(createPiece(sphere, shell, { order: MOTE_ORDER }), angle, orbitM),
  );
  return { motes, moteTime: shell.uniforms.uTime };
}

export function createCrystalMaterial(
  look: Record<'color' | 'emissive' | 'emissiveIntensity' | 'roughness' | 'metalness', number>,
): MeshStandardMaterial {
  return new MeshStandardMaterial({ ...look, flatShading: true });
}
