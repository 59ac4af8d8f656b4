/*
 * Adds up the brightness of ripples and wakes at one point of the water. The uniforms and the GLSL
 * text belong together: a material needs both, and both array lengths come from `STIR_LIMITS`.
 * Ripples at the end of their life, units that barely stir the water and anything too far away are
 * skipped before the costly exponentials.
 */
import { STIR_LIMITS, type StirUniforms } from '#client/map/interaction/stir-uniforms';

/**
 * Hands over the uniform objects themselves, so later changes to their values reach the shader.
 * The keys must match the names declared in the GLSL.
 */
export function waterStirUniforms(stir: StirUniforms) {
  // In a ripple, `w` is the final radius and `z` the progress from 0 to 1. With 2 and 0.5, the
  // crests lie at 1 m and 0.62 m, at a quarter of their strength.
  return {
    uWaterUnitPos: stir.unitPositionsUniform,
    uWaterUnitVel: stir.unitVelocitiesUniform,
    uWaterRipplePos: stir.waterRipplePosUniform,
    uWaterRippleMeta: stir.waterRippleMetaUniform,
  };
}

/** Rings that spread where units have waded, and the wakes of units that are wading. */
export const WATER_STIR_GLSL = /* glsl */ `
uniform vec4 uWaterUnitPos[${STIR_LIMITS.units}];
uniform vec4 uWaterUnitVel[${STIR_LIMITS.units}];
uniform vec4 uWaterRipplePos[${STIR_LIMITS.waterRipples}];
uniform vec4 uWaterRippleMeta[${STIR_LIMITS.waterRipples}];

// Brightness of the waves at a scene point (x, z).
float stirWater(vec2 p) {
  float crests = 0.0;
  for (int k = 0; k < ${STIR_LIMITS.waterRipples}; k += 1) {
    vec4 ring = uWaterRipplePos[k];
    vec2 d = p - ring.xy;
    if (ring.z >= 1.0 || dot(d, d) > ring.w * ring.w) continue;
    float away = length(d);
    float out1 = (away - ring.w * ring.z) / 0.09;
    float out2 = (away - 0.62 * ring.w * ring.z) / 0.07;
    float fade = (1.0 - ring.z) * (1.0 - ring.z) * uWaterRippleMeta[k].z;
    crests += fade * (exp(-out1 * out1) + 0.5 * exp(-out2 * out2));
  }
  for (int k = 0; k < ${STIR_LIMITS.units}; k += 1) {
    vec4 unit = uWaterUnitPos[k];
    vec4 travel = uWaterUnitVel[k];
    vec2 d = p - unit.xz;
    if (travel.w <= 0.015 || dot(d, d) > 9.0) continue;
    float collar = (length(d) - 0.75 * unit.w) / 0.08;
    crests += 0.45 * travel.w * exp(-collar * collar);
    // Two waves spread behind a moving unit.
    float behind = -dot(d, travel.xy);
    float aside = abs(d.x * travel.y - d.y * travel.x);
    float arm = (aside - 0.5 * unit.w - 0.36 * behind) / (0.07 + 0.04 * behind);
    float reach = 0.4 + 2.2 * travel.z;
    if (behind > 0.0 && behind < reach) crests += 0.7 * travel.z * travel.w * (1.0 - behind / reach) * exp(-arm * arm);
  }
  return min(crests, 1.4);
}`;
