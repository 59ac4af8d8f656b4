/*
 * Builds the material that draws each particle as a sprite with a procedural shape. The vertex
 * shader sets size and angle, and the fragment shader turns the sprite by that angle, evaluates
 * one shape and colours it by density and heat. The shape is chosen by comparing the style with
 * limits halfway between whole numbers, so their order must match `HeroParticleStyle`.
 */
import type { ShaderMaterial } from 'three';
import { EFFECT_GLSL } from '#client/effects/toolkit/effect-material';
import { GLOW_SPARKS } from '#client/render/glow-material';

/**
 * The starting pixel ratio is at most 1.5, and 1 where the platform reports none. `setPixelRatio`
 * of the pool can change it later.
 */
export function createPointMaterial(): ShaderMaterial {
  return makePoints({ uPixelRatio: { value: Math.min(1.5, globalThis.devicePixelRatio ?? 1) } });
}

/**
 * Inserted into both shaders, so that their declarations cannot differ.
 */
const VARYINGS = /* glsl */ `
varying vec3 vColor;
varying float vAlpha;
varying float vStyle;
varying float vAngle;`;

/**
 * A particle of size 1 at 10 metres and pixel ratio 1 is 24.5 pixels wide. The limits keep visible
 * points between 2.5 and 68 pixels, while a faded one gets size 0. Styles 1 and 6 are aimed by
 * projecting a second point 0.08 seconds ahead along the velocity. Below about 0.28 metres per
 * second, or when both points nearly coincide on screen, they keep their own angle.
 */
const POINT_VERTEX = /* glsl */ `${VARYINGS}
uniform float uPixelRatio;
attribute vec3 aColor;
attribute vec3 aVel;
attribute float aSize;
attribute float aAlpha;
attribute float aStyle;
attribute float aAngle;
vec2 onScreen(vec4 clip) { return clip.xy / max(0.001, abs(clip.w)); }
void main() {
  vec4 seen = modelViewMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * seen;
  gl_PointSize = aAlpha > 0.004 ? clamp(aSize * uPixelRatio * 245.0 / max(1.15, -seen.z), 2.5, 68.0) : 0.0;
  vColor = aColor;
  vAlpha = aAlpha;
  vStyle = aStyle;
  vAngle = aAngle;
  bool isAimed = abs(aStyle - 1.0) < 0.5 || abs(aStyle - 6.0) < 0.5;
  if (!isAimed || dot(aVel, aVel) <= 0.08) return;
  vec2 way = onScreen(projectionMatrix * modelViewMatrix * vec4(position + 0.08 * aVel, 1.0)) - onScreen(gl_Position);
  if (dot(way, way) > 1e-7) vAngle = atan(way.y, way.x);
}`;

/** Each shape returns the density and heat at a point of the sprite. */
const POINT_FRAGMENT = /* glsl */ `${VARYINGS}${EFFECT_GLSL}
vec2 ember(vec2 p) { return vec2(fall(0.25, 1.0, length(p)), bell(length(p), 0.32)); }
vec2 spark(vec2 p) { return ember(p * vec2(1.0, 3.7)); }
vec2 shard(vec2 p) {
  float edge = abs(p.x) / 0.68 + abs(p.y) / 1.09;
  return vec2(fall(0.75, 1.0, edge), max(bell(edge, 0.35), 0.7 * bell(p.x, 0.09)));
}
vec2 star(vec2 p) {
  float r = length(p);
  float arms = bell(p.x * p.y, 0.05) + 0.35 * bell(p.x * p.x - p.y * p.y, 0.05) * fall(0.2, 0.7, r);
  return vec2(unit(arms + 0.4 * bell(r, 0.5)) * fall(0.6, 1.0, r), bell(r, 0.24));
}
vec2 petal(vec2 p) {
  float width = 0.52 * (1.0 - p.y * p.y) * (1.0 - 0.22 * p.y);
  return vec2(rise(0.0, 0.14, width - abs(p.x)), 0.8 * bell(p.x, 0.09));
}
vec2 cloud(vec2 p) {
  float lobe = min(distance(vec2(abs(p.x), p.y), vec2(0.34, -0.16)), distance(p, vec2(0.0, 0.3)));
  return vec2(fall(0.15, 0.6, lobe), 0.4 * bell(length(p), 0.45));
}
vec2 crescent(vec2 p) {
  float span = unit(1.0 - p.x * p.x);
  float off = p.y - 0.42 * span + 0.2;
  float ridge = bell(off - 0.08 * span, 0.08);
  return vec2(rise(0.0, 0.1, 0.3 * span * (1.0 + 0.45 * p.x) - abs(off)), max(ridge, rise(0.45, 0.9, p.x)));
}
vec2 flame(vec2 p) {
  float up = unit(0.5 + 0.5 * p.y);
  float off = p.x - 0.22 * up * up * sin(5.0 * up + 9.0 * vAlpha);
  return vec2(rise(0.0, 0.16, 1.5 * sqrt(up) * (1.0 - up) - abs(off)), bell(off, 0.2) * fall(0.15, 0.65, up));
}
vec2 runeRing(vec2 p) {
  float r = length(p);
  float line = max(bell(r - 0.68, 0.13) * rise(0.04, 0.14, min(abs(p.x), abs(p.y))), bell(r, 0.18));
  return vec2(unit(1.4 * line), line * line);
}
vec2 shapeAt(vec2 p) {
  if (vStyle < 0.5) return ember(p);
  if (vStyle < 1.5) return spark(p);
  if (vStyle < 2.5) return shard(p);
  if (vStyle < 3.5) return star(p);
  if (vStyle < 4.5) return petal(p);
  if (vStyle < 5.5) return cloud(p);
  if (vStyle < 6.5) return crescent(p);
  return vStyle < 7.5 ? flame(p) : runeRing(p);
}
void main() {
  if (vAlpha <= 0.004) discard;
  vec2 at = (2.0 * gl_PointCoord - 1.0) * vec2(1.0, -1.0);
  vec2 shape = shapeAt(mat2(cos(vAngle), -sin(vAngle), sin(vAngle), cos(vAngle)) * at);
  float alpha = min(0.96, 0.94 * shape.x * vAlpha);
  if (alpha <= 0.008) discard;
  float hot = unit(shape.y);
  // A dark rim makes it stand out from pale stone.
  vec3 color = mix(vColor, 0.22 * vColor, 0.72 * (1.0 - hot) * fall(0.1, 0.7, shape.x));
  color = mix(color, vec3(1.0, 0.98, 0.92), 0.72 * hot);
  paint(picked(color.r, color.g, color.b), alpha, min(0.96, alpha * mix(0.92, 0.56, hot)));
}`;

/**
 * This constant is set after both shader strings, so `createPointMaterial` can only be called once
 * the module has been evaluated.
 */
const makePoints = GLOW_SPARKS.add({ name: 'HeroPoints', vertex: POINT_VERTEX, fragment: POINT_FRAGMENT });
