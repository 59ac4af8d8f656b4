/*
 * Builds the shader materials for the flames, smoke, coals, halos, light discs and sparks of a
 * fire. The GLSL strings are registered with one GlowFamily when the module loads, and each
 * exported function calls the resulting factory with the caller's time uniform. Motion is computed
 * from uTime and per-instance attributes alone, so a geometry has to bring the attributes that its
 * vertex shader declares: aPhase for flame, smoke, halo and disc, three others for sparks, none
 * for coals.
 */
import type { IUniform, ShaderMaterial } from 'three';
import { GlowFamily } from '#client/render/glow-material';

/* The materials of fires. All are used with instancing and share one clock. */

type FireTime = IUniform<number>;

export function createFlameMaterial(uTime: FireTime): ShaderMaterial {
  return makeFlame({ uTime });
}

export function createSmokeMaterial(uTime: FireTime): ShaderMaterial {
  return makeSmoke({ uTime });
}

/** The glowing coals, the only opaque part of a fire. */
export function createCoalMaterial(uTime: FireTime): ShaderMaterial {
  // Being opaque, the coals are drawn before the blended parts, and by writing depth they hide
  // whatever lies behind them.
  return Object.assign(makeCoal({ uTime }), { transparent: false, depthWrite: true });
}

/** The glow around a flame. It always faces the camera. */
export function createHaloMaterial(uTime: FireTime): ShaderMaterial {
  return makeHalo({ uTime });
}

/** The light of a fire on the surface below it. */
export function createGlowDiscMaterial(uTime: FireTime): ShaderMaterial {
  // The disc lies just above a surface. The negative offset pulls its depth towards the camera, so
  // that the two do not flicker through each other.
  return Object.assign(makeGlowDisc({ uTime }), { polygonOffset: true, polygonOffsetFactor: -1 });
}

export function createEmberMaterial(uTime: FireTime): ShaderMaterial {
  return makeEmbers({ uTime });
}

/**
 * Shared last step of the vertex shaders, except for the halo. It expects a local vec3 named
 * point, already deformed in the space of the mesh.
 */
const PLACE = /* glsl */ `
gl_Position = projectionMatrix * modelViewMatrix * instanceMatrix * vec4(point, 1.0);`;

/**
 * Sway and pulse are weighted by h, the height along the flame, so the base stays on its torch
 * while the tip moves most, by up to 0.11 + 0.045 = 0.155 in x. A phase of 1 shifts the sway by
 * about one full turn.
 */
const FLAME_VERTEX = /* glsl */ `
attribute float aPhase;
varying vec2 vUv;
varying float vPhase;
void main() {
  vUv = uv;
  vPhase = aPhase;
  float h = unit(uv.y);
  float t = 3.8 * uTime + 6.2831 * aPhase;
  vec3 point = position;
  point.x += 0.11 * h * h * sin(t + 4.2 * h) + 0.045 * h * sin(2.13 * t - 6.5 * h);
  point.z += 0.09 * h * h * cos(0.87 * t + 3.7 * h + aPhase) + 0.04 * h * cos(1.91 * t - 5.8 * h);
  float pulse = 1.0 + 0.075 * sin(6.2 * uTime + 11.0 * aPhase) + 0.04 * sin(11.7 * uTime + 5.0 * aPhase);
  point.y *= mix(1.0, pulse, h);
  ${PLACE}
}`;

/**
 * Subtracting t from y makes the noise climb. g1 also shifts the lookup of g2, which curls the
 * finer pattern. The swirl bends the centre line, around which the flame narrows from 0.92 at the
 * base to 0.14 at the tip. All of this ends in one heat value that sets both opacity and colour,
 * from dark red through orange and yellow to near white; almost transparent pixels are discarded.
 */
const FLAME = /* glsl */ `
varying vec2 vUv;
varying float vPhase;
float fbm(vec2 p) {
  float sum = 0.0, gain = 0.52;
  for (int octave = 0; octave < 4; octave++) {
    sum += gain * noise(p);
    p = p * 2.06 + vec2(17.1, 31.7);
    gain *= 0.5;
  }
  return sum;
}
void main() {
  float y = unit(vUv.y), x = 2.0 * (vUv.x - 0.5);
  float t = 3.1 * uTime + 13.7 * vPhase;
  float g1 = fbm(vec2(2.1 * x + 3.1 * vPhase, 3.4 * y - 1.35 * t));
  float g2 = fbm(vec2(4.4 * x - 2.7 * vPhase + 0.85 * g1, 6.8 * y - 2.35 * t));
  float swirl = 0.62 * g1 + 0.38 * g2;
  float off = abs(x + (swirl - 0.5) * (0.36 + 0.52 * y));
  float width = mix(0.92, 0.14, pow(y, 0.78));
  float radial = 1.0 - ramp(0.25 * width, width, off);
  float upright = ramp(0.0, 0.11, y) * (1.0 - ramp(0.32, 1.02, y + 0.78 * (0.54 - swirl)));
  float heat = unit(radial * upright * (0.82 + 0.88 * swirl));
  float low = 3.2 * (y - 0.2);
  heat = unit(heat + 0.65 * exp(-(4.5 * x * x + low * low)) * (0.78 + 0.22 * g2));
  float alpha = ramp(0.11, 0.38, heat);
  if (alpha < 0.02) discard;
  vec3 color = mix(vec3(0.76, 0.10, 0.01), vec3(1.0, 0.36, 0.03), ramp(0.12, 0.42, heat));
  color = mix(color, vec3(1.0, 0.78, 0.16), ramp(0.40, 0.72, heat));
  color = mix(color, vec3(1.0, 0.98, 0.86), ramp(0.74, 0.96, heat));
  // Any brighter, it would bloom and lose its shape.
  shine(0.9 * color, 0.96 * alpha);
}`;

/**
 * The added 0.37 keeps the smoke out of step with a flame that has the same aPhase. The sway grows
 * with uv.y, so the lower edge stays in place.
 */
const SMOKE_VERTEX = /* glsl */ `
attribute float aPhase;
varying vec2 vUv;
varying float vPhase;
void main() {
  vUv = uv;
  vPhase = aPhase + 0.37;
  float t = 1.6 * uTime + 6.2831 * vPhase;
  vec3 point = position;
  point.x += 0.16 * uv.y * sin(t + 3.1 * uv.y);
  point.z += 0.14 * uv.y * cos(0.8 * t + 2.7 * uv.y);
  ${PLACE}
}`;

/**
 * The smoke fades in over the lowest 24 % of its height and out again from 45 % upwards, so
 * neither end of the sheet shows an edge. Its colour turns from warm brown to grey on the way.
 */
const SMOKE = /* glsl */ `
varying vec2 vUv;
varying float vPhase;
void main() {
  float x = 2.0 * (vUv.x - 0.5), y = vUv.y;
  float wisp = noise(vec2(2.4 * x + 5.0 * vPhase, 3.2 * y - 1.45 * uTime));
  float body = (1.0 - ramp(0.12, 0.92, abs(x + 0.45 * (wisp - 0.5)))) * ramp(0.0, 0.24, y) * (1.0 - ramp(0.45, 1.0, y));
  float alpha = 0.17 * body * wisp;
  if (alpha < 0.01) discard;
  shine(mix(vec3(0.32, 0.16, 0.08), vec3(0.18, 0.16, 0.15), ramp(0.0, 0.65, y)), alpha);
}`;

const COAL_VERTEX = /* glsl */ `
varying vec3 vPoint;
void main() {
  vec3 point = position;
  vPoint = point;
  ${PLACE}
}`;

/**
 * Heat falls off with the distance from the local y axis, so the geometry must stay centred on it
 * in x and z. Without aPhase, all coals pulse in step.
 */
const COAL = /* glsl */ `
varying vec3 vPoint;
void main() {
  float grain = 0.5 + 0.5 * sin(14.0 * vPoint.x) * cos(14.0 * vPoint.z);
  float pulse = 0.78 + 0.22 * sin(4.5 * uTime + 9.8 * vPoint.x + 7.0 * vPoint.z);
  float heat = unit(0.85 * (1.0 - ramp(0.04, 0.31, length(vPoint.xz))) + 0.35 * grain * pulse);
  vec3 color = mix(vec3(0.16, 0.04, 0.01), vec3(1.0, 0.32, 0.03), ramp(0.18, 0.62, heat));
  color = mix(color, vec3(1.0, 0.86, 0.34), ramp(0.65, 0.96, heat));
  shine(min(1.25 * color, 1.0), 1.0);
}`;

/**
 * Only the instance's origin is transformed to eye space; the corners are added there, which drops
 * any rotation and turns the quad to the camera. The scale is lost with it and is therefore read
 * back from the length of the matrix's y axis, so it has to be uniform.
 */
const HALO_VERTEX = /* glsl */ `
attribute float aPhase;
varying vec2 vUv;
void main() {
  vUv = uv;
  float breath = 1.0 + 0.08 * sin(7.3 * uTime + 4.1 * aPhase) + 0.055 * sin(13.9 * uTime + 9.7 * aPhase)
    + 0.04 * cos(3.1 * uTime + aPhase);
  mat4 place = modelMatrix * instanceMatrix;
  vec4 eye = viewMatrix * vec4(place[3].xyz, 1.0);
  eye.xy += position.xy * vec2(1.0, 1.12) * breath * length(place[1].xyz);
  gl_Position = projectionMatrix * eye;
}`;

/**
 * Widens only x and z, so the disc must lie flat in its own space.
 */
const DISC_VERTEX = /* glsl */ `
attribute float aPhase;
varying vec2 vUv;
void main() {
  vUv = uv;
  vec3 point = position;
  point.xz *= 1.22 * (1.0 + 0.075 * sin(8.1 * uTime + 3.7 * aPhase) + 0.04 * sin(15.3 * uTime + aPhase));
  ${PLACE}
}`;

/** Pale gold in the middle, then orange, then red, then transparent. */
const FIRELIGHT = /* glsl */ `
varying vec2 vUv;
void firelight(vec3 tint, float strength) {
  float r = 2.0 * length(vUv - 0.5);
  vec4 light = vec4(1.0, 0.980, 0.824, 0.96);
  light = mix(light, vec4(1.0, 0.729, 0.267, 0.68), unit(r / 0.22));
  light = mix(light, vec4(1.0, 0.4, 0.071, 0.28), unit((r - 0.22) / 0.32));
  light = mix(light, vec4(0.824, 0.18, 0.024, 0.08), unit((r - 0.54) / 0.28));
  light = mix(light, vec4(0.706, 0.094, 0.0, 0.0), unit((r - 0.82) / 0.18));
  shine(light.rgb * tint * light.a * strength, 1.0);
}`;

/** Sparks rise in a widening spiral and cool down. */
const EMBER_VERTEX = /* glsl */ `
attribute vec4 aLife;
attribute vec4 aPath;
attribute vec2 aDrift;
varying vec3 vEmber;
void main() {
  float life = aLife.x, index = aLife.w;
  float u = fract(aLife.y + uTime / life);
  float swirl = aLife.z + uTime * aPath.y + 2.6 * u;
  float flicker = 0.72 + 0.28 * sin(18.0 * uTime + 2.1 * index);
  float size = max(0.001, aPath.w * sin(min(1.0, 3.5 * u) * 1.5707963) * (1.0 - u) * flicker);
  vec3 point = position * size * vec3(0.7, 1.55, 0.7);
  point.xz = turned(point.xz, -swirl);
  point.yz = turned(point.yz, 3.0 * uTime + index);
  float orbit = aPath.z * (0.45 + 1.45 * u);
  point += vec3(orbit * cos(swirl) + aDrift.x * u, u * aPath.x * life, orbit * sin(swirl) + aDrift.y * u);
  float v = (u - 0.35) / 0.65;
  vEmber = u < 0.35
    ? vec3(1.0, 0.94 - 0.65 * u, 0.68 - 1.6 * u)
    : vec3(1.0 - 0.25 * v, max(0.08, 0.71 - 0.62 * v), max(0.0, 0.12 - 0.12 * v));
  ${PLACE}
}`;

/**
 * These constants must stay below the shader strings, which have to be initialised before add
 * reads them. The functions above may use the factories because they only run later.
 */
const FIRES = new GlowFamily();
const inputs = 'uniform float uTime;\n';
const makeFlame = FIRES.add({ name: 'TorchFlame', inputs, vertex: FLAME_VERTEX, fragment: FLAME });
const makeSmoke = FIRES.add({ name: 'TorchSmoke', inputs, vertex: SMOKE_VERTEX, fragment: SMOKE });
const makeCoal = FIRES.add({ name: 'TorchCoal', inputs, vertex: COAL_VERTEX, fragment: COAL });
/**
 * At r = 1 the last mix in firelight reaches a strength of 0, so the light has faded out where it
 * meets the sides of the square.
 */
const makeHalo = FIRES.add({
  name: 'TorchHalo',
  inputs,
  vertex: HALO_VERTEX,
  fragment: `${FIRELIGHT}
void main() { firelight(vec3(1.0, 0.702, 0.278), 0.72); }`,
  cover: 0,
});
const makeGlowDisc = FIRES.add({
  name: 'TorchGlowDisc',
  inputs,
  vertex: DISC_VERTEX,
  fragment: `${FIRELIGHT}
void main() { firelight(vec3(1.0, 0.62, 0.196), 0.42); }`,
  cover: 0,
});
/**
 * Needs aLife, aPath and aDrift as buildEmbers writes them. A spark's age follows from the time
 * alone, so it restarts without any stored state: with a life of 2 s and a start of 0.25, uTime =
 * 3 gives fract(1.75) = 0.75 of its flight.
 */
const makeEmbers = FIRES.add({
  name: 'TorchEmbers',
  inputs,
  vertex: EMBER_VERTEX,
  fragment: /* glsl */ `
varying vec3 vEmber;
void main() { shine(vEmber, 0.98); }`,
  cover: 0,
});
