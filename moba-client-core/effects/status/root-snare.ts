/*
 * Grows thorny vines and two glowing bands from a patch of cracked ground. The vines, thorns and
 * roots are generated once as a merged geometry at the plain size, and each rig scales a copy of
 * it. The first `update` after creation or `restart` fixes the onset, from which a short growth is
 * computed and then a slight, endless breathing. Curves are made first, then tubes and thorns are
 * built along them.
 */
import {
  type BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  type Curve,
  FrontSide,
  NoBlending,
  Object3D,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { createRigSilk } from '#client/effects/status/legible';
import {
  createFloor,
  createPartRig,
  createPiece,
  groupOf,
  type PartRig,
  several,
} from '#client/effects/status/part-rig';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import { createEffectMaterial, SHELLS, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { around, createCurvedBandGeometry, createSurface } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

const { PI, sin, cos } = Math;

/** All lengths in this file are for a snare of this size. */
const PLAIN_SIZE_M = 0.72;
const GROWTH_SEC = 0.2;

/**
 * `start` is an angle in radians and `turns` counts full turns, so the negative value winds the
 * third vine the other way. `girth` multiplies the distance from the axis, not the thickness of
 * the tube.
 */
const VINES = [
  { start: 0.25, turns: 1.55, top: 0.98, girth: 1 },
  { start: 2.38, turns: 1.48, top: 0.86, girth: 1.04 },
  { start: 4.35, turns: -1.42, top: 0.92, girth: 0.98 },
] as const;

/** Created once and copied, because one skill may root a whole wave of minions in a frame. */
let thicket: BufferGeometry | undefined;

/**
 * Thorny vines that grow out of cracked ground and hold the legs. They grow again for every new root effect.
 */
export function createRootSnareRig(sizeM = PLAIN_SIZE_M): PartRig {
  // A size of 1.44 gives 2, which doubles the vines, the bands' radii and the floor's side. The
  // floor's height of 0.042 is the same for all sizes.
  const k = sizeM / PLAIN_SIZE_M;
  const cracks = createEffectMaterial({
    name: 'RootCracks',
    uniforms: { uTime: 0 },
    drawing: ROOT_CRACKS,
    isOnGround: true,
  });
  const bark = createEffectMaterial({
    name: 'RootVine',
    uniforms: { uTime: 0 },
    drawing: ROOT_VINE,
    side: FrontSide,
  });
  // Makes the bark solid: it is drawn in the opaque pass, before transparent pieces, and its depth
  // hides the parts of the bands that run behind a vine.
  bark.setValues({ transparent: false, depthWrite: true, blending: NoBlending });
  const silk = createRigSilk(0x9333ea, 0xfef3c7, 0x3b0764, 0.9);
  const lower = createPiece(createCurvedBandGeometry(0.41 * k, 0.052 * k, 1.88 * PI, 32, 0.02), silk, {
    y: 0.34 * k,
    turned: [0, 0, 0.16],
    order: 32,
  });
  const upper = createPiece(createCurvedBandGeometry(0.35 * k, 0.046 * k, 1.82 * PI, 32, -0.02), silk, {
    y: 0.78 * k,
    turned: [0, 0, -0.15],
    order: 32,
  });
  thicket ??= createThicketGeometry();
  // `scale` rewrites the vertices, and the rig later disposes of its geometries, so both must
  // happen to a copy. The shared original is never put in a group and outlives each rig.
  const vines = groupOf(createPiece(thicket.clone().scale(k, k, k), bark, { order: 29 }), lower, upper);
  // Kept out of the `vines` group, so the growth does not stretch the cracks.
  const floor = createFloor(cracks, { sideM: 1.32 * k, y: 0.042, order: 26 });

  let onsetSec: number | null = null;
  const rig = createPartRig('vuz_root_snare_group', [floor, vines], (t) => {
    cracks.uniforms.uTime.value = bark.uniforms.uTime.value = t;
    silk.uniforms.uTime.value = 1.5 * t;
    lower.rotation.y = 1.15 * t;
    upper.rotation.y = -0.95 * t;
    // Only null counts as unset, so an onset at time 0 is kept.
    onsetSec ??= t;
    // The lower limit matters if the time goes back: a negative value would make the square root
    // and the power below NaN.
    const grown = Math.max(0, t - onsetSec) / GROWTH_SEC;
    // The vines begin wide and flat, then tighten as they rise. After 0.05 seconds `grown` is
    // 0.25, the width 1.16 and the height about 0.63. From 0.2 seconds on the height is 1 and the
    // width varies by 1.2 percent.
    const width = grown < 1 ? 1.36 - 0.4 * Math.sqrt(grown) : 1 + 0.012 * sin(7.5 * t);
    vines.scale.set(width, grown < 1 ? 0.16 + 0.88 * grown ** 0.45 : 1, width);
  });
  return {
    ...rig,
    // Called by the slot when it hides the part. The vines keep their old scale until the next
    // `update`, so that must come before the part is drawn again.
    restart() {
      onsetSec = null;
    },
  };
}

/**
 * Merges three vines, their thorns and four short roots, which never move relative to each other. This takes
 * one draw call instead of 25.
 */
function createThicketGeometry(): BufferGeometry {
  const vines = VINES.map(vineCurve);
  // The 25 pieces are 3 tubes, 18 thorns and 4 roots. Merging needs the same attributes in each
  // piece, so the tubes carry normals and uvs as the cones do.
  return mergeGeometries([
    ...vines.map((vine) => createVineTubeGeometry(vine, 36, 0.044, 0.03, 0.01)),
    ...vines.flatMap((vine) => several(6, (k) => createThornGeometry(vine, 0.14 + (0.74 * k) / 6))),
    ...several(4, (_, angle) => createVineTubeGeometry(rootCurve(angle + 0.55), 16, 0.042, 0.028, 0.012, 5)),
  ]);
}

function vineCurve({ start, turns, top, girth }: (typeof VINES)[number]): Curve<Vector3> {
  const points = several(12, (n) => {
    const q = n / 11;
    // The vine comes in quickly from 0.52 to about 0.39 over the first 16 percent, then narrows
    // slowly to 0.295 with a small wave. The second point, at q = 1/11, has a radius of about
    // 0.446 before `girth`.
    const radius =
      q < 0.16 ? 0.52 - (0.13 * q) / 0.16 : 0.39 - (0.095 * (q - 0.16)) / 0.84 + 0.018 * sin(3 * PI * q);
    return new Vector3(
      ...around(start + TURN * turns * q, girth * radius, n === 0 ? -0.02 : top * q ** 0.92),
    );
  });
  // Centripetal spacing keeps the curve from forming loops or cusps between unevenly spaced
  // points.
  return new CatmullRomCurve3(points, false, 'centripetal');
}

function rootCurve(angle: number): Curve<Vector3> {
  const points = [
    around(angle, 0.58, -0.02),
    around(angle + 0.12, 0.48, 0.18),
    around(angle + 0.28, 0.35, 0.24),
    around(angle + 0.48, 0.33, 0.1),
  ];
  return new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
}

function createThornGeometry(vine: Curve<Vector3>, along: number): BufferGeometry {
  const thorn = new Object3D();
  vine.getPointAt(along, thorn.position);
  // The thorn leans outward from the axis, partly along the vine and a little upward. The sum is
  // normalized before use, because the quaternion is only right for unit vectors.
  const tip = thorn.position.clone().setY(0).setLength(0.75).addScaledVector(vine.getTangentAt(along), 0.42);
  tip.y += 0.25;
  thorn.quaternion.setFromUnitVectors(thorn.up, tip.normalize());
  thorn.scale.setScalar(1.05 - 0.45 * along);
  thorn.updateMatrix();
  // The cone is centred on its origin, with half its height at 0.0575. Moving it by 0.052 leaves
  // the base just behind the vine's centre line, so no gap shows at the bark.
  return new ConeGeometry(0.022, 0.115, 4).translate(0, 0.052, 0).applyMatrix4(thorn.matrix);
}

/** A knotted tube along a curve that gets thinner toward its end. */
export function createVineTubeGeometry(
  curve: Curve<Vector3>,
  segments: number,
  startRadius: number,
  midRadius: number,
  endRadius: number,
  radialSegments = 6,
): BufferGeometry {
  const { normals, binormals } = curve.computeFrenetFrames(segments, false);
  const [positions, uvs, indices]: [number[], number[], number[]] = [[], [], []];
  for (const [ring, centre] of curve.getPoints(segments).entries()) {
    const f = ring / segments;
    // Goes from the start radius to the middle one and on to the end one. With 0.044, 0.03 and
    // 0.01, a quarter of the way gives 0.037 and three quarters gives 0.02.
    const taper = midRadius + ((f < 0.5 ? startRadius : endRadius) - midRadius) * Math.abs(2 * f - 1);
    const radius = taper * (1 + 0.12 * sin(22 * f));
    // The first corner is repeated at the end of each ring, so that the texture can run from 0 to
    // 1 without a smeared seam.
    for (let side = 0; side <= radialSegments; side += 1) {
      const angle = (TURN * side) / radialSegments;
      const vertex = centre.clone().addScaledVector(normals[ring]!, radius * cos(angle));
      positions.push(...vertex.addScaledVector(binormals[ring]!, radius * sin(angle)));
      uvs.push(side / radialSegments, 3.2 * f);
      if (ring === segments || side === radialSegments) continue;
      // A ring holds one vertex more than it has sides. With 6 sides, ring 1 and side 2 give 9 and
      // 16, and the triangles 9, 10, 16 and 10, 17, 16. Their winding matters, because the bark
      // draws front faces only.
      const here = ring * (radialSegments + 1) + side;
      const ahead = here + radialSegments + 1;
      indices.push(here, here + 1, ahead, here + 1, ahead + 1, ahead);
    }
  }
  const geometry = createSurface(positions, uvs, indices);
  geometry.computeVertexNormals();
  return geometry;
}

const ROOT_CRACKS = STATUS_LIGHTS.add(/* glsl */ `
void main() {${DISC_GLSL}
  float edge = 0.78 + 0.07 * sin(4.0 * atan(at.y, at.x)) + 0.3 * (texture2D(uNoiseTex, vUv).r - 0.5);
  float cracks = unit(2.2 * texture2D(uRuneCrackTex, vUv).r * (0.75 + 0.25 * sin(9.0 * r - 4.6 * uTime)));
  cracks = max(cracks, 0.85 * bell(r - edge, 0.06));
  float alpha = min(0.88, (0.52 * fall(edge - 0.05, edge + 0.05, r) + cracks) * fall(0.75, 1.0, r));
  if (alpha < 0.015) discard;
  vec3 color = mix(picked(0.1, 0.03, 0.2), picked(0.62, 0.26, 0.96), cracks);
  paint(mix(color, picked(0.95, 0.84, 1.0), 0.5 * rise(0.85, 1.0, cracks)), alpha, min(0.94, alpha * mix(0.94, 0.62, cracks)));
}`);

/**
 * The light veins move along the vine with `uTime`, while the grain stays fixed to the bark.
 */
const ROOT_VINE = SHELLS.add(/* glsl */ `
void main() {
  vec4 grain = texture2D(uNoiseTex, vUv);
  float light = sunlight(vec3(0.45, 0.82, 0.36)) * (0.7 + 0.6 * grain.b);
  vec3 color = mix(picked(0.13, 0.04, 0.27), picked(0.42, 0.14, 0.72), unit(light));
  color = mix(color, 1.15 * picked(0.84, 0.62, 1.0), 0.88 * pow(1.0 - facing(), 2.2));
  float veins = rise(0.6, 0.95, texture2D(uNoiseTex, vec2(vUv.x, 0.6 * vUv.y - 0.72 * uTime)).g);
  paint(mix(color, 1.12 * picked(1.0, 0.94, 0.82), veins * (0.55 + 0.25 * sin(5.2 * uTime))), 1.0, 1.0);
}`);
