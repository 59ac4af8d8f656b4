import { type BufferGeometry, DoubleSide, type IUniform, ShaderMaterial } from 'three';
import { premultipliedBlendOptions } from '#client/effects/toolkit/effect-material';
import { DISPLAY_COLOR_GLSL } from '#client/map/fog/fog-shading';
import { ShaderFamily } from '#client/render/shader-family';

export interface GlowDrawing {
  name: string;
  /** Declares uniforms and varyings for both stages. */
  inputs?: string;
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

/** Materials may share records: one write then reaches all of them. */
export type GlowMaker = (uniforms: Record<string, IUniform>) => ShaderMaterial;

/**
 * Materials for veils, motes and lights: transparent, seen from both sides, hiding nothing and untouched by haze. All
 * that one family draws is one shader program. Drawings are added where their module begins, so that the first material
 * finds them all.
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

/** What a surface's fragment stage knows of its place: texture coordinates, and metres in the scene. */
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

/** What lies, hangs or stands as one surface. Its shapes have normals: see `shareSheetProgram`. */
export const GLOW_SHEETS = new GlowFamily();
/** Clouds of points that know their whole way. */
export const GLOW_MOTES = new GlowFamily();
/** Points whose owner moves them. */
export const GLOW_SPARKS = new GlowFamily();

/**
 * The library builds another program for shapes without normals. What never looks at them takes its places for them,
 * which costs nothing.
 */
export function shareSheetProgram(geometry: BufferGeometry): void {
  geometry.setAttribute('normal', geometry.getAttribute('position'));
}
