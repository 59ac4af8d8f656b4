import { DoubleSide, type IUniform, ShaderMaterial } from 'three';
import { EFFECT_GLSL } from '#client/effects/toolkit/effect-material';
import { ShaderFamily } from '#client/render/shader-family';

/** Shared by all materials of a cast, so that writing a value once updates all its meshes. */
export interface CastUniforms {
  /** Seconds since the cast began. For a warning, the progress of the windup from 0 to 1. */
  time: IUniform<number>;
  fade: IUniform<number>;
  /** 1 if the caster is the viewer's enemy. */
  enemy: IUniform<number>;
}

export interface CastShader {
  /** Must set `seen`, the position relative to the camera. Usually one of `VERTEX_MODES`. */
  vertex: string;
  /**
   * Can read `vUv`, and `at`, `r` and `angle` as on a disc, where angle 0 points forward. Must end with a
   * call of `paint`.
   */
  fragment: string;
}

export const VERTEX_MODES = {
  plain: 'seen = modelViewMatrix * vec4(position, 1.0);',
  /**
   * Moves the area closer to the camera without changing its place on the screen, so that uneven ground does
   * not cover parts of it.
   */
  ground: 'seen = modelViewMatrix * vec4(position, 1.0); seen.xyz -= 0.4 * normalize(seen.xyz);',
  billboard: 'seen = modelViewMatrix[3] + vec4(position.xy * size.xy, 0.0, 0.0);',
} as const;

/**
 * Creates the materials for one hero's casts. They share a shader program, and their fragment shaders may
 * call the functions of the header. Colours are display colours and are not affected by light.
 */
export function castMaterials<Piece extends string>(
  hero: string,
  header: string,
  pieces: Readonly<Record<Piece, CastShader>>,
): (piece: Piece, uniforms: CastUniforms) => ShaderMaterial {
  const family = new ShaderFamily({ vertex: VERTEX_HEADER, fragment: FRAGMENT_HEADER + header });
  const drawings = new Map<string, number>();
  for (const [piece, { vertex, fragment }] of Object.entries<CastShader>(pieces))
    drawings.set(
      piece,
      family.add({
        vertex: `${VERTEX_OPENING}${vertex}${VERTEX_CLOSING}`,
        fragment: `${FRAGMENT_OPENING}${fragment}\n}`,
      }),
    );
  return (piece, { time, fade, enemy }) =>
    new ShaderMaterial({
      name: `${hero}_${piece}`,
      uniforms: { time, fade, enemy, uDrawing: { value: drawings.get(piece) } },
      ...family.getShaders(),
      transparent: true,
      depthWrite: false,
      toneMapped: false,
      side: DoubleSide,
    });
}

const SHARED = /* glsl */ `
uniform float time;
varying vec2 vUv;
varying vec3 vNormal;
varying vec3 vView;
varying vec3 vPlace;`;

const VERTEX_HEADER = /* glsl */ `${SHARED}
// A line that is always at least one pixel wide.
vec4 ribbonAt(vec3 spine, float aside) {
  vec4 seen = modelViewMatrix * vec4(spine, 1.0);
  vec3 across = cross(normalize(modelViewMatrix[2].xyz), normalize(seen.xyz));
  return seen + aside * vec4(length(across) < 0.001 ? vec3(1.0, 0.0, 0.0) : normalize(across), 0.0);
}`;

const VERTEX_OPENING = /* glsl */ `
void main() {
  vec3 size = vec3(length(modelMatrix[0].xyz), length(modelMatrix[1].xyz), length(modelMatrix[2].xyz));
  vec4 seen;
`;

const VERTEX_CLOSING = /* glsl */ `
  vUv = uv;
  vNormal = normalMatrix * normal;
  vView = -seen.xyz;
  vPlace = position;
  gl_Position = projectionMatrix * seen;
}`;

const FRAGMENT_HEADER = /* glsl */ `${SHARED}${EFFECT_GLSL}
uniform float fade;
uniform float enemy;
// A line that is never thinner than a pixel.
float band(float off, float halfWidth) {
  float pixel = min(0.06, fwidth(off));
  return fall(max(0.0, halfWidth - 0.4 * pixel), halfWidth + pixel + 1e-5, abs(off));
}
float hash(vec2 p) {
  vec3 q = fract(p.xyx * vec3(0.1031, 0.1030, 0.0973));
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}
// The angle to the centre of the nearest of n equal sectors.
float fold(float angle, float wedges) { return abs(fract(angle * wedges / TURN + 0.5) - 0.5) * TURN / wedges; }
vec2 polar(float r, float angle) { return r * vec2(cos(angle), sin(angle)); }
// Blends a colour over the previous ones.
void lay(inout vec4 picture, vec3 color, float alpha) { picture = mix(picture, vec4(color, 1.0), unit(alpha)); }
void paint(vec3 color, float alpha) {
  alpha = unit(alpha * fade);
  if (alpha < 0.004) discard;
  color = max(color, 0.0);
  gl_FragColor = vec4(picked(color.r, color.g, color.b), alpha);
  #include <colorspace_fragment>
}
void paint(vec4 picture) { paint(picture.rgb / max(picture.a, 1e-4), picture.a); }
`;

const FRAGMENT_OPENING = /* glsl */ `
void main() {
  vec2 at = 2.0 * vUv - 1.0;
  float r = length(at);
  float angle = atan(-at.x, -at.y);
  vec4 picture = vec4(0.0);
`;
