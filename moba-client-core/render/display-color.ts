import { SCENE_EXPOSURE } from '#client/render/scene-exposure';

/**
 * Materials output display colours when they draw to the canvas, and linear colours before tone mapping when
 * post-processing follows. Fog and glow are given in display colours and converted, so that they look the
 * same in both cases.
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
