/*
 * Surrounds a golden unit with twinkling stars above a circle of light on the ground. Each star is
 * a cross of two quads at a place from GLINTS, and all share one quad and one material. The
 * twinkle therefore comes from the scale of each cross, which the callback derives from the time
 * and the star's phase, and not from the shader.
 */
import { Color, PlaneGeometry } from 'three';
import {
  createFloor,
  createHiddenPartRig,
  createPiece,
  groupOf,
  type PartRig,
  several,
} from '#client/effects/status/part-rig';
import { createRuneCircleMaterial } from '#client/effects/status/rune-circle';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';

/**
 * Uneven places and phases keep the stars from forming a visible ring or flashing together.
 */
const GLINTS: readonly (readonly [x: number, y: number, z: number, phase: number])[] = [
  [0.48, 1.56, 0.24, 0],
  [-0.44, 1.32, 0.34, 1.1],
  [0.34, 0.86, -0.38, 2.3],
  [-0.4, 1.7, -0.2, 3.4],
  [0.14, 1.94, 0.34, 4.5],
  [-0.3, 0.64, 0.42, 5.4],
];

/** A base of light and twinkling stars around a unit that has turned to gold. */
export function createGoldenStasisAuraRig(): PartRig {
  const circle = createRuneCircleMaterial('generic', 0xd97706, 0xfffbeb, 0.56);
  const quad = new PlaneGeometry(0.46, 0.46);
  const star = createEffectMaterial({
    name: 'StasisGlint',
    uniforms: { uPrimary: new Color(0xf59e0b), uCore: new Color(0xfffef2) },
    drawing: STASIS_GLINT,
  });
  const glints = GLINTS.map(([x, y, z, phase]) => {
    // The angle is halved because a quad turned by half a turn lies in its own plane again. A
    // quarter turn makes a cross that is visible from every side.
    const cross = groupOf(
      ...several(2, (_, angle) => createPiece(quad, star, { order: 37, turned: [0, angle / 2, 0] })),
    );
    cross.position.set(x, y, z);
    return { cross, phase };
  });
  const plinth = createFloor(circle, { sideM: 2.15, y: 0.05, order: 16 });

  return createHiddenPartRig('golden_stasis_aura', [plinth, ...glints.map(({ cross }) => cross)], (t) => {
    circle.uniforms.uTime.value = 0.65 * t;
    for (const { cross, phase } of glints) {
      // The third power keeps a star small for longer and makes its flash short. The scale runs
      // from 0.18 to 1.23, but halfway through the wave it is only about 0.31.
      cross.scale.setScalar(0.18 + 1.05 * (0.5 + 0.5 * Math.sin(4.4 * t + phase)) ** 3);
      cross.rotation.y = 1.2 * t + phase;
    }
  });
}

/**
 * The smaller of the two distances to the axes is near zero along both, which draws four rays.
 * They narrow outward, as their width shrinks from 0.18 at the centre to 0.02 at the rim.
 */
const STASIS_GLINT = STATUS_LIGHTS.add(/* glsl */ `
void main() {${DISC_GLSL}
  float star = unit(bell(min(abs(at.x), abs(at.y)), 0.02 + 0.16 * (1.0 - r)) * fall(0.7, 1.0, r) + bell(r, 0.22));
  float alpha = min(0.96, star + 0.62 * bell(r, 0.45));
  if (alpha < 0.015) discard;
  paint(mix(uPrimary, 1.24 * uCore, star * star), alpha, min(0.92, alpha * mix(0.75, 0.35, star)));
}`);
