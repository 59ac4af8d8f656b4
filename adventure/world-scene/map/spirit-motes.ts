/*
 * Scatters glowing points above the ground and lets them bob. Places and phases are drawn at
 * random once; afterwards the vertex shader derives the motion from the shared time, so the
 * buffers stay unchanged.
 */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  MathUtils,
  Points,
  ShaderMaterial,
} from 'three';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { isLargeMap, type SharedTime } from '#adventure/world-scene/map/map-meta';

const MOTE_COLORS: ReadonlyMap<string, number> = new Map([
  ['world_yaoyu', 0xff7849],
  ['stage_arena_flame', 0xff7849],
  ['world_yunhai', 0x7dd3fc],
  ['stage_arena_celestial', 0x7dd3fc],
]);

export function createSpiritMotes(halfSize: number, mapId: string, time: SharedTime): Points {
  const count = isLargeMap(halfSize) ? 180 : 100;
  const positions = new Float32Array(3 * count);
  for (let k = 0; k < count; k += 1) {
    // Keeps to 85 % of the half size: with 100, x and z run from -85 to 85.
    const x = MathUtils.randFloatSpread(1.7 * halfSize);
    const z = MathUtils.randFloatSpread(1.7 * halfSize);
    positions.set([x, sampleRegionHeight(mapId, x, z) + 0.6 + 8.5 * Math.random(), z], 3 * k);
  }
  // Random offsets in the sine keep the points from rising and sinking together.
  const phases = Float32Array.from({ length: count }, () => 2 * Math.PI * Math.random());
  const motes = new Points(
    new BufferGeometry()
      .setAttribute('position', new BufferAttribute(positions, 3))
      .setAttribute('phase', new BufferAttribute(phases, 1)),
    new ShaderMaterial({
      uniforms: { uTime: time, uColor: { value: new Color(MOTE_COLORS.get(mapId) ?? 0xfde68a) } },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      depthWrite: false,
      blending: AdditiveBlending,
    }),
  );
  motes.name = 'MmoSpiritMotes';
  return motes;
}

/**
 * The size falls with distance: 24 / 6 m gives 4 pixels, limited to 7 up close and to 2 from 12 m
 * on.
 */
const VERTEX = /* glsl */ `
uniform float uTime;
attribute float phase;
void main() {
  vec4 seen = modelViewMatrix * vec4(position + vec3(0.0, sin(0.9 * uTime + phase) * 0.65, 0.0), 1.0);
  gl_PointSize = clamp(24.0 / max(1.0, -seen.z), 2.0, 7.0);
  gl_Position = projectionMatrix * seen;
}`;

/**
 * Cuts the square point to a disc; alpha falls from 0.68 in the centre to 0 at the rim, where r2
 * is 0.25.
 */
const FRAGMENT = /* glsl */ `
uniform vec3 uColor;
void main() {
  vec2 offset = gl_PointCoord - 0.5;
  float r2 = dot(offset, offset);
  if (r2 > 0.25) discard;
  gl_FragColor = vec4(uColor, (1.0 - 4.0 * r2) * 0.68);
  #include <colorspace_fragment>
}`;
