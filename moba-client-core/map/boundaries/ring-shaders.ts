/*
 * Holds the two fragment shaders of the shrinking ring, one for the wall and one for its line on
 * the ground. Both compute a colour and an alpha from layered waves and pass them through
 * lightLayer. Waves around the ring use whole numbers of periods, so the pattern meets itself
 * where vStrip.x wraps from 1 to 0. At a radius of 110 m, the wall gets floor(24.2) = 24 main
 * waves and the line floor(82.5) = 82 dashes.
 */
import { LIGHT_LAYER_GLSL } from '#client/map/fog/fog-shading';

/**
 * Shared head of both shaders. uShrinking runs from 0 to 1 and blends calm into shrinking colours
 * and speeds. vStrip.x is a share of one full turn, and vStrip.y is 0 at the foot of the wall and
 * 1 at its top. The light code is inserted ahead of main, because GLSL needs a function declared
 * before its call.
 */
const PARS = /* glsl */ `
uniform float uTime;
uniform float uShrinking;
uniform float uRadiusM;
varying vec2 vStrip;
varying float vOutM;
varying float vNear;
${LIGHT_LAYER_GLSL}
`;

/** The wall of poison: violet mist in rising bands, which turns crimson while the ring shrinks. */
export const WALL_FRAGMENT = /* glsl */ `
${PARS}
void main() {
  float v = vStrip.y;
  float a = 6.28318531 * vStrip.x;
  float n = clamp(0.22 * uRadiusM, 6.0, 28.0);
  float t = uTime * mix(1.0, 2.35, uShrinking);
  float w1 = sin(a * floor(n) + 1.15 * t + 5.2 * v);
  float w2 = cos(a * floor(1.5 * n) - 0.85 * t + 9.5 * v + 0.9 * w1);
  float w3 = sin(7.0 * a + 0.65 * t - 4.0 * v);
  float miasma = clamp(0.5 * (0.45 * w1 + 0.35 * w2 + 0.20 * w3) + 0.5, 0.0, 1.0);
  float wave = pow(0.5 + 0.5 * sin(24.0 * v - 3.4 * t + 1.6 * w1), 2.2);
  float columns = pow(0.5 + 0.5 * sin(a * floor(2.0 * n) + 0.7 * sin(0.8 * t)), 4.0);
  float baseLine = exp(-24.0 * v);
  float lowGlow = 1.0 - smoothstep(0.0, 0.24, v);
  float topFade = 1.0 - smoothstep(0.58, 1.0, v);
  float pulse = mix(1.0, 0.82 + 0.36 * (0.5 + 0.5 * sin(8.0 * uTime)), uShrinking);

  vec3 mist = mix(vec3(0.76, 0.14, 0.58), vec3(0.96, 0.18, 0.42), uShrinking);
  vec3 edge = mix(vec3(1.0, 0.45, 0.88), vec3(1.0, 0.38, 0.52), uShrinking);
  vec3 color = mix(vec3(0.32, 0.05, 0.48), mist, 0.72 * miasma + 0.28 * wave);
  color += edge * (0.28 * columns + 0.22 * wave);
  color = mix(color, vec3(1.0, 0.76, 0.92), clamp(1.15 * baseLine + 0.35 * lowGlow, 0.0, 1.0)) * pulse;
  float body = (0.18 + 0.26 * miasma + 0.16 * wave + 0.14 * columns) * topFade;
  float alpha = (body + 0.32 * lowGlow + 0.62 * baseLine) * mix(0.88, 1.12, uShrinking);
  // The near side is almost transparent, so that players inside remain visible.
  alpha *= mix(1.0, 0.07 + 0.93 * exp(-34.0 * v), smoothstep(-0.3, 0.15, vNear));
  gl_FragColor = lightLayer(color, clamp(alpha, 0.0, 0.92));
}`;

/** The line on the ground, with dashes that move around it. */
export const EDGE_FRAGMENT = /* glsl */ `
${PARS}
void main() {
  float core = exp(-pow(vOutM / 0.34, 2.0));
  float halo = exp(-pow(vOutM / 1.45, 2.0));
  float dashes = clamp(floor(0.75 * uRadiusM), 16.0, 96.0);
  float a = 6.28318531 * vStrip.x;
  float dash = 0.65 + 0.35 * sin(dashes * a - uTime * mix(1.4, 3.6, uShrinking));
  float pulse = mix(0.92, 0.78 + 0.42 * (0.5 + 0.5 * sin(8.0 * uTime)), uShrinking);
  vec3 color = mix(vec3(0.86, 0.24, 0.92), vec3(1.0, 0.22, 0.48), uShrinking);
  color = mix(color, vec3(1.0, 0.84, 0.96), core) * pulse;
  float alpha = clamp((0.92 * core + 0.46 * halo) * dash, 0.0, 0.95);
  if (alpha < 0.01) discard;
  gl_FragColor = lightLayer(color, alpha);
}`;
