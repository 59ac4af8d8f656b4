import { SCENE_EXPOSURE } from '#client/render/scene-exposure';

/**
 * Shader code for the fog of war. Materials output display colours when they draw to the canvas, and linear
 * colours before tone mapping when post-processing follows. The fog's colours are display colours and are
 * converted, so that it looks the same in both cases.
 */
export const DISPLAY_COLOR_GLSL = /* glsl */ `
#ifndef TONE_MAPPING
vec3 filmicCurve(vec3 v) {
  return (v * (v + 0.0245786) - 0.000090537) / (v * (0.983729 * v + 0.4329510) + 0.238081);
}
vec3 inverseFilmicCurve(vec3 y) {
  vec3 a = 1.0 - 0.983729 * y;
  vec3 b = 0.0245786 - 0.4329510 * y;
  vec3 c = -0.000090537 - 0.238081 * y;
  return (-b + sqrt(max(b * b - 4.0 * a * c, 0.0))) / (2.0 * a);
}
const mat3 TONE_IN = mat3(0.59719, 0.07600, 0.02840, 0.35458, 0.90834, 0.13383, 0.04823, 0.01566, 0.83777);
const mat3 TONE_OUT = mat3(1.60475, -0.10208, -0.00327, -0.53108, 1.10813, -0.07276, -0.07367, -0.00605, 1.07602);
const mat3 TONE_IN_INVERSE = mat3(
  1.76474097, -0.14702785, -0.03633683, -0.67577768, 1.16025151, -0.16243644, -0.08896329, -0.01322366, 1.19877327
);
const mat3 TONE_OUT_INVERSE = mat3(
  0.64303825, 0.05926869, 0.0059619, 0.31118675, 0.93143649, 0.06392902, 0.04577546, 0.00929492, 0.93011838
);
const float TONE_EXPOSURE = ${(SCENE_EXPOSURE / 0.6).toFixed(6)};
#endif

vec3 outputToDisplay(vec3 color) {
#ifdef TONE_MAPPING
  return color;
#else
  vec3 toned = clamp(TONE_OUT * filmicCurve(TONE_IN * (color * TONE_EXPOSURE)), 0.0, 1.0);
  return mix(1.055 * pow(toned, vec3(0.41666)) - 0.055, toned * 12.92, vec3(lessThanEqual(toned, vec3(0.0031308))));
#endif
}

vec3 displayToOutput(vec3 color) {
#ifdef TONE_MAPPING
  return color;
#else
  // Near white the tone curve is almost flat, so its inverse would give extremely bright values.
  vec3 shown = clamp(color, 0.0, 0.9);
  vec3 toned = mix(pow(shown * 0.9478672986 + 0.0521327014, vec3(2.4)), shown * 0.0773993808, vec3(lessThanEqual(shown, vec3(0.04045))));
  return max(TONE_IN_INVERSE * inverseFilmicCurve(TONE_OUT_INVERSE * toned) / TONE_EXPOSURE, 0.0);
#endif
}`;

/**
 * A layer of light over the map. On the canvas it is blended in display colours, before post-processing in
 * linear ones, where bright colours have much more weight. This compensates for the difference, exactly over
 * a medium grey.
 */
export const LIGHT_LAYER_GLSL = /* glsl */ `
${DISPLAY_COLOR_GLSL}
vec4 lightLayer(vec3 color, float alpha) {
#ifdef TONE_MAPPING
  return vec4(color, alpha);
#else
  const vec3 behind = vec3(0.45);
  vec3 mixed = displayToOutput(mix(behind, color, alpha));
  return vec4(max(mixed - (1.0 - alpha) * displayToOutput(behind), 0.0) / max(alpha, 0.01), alpha);
#endif
}`;

export const FOG_LOOKUP_GLSL = /* glsl */ `
uniform sampler2D uFogPrev;
uniform sampler2D uFogCurr;
uniform float uFogAlpha;
uniform float uFogEnabled;
uniform vec2 uFogSizeM;

float sampleFogSoftly(sampler2D map, vec2 uv) {
  float d = 1.25 / 256.0;
  float around = texture2D(map, uv + vec2(d, 0.0)).r + texture2D(map, uv - vec2(d, 0.0)).r
    + texture2D(map, uv + vec2(0.0, d)).r + texture2D(map, uv - vec2(0.0, d)).r;
  return (4.0 * texture2D(map, uv).r + around) / 8.0;
}

// Visibility of the ground at a scene point for the viewer's team: 0 unexplored, 0.5 explored, 1 visible.
float lookUpFog(vec3 world) {
  vec2 share = clamp(vec2(world.x, -world.z) / uFogSizeM, 0.0, 1.0);
#ifdef FOG_HARD
  vec2 uv = share * 149.0 / 256.0;
#else
  vec2 uv = (share * 148.0 + 0.5) / 256.0;
#endif
#ifdef FOG_SOFT
  return mix(sampleFogSoftly(uFogPrev, uv), sampleFogSoftly(uFogCurr, uv), uFogAlpha);
#else
  return mix(texture2D(uFogPrev, uv).r, texture2D(uFogCurr, uv).r, uFogAlpha);
#endif
}`;

/** How the fog darkens one kind of material. */
export interface FogLook {
  /** How much colour is removed, and how much brightness is left. */
  grey: number;
  light: number;
  tint: readonly [number, number, number];
  /** Visibility below the first value counts as hidden, above the second as fully visible. */
  seen: readonly [from: number, to: number];
  /** Uses a single lookup without soft edges, and the same colour for unexplored ground. */
  isHard?: boolean;
}

/** Explored ground is grey and cool, unexplored ground almost black. */
export const WORLD_FOG_LOOK: FogLook = {
  grey: 0.45,
  light: 0.48,
  tint: [0.009, 0.015, 0.021],
  seen: [0.5, 0.96],
};

/** Defines `shadeByFog(color, world)` for the given look. */
export function fogShadeGlsl({ grey, light, tint, seen: [from, to], isHard = false }: FogLook): string {
  const number = (value: number) => value.toFixed(4);
  return /* glsl */ `
vec3 shadeByFog(vec3 color, vec3 world) {
  if (uFogEnabled < 0.5) return color;
  float seen = lookUpFog(world);
  if (seen >= ${number(to)}) return color;
  vec3 shown = outputToDisplay(color);
  float luma = dot(shown, vec3(0.299, 0.587, 0.114));
  vec3 dimmed = mix(shown, vec3(luma), ${number(grey)}) * ${number(light)} + vec3(${tint.map(number).join(', ')});
  vec3 shaded = mix(dimmed, shown, smoothstep(${number(from)}, ${number(to)}, seen));
  ${isHard ? '' : 'if (seen < 0.5) shaded = mix(vec3(0.02, 0.035, 0.05), dimmed, smoothstep(0.0, 0.5, seen));'}
  return displayToOutput(shaded);
}`;
}
