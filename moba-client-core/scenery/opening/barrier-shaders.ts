/*
 * Holds the GLSL of a glowing barrier along an arc and registers it when the module loads, which
 * yields maker functions for sheets and for point sprites. The create functions call a maker with
 * one team's shared uniforms, joined by the palette's uniforms for veil, seal and particles. Time,
 * urgency, dissolve and hero positions thus drive those parts from the same objects. The particle
 * vertex shader also depends on the attributes `aArc`, `aVisual` and `aBurst`, whose layout has to
 * match the code in barrier-shapes that fills them.
 */
import type { Color, IUniform, ShaderMaterial } from 'three';
import { GLOW_MOTES, GLOW_SHEETS } from '#client/render/glow-material';
import { type GlowPalette, PALETTE_INPUTS, paletteUniforms } from '#client/scenery/glow-palette';
import { spriteFragment } from '#client/scenery/sprite-shapes';

/** Uniforms that all parts of one team's barrier share. */
export type BarrierUniforms = Record<
  'uTime' | 'uUrgency' | 'uDissolve' | 'uPixelScale' | 'uHeroPos',
  IUniform
>;

export function createVeilMaterial(shared: BarrierUniforms, palette: GlowPalette): ShaderMaterial {
  // The spread copies references, so the maker receives the uniform objects of `shared` themselves
  // and not snapshots of their values. The palette comes last and would win if both held the same
  // key.
  return makeVeil({ ...shared, ...paletteUniforms(palette) });
}

export function createSealMaterial(shared: BarrierUniforms, palette: GlowPalette): ShaderMaterial {
  return makeSeal({ ...shared, ...paletteUniforms(palette) });
}

export function createParticleShaderMaterial(
  shared: BarrierUniforms,
  palette: GlowPalette,
  isSparkle: boolean,
): ShaderMaterial {
  const make = isSparkle ? makeSparkles : makeMotes;
  // The vertex shader uses `uSparklePass` to mix the opacity factor: 0.92 for motes and 0.96 for
  // sparkles.
  return make({ ...shared, uSparklePass: { value: isSparkle ? 1 : 0 }, ...paletteUniforms(palette) });
}

/** A plain colour for the crystals and rings at the ends of an arc. */
export function createPierMaterial(color: Color, isFlat = false): ShaderMaterial {
  // The colour object itself is handed over as the uniform's value, not a copy made here. Opacity
  // starts at 1, and a flat shape passes 1 in `uIsFlat` so that both of its faces are drawn.
  return makePier({ uColor: { value: color }, uOpacity: { value: 1 }, uIsFlat: { value: isFlat ? 1 : 0 } });
}

/**
 * The six hero slots must match the bound of the loops in the veil and particle shaders. A slot
 * counts as empty while its `w` is below 0.5, so unused slots need a `w` of 0 and not just a
 * distant position.
 */
const BARRIER_INPUTS = /* glsl */ `
uniform float uTime;
uniform float uUrgency;
uniform float uDissolve;
uniform float uPixelScale;
uniform vec4 uHeroPos[6];
uniform float uSparklePass;
${PALETTE_INPUTS}`;

/**
 * Urgency speeds up the pattern: at 1, `t` runs 1.85 times as fast as `uTime`. The lattice glows
 * where `weft` and `warp` have the same sign; `max` keeps a negative base out of `pow`, which GLSL
 * leaves undefined. Hero distance is measured to a point 0.85 above `uHeroPos`, with height
 * differences weighted less, so the lit patch is taller than wide. Heroes combine by `max`, so two
 * standing together do not add up. The veil is gone once `uDissolve` reaches 0.34, long before the
 * particles.
 */
const VEIL_FRAGMENT = /* glsl */ `
void main() {
  float u = vUv.x, v = vUv.y;
  float fade = 1.0 - ramp(0.0, 0.34, uDissolve);
  if (fade <= 0.002) discard;
  float t = uTime * (1.0 + 0.85 * uUrgency);
  float ends = ramp(0.0, 0.045, u) * ramp(1.0, 0.955, u);
  float top = pow(1.0 - ramp(0.24, 1.0, v), 1.15);
  float base = bell(v / 0.075);
  float rim = 0.42 * bell((v - 0.80) / 0.055);

  float coarse = noise(vec2(16.0 * u + 0.6 * sin(5.0 * v - 1.1 * t), 4.5 * v - 0.9 * t));
  float fine = noise(vec2(32.0 * u - 0.45 * t, 9.0 * v - 1.65 * t));
  float wisps = ramp(0.26, 0.82, 0.62 * coarse + 0.38 * fine);
  float weft = sin(3.14159 * (26.0 * u + 6.5 * v - 1.4 * t));
  float warp = sin(3.14159 * (26.0 * u - 6.5 * v + 1.1 * t));
  float lattice = pow(max(0.0, weft * warp), 3.2) * (1.0 - 0.55 * v);

  float touched = 0.0, ripples = 0.0;
  for (int k = 0; k < 6; k++) {
    if (uHeroPos[k].w < 0.5) continue;
    vec3 way = vPlace - uHeroPos[k].xyz;
    way.y -= 0.85;
    float apart = sqrt(dot(way.xz, way.xz) + 0.55 * way.y * way.y);
    float touch = ramp(2.15, 0.25, apart);
    touched = max(touched, 0.85 * touch);
    ripples = max(ripples, touch * pow(0.5 + 0.5 * sin(14.0 * apart - 9.5 * uTime), 2.5));
  }

  float pulse = 0.90 + 0.10 * sin(t * (2.6 + 4.5 * uUrgency) + 10.0 * u);
  float body = (0.20 + 0.26 * wisps + 0.28 * lattice + rim) * top;
  float alpha = (body + 0.68 * base + 0.36 * touched + 0.30 * ripples) * ends * pulse * fade;
  alpha = clamp(alpha, 0.0, 0.78);
  if (alpha < 0.008) discard;
  vec3 color = mix(uColDeep, uColMid, unit(0.70 * wisps + 0.45 * base));
  color = mix(color, uColGold, clamp(0.82 * lattice + 0.52 * base + 0.85 * rim + 0.28 * uUrgency, 0.0, 0.94));
  color = mix(color, uColBright, clamp(0.32 * base + 0.72 * ripples, 0.0, 0.85));
  shine(color, alpha);
}`;

/** Two rows of dashes that move in opposite directions, faster toward the end of the countdown. */
const SEAL_FRAGMENT = /* glsl */ `
void main() {
  float u = vUv.x;
  float fade = 1.0 - ramp(0.0, 0.30, uDissolve);
  if (fade <= 0.002) discard;
  float ends = ramp(0.0, 0.045, u) * ramp(1.0, 0.955, u);
  float across = 2.0 * abs(vUv.y - 0.5);
  float core = bell(across / 0.30);
  float outer = pow(max(0.0, 1.0 - across), 1.6);
  float there = 0.5 + 0.5 * sin(58.0 * u - uTime * (4.2 + 4.0 * uUrgency));
  float back = 0.5 + 0.5 * sin(34.0 * u + uTime * (2.8 + 3.0 * uUrgency));
  float dashes = ramp(0.28, 0.85, 0.6 * there + 0.4 * back);
  float alpha = (0.42 * outer + core * (0.48 + 0.38 * dashes)) * ends * fade;
  if (alpha < 0.01) discard;
  vec3 color = mix(uColDeep, uColMid, 0.7 * outer + 0.3 * dashes);
  color = mix(color, uColGold, clamp(0.65 * core + 0.45 * dashes + 0.25 * uUrgency, 0.0, 0.95));
  color = mix(color, uColBright, 0.55 * core * dashes);
  shine(color, min(alpha, 0.88));
}`;

/**
 * Declares its own uniforms because the pier is registered without the shared barrier inputs. It
 * therefore reacts to neither urgency nor dissolve; a fade has to come through `uOpacity`.
 */
const PIER_FRAGMENT = /* glsl */ `
uniform vec3 uColor;
uniform float uOpacity;
uniform float uIsFlat;
void main() {
  // Only the near side of a crystal is drawn.
  if (!gl_FrontFacing && uIsFlat < 0.5) discard;
  shine(uColor, uOpacity);
}`;

/**
 * Places are taken as world positions: `viewMatrix` is applied without a model matrix, so moving
 * the Points object has no effect. Beads sway and bob near the ground, while the others climb up
 * to 3.05 times `aVisual.w` per cycle; 3.05 equals the veil height in barrier-shapes. Their
 * opacity is zero at both ends of a cycle, which hides the jump when `fract` wraps. The burst
 * starts fast: at `uDissolve` 0.5 it has covered about 78 percent of its way. The lower bound on
 * depth prevents a division by zero near the camera.
 */
const PARTICLE_VERTEX = /* glsl */ `
attribute vec4 aArc;
attribute vec4 aVisual;
attribute vec4 aBurst;
varying vec4 vSprite;
varying float vTwinkle;
void main() {
  float u = aArc.x, phase = aArc.y, speed = aArc.z;
  bool isBead = aArc.w > 0.5;
  float pace = 1.0 + 0.85 * uUrgency;
  float cycle = fract(phase + uTime * speed * pace);
  vec3 outward = vec3(aBurst.x, 0.0, aBurst.y);
  vec3 along = vec3(-aBurst.y, 0.0, aBurst.x);
  vec3 place = position;
  if (isBead) {
    place += along * 0.42 * sin(uTime * (1.8 + speed) * pace + 6.28318 * phase);
    place.y += (0.5 + 0.5 * sin(3.8 * uTime + 18.0 * phase)) * aVisual.w;
  } else {
    place.y += cycle * 3.05 * aVisual.w;
    place += along * sin(uTime * (1.6 + 1.4 * speed) + 12.566 * phase + 4.5 * cycle) * (0.18 + 0.22 * cycle);
    place += outward * 0.08 * cos(1.9 * uTime + 14.0 * u + 6.28 * phase);
  }

  float boost = 0.0;
  for (int k = 0; k < 6; k++) {
    if (uHeroPos[k].w < 0.5) continue;
    float near = ramp(2.1, 0.25, distance(place.xz, uHeroPos[k].xz));
    boost = max(boost, near);
    place += outward * near * 0.16 * sin(11.0 * uTime + 6.28 * phase);
  }

  float left = 1.0;
  if (uDissolve > 0.001) {
    float burst = 1.0 - pow(1.0 - uDissolve, 2.2);
    place += outward * 0.72 * burst * aBurst.z;
    place += along * 0.95 * burst * sin(1.1 * uDissolve * aBurst.w + 6.28 * phase);
    place.y += burst * (1.85 + 0.85 * aBurst.z);
    left = 1.0 - ramp(0.18, 1.0, uDissolve);
  }

  float ends = ramp(0.0, 0.04, u) * ramp(1.0, 0.96, u);
  float life = isBead
    ? 0.72 + 0.28 * sin(4.5 * uTime + 12.56 * phase)
    : ramp(0.0, 0.14, cycle) * (1.0 - ramp(0.58, 1.0, cycle));
  float alpha = mix(0.92, 0.96, uSparklePass) * life * ends * left * (0.94 + 0.24 * uUrgency + 0.32 * boost);
  float angle = uTime * (0.8 + 0.35 * aBurst.w) + 6.28318 * phase;
  vSprite = vec4(alpha, aVisual.y, unit(aVisual.z + 0.20 * uUrgency + 0.22 * boost), angle);
  vTwinkle = 0.72 + 0.28 * sin(uTime * (5.2 + 4.0 * speed) + 31.4 * phase);

  vec4 seen = viewMatrix * vec4(place, 1.0);
  float grow = isBead ? 1.0 : 0.78 + 0.42 * sin(3.14159 * cycle);
  float size = aVisual.x * grow * (1.0 + 0.55 * uDissolve) * (1.0 + 0.32 * boost);
  gl_PointSize = clamp(size * uPixelScale / max(2.0, -seen.z), 2.5, 52.0);
  gl_Position = projectionMatrix * seen;
}`;

/**
 * The sprite text is built once and serves both motes and sparkles; each particle's shape number
 * travels in `vSprite.y`.
 */
const PARTICLE_FRAGMENT = spriteFragment({
  orbEdge: 0.75,
  starSharpness: 9.5,
  starHalo: 5.2,
  starEdge: 0.85,
  petalTaper: 0.15,
  twinkleShare: 0.25,
  bodyMid: 0.65,
  moteCore: 0.72,
  sparkleGain: 0.45,
});

/**
 * The makers are constants filled at module load, so these calls must stay below the shader
 * strings they read. The create functions above can still use them, because they run later.
 */
const makeVeil = GLOW_SHEETS.add({
  name: 'FountainBarrierVeil',
  inputs: BARRIER_INPUTS,
  fragment: VEIL_FRAGMENT,
  // The background is pale stone.
  cover: 1.5,
});
const makeSeal = GLOW_SHEETS.add({
  name: 'FountainBarrierGroundSeal',
  inputs: BARRIER_INPUTS,
  fragment: SEAL_FRAGMENT,
});
const makePier = GLOW_SHEETS.add({ name: 'FountainBarrierPier', fragment: PIER_FRAGMENT });
const PARTICLES = {
  name: 'FountainBarrierParticles',
  inputs: BARRIER_INPUTS,
  vertex: PARTICLE_VERTEX,
  fragment: PARTICLE_FRAGMENT,
};
const makeMotes = GLOW_MOTES.add(PARTICLES);
/**
 * Same program text as the motes; the spread comes first so that `cover` is added on top of it
 * without changing `PARTICLES`.
 */
const makeSparkles = GLOW_MOTES.add({ ...PARTICLES, cover: 0 });
