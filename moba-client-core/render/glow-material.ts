import { type BufferGeometry, DoubleSide, type IUniform, ShaderMaterial } from 'three';
import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';
import { premultipliedBlendOptions } from '#client/render/premultiplied-blend';
import { ShaderFamily } from '#client/render/shader-family';

export interface GlowDrawing {
  name: string;
  /** Declares uniforms and varyings for both stages. */
  inputs?: string;
  /** Like the fragment shader, it can use the functions of `GLOW_GLSL`. */
  vertex?: string;
  /** Must end with a call of `glow` or `shine`. */
  fragment: string;
  /**
   * How much it covers what is behind it: 1 like a veil, 0 like pure light, which is invisible in front of a
   * bright sky. Values above 1 also darken the background, so that the light stands out.
   */
  cover?: number;
}

/** Materials may share uniform objects, so that one write updates all of them. */
export type GlowMaker = (uniforms: Record<string, IUniform>) => ShaderMaterial;

/**
 * Materials for veils, particles and lights: transparent, visible from both sides, without depth and fog. All
 * drawings of a family share one shader program. Add them when their module loads, so that the first material
 * already contains them all.
 */
export class GlowFamily {
  private readonly family = new ShaderFamily({ vertex: GLOW_GLSL, fragment: GLOW_GLSL + PAINT_GLSL });

  add({ name, inputs = '', vertex = SURFACE_VERTEX, fragment, cover = 1 }: GlowDrawing): GlowMaker {
    const isSurface = vertex === SURFACE_VERTEX;
    const drawing = this.family.add({
      vertex: isSurface ? vertex : inputs + vertex,
      fragment: (isSurface ? SURFACE_INPUTS : '') + inputs + fragment,
    });
    return (uniforms) =>
      new ShaderMaterial({
        name,
        uniforms: { ...uniforms, uDrawing: { value: drawing }, uCover: { value: cover } },
        ...this.family.getShaders(),
        ...premultipliedBlendOptions(),
        side: DoubleSide,
      });
  }
}

/** `ramp` accepts its bounds in either order; with reversed bounds it falls instead of rising. */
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

/**
 * `glow` takes the colour of light in the scene, `shine` a colour as displayed. Values above 1 cause bloom.
 */
const PAINT_GLSL = /* glsl */ `
uniform float uCover;
${DISPLAY_COLOR_GLSL}
void shine(vec3 color, float alpha) {
  float heat = max(1.0, max(color.r, max(color.g, color.b)));
  gl_FragColor = vec4(displayToOutput(color / heat) * heat * alpha, unit(alpha * uCover));
}
void glow(vec3 color, float alpha) {
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * alpha, unit(alpha * uCover));
}
`;

/**
 * The inputs of a surface's fragment shader: texture coordinates, and the position in the scene in metres.
 */
const SURFACE_INPUTS = /* glsl */ `
varying vec2 vUv;
varying vec3 vPlace;
`;

const SURFACE_VERTEX = /* glsl */ `
${SURFACE_INPUTS}
void main() {
  vec4 place = modelMatrix * vec4(position, 1.0);
  vUv = uv;
  vPlace = place.xyz;
  gl_Position = projectionMatrix * viewMatrix * place;
}`;

/** Flat or curved surfaces. Their geometries must have normals: see `shareSheetProgram`. */
export const GLOW_SHEETS = new GlowFamily();
/** Particles whose shader computes their whole movement. */
export const GLOW_MOTES = new GlowFamily();
/** Particles that are moved by their owner. */
export const GLOW_SPARKS = new GlowFamily();

/**
 * The library compiles another program for geometries without normals. For materials that do not use normals,
 * this reuses the positions as normals at no cost.
 */
export function shareSheetProgram(geometry: BufferGeometry): void {
  geometry.setAttribute('normal', geometry.getAttribute('position'));
}
