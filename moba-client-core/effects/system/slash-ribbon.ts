/*
 * Draws a slash by taking a pooled mesh and rewriting its vertices for the wanted radius, width,
 * direction and tilt. The geometry from `create` therefore only fixes the vertex layout, and
 * `pose` later drives the fade.
 */
import { type BufferGeometry, Mesh } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { HOT_CORE_HEX, recolor, setLife } from '#client/effects/system/pooled-shapes';
import { createSlashArcGeometry } from '#client/effects/toolkit/strip-geometries';
import { createSlashArcMaterial } from '#client/effects/toolkit/strip-materials';

/**
 * Both the geometry and the loop that rewrites it use this, so they agree on 33 pairs of vertices,
 * the inner one first.
 */
const SEGMENTS = 32;
const ARC = 0.92 * Math.PI;
const NARROWEST_M = 0.22;

/** A crescent-shaped blade around a point of the scene. `angle` is in the plane of the map. */
export function spawnSlashRibbon(
  stage: EffectStage,
  x: number,
  y: number,
  z: number,
  angle: number,
  radiusM: number,
  widthM: number,
  colorHex: number,
  lifeSec = 0.26,
  tilt = 0,
): void {
  const { root } = stage.take(SLASH_RIBBON, lifeSec);
  root.position.set(x, y, z);
  recolor(root.material, colorHex, 0.95);
  const corners = root.geometry.getAttribute('position');
  for (let k = 0; k <= SEGMENTS; k += 1) {
    const along = k / SEGMENTS;
    // Full until 72% of the arc, then down to 0 at the tip. The clamps keep negative numbers, even
    // tiny rounding errors, away from the fractional powers, which would give NaN.
    const taper = Math.max(0, 1 - Math.max(0, (along - 0.72) / 0.28) ** 1.8) ** 0.72;
    // Halfway up the growing part, at 0.37, this is 0.5 ** 0.76, about 0.59. With radius 2 and
    // width 1, the blade then reaches from about 1.47 to 2.27.
    const thickness = Math.max(0.04, taper * Math.min(1, along / 0.74) ** 0.76);
    const outer = radiusM + 0.45 * widthM * thickness;
    const inner = Math.max(NARROWEST_M, outer - 1.35 * widthM * thickness);
    const lift = (along - 0.5) * radiusM * Math.sin(tilt);
    // The angle is subtracted because the scene's z runs against the map's y. The middle of the
    // arc points to (cos, -sin) of `angle`.
    const cos = Math.cos(ARC * (along - 0.5) - angle);
    const sin = Math.sin(ARC * (along - 0.5) - angle);
    corners.setXYZ(2 * k, inner * cos, 0.55 * lift, inner * sin);
    corners.setXYZ(2 * k + 1, outer * cos, lift + 0.12 * thickness, outer * sin);
  }
  corners.needsUpdate = true;
  // Culling relies on these bounds, and the mesh may have had another size in its previous use.
  root.geometry.computeBoundingSphere();
}

type Ribbon = { root: Mesh<BufferGeometry, ReturnType<typeof createSlashArcMaterial>> };

export const SLASH_RIBBON: EffectKind<Ribbon> = {
  spares: 24,
  create() {
    // Placeholder colours, since `spawnSlashRibbon` recolours the material on each use.
    const colors = { primaryHex: HOT_CORE_HEX, coreHex: HOT_CORE_HEX };
    const material = createSlashArcMaterial({ ...colors, scrollSpeed: 2.2 });
    return { root: ordered(new Mesh(createSlashArcGeometry(1, 2, ARC, SEGMENTS), material), 23) };
  },
  pose: ({ root, age }, t) => setLife(root.material, t, age),
};
