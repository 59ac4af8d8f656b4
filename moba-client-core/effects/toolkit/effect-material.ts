import {
  AddEquation,
  Color,
  CustomBlending,
  DoubleSide,
  type IUniform,
  OneFactor,
  OneMinusSrcAlphaFactor,
  ShaderMaterial,
  type ShaderMaterialParameters,
  type Side,
  type Texture,
} from 'three';
import { clamp } from '#core/kernel/geometry';

type UniformValues = Record<string, number | Color | Texture>;

/**
 * A material whose uniforms are known by name and type. Three mean the same everywhere: `uProgress` is the share of
 * the effect's life that has passed, `uTime` a clock in seconds for scrolling and flicker, `uOpacity` its strength.
 */
export type EffectMaterial<Values extends UniformValues> = Omit<ShaderMaterial, 'uniforms'> & {
  uniforms: { [Name in keyof Values]: IUniform<Values[Name]> };
} & ShaderMaterial;

export interface EffectMaterialPlan<Values extends UniformValues> {
  name: string;
  /** The fragment stage need not declare them. */
  uniforms: Values;
  /** Sees `vUv` and `EFFECT_GLSL`, and ends with a call of `paint`. */
  fragment: string;
  /** A `main` of its own for the vertex stage. It sees the uniforms, and calls `place` with the vertex's position. */
  vertex?: string;
  /**
   * Gives the fragment stage `vPlace` in the mesh's own frame, `sunlight(from)` and `facing()`: 1 where the surface
   * faces the eye, 0 on its outline. Needs normals.
   */
  isVolume?: boolean;
  /** Wins the depth test against the ground that it lies on. */
  isOnGround?: boolean;
  side?: Side;
}

export function createEffectMaterial<Values extends UniformValues>(
  plan: EffectMaterialPlan<Values>,
): EffectMaterial<Values> {
  const {
    name,
    fragment,
    vertex = PLAIN_VERTEX,
    isVolume = false,
    isOnGround = false,
    side = DoubleSide,
  } = plan;
  const values = Object.entries(plan.uniforms);
  const declarations = values.map(([key, value]) => `uniform ${glslTypeOf(value)} ${key};`);
  return new ShaderMaterial({
    name,
    uniforms: Object.fromEntries(values.map(([key, value]) => [key, { value }])),
    vertexShader: [...declarations, isVolume ? VOLUME_VERTEX : FLAT_VERTEX, vertex].join('\n'),
    fragmentShader: [...declarations, isVolume ? VOLUME_INPUTS : FLAT_INPUTS, EFFECT_GLSL, fragment].join(
      '\n',
    ),
    ...premultipliedBlendOptions(),
    side,
    polygonOffset: isOnGround,
    polygonOffsetFactor: isOnGround ? -3 : 0,
    polygonOffsetUnits: isOnGround ? -3 : 0,
  }) as EffectMaterial<Values>;
}

/** Colour arrives multiplied by its alpha, so that one material can both cover and add light. */
export function premultipliedBlendOptions() {
  return {
    transparent: true,
    depthWrite: false,
    blending: CustomBlending,
    blendEquation: AddEquation,
    blendSrc: OneFactor,
    blendDst: OneMinusSrcAlphaFactor,
  } satisfies ShaderMaterialParameters;
}

const HSL = { h: 0, s: 0, l: 0 };

/** The dark, saturated companion of a colour. Whoever recolours every frame gives the colour to write into. */
export function deriveDeepColor(hex: number, lightnessScale = 0.24, out = new Color()): Color {
  const { h, s, l } = out.setHex(hex).getHSL(HSL);
  return out.setHSL((h + 0.03) % 1, clamp(s * 1.15, 0.45, 1), clamp(l * lightnessScale, 0.05, 0.22));
}

/** Body, hot core and dark fringe. */
export interface EffectColors {
  primaryHex: number;
  coreHex: number;
  /** Derived from the primary colour when absent. */
  deepHex?: number | undefined;
}

export function colorUniforms({ primaryHex, coreHex, deepHex }: EffectColors, deepScale?: number) {
  const uDeep = deepHex === undefined ? deriveDeepColor(primaryHex, deepScale) : new Color(deepHex);
  return { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uDeep };
}

/** What every effect's fragment stage may call. */
export const EFFECT_GLSL = /* glsl */ `
const float TURN = 6.2831853;
float unit(float x) { return clamp(x, 0.0, 1.0); }
float rise(float from, float to, float x) { return smoothstep(from, to, x); }
float fall(float from, float to, float x) { return 1.0 - smoothstep(from, to, x); }
float bell(float x, float width) { return exp(-x * x / (width * width)); }
float crest(float phase, float sharpness) { return pow(unit(0.5 + 0.5 * sin(phase)), sharpness); }
float easeOut(float x, float power) { return 1.0 - pow(1.0 - unit(x), power); }
// A colour as a painter picks it.
vec3 picked(float r, float g, float b) { return pow(vec3(r, g, b), vec3(2.2)); }
// What a dissolving front leaves: everything at 0, and at 1 only what is denser than 1.
float erode(float density, float front) { return rise(0.0, 0.25, density + 0.25 - 1.25 * front); }
// The less a fragment covers of what lies behind it, the more it acts as light.
void paint(vec3 color, float alpha, float cover) {
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * alpha, cover);
}`;

function glslTypeOf(value: UniformValues[string]): string {
  if (typeof value === 'number') return 'float';
  return value instanceof Color ? 'vec3' : 'sampler2D';
}

const PLAIN_VERTEX = 'void main() { place(position); }';

const FLAT_INPUTS = 'varying vec2 vUv;';

const FLAT_VERTEX = /* glsl */ `
${FLAT_INPUTS}
void place(vec3 at) {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(at, 1.0);
}`;

const VOLUME_INPUTS = /* glsl */ `
varying vec2 vUv;
varying vec3 vPlace;
varying vec3 vNormal;
varying vec3 vSeen;
float facing() { return min(1.0, abs(dot(normalize(vNormal), normalize(vSeen)))); }
float sunlight(vec3 from) { return 0.5 + 0.5 * dot(normalize(vNormal), normalize(mat3(viewMatrix) * from)); }`;

const VOLUME_VERTEX = /* glsl */ `
${VOLUME_INPUTS}
void place(vec3 at) {
  vUv = uv;
  vPlace = at;
  vNormal = normalMatrix * normal;
  vSeen = (modelViewMatrix * vec4(at, 1.0)).xyz;
  gl_Position = projectionMatrix * vec4(vSeen, 1.0);
}`;
