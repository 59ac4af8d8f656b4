/*
 * Builds glowing materials for closed bodies: a shaft, a projectile and a sphere. As with the
 * strips, each factory joins starting uniforms with a shader, but these shaders also use
 * `facing()` to vary the light with the angle of the surface. Only the shaft has `uProgress`; the
 * other two have to be faded through `uOpacity`.
 */
import { Color, FrontSide } from 'three';
import {
  colorUniforms,
  createEffectMaterial,
  type EffectColors,
  SHELLS,
  STRIP_LIGHTS,
} from '#client/effects/toolkit/effect-material';

/** Rays of light that twist upward, for `createFlaredColumnGeometry`. */
export function createLightShaftMaterial(
  options: EffectColors & { opacity?: number; scrollY?: number; twist?: number },
) {
  const { opacity = 0.82, scrollY = 2.2, twist = 1.6 } = options;
  return createEffectMaterial({
    name: 'LightShaft',
    uniforms: {
      ...colorUniforms(options, 0.24),
      uOpacity: opacity,
      uProgress: 0,
      uTime: 0,
      uScrollY: scrollY,
      uTwist: twist,
    },
    drawing: LIGHT_SHAFT,
  });
}

/**
 * The multiples of `around` are the whole numbers 5, 9 and 3, so the rays meet where the shaft
 * closes; a fraction would show a seam. The broad and fine rays twist and drift in opposite
 * directions. `outline` falls from 1.25 to 0.55 as `facing()` goes from 0 to 1, which brightens
 * the silhouette.
 */
const LIGHT_SHAFT = STRIP_LIGHTS.add(/* glsl */ `
uniform float uScrollY;
uniform float uTwist;
void main() {
  float around = TURN * vUv.x;
  float broad = crest(5.0 * around + 2.0 * uTwist * vUv.y + 1.25 * uTime, 2.8);
  float fine = crest(9.0 * around - 2.0 * uTwist * vUv.y - 1.85 * uTime, 3.6);
  float shimmer = 0.8 + 0.2 * sin(12.0 * vUv.y - 3.0 * uScrollY * uTime + 3.0 * around);
  float ends = rise(0.0, 0.16, vUv.y) * fall(0.08 + 0.12 * broad, 1.0, vUv.y);
  float outline = mix(1.25, 0.55, facing());
  float alpha = (0.12 + (0.62 * broad + 0.45 * fine) * shimmer) * ends * outline;
  alpha = min(0.68, alpha * fall(0.45, 1.0, uProgress) * uOpacity);
  if (alpha < 0.012) discard;
  float hot = 0.88 * pow(fine, 5.0);
  paint(mix(uPrimary, 1.14 * uCore, hot), alpha, min(0.8, alpha * mix(0.76, 0.42, hot)));
}`);

/** A bright front with a frayed tail, for `createProjectileBodyGeometry`. It does not change with time. */
export function createProjectileBodyMaterial({
  opacity = 0.95,
  ...colors
}: EffectColors & { opacity?: number }) {
  return createEffectMaterial({
    name: 'ProjectileBody',
    uniforms: { ...colorUniforms(colors, 0.22), uOpacity: opacity, uTime: 0 },
    drawing: PROJECTILE_BODY,
  });
}

/**
 * From `vUv.y` 0.55 on, `solid` is 1 and nothing is eroded, so only the tail frays. The noise is
 * mirrored around `vUv.x` 0.5 and matches where the body closes. With the default opacity, the far
 * side reaches at most 0.95 * 0.06 = 0.057.
 */
const PROJECTILE_BODY = STRIP_LIGHTS.add(/* glsl */ `
void main() {
  float streaks = texture2D(uNoiseTex, vec2(vUv.y * 0.16 + uTime * 4.5, 1.2 * abs(vUv.x - 0.5))).b;
  float solid = rise(0.15, 0.55, vUv.y);
  float alpha = erode(streaks, 0.85 * (1.0 - solid)) * mix(0.35, 1.0, solid) * rise(0.0, 0.14, vUv.y) * uOpacity;
  // The triangles are not sorted, so the far side must be faint. Otherwise parts of it would appear in front.
  if (!gl_FrontFacing) alpha *= 0.06;
  if (alpha < 0.02) discard;
  float face = facing();
  float hot = unit(0.85 * rise(0.7, 1.0, vUv.y) + pow(face, 9.0) * solid * vUv.y * (0.5 + streaks));
  vec3 color = mix(mix(uPrimary, uDeep, 0.72 * fall(0.0, 0.6, face)), 1.18 * uCore, hot);
  paint(color, alpha, min(0.98, alpha * (1.0 - 0.36 * hot)));
}`);

/** A glowing sphere without an outline. */
export function createFresnelShellMaterial(primaryHex: number, coreHex = 0xfffef5, opacity = 0.94) {
  // Sets its two colours directly, as the shader reads no `uDeep`. `FrontSide` leaves out the far
  // half of the sphere, which would otherwise add its light to the near one.
  return createEffectMaterial({
    name: 'FresnelShell',
    uniforms: { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uOpacity: opacity, uTime: 0 },
    drawing: FRESNEL_SHELL,
    side: FrontSide,
  });
}

/**
 * Opacity grows with `facing()`, so the sphere fades out toward its rim. The eighth power keeps
 * the core colour in the middle: at a `face` of 0.5, `hot` is below 0.004.
 */
const FRESNEL_SHELL = SHELLS.add(/* glsl */ `
void main() {
  float face = facing();
  float alpha = min(0.96, rise(0.05, 0.85, face) * (1.0 + 0.06 * sin(5.2 * uTime)) * uOpacity);
  if (alpha < 0.015) discard;
  float hot = 0.95 * pow(face, 8.0);
  paint(mix(uPrimary, 1.18 * uCore, hot), alpha, alpha * mix(0.92, 0.56, hot));
}`);
