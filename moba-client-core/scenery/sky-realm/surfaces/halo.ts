/*
 * Builds the material of a round glow that is computed entirely in the fragment shader. The
 * factory turns three hex colours into uniforms and passes them, with the shared clock, to a maker
 * registered once when the module loads. The shader adds up mist, a ring, 28 circling sparks and
 * 20 rising motes, then derives one colour and one opacity from the sum.
 */
import { Color, type IUniform, type ShaderMaterial } from 'three';
import { REALM_PIECES } from '#client/scenery/sky-realm/surfaces/realm-shader';

/** A disc of soft light with circling sparks and rising particles. */
export function createSanctuaryHaloMaterial(
  time: IUniform<number>,
  primary: number,
  secondary: number,
  accent: number,
): ShaderMaterial {
  return makeHalo(time, {
    uColPrimary: { value: displayColour(primary) },
    uColSecondary: { value: displayColour(secondary) },
    uColAccent: { value: displayColour(accent) },
  });
}

/** Keeps the numbers of a displayed colour without converting it to linear light. */
function displayColour(hex: number): Color {
  // The constructor reads the hex value as sRGB and converts it to linear light, and this call
  // reverses that. The shader mixes displayed colours, and `paint` converts the result for output.
  return new Color(hex).convertLinearToSRGB();
}

/**
 * Random values are hashes of the loop index, so a particle keeps its path without stored state.
 * Sparks with h1 above 0.62 add to the accent; as h1 also sets the orbit, their mean radius is
 * above 0.63. `life` jumps from 1 to 0 when a mote starts again, which stays unseen because `fade`
 * is 0 at both ends. The factor of `atan` must be whole, or the ring would show a seam.
 */
const FRAGMENT = /* glsl */ `
uniform vec3 uColPrimary;
uniform vec3 uColSecondary;
uniform vec3 uColAccent;

float hash(float n) { return fract(43758.5453 * sin(127.1 * n + 311.7)); }

// A core, a glow around it and a cross of light.
float mote(vec2 d, float size, float glint) {
  vec2 a = abs(d) / size;
  float q = length(a);
  float cross = exp(-a.x / 0.22) * exp(-a.y / 2.1) + exp(-a.y / 0.22) * exp(-a.x / 2.1);
  return exp(-5.2 * q * q) + 0.42 * exp(-1.9 * q) + 0.55 * glint * cross;
}

void main() {
  vec2 p = 2.0 * vUv - 1.0;
  float r = length(p);
  if (r > 1.0) discard;
  float edge = 1.0 - smoothstep(0.72, 1.0, r);
  float t = uTime;
  float mist = 0.22 * exp(-3.4 * r * r) * (0.9 + 0.1 * sin(1.2 * t));
  float band = 5.5 * (r - 0.66);
  float ring = 0.11 * exp(-band * band) * (0.75 + 0.25 * sin(3.0 * atan(p.y, p.x) - 0.6 * t));
  float glow = 0.0;
  float accent = 0.0;
  for (int k = 0; k < 28; k += 1) {
    float i = float(k);
    float h1 = hash(1.37 * i);
    float h2 = hash(2.91 * i + 7.3);
    float h3 = hash(4.13 * i + 19.1);
    float sense = k % 2 == 0 ? 1.0 : -1.0;
    float orbit = mix(0.26, 0.86, h1) + 0.035 * sin(t * (0.5 + 0.6 * h2) + i);
    float angle = 6.28318 * h2 + t * (0.14 + 0.2 * h3) * sense;
    float beat = 0.5 + 0.5 * sin(t * (1.8 + 2.8 * h3) + 2.3 * i);
    float twinkle = 0.42 + 0.58 * beat * beat;
    float size = mix(0.016, 0.036, h3) * (0.75 + 0.35 * twinkle);
    float light = mote(p - orbit * vec2(cos(angle), sin(angle)), size, twinkle) * twinkle;
    glow += light;
    if (h1 > 0.62) accent += 0.85 * light;
  }
  for (int k = 0; k < 20; k += 1) {
    float f = float(k) + 41.0;
    float hx = hash(1.73 * f);
    float hy = hash(3.19 * f + 5.1);
    float hs = hash(5.07 * f + 11.7);
    float life = fract(hy + t * (0.065 + 0.06 * hs));
    float fade = sin(3.14159 * life);
    vec2 at = vec2(1.56 * hx - 0.78 + 0.08 * sin(t * (0.7 + hs) + f), mix(-0.82, 0.86, life));
    float size = mix(0.012, 0.026, hs) * (0.65 + 0.45 * fade);
    float light = mote(p - at, size, 0.75 * fade) * fade * 0.92;
    glow += light;
    accent += hs * light;
  }
  float alpha = clamp((mist + ring + 0.95 * glow) * edge, 0.0, 0.92);
  if (alpha < 0.015) discard;
  vec3 color = mix(uColPrimary, uColSecondary, smoothstep(0.18, 0.82, r));
  color = mix(color, uColAccent, 0.65 * clamp(accent / max(0.001, glow + 0.25), 0.0, 1.0));
  paint(mix(color, vec3(1.0, 0.99, 0.94), clamp(0.62 * glow, 0.0, 0.82)), alpha);
}`;

const makeHalo = REALM_PIECES.add({ name: 'sanctuary-halo', fragment: FRAGMENT });
