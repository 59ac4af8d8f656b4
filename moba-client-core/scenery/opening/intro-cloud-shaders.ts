/*
 * Supplies the materials for three kinds of point cloud in the intro: mist, sparks and water
 * droplets. Each kind has its own attributes and shader bodies, which are joined with common
 * inputs and helpers and registered once at module load; a request then just looks up the maker.
 * Motion is computed in the vertex shader from `uTime` and per-point attributes, so the points
 * move without new buffer data. The result passes to the fragment shader in the single varying
 * `vLook`, whose meaning differs by kind.
 */
import type { IUniform, ShaderMaterial } from 'three';
import { GLOW_MOTES, type GlowMaker } from '#client/render/glow-material';

type CloudKind = 'mist' | 'sparks' | 'droplets';

/**
 * The uniforms must include those the chosen kind reads; the mist, for example, needs `uCloudFade`
 * but none of the colours.
 */
export function createCloudMaterial(kind: CloudKind, uniforms: Record<string, IUniform>): ShaderMaterial {
  return MAKERS[kind](uniforms);
}

/**
 * Declared for all three kinds, although each reads only a part. A uniform used by one more shader
 * belongs here and in the matching build function in intro-clouds.
 */
const INPUTS = /* glsl */ `
uniform float uTime;
uniform float uPixelScale;
uniform float uCloudFade;
uniform vec3 uBlueCol;
uniform vec3 uRedCol;
uniform vec3 uGoldCol;
uniform vec3 uWaterAqua;
uniform vec3 uWaterDeep;
uniform vec3 uFoamWhite;
`;

/** Particles outside their lifetime are moved out of the view. */
const POINT_VERTEX = /* glsl */ `
varying vec4 vLook;
void hide() {
  vLook = vec4(0.0);
  gl_PointSize = 0.0;
  gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
}
`;

/**
 * `star` is the brighter of two crossed streaks along the axes. A smaller `length` gives longer
 * arms: with 2.3, the point (0.5, 0) has a brightness of about 0.32, while (0.5, 0.5) has less
 * than 0.004.
 */
const POINT_FRAGMENT = /* glsl */ `
varying vec4 vLook;
float star(vec2 p, float length) {
  p = abs(p);
  return max(exp(-9.0 * p.y - length * p.x), exp(-9.0 * p.x - length * p.y));
}
`;

interface CloudShader {
  /**
   * Kept apart from the body so that the declarations can be placed first in the joined text.
   */
  attributes: string;
  /**
   * Sets `vLook`, the point size and the position on every path. `vLook.x` is the opacity in all
   * kinds. The rest is angle, tint and noise offset for mist; angle, age share and redness for
   * sparks; kind and age share for droplets.
   */
  vertex: string;
  /**
   * Cuts the square point to a disc of radius 1 and discards nearly invisible pixels before
   * `shine` is called.
   */
  fragment: string;
}

/**
 * Mist fades out closer than 26 units to the camera and is gone at 4, so a wisp does not fill the
 * screen as the camera passes through it. Sparks and droplets are hidden before their start and
 * after their duration. Air drag slows a droplet sideways, so it travels at most its velocity
 * divided by 1.45. Its height never drops below the start; instead it fades once the computed fall
 * passes 0.15 below it. Droplet kinds are told apart at 0.5 and 1.5, because the number arrives as
 * an interpolated float: 0 is a drop, 1 a puff, 2 a sparkle.
 */
const CLOUDS: Readonly<Record<CloudKind, CloudShader>> = {
  /** Wisps of cloud through which the camera rises. `aVisual` holds size, phase, speed and tint. */
  mist: {
    attributes: 'attribute vec4 aVisual;',
    vertex: /* glsl */ `
void main() {
  float phase = aVisual.y, pace = uTime * aVisual.z;
  vec3 place = position + 4.5 * vec3(sin(pace + phase), 0.0, cos(0.8 * pace + phase));
  vec4 seen = viewMatrix * vec4(place, 1.0);
  float away = max(0.1, -seen.z);
  float alpha = ramp(4.0, 26.0, away) * (1.0 - ramp(140.0, 290.0, away)) * uCloudFade * 0.44;
  vLook = vec4(alpha, phase + 0.14 * uTime, aVisual.w, 9.0 * phase);
  gl_PointSize = clamp(aVisual.x * uPixelScale / max(10.0, away), 16.0, 240.0);
  gl_Position = projectionMatrix * seen;
}`,
    fragment: /* glsl */ `
float lobe(vec2 q, vec2 centre, float falloff) { q -= centre; return exp(-dot(q, q) * falloff); }
void main() {
  vec2 p = 2.0 * gl_PointCoord - 1.0;
  float rho = length(p);
  if (vLook.x <= 0.008 || rho > 1.0) discard;
  vec2 q = turned(p, vLook.y);
  float lobes = lobe(q, vec2(-0.22, 0.08), 3.6) + lobe(q, vec2(0.24, -0.05), 4.0) + lobe(q, vec2(0.0, 0.18), 4.4);
  // Without gaps the wisps would look like balls.
  vec2 weft = 2.6 * q + vLook.w;
  float torn = 1.3 * ramp(0.15, 0.8, 0.65 * noise(weft) + 0.35 * noise(2.7 * weft));
  float alpha = unit(0.52 * lobes) * (1.0 - ramp(0.62, 1.0, rho)) * torn * vLook.x;
  if (alpha < 0.008) discard;
  shine(mix(vec3(0.84, 0.95, 0.96), vec3(0.99, 0.96, 0.89), 0.55 * vLook.z), alpha);
}`,
  },

  /**
   * Each spark appears when its meteor passes. `aMeta` holds start, duration, size and amount of red;
   * `aDrift` velocity and spin.
   */
  sparks: {
    attributes: 'attribute vec4 aMeta;\nattribute vec4 aDrift;',
    vertex: /* glsl */ `
void main() {
  float age = uTime - aMeta.x;
  if (age < 0.0 || age > aMeta.y) { hide(); return; }
  float a = age / aMeta.y, spin = aDrift.w;
  vec3 place = position + aDrift.xyz * age;
  place.y -= 1.2 * age * age;
  vec4 seen = viewMatrix * vec4(place, 1.0);
  float twinkle = 0.72 + 0.28 * sin(13.0 * uTime + 5.0 * spin);
  vLook = vec4(ramp(0.0, 0.08, a) * pow(1.0 - a, 1.45) * twinkle, spin + 3.8 * age, a, aMeta.w);
  gl_PointSize = clamp(aMeta.z * (1.18 - 0.52 * a) * uPixelScale / max(3.0, -seen.z), 2.2, 44.0);
  gl_Position = projectionMatrix * seen;
}`,
    fragment: /* glsl */ `
void main() {
  vec2 p = 2.0 * gl_PointCoord - 1.0;
  float rho = length(p), a = vLook.z;
  if (vLook.x <= 0.01 || rho > 1.0) discard;
  float mask = unit(max(0.92 * star(turned(p, vLook.y), 2.3), exp(-4.5 * rho * rho)));
  float alpha = mask * (1.0 - ramp(0.82, 1.0, rho)) * vLook.x;
  if (alpha < 0.015) discard;
  vec3 color = mix(uBlueCol, uRedCol, vLook.w);
  color = mix(color, uGoldCol, clamp(0.35 + 0.55 * a, 0.0, 0.92));
  color = mix(color, vec3(1.0, 0.99, 0.96), exp(-12.0 * rho * rho) * (1.0 - 0.45 * a));
  shine(color, min(alpha, 1.0));
}`,
  },

  /**
   * Water thrown up by an impact. `aThrow` holds velocity and gravity; `aMeta` start, duration, size and
   * kind.
   */
  droplets: {
    attributes: 'attribute vec4 aThrow;\nattribute vec4 aMeta;',
    vertex: /* glsl */ `
void main() {
  float age = uTime - aMeta.x;
  if (age < 0.0 || age > aMeta.y) { hide(); return; }
  float a = age / aMeta.y;
  bool isPuff = aMeta.w > 0.5 && aMeta.w < 1.5;
  vec3 place = position;
  place.xz += aThrow.xz * (1.0 - exp(-1.45 * age)) / 1.45;
  float rise = aThrow.y * age - 0.5 * aThrow.w * age * age;
  place.y += max(0.0, rise);
  float ground = rise < -0.15 ? clamp(1.0 + (rise + 0.15) * 1.2, 0.0, 1.0) : 1.0;
  float alpha = ramp(0.0, 0.06, a) * (1.0 - ramp(0.55, 1.0, a)) * ground * (isPuff ? 0.56 : 0.94);
  vLook = vec4(alpha, aMeta.w, a, 0.0);
  vec4 seen = viewMatrix * vec4(place, 1.0);
  float grow = isPuff ? 0.85 + 1.15 * a : 1.05 - 0.42 * a;
  gl_PointSize = clamp(aMeta.z * grow * uPixelScale / max(2.2, -seen.z), 2.2, 50.0);
  gl_Position = projectionMatrix * seen;
}`,
    fragment: /* glsl */ `
void main() {
  vec2 p = 2.0 * gl_PointCoord - 1.0;
  float rho = length(p), a = vLook.z;
  if (vLook.x <= 0.01 || rho > 1.0) discard;
  if (vLook.y > 1.5) {
    float sparkle = unit(star(p, 2.4) + 0.65 * exp(-5.0 * rho * rho)) * (1.0 - ramp(0.84, 1.0, rho)) * vLook.x;
    if (sparkle < 0.015) discard;
    shine(mix(uGoldCol, vec3(1.0, 0.99, 0.92), exp(-12.0 * rho * rho)), sparkle);
  } else if (vLook.y > 0.5) {
    float puff = exp(-2.6 * rho * rho) * (1.0 - ramp(0.7, 1.0, rho)) * vLook.x;
    if (puff < 0.012) discard;
    shine(mix(uWaterAqua, uFoamWhite, 0.62 + 0.28 * a), puff);
  } else {
    float body = ramp(1.0, 0.42, rho);
    float alpha = body * vLook.x;
    if (alpha < 0.015) discard;
    vec2 lit = p + 0.28;
    vec3 color = mix(uWaterAqua, uWaterDeep, 0.65 * ramp(0.35, 0.85, rho) * body);
    color = mix(color, uFoamWhite, clamp(0.95 * exp(-18.0 * dot(lit, lit)) + 0.42 * (1.0 - rho), 0.0, 0.98));
    shine(color, min(alpha, 0.94));
  }
}`,
  },
};

/**
 * Must stay below `CLOUDS` and the shared strings: `addCloud` is hoisted, but it reads those
 * constants at once, and a constant read before its line throws.
 */
const MAKERS: Readonly<Record<CloudKind, GlowMaker>> = {
  mist: addCloud('mist'),
  sparks: addCloud('sparks', 0),
  droplets: addCloud('droplets'),
};

function addCloud(kind: CloudKind, cover = 1): GlowMaker {
  const { attributes, vertex, fragment } = CLOUDS[kind];
  // The vertex parts are joined in the order attributes, helpers, body, since GLSL needs `hide`
  // and `vLook` declared before `main` uses them.
  return GLOW_MOTES.add({
    name: `Intro_${kind}`,
    inputs: INPUTS,
    vertex: [attributes, POINT_VERTEX, vertex].join('\n'),
    fragment: POINT_FRAGMENT + fragment,
    cover,
  });
}
