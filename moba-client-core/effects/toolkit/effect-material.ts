import { Color, DoubleSide, type IUniform, ShaderMaterial, type Side, type Texture } from 'three';
import { getSharedVfxTextures } from '#client/effects/toolkit/data-textures';
import { premultipliedBlendOptions } from '#client/render/premultiplied-blend';
import { ShaderFamily } from '#client/render/shader-family';
import { clamp } from '#core/kernel/geometry';

type UniformValues = Record<string, number | Color | Texture>;

/**
 * A material with typed uniforms. Three have the same meaning everywhere: `uProgress` is the share of the
 * effect's duration that has passed, `uTime` a time in seconds for movement and flicker, `uOpacity` the
 * strength.
 */
export type EffectMaterial<Values extends UniformValues> = Omit<ShaderMaterial, 'uniforms'> & {
  uniforms: { [Name in keyof Values]: IUniform<Values[Name]> };
} & ShaderMaterial;

/**
 * Effects that share one shader program. Combine effects that appear at about the same time, up to about ten,
 * because drivers also take long to compile very large programs. Each `side` needs its own program, and all
 * shapes must have normals. Add drawings when their module loads, so that the first material already contains
 * them all.
 */
export class EffectFamily {
  private readonly family: ShaderFamily;

  /** `common` holds functions that its fragment shaders may call in addition to `EFFECT_GLSL`. */
  constructor(common = '') {
    this.family = new ShaderFamily({
      vertex: EFFECT_INPUTS + PLACE_GLSL,
      fragment: EFFECT_INPUTS + SURFACE_GLSL + EFFECT_GLSL + common,
    });
  }

  /**
   * Both stages can read `EFFECT_INPUTS`, and must declare any other inputs. `fragment` must end with a call
   * of `paint`; `vertex` must call `place` with the position of the vertex.
   */
  add(fragment: string, vertex = PLAIN_VERTEX): EffectDrawing {
    return { family: this.family, index: this.family.add({ vertex, fragment }) };
  }

  /**
   * For effects so frequent that all of a kind are drawn at once: see `EffectCrowd`. Only `CROWD_UNIFORMS` may
   * differ between them, and `vPlace` and `vNormal` don't follow their meshes.
   */
  addFrequent(fragment: string): EffectDrawing {
    const { index } = this.add(crowdShaderOf(fragment), CROWD_VERTEX);
    return { ...this.add(fragment), crowdIndex: index };
  }
}

export interface EffectDrawing {
  family: ShaderFamily;
  index: number;
  /** Draws the same for many effects at once. */
  crowdIndex?: number;
}

/** The uniforms that differ between the effects of a crowd. A colour and a number share an input. */
export const CROWD_UNIFORMS = ['uPrimary', 'uProgress', 'uCore', 'uOpacity', 'uDeep', 'uIsCrit'] as const;
export const CROWD_INPUTS = ['aRowX', 'aRowY', 'aRowZ', 'aLook0', 'aLook1', 'aLook2'] as const;

const CROWD_VARYINGS = [0, 1, 2].map((k) => `varying vec4 vLook${k};\n`).join('');
const CROWD_VERTEX = /* glsl */ `
${CROWD_INPUTS.map((name) => `attribute vec4 ${name};`).join('\n')}
${CROWD_VARYINGS}
void main() {
  vLook0 = aLook0;
  vLook1 = aLook1;
  vLook2 = aLook2;
  vec4 at = vec4(position, 1.0);
  place(vec3(dot(aRowX, at), dot(aRowY, at), dot(aRowZ, at)));
}`;

/** The same drawing, which finds the values of each effect in place of those uniforms. */
function crowdShaderOf(fragment: string): string {
  const values = CROWD_UNIFORMS.map((name, k) => `#define ${name} vLook${k >> 1}.${k % 2 ? 'a' : 'rgb'}`);
  const ends = CROWD_UNIFORMS.map((name) => `#undef ${name}`);
  return [CROWD_VARYINGS, ...values, fragment, ...ends].join('\n');
}

export interface EffectMaterialPlan<Values extends UniformValues> {
  name: string;
  drawing: EffectDrawing;
  /** The shared textures are always available and need not be listed. */
  uniforms: Values;
  /** Drawn in front of the ground on which it lies. */
  isOnGround?: boolean;
  side?: Side;
}

export function createEffectMaterial<Values extends UniformValues>(
  plan: EffectMaterialPlan<Values>,
): EffectMaterial<Values> {
  const { name, drawing, isOnGround = false, side = DoubleSide } = plan;
  const { noiseTex, runeCrackTex, hexGridTex } = getSharedVfxTextures();
  const textures = { uNoiseTex: noiseTex, uRuneCrackTex: runeCrackTex, uHexTex: hexGridTex };
  const values = Object.entries({ ...textures, ...plan.uniforms, uDrawing: drawing.index });
  return new ShaderMaterial({
    name,
    userData: { crowdDrawing: drawing.crowdIndex },
    uniforms: Object.fromEntries(values.map(([key, value]) => [key, { value }])),
    ...drawing.family.getShaders(),
    ...premultipliedBlendOptions(),
    side,
    polygonOffset: isOnGround,
    polygonOffsetFactor: isOnGround ? -3 : 0,
    polygonOffsetUnits: isOnGround ? -3 : 0,
  }) as EffectMaterial<Values>;
}

const HSL = { h: 0, s: 0, l: 0 };

/** A dark, saturated version of a colour. Code that changes colours in every frame should pass `out`. */
export function deriveDeepColor(hex: number, lightnessScale = 0.24, out = new Color()): Color {
  const { h, s, l } = out.setHex(hex).getHSL(HSL);
  return out.setHSL((h + 0.03) % 1, clamp(s * 1.15, 0.45, 1), clamp(l * lightnessScale, 0.05, 0.22));
}

/** Colours of the body, the bright core and the dark edge. */
export interface EffectColors {
  primaryHex: number;
  coreHex: number;
  /** Derived from the main colour by default. */
  deepHex?: number | undefined;
}

export function colorUniforms({ primaryHex, coreHex, deepHex }: EffectColors, deepScale?: number) {
  const uDeep = deepHex === undefined ? deriveDeepColor(primaryHex, deepScale) : new Color(deepHex);
  return { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uDeep };
}

/** Functions that every effect's fragment shader may call. */
export const EFFECT_GLSL = /* glsl */ `
const float TURN = 6.2831853;
float unit(float x) { return clamp(x, 0.0, 1.0); }
float rise(float from, float to, float x) { return smoothstep(from, to, x); }
float fall(float from, float to, float x) { return 1.0 - smoothstep(from, to, x); }
float bell(float x, float width) { return exp(-x * x / (width * width)); }
float crest(float phase, float sharpness) { return pow(unit(0.5 + 0.5 * sin(phase)), sharpness); }
float easeOut(float x, float power) { return 1.0 - pow(1.0 - unit(x), power); }
// Converts a display colour to linear light.
vec3 picked(float r, float g, float b) { return pow(vec3(r, g, b), vec3(2.2)); }
// What remains of a dissolving shape: everything at 0, and at 1 only densities above 1.
float erode(float density, float front) { return rise(0.0, 0.25, density + 0.25 - 1.25 * front); }
// The less a fragment covers the background, the more it is added as light.
void paint(vec3 color, float alpha, float cover) {
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * alpha, cover);
}`;

const PLAIN_VERTEX = 'void main() { place(position); }';

/** `vPlace` is the position relative to the mesh, `vSeen` the position relative to the camera. */
const EFFECT_INPUTS = /* glsl */ `
uniform vec3 uPrimary;
uniform vec3 uCore;
uniform vec3 uDeep;
uniform vec3 uColor;
uniform float uProgress;
uniform float uTime;
uniform float uOpacity;
uniform sampler2D uNoiseTex;
uniform sampler2D uRuneCrackTex;
uniform sampler2D uHexTex;
varying vec2 vUv;
varying vec3 vPlace;
varying vec3 vNormal;
varying vec3 vSeen;
`;

const PLACE_GLSL = /* glsl */ `
void place(vec3 at) {
  vUv = uv;
  vPlace = at;
  vNormal = normalMatrix * normal;
  vSeen = (modelViewMatrix * vec4(at, 1.0)).xyz;
  gl_Position = projectionMatrix * vec4(vSeen, 1.0);
}
`;

/** `facing` is 1 where the surface faces the camera, and 0 at its outline. */
const SURFACE_GLSL = /* glsl */ `
float facing() { return min(1.0, abs(dot(normalize(vNormal), normalize(vSeen)))); }
float sunlight(vec3 from) { return 0.5 + 0.5 * dot(normalize(vNormal), normalize(mat3(viewMatrix) * from)); }
`;

/** Rings, pings and flashes that confirm orders and hits. */
export const DISC_LIGHTS = new EffectFamily();
/** Blades, ribbons, beams and missiles. */
export const STRIP_LIGHTS = new EffectFamily();
/** Status effects around units. */
export const STATUS_LIGHTS = new EffectFamily();
/** Closed shapes of which only the front is drawn. */
export const SHELLS = new EffectFamily();
/** Marks that show ranges. */
export const REACH_MARKS = new EffectFamily();
