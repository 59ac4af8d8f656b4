/*
 * Holds the GLSL for three layers of a hot spring: mist, rising wisps and the water surface. Each
 * is registered with GLOW_SHEETS, and the results are exported for the code that builds the
 * springs. The shaders rely on GLOW_SHEETS to supply helpers such as noise, ramp, glow and shine.
 * Their motion comes from uTime, so layers that are given the same time stay in step.
 */
import { GLOW_SHEETS } from '#client/render/glow-material';

/** Two layers of mist that move over each other, densest above the middle of the pool. */
const MIST = /* glsl */ `
uniform float uPhase;
uniform float uOpacity;
uniform vec3 uMistColor;
void main() {
  vec2 p = 2.0 * (vUv - 0.5);
  float r = length(p);
  if (r > 1.0) discard;
  float t = 0.16 * uTime + uPhase;
  vec2 drift = turned(5.5 * p, 0.22 * sin(0.5 * t) + 0.5 * r);
  float cloud = 0.6 * noise(drift + vec2(t, -0.6 * t)) + 0.4 * noise(2.3 * drift - vec2(0.8 * t, 1.3 * t));
  float body = mix(0.22, 0.75, ramp(0.55, 0.15, r)) * ramp(1.0, 0.4, r);
  glow(uMistColor, uOpacity * body * ramp(0.36, 0.82, cloud));
}`;

/** Wisps rise from the water, get wider, drift with the wind and fade. */
const WISP_VERTEX = /* glsl */ `
attribute vec4 aSeed;
varying vec2 vUv;
varying vec2 vWisp;

void main() {
  float age = fract(aSeed.x + uTime * 0.3 / aSeed.w);
  float lean = 0.35 * age * sin(0.7 * uTime + 6.0 * aSeed.x);
  float angle = aSeed.z + 0.5 * age;
  vec3 heart = vec3(2.5 * aSeed.y * cos(angle) + lean, 0.1 + 0.75 * aSeed.w * age, 2.5 * aSeed.y * sin(angle));
  float size = mix(0.5, 1.5, age);
  vec4 eye = modelViewMatrix * vec4(heart, 1.0);
  eye.xy += size * position.xy * vec2(0.8, 1.25);
  vUv = uv;
  vWisp = vec2(ramp(0.0, 0.2, age) * ramp(1.0, 0.35, age), aSeed.x);
  gl_Position = projectionMatrix * eye;
}`;

/**
 * Fills one wisp with noise that climbs as time passes. vWisp.x is the fade that the vertex shader
 * derived from age, and vWisp.y is the wisp's own seed, which shifts the noise so that neighbours
 * look different. Dense noise pulls the outline inward: a cloud value of 0.62 adds 1.1 * 0.3 =
 * 0.33 to the distance from the middle. Fragments that would hardly show are dropped.
 */
const WISP = /* glsl */ `
uniform vec3 uSteamColor;
varying vec2 vUv;
varying vec2 vWisp;
void main() {
  vec2 p = 2.0 * (vUv - 0.5);
  vec2 drift = vec2(17.0 * vWisp.y, 9.0 * vWisp.y - 0.5 * uTime);
  float cloud = 0.65 * noise(1.7 * p + drift) + 0.35 * noise(4.1 * p + 1.7 * drift);
  float alpha = 0.24 * vWisp.x * ramp(1.0, 0.0, length(p) + 1.1 * (cloud - 0.32));
  if (alpha < 0.004) discard;
  glow(uSteamColor, alpha);
}`;

/** Rings of ripples on swirling, milky water, with foam along the edge. */
const SPRING_WATER = /* glsl */ `
uniform vec3 uDeepColor;
uniform vec3 uMidColor;
uniform vec3 uGlowColor;
float fbm(vec2 p) {
  float sum = 0.0, gain = 0.5;
  for (int octave = 0; octave < 3; octave++) {
    sum += gain * noise(p);
    p = p * 2.04 + vec2(3.1, 1.7);
    gain *= 0.5;
  }
  return sum;
}
void main() {
  vec2 p = 2.0 * (vUv - 0.5);
  float r = length(p), t = uTime;
  if (r > 1.02) discard;
  float ripples = 0.48 * (0.5 + 0.5 * sin(22.0 * r - 2.2 * t))
    + 0.28 * (0.5 + 0.5 * sin(18.0 * distance(p, vec2(0.24, -0.18)) - 1.7 * t + 1.4))
    + 0.24 * (0.5 + 0.5 * sin(19.0 * distance(p, vec2(-0.28, 0.22)) - 1.9 * t + 2.8));
  float angle = r > 0.0001 ? atan(p.y, p.x) : 0.0;
  vec2 swirl = 2.6 * p + 0.22 * vec2(cos(0.18 * t + angle), sin(0.16 * t - angle));
  float a = fbm(swirl + vec2(0.14, -0.11) * t);
  float b = fbm(1.65 * swirl - vec2(0.12, 0.16) * t);
  float silk = ramp(0.32, 0.82, 0.55 * a + 0.45 * b);
  float heat = 1.0 - ramp(0.0, 0.88, r);
  vec3 color = mix(uDeepColor, uMidColor, ramp(0.95, 0.25, r));
  color = mix(color, uGlowColor, 0.62 * heat + 0.26 * silk);
  color += 0.28 * ramp(0.76, 0.98, ripples * (0.65 + 0.35 * silk)) * (1.0 - 0.45 * r) * uGlowColor;
  float foam = ramp(0.84, 0.99, r) * (0.62 + 0.38 * a);
  color = mix(color, vec3(0.94, 0.99, 0.99), 0.58 * foam);
  shine(color, mix(0.84, 0.93, unit(0.5 * heat + 0.5 * foam)));
}`;

/**
 * Put in front of the sources, which use uTime without declaring it.
 */
const inputs = 'uniform float uTime;\n';

export const createSpringMist = GLOW_SHEETS.add({ name: 'HotSpringMist', inputs, fragment: MIST });
/**
 * Needs its own vertex shader because a wisp's place follows from its seed and age. The corners
 * are offset after the move to eye space, so the sheets face the camera. A wisp with aSeed.w = 1.5
 * starts again after 1.5 / 0.3 = 5 units of uTime.
 */
export const createSpringWisps = GLOW_SHEETS.add({
  name: 'HotSpringWisps',
  inputs,
  vertex: WISP_VERTEX,
  fragment: WISP,
});
export const createSpringWater = GLOW_SHEETS.add({ name: 'HotSpringWater', inputs, fragment: SPRING_WATER });
