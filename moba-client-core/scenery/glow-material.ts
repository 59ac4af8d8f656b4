import { Color, DoubleSide, type IUniform, ShaderMaterial } from 'three';
import { premultipliedBlendOptions } from '#client/effects/toolkit/effect-material';
import { DISPLAY_COLOR_GLSL } from '#client/map/fog/fog-shading';

interface GlowMaterialPlan {
  name: string;
  /** Both stages find them declared. Materials may share records: one write then reaches all of them. */
  uniforms: Record<string, IUniform>;
  /** Sees `GLOW_GLSL`, as the fragment stage does. */
  vertex?: string;
  /** Ends with a call of `glow` or `shine`. */
  fragment: string;
  /**
   * How much it hides of what lies behind: 1 like a veil, 0 like pure light, which a bright sky would swallow. Above 1 it
   * casts a shade there, on which its light shows.
   */
  cover?: number;
}

/** A material for veils, motes and lights: transparent, seen from both sides, hiding nothing and untouched by haze. */
export function createGlowMaterial(plan: GlowMaterialPlan): ShaderMaterial {
  const { name, uniforms, vertex = SURFACE_VERTEX, fragment, cover = 1 } = plan;
  const declarations = Object.entries(uniforms).map(([key, { value }]) => `uniform ${declare(key, value)};`);
  const shared = [...declarations, GLOW_GLSL].join('\n');
  return new ShaderMaterial({
    name,
    uniforms,
    vertexShader: shared + vertex,
    fragmentShader: `${shared}const float COVER = ${cover.toFixed(2)};${PAINT_GLSL}${fragment}`,
    ...premultipliedBlendOptions(),
    side: DoubleSide,
  });
}

function declare(name: string, value: unknown): string {
  if (typeof value === 'number') return `float ${name}`;
  if (value instanceof Color) return `vec3 ${name}`;
  return Array.isArray(value) ? `vec4 ${name}[${value.length}]` : `vec4 ${name}`;
}

/** `ramp` also falls: it takes its bounds in either order. */
const GLOW_GLSL = /* glsl */ `
float unit(float x) { return clamp(x, 0.0, 1.0); }
float ramp(float from, float to, float x) {
  float share = unit((x - from) / (to - from));
  return share * share * (3.0 - 2.0 * share);
}
float bell(float x) { return exp(-x * x); }
float hash(vec2 p) {
  vec2 q = fract(p * vec2(123.34, 456.21));
  q += dot(q, q + 45.32);
  return fract(q.x * q.y);
}
float noise(vec2 p) {
  vec2 cell = floor(p);
  vec2 f = fract(p);
  vec2 w = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(hash(cell), hash(cell + vec2(1.0, 0.0)), w.x),
    mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0, 1.0)), w.x),
    w.y);
}
vec2 turned(vec2 p, float angle) {
  float c = cos(angle), s = sin(angle);
  return vec2(c * p.x - s * p.y, s * p.x + c * p.y);
}
`;

/** `glow` takes light, as the scene's lamps give it; `shine` a colour as the screen shows it, and above 1 it blooms. */
const PAINT_GLSL = /* glsl */ `
${DISPLAY_COLOR_GLSL}
void shine(vec3 color, float alpha) {
  float heat = max(1.0, max(color.r, max(color.g, color.b)));
  gl_FragColor = vec4(displayToOutput(color / heat) * heat * alpha, unit(alpha * COVER));
}
void glow(vec3 color, float alpha) {
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * alpha, unit(alpha * COVER));
}
`;

const SURFACE_VERTEX = /* glsl */ `
varying vec2 vUv;
varying vec3 vPlace;
void main() {
  vec4 place = modelMatrix * vec4(position, 1.0);
  vUv = uv;
  vPlace = place.xyz;
  gl_Position = projectionMatrix * viewMatrix * place;
}`;

/** What a surface's fragment stage knows of its place: texture coordinates, and metres in the scene. */
export const SURFACE_INPUTS = /* glsl */ `
varying vec2 vUv;
varying vec3 vPlace;
`;
