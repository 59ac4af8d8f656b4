import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';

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
