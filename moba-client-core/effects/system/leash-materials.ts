/*
 * Builds the two shader materials for the leash of a monster camp: a ring on the ground and a
 * dashed strip. The ring's vertex shader passes on the mask attributes of its geometry, which the
 * fragment shader uses to fade the ring near walls and to brighten its ends. Movement and changes
 * of state come only from the uniforms.
 */
import { Color } from 'three';
import { createEffectMaterial, REACH_MARKS } from '#client/effects/toolkit/effect-material';

/**
 * Glowing segments that move around a camp, faster when the monsters are about to turn back. For
 * `buildCampLeashArcGeometry`.
 */
export function createLeashArcMaterial() {
  return createEffectMaterial({
    name: 'LeashArc',
    uniforms: { uColor: new Color(), uAlpha: 0.01, uTime: 0, uWarn: 0, uReset: 0, uRadiusM: 1 },
    drawing: ARC_FRAGMENT,
    isOnGround: true,
  });
}

/**
 * Has to stay above ARC_FRAGMENT, which reads it while the module loads. vOpen carries the walk
 * mask in x and the end cap in y.
 */
const ARC_VERTEX = /* glsl */ `
attribute float aWalkMask;
attribute float aEndCap;
varying vec2 vOpen;
void main() {
  place(position);
  vOpen = vec2(aWalkMask, aEndCap);
}`;

/**
 * Here r = 1 is the leash radius, and the limits 0.72 and 1.012 match those of the geometry. In
 * byState, uReset is mixed in last, so at 1 it overrides any warning. The number of segments must
 * be whole, or the pattern would break where the angle wraps around: a uRadiusM of 6 gives 34
 * segments, and 3 gives the minimum of 18. uRadiusM affects only this number, not the size of the
 * ring.
 */
const ARC_FRAGMENT = REACH_MARKS.add(
  /* glsl */ `
uniform float uAlpha;
uniform float uWarn;
uniform float uReset;
uniform float uRadiusM;
varying vec2 vOpen;
float byState(float safe, float warning, float resetting) { return mix(mix(safe, warning, uWarn), resetting, uReset); }
void main() {
  float r = length(vUv);
  if (r < 0.72 || r > 1.012 || vOpen.x < 0.04) discard;
  float alarm = max(uWarn, uReset);
  // Blends two patterns with constant speeds. Changing the speed itself would make the pattern jump.
  vec2 phase = fract(atan(vUv.y, vUv.x) / TURN * max(18.0, floor(5.8 * uRadiusM)) - uTime * vec2(0.18, 0.55));
  vec2 lit = smoothstep(0.06, 0.14, phase) * (1.0 - smoothstep(0.76, 0.86, phase));
  float width = byState(0.0125, 0.0145, 0.0165);
  float off = r - 1.0 + width;
  float line = fall(0.25 * width, width + 0.005, abs(off)) * mix(0.42, 1.0, mix(lit.x, lit.y, alarm));
  float rail = fall(0.0018, 0.0065, abs(off + 0.03)) * mix(0.42, 0.66, alarm);
  float ink = 0.46 * fall(0.002, 0.01, abs(r - 1.004)) * (1.0 - 0.65 * line);
  float cap = 0.85 * vOpen.y * fall(0.0, 0.042, abs(off));
  float span = byState(0.15, 0.21, 0.26);
  float outward = unit((r - 1.0 + span) / span);
  vec2 scan = sin(14.0 * (1.0 - outward) + uTime * vec2(2.2, 6.2));
  float pulse = byState(1.0, 0.86 + 0.14 * sin(7.2 * uTime), 0.8 + 0.2 * sin(11.5 * uTime));
  float wash = pow(outward, 2.4) * byState(0.14, 0.24, 0.32) * (0.82 + 0.18 * mix(scan.x, scan.y, alarm));
  wash *= fall(0.992, 1.003, r) * pulse;
  float rim = unit(line * mix(0.92, 1.0, alarm) + rail + cap) * pulse;
  float glow = min(0.96, max(rim, wash) + 0.18 * rim * wash);
  float alpha = max(glow, ink) * rise(0.04, 0.52, vOpen.x) * uAlpha;
  if (alpha < 0.005) discard;
  vec3 tint = mix(vec3(0.92, 1.0, 0.96), vec3(1.0, 0.94, 0.82), alarm);
  vec3 hot = mix(uColor, tint, min(0.85, 0.55 * fall(0.0, 0.48 * width, abs(off)) + 0.65 * cap));
  vec3 color = mix(uColor * mix(0.88, 1.06, outward), hot, rim / (rim + wash + 0.0001));
  paint(mix(color, vec3(0.04, 0.07, 0.08), ink / (ink + glow + 0.0001)), alpha, alpha);
}`,
  ARC_VERTEX,
);

/** Dashes that move along a strip from the monster to its camp. */
export function createLeashTetherMaterial() {
  // With uAlpha at 0 each fragment is discarded, so the strip stays invisible until the caller
  // raises it.
  const uniforms = { uColor: new Color(0xff3b4e), uTime: 0, uAlpha: 0, uDashRepeat: 6 };
  const material = createEffectMaterial({ name: 'LeashTether', uniforms, drawing: TETHER });
  // Without the depth test, ground or bodies in front of the strip do not hide it.
  material.depthTest = false;
  return material;
}

/**
 * vUv.x runs along the strip and vUv.y across it, with 0 in the middle. The gaps between dashes
 * keep 28 % of the brightness, so the line never breaks up fully, and both ends fade over the last
 * 8 % of the length. With six dashes the pattern travels about 0.47 strip lengths per unit of
 * uTime.
 */
const TETHER = REACH_MARKS.add(/* glsl */ `
uniform float uAlpha;
uniform float uDashRepeat;
void main() {
  float core = fall(0.0, 0.42, abs(vUv.y));
  float glow = fall(0.15, 1.0, abs(vUv.y));
  float phase = fract(vUv.x * uDashRepeat - 2.8 * uTime);
  float dash = rise(0.06, 0.16, phase) * fall(0.58, 0.72, phase);
  float alpha = min(0.95, (0.9 * core + 0.45 * glow) * (0.28 + 0.72 * dash) * fall(0.42, 0.5, abs(vUv.x - 0.5)) * uAlpha);
  if (alpha < 0.01) discard;
  paint(mix(uColor, vec3(1.0, 0.88, 0.88), 0.55 * core * dash), alpha, alpha);
}`);
