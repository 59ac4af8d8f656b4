/*
 * Encases a frozen unit's legs in ice. The shards are built one by one, placed by the SHARDS table
 * and merged into a single geometry, so they stand still and only their shader is animated. The
 * snowflakes are separate sprites, which the callback moves, fades and turns from the time alone.
 * A frost circle lies beneath, and the whole scales with `sizeM` apart from heights and the
 * flakes' own size.
 */
import { type BufferGeometry, FrontSide, Object3D } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { createRigSprite } from '#client/effects/status/legible';
import {
  createFloor,
  createPartRig,
  createPiece,
  type PartRig,
  putOnCircle,
  several,
} from '#client/effects/status/part-rig';
import { createRuneCircleMaterial } from '#client/effects/status/rune-circle';
import { createEffectMaterial, SHELLS } from '#client/effects/toolkit/effect-material';
import { around, createSurface } from '#client/effects/toolkit/strip-geometries';

const { PI, sin, cos } = Math;

/**
 * Tall shards inside, and short ones outside that lean outward more. Distances are shares of the prison's
 * size.
 */
const SHARDS: readonly (readonly [
  angle: number,
  distance: number,
  height: number,
  width: number,
  tilt: number,
])[] = [
  [2.25, 0.36, 0.96, 0.96, 0.14],
  [2.6, 0.42, 0.58, 0.78, 0.32],
  [0.55, 0.36, 0.92, 0.94, 0.16],
  [0.92, 0.42, 0.54, 0.74, 0.34],
  [0.18, 0.38, 0.42, 0.68, 0.42],
  [3.75, 0.38, 1.02, 0.98, 0.12],
  [3.35, 0.44, 0.56, 0.74, 0.34],
  [5.15, 0.38, 0.98, 0.96, 0.14],
  [4.75, 0.44, 0.52, 0.72, 0.36],
  [5.55, 0.4, 0.4, 0.68, 0.44],
];

/** Ice crystals around the legs of a frozen unit, on a patch of frost, with falling snow. */
export function createFreezeIceRig(sizeM = 0.72): PartRig {
  const crystal = createEffectMaterial({
    name: 'IceCrystal',
    uniforms: { uTime: 0 },
    drawing: ICE_CRYSTAL,
    side: FrontSide,
  });
  const frost = createRuneCircleMaterial('freeze', 0x0284c7, 0xf0f9ff, 0.92);
  frost.uniforms.uDeep.value.setHex(0x0c4a6e);
  const flakes = several(6, () => createRigSprite('snowflake', 0.19, 0.19, 0.92, 34));
  const pieces = [
    createPiece(createClusterGeometry(sizeM), crystal, { order: 30 }),
    createFloor(frost, { sideM: 2.45 * sizeM, y: 0.055, order: 28 }),
    ...flakes,
  ];

  return createPartRig('vuz_freeze_ice_group', pieces, (t) => {
    crystal.uniforms.uTime.value = frost.uniforms.uTime.value = t;
    for (let k = 0; k < flakes.length; k += 1) {
      const flake = flakes[k]!;
      const phase = k / flakes.length;
      // The share of the fall that is done. A fall takes about 2.4 seconds, and the flakes start a
      // sixth of it apart.
      const fallen = (0.42 * t + phase) % 1;
      const angle = 2 * PI * phase + 0.3 + 0.25 * sin(1.8 * t + 6.28 * phase);
      // Even flakes fall closer in than odd ones, each from a height of 1.85 down to 0.20.
      putOnCircle(flake, angle, sizeM * (k % 2 === 0 ? 0.68 : 1)).position.y = 1.85 - 1.65 * fallen;
      // The opacity is zero at both ends of the fall, which hides the jump back to the top.
      // Opacity and rotation belong to the material, so flakes must not share one.
      flake.material.opacity = 0.9 * sin(PI * fallen);
      flake.material.rotation = 0.9 * t + 6.28 * phase;
    }
  });
}

/** Merges all shards, so that they take one draw call. */
function createClusterGeometry(sizeM: number): BufferGeometry {
  const shards = SHARDS.map(([angle, distance, height, width, tilt]) => {
    // This object is never drawn; it only turns position, rotation and scale into a matrix.
    const shard = putOnCircle(new Object3D(), angle, sizeM * distance);
    shard.position.y = 0.01;
    // The order of rotation makes it turn about its own axis first and then lean. Otherwise half of the
    // shards would lean inward.
    shard.rotation.set(sin(angle) * tilt, -angle, -cos(angle) * tilt, 'XZY');
    shard.scale.set(width, height, width);
    // Setting position, rotation or scale does not change the matrix by itself. Without this call
    // every shard would stay at the origin.
    shard.updateMatrix();
    // applyMatrix4 changes the geometry in place, so each shard needs a fresh one.
    return createIceShardGeometry(0.17, 1).applyMatrix4(shard.matrix);
  });
  return mergeGeometries(shards);
}

/** Six flat sides, with a tip slightly off the centre and no bottom. */
export function createIceShardGeometry(radius = 0.16, height = 1): BufferGeometry {
  // Vertices 0 to 5 form the foot, 6 to 11 the shoulder at 0.72 of the height, and 12 is the tip.
  // Radii alternate and the shoulder is twisted by 0.08, so the sides look uneven.
  const positions = [
    ...several(6, (k, angle) => around(angle, radius * (k % 2 === 0 ? 0.88 : 1.12), 0)),
    ...several(6, (k, angle) => around(angle + 0.08, radius * (k % 2 === 0 ? 1 : 0.78), 0.72 * height)),
    [0.08 * radius, height, -0.06 * radius],
  ];
  const uvs = [...several(6, (k) => [k / 6, 0]), ...several(6, (k) => [k / 6, 0.72]), [0.5, 1]];
  const sides = several(6, (k) => {
    // The remainder closes the ring: side 5 joins vertices 5 and 11 to 0 and 6. Each side has two
    // triangles up to the shoulder and one to the tip.
    const next = (k + 1) % 6;
    return [k, next + 6, next, k, k + 6, next + 6, k + 6, 12, next + 6];
  });
  // Splitting shared vertices before the normals are computed gives each triangle a flat normal.
  // In the other order the edges would be shaded smooth.
  const geometry = createSurface(positions.flat(), uvs.flat(), sides.flat()).toNonIndexed();
  geometry.computeVertexNormals();
  return geometry;
}

/**
 * Mixes the light with a version rounded to steps, so that facets look cut: 0.6 becomes about 0.64
 * before the noise is added. Edges seen from the side and tips turn nearly white, and opacity
 * rises from 0.74 to 0.96 towards the outline.
 */
const ICE_CRYSTAL = SHELLS.add(/* glsl */ `
void main() {
  float light = sunlight(vec3(0.45, 0.85, 0.35));
  light = mix(light, floor(4.0 * light) / 3.0, 0.55) + 0.2 * (texture2D(uNoiseTex, vUv + 0.03 * uTime).r - 0.5);
  float outline = pow(1.0 - facing(), 2.1);
  vec3 color = mix(picked(0.03, 0.19, 0.33), picked(0.05, 0.58, 0.86), unit(0.8 * light + 0.5 * vUv.y));
  color = mix(color, 1.15 * picked(0.92, 0.98, 1.0), min(0.95, 0.5 * outline + 0.8 * rise(0.74, 1.0, vUv.y)));
  float alpha = mix(0.74, 0.96, outline);
  paint(color, alpha, alpha * mix(0.9, 0.62, outline));
}`);
