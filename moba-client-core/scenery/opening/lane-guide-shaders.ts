/*
 * Builds the glow materials for a guide path: a ribbon on the ground, two clouds of point sprites,
 * and a beacon made of a ring and a pillar. The GLSL strings are registered once, when the module
 * loads, with GLOW_SHEETS or GLOW_MOTES, and each registration returns a function that the create
 * functions call with uniforms. Every material gets the shared guide uniforms plus the colours of
 * one palette. Progress, reveal and dissolve are computed outside and arrive as uniforms, so the
 * shaders hold no state and derive all motion from `uTime`.
 */
import type { IUniform, ShaderMaterial } from 'three';
import { GLOW_MOTES, GLOW_SHEETS } from '#client/render/glow-material';
import { type GlowPalette, PALETTE_INPUTS, paletteUniforms } from '#client/scenery/glow-palette';
import { spriteFragment } from '#client/scenery/sprite-shapes';

/** Uniforms that the path, its particles and its beacon share. */
export type GuideUniforms = Record<
  'uTime' | 'uProgress' | 'uDissolve' | 'uFadeIn' | 'uReveal' | 'uPathLenM' | 'uPixelScale' | 'uGuided',
  IUniform
>;

/**
 * The spread hands over the uniform objects themselves, not copies of their values, so the owner
 * of `shared` animates by writing to `value`. Replacing an entry of `shared` after this call would
 * not reach the material.
 */
export function createRibbonMaterial(shared: GuideUniforms, palette: GlowPalette): ShaderMaterial {
  return makeRibbon({ ...shared, ...paletteUniforms(palette) });
}

/**
 * The flag must match the one given to createParticleGeometry: sizes, speeds and shapes are drawn
 * there for the same kind of particle.
 */
export function createParticleMaterial(
  shared: GuideUniforms,
  palette: GlowPalette,
  isSparkle: boolean,
): ShaderMaterial {
  const make = isSparkle ? makeSparkles : makeMotes;
  // `uSparklePass` gets a new object for each material, because motes and sparkles need different
  // values at the same time, while the guide uniforms stay common to both.
  return make({ ...shared, uSparklePass: { value: isSparkle ? 1 : 0 }, ...paletteUniforms(palette) });
}

/**
 * Ring and pillar take the same inputs and differ only in their fragment shader. Both fade with
 * `uFadeIn` and `uDissolve` but ignore `uReveal` and `uProgress`, so the beacon is visible before
 * the path has unrolled to it.
 */
export function createBeaconMaterial(
  shared: GuideUniforms,
  palette: GlowPalette,
  part: 'ring' | 'pillar',
): ShaderMaterial {
  const make = part === 'ring' ? makeRing : makePillar;
  return make({ ...shared, ...paletteUniforms(palette) });
}

/**
 * The names must match the keys of GuideUniforms, since uniforms are bound by name. `uSparklePass`
 * is the exception: createParticleMaterial alone supplies it, and the ribbon, ring and pillar
 * shaders do not read it.
 */
const GUIDE_INPUTS = /* glsl */ `
uniform float uTime;
uniform float uProgress;
uniform float uDissolve;
uniform float uFadeIn;
uniform float uReveal;
uniform float uPathLenM;
uniform float uPixelScale;
uniform vec4 uGuided;
uniform float uSparklePass;
${PALETTE_INPUTS}`;

/** Chevrons move toward the lane between two edge lines. The part behind the hero is invisible. */
const RIBBON_FRAGMENT = /* glsl */ `
void main() {
  float u = vUv.x;
  float left = 1.0 - ramp(0.0, 0.58, uDissolve);
  if (left <= 0.002 || uFadeIn <= 0.002) discard;
  float ends = ramp(0.0, 0.032, u) * ramp(1.0, 0.965, u);
  float revealed = ramp(uReveal + 0.02, max(-0.02, uReveal - 0.14), u);
  float ahead = uProgress > 0.002 ? ramp(uProgress - 0.045, uProgress + 0.015, u) : 1.0;
  if (min(revealed, ahead) <= 0.004) discard;

  float across = 2.0 * abs(vUv.y - 0.5);
  float d = u * uPathLenM;
  float centre = bell(across / 0.58);
  float skirt = pow(max(0.0, 1.0 - across), 1.45);
  float rail = bell(abs(across - 0.72) / 0.085);
  float beads = 0.65 + 0.35 * sin(2.4 * d - 7.5 * uTime);

  float f = fract((d + 1.42 * across - 11.8 * uTime) / 3.8);
  float lead = ramp(0.14, 0.0, abs(f - 0.78));
  float wake = ramp(0.30, 0.78, f) * ramp(0.86, 0.78, f);
  float echo = 0.55 * ramp(0.10, 0.0, abs(f - 0.54));
  float wing = ramp(0.92, 0.12, across) * (0.38 + 0.62 * ramp(0.76, 0.0, across));
  float chevron = clamp((1.15 * lead + 0.42 * wake + echo) * wing, 0.0, 1.25);

  float pulse = uProgress > 0.005 ? 0.38 * bell((u - (uProgress + 0.032)) / 0.042) : 0.0;
  float surge = 0.88 + 0.12 * sin(0.24 * d - 3.4 * uTime);
  float alpha = 0.22 * skirt + 0.18 * centre + 0.44 * rail * beads + 0.76 * chevron + pulse * centre;
  alpha = clamp(alpha * ends * revealed * ahead * surge * uFadeIn * left, 0.0, 0.86);
  if (alpha < 0.01) discard;
  vec3 color = mix(uColDeep, uColMid, unit(0.55 * centre + 0.55 * chevron));
  color = mix(color, uColGold, clamp(0.82 * rail + 0.58 * lead + 0.45 * echo + pulse, 0.0, 0.94));
  color = mix(color, uColBright, clamp(0.72 * lead * wing + 0.45 * pulse, 0.0, 0.88));
  shine(color, alpha);
}`;

/**
 * `aTangent.w` selects one of two motions. A streaming particle travels 5.4 m along its tangent
 * per cycle, from 1.35 m behind its seat to 4.05 m ahead, and `life` is zero at both ends of the
 * cycle, which hides the jump back. An orbiting one reads its start angle from the tangent and its
 * radius from `aPath.w`. The point size shrinks with view distance: size 0.5 in mid-cycle, 10 m
 * away with a scale of 440, gives 0.5 * 1.2 * 440 / 10 = 26.4 pixels, within the limits of 2.2 and
 * 46.
 */
const STREAM_VERTEX = /* glsl */ `
attribute vec4 aPath;
attribute vec4 aTangent;
attribute vec4 aVisual;
varying vec4 vSprite;
varying float vTwinkle;
void main() {
  float u0 = aPath.x, phase = aPath.y, speed = aPath.z, lateral = aPath.w;
  vec3 tangent = aTangent.xyz;
  bool isOrbiting = aTangent.w > 0.5;
  float cycle = fract(phase + uTime * speed);
  float boost = 0.0, revealed, ahead = 1.0, ends = 1.0;
  vec3 place = position;
  if (isOrbiting) {
    float angle = atan(tangent.z, tangent.x) + uTime * (1.25 + 0.9 * speed) + 2.4 * cycle;
    float radius = lateral * (1.0 - 0.25 * cycle + 0.85 * uDissolve);
    place += vec3(cos(angle) * radius, cycle * aVisual.w, sin(angle) * radius);
    revealed = ramp(0.82, 1.0, uReveal);
  } else {
    vec3 aside = vec3(-tangent.z, 0.0, tangent.x) / max(0.001, length(tangent.xz));
    float weave = 0.24 * sin(uTime * (2.2 + 2.0 * speed) + 18.85 * phase + 4.2 * cycle);
    place += tangent * 5.4 * (cycle - 0.25) + aside * (lateral + weave);
    place.y += sin(3.14159 * cycle) * aVisual.w + 0.22 * cycle;
    if (uGuided.w > 0.5) {
      boost = ramp(2.8, 0.35, distance(place.xz, uGuided.xz));
      place.y += boost * (0.45 + 0.35 * sin(8.0 * uTime + 12.56 * phase));
    }
    revealed = ramp(uReveal + 0.02, max(-0.02, uReveal - 0.12), u0);
    if (uProgress > 0.002) ahead = ramp(uProgress - 0.032, uProgress + 0.022, u0);
    ends = ramp(0.0, 0.03, u0) * ramp(1.0, 0.97, u0);
  }

  float left = 1.0;
  if (uDissolve > 0.001) {
    float burst = 1.0 - pow(1.0 - uDissolve, 2.2);
    float swirl = 4.2 * uDissolve + 6.28318 * phase;
    place += burst * vec3(0.65 * cos(swirl), 1.8 + 1.45 * aVisual.w, 0.65 * sin(swirl));
    left = 1.0 - ramp(0.14, 1.0, uDissolve);
  }

  float life = ramp(0.0, 0.16, cycle) * (1.0 - ramp(0.68, 1.0, cycle));
  float alpha = mix(0.92, 0.96, uSparklePass) * life * ends * revealed * ahead * uFadeIn * left;
  alpha *= 0.94 + 0.30 * boost;
  float angle = uTime * (1.0 + 1.4 * speed) + 6.28318 * phase;
  vSprite = vec4(alpha, aVisual.y, unit(aVisual.z + 0.25 * boost), angle);
  vTwinkle = 0.72 + 0.28 * sin(uTime * (5.6 + 4.5 * speed) + 31.4159 * phase);

  vec4 seen = viewMatrix * vec4(place, 1.0);
  float size = aVisual.x * (0.76 + 0.44 * sin(3.14159 * cycle)) * (1.0 + 0.45 * uDissolve + 0.28 * boost);
  gl_PointSize = clamp(size * uPixelScale / max(2.0, -seen.z), 2.2, 46.0);
  gl_Position = projectionMatrix * seen;
}`;

/**
 * Motes and sparkles both use this fragment through PARTICLES, so changing a number here alters
 * both clouds.
 */
const STREAM_FRAGMENT = spriteFragment({
  orbEdge: 0.76,
  starSharpness: 9.2,
  starHalo: 5,
  starEdge: 0.86,
  petalTaper: 0.14,
  twinkleShare: 0.24,
  bodyMid: 0.62,
  moteCore: 0.74,
  sparkleGain: 0.42,
});

/** Two notched rings that turn in opposite directions, and a wave that runs inward. */
const RING_FRAGMENT = /* glsl */ `
void main() {
  vec2 p = 2.0 * vUv - 1.0;
  float rho = length(p);
  float fade = uFadeIn * (1.0 - ramp(0.0, 0.55, uDissolve));
  if (fade <= 0.002 || rho > 1.0) discard;
  float phi = atan(p.y, p.x);
  float notches = 0.5 + 0.5 * cos(8.0 * (phi + 0.85 * uTime));
  float outer = bell((rho - (0.78 + 0.05 * notches)) / 0.048);
  float inner = bell((rho - 0.46) / 0.042) * (0.65 + 0.35 * (0.5 + 0.5 * cos(4.0 * (phi - 1.35 * uTime))));
  float wave = 0.88 * fract(1.0 - 0.55 * uTime);
  float pulse = bell((rho - wave) / 0.06) * (1.0 - wave);
  float core = 0.52 * exp(-5.5 * rho * rho);
  float alpha = clamp((0.86 * outer + 0.72 * inner + 0.48 * pulse + core) * fade, 0.0, 0.88);
  if (alpha < 0.01) discard;
  vec3 color = mix(uColDeep, uColMid, unit(1.1 * core + 0.7 * inner));
  color = mix(color, uColGold, clamp(0.88 * outer + 0.65 * pulse, 0.0, 0.95));
  color = mix(color, uColBright, clamp(0.6 * outer * notches + 0.5 * core, 0.0, 0.85));
  shine(color, alpha);
}`;

/**
 * The factors of `u` are 8 and 16 times pi, which makes 4 and 8 whole waves around the cylinder;
 * another factor would show a seam where `u` jumps from 1 to 0. Both patterns climb, at 3.8 / 5 =
 * 0.76 and 2.4 / 8 = 0.3 of the height per second. The pillar is gone at a dissolve of 0.48,
 * before the ring at 0.55 and the ribbon at 0.58.
 */
const PILLAR_FRAGMENT = /* glsl */ `
void main() {
  float u = vUv.x, v = vUv.y;
  float fade = uFadeIn * (1.0 - ramp(0.0, 0.48, uDissolve));
  if (fade <= 0.002) discard;
  float streams = 0.5 + 0.5 * sin(25.1327 * u + 5.0 * v - 3.8 * uTime);
  float shimmer = 0.5 + 0.5 * sin(50.2654 * u - 8.0 * v + 2.4 * uTime);
  float strands = ramp(0.28, 0.90, 0.65 * streams + 0.35 * shimmer);
  float alpha = (0.12 + 0.24 * strands) * ramp(0.0, 0.14, v) * pow(1.0 - ramp(0.18, 1.0, v), 1.45) * fade;
  if (alpha < 0.008) discard;
  vec3 color = mix(uColDeep, uColMid, 0.55 + 0.35 * strands);
  color = mix(color, uColGold, 0.68 * strands);
  color = mix(color, uColBright, 0.55 * pow(strands, 2.5));
  shine(color, min(alpha, 0.42));
}`;

/**
 * The create functions above read these constants only when called, so they work once the module
 * has loaded. In the ribbon, chevrons repeat every 3.8 m and advance 11.8 m per second, about
 * three per second at a fixed spot. Adding `1.42 * across` makes the edges trail the middle, so
 * the tips point along the path. With `uProgress` at 0.5 the ribbon is hidden below 0.455 and
 * fully back at 0.515.
 */
const makeRibbon = GLOW_SHEETS.add({
  name: 'LaneGuideRibbon',
  inputs: GUIDE_INPUTS,
  fragment: RIBBON_FRAGMENT,
});
/**
 * The angle is multiplied by whole numbers, 8 and 4, so the notches close without a seam where
 * `atan` jumps. The inward wave starts at radius 0.88 and takes 1 / 0.55, about 1.8 seconds, to
 * reach the centre.
 */
const makeRing = GLOW_SHEETS.add({ name: 'LaneGuideRing', inputs: GUIDE_INPUTS, fragment: RING_FRAGMENT });
const makePillar = GLOW_SHEETS.add({
  name: 'LaneGuidePillar',
  inputs: GUIDE_INPUTS,
  fragment: PILLAR_FRAGMENT,
});
const PARTICLES = {
  name: 'LaneGuideParticles',
  inputs: GUIDE_INPUTS,
  vertex: STREAM_VERTEX,
  fragment: STREAM_FRAGMENT,
};
const makeMotes = GLOW_MOTES.add(PARTICLES);
/**
 * Apart from `cover`, sparkles are registered with the same shaders and inputs as motes; what sets
 * them apart in the vertex shader is `uSparklePass`.
 */
const makeSparkles = GLOW_MOTES.add({ ...PARTICLES, cover: 0 });
