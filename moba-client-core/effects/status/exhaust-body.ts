/*
 * Shows exhaustion as upright streaks of light that circle the body slowly, above a rune circle on
 * the ground. The streaks share one quad and one material, and the callback recomputes their
 * places from the time, so nothing carries over between frames.
 */
import { PlaneGeometry } from 'three';
import {
  createFloor,
  createHiddenPartRig,
  createPiece,
  type PartRig,
  putOnCircle,
  several,
} from '#client/effects/status/part-rig';
import { createRuneCircleMaterial } from '#client/effects/status/rune-circle';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { TURN } from '#core/kernel/geometry';

/** Streaks that run down the body and spread on the ground, as if its strength drained away. */
export function createExhaustBodyRig(radiusM = 0.46): PartRig {
  const drain = createRuneCircleMaterial('exhaust', 0xb45309, 0xfef3c7, 0.82);
  drain.uniforms.uDeep.value.setHex(0x78350f);
  const light = createEffectMaterial({
    name: 'ExhaustStreak',
    uniforms: { uTime: 0 },
    drawing: EXHAUST_STREAK,
  });
  // Moves the quad up so that it spans 0.10 to 1.54 while its origin stays at the feet. The
  // callback can then use position.y for the small bob alone.
  const quad = new PlaneGeometry(0.11, 1.44, 1, 6).translate(0, 0.82, 0);
  const streaks = several(5, () => createPiece(quad, light, { order: 32 }));
  const ring = createFloor(drain, { sideM: 1.22, y: 0.052, order: 16 });

  return createHiddenPartRig('vuz_exhaust_weight_group', [ring, ...streaks], (t) => {
    drain.uniforms.uTime.value = light.uniforms.uTime.value = t;
    for (let k = 0; k < streaks.length; k += 1) {
      const angle = (TURN * k) / streaks.length + 0.28 * t;
      // By default even streaks circle at about 0.38 and odd ones at 0.43, each swaying by 0.025.
      const radius = radiusM * (0.82 + 0.12 * (k % 2)) + 0.025 * Math.sin(2.4 * t + k);
      const streak = putOnCircle(streaks[k]!, angle, radius);
      streak.position.y = 0.04 * Math.sin(3 * t + 1.2 * k);
      // Keeps the flat quad facing outward. As the angle changes with time, this must be set again
      // every frame.
      streak.rotation.y = Math.PI / 2 - angle;
    }
  });
}

/**
 * Adding time to the noise coordinate makes the bands run down, against the flames of a burn. Both
 * ends fade out, so the quad's edges do not show.
 */
const EXHAUST_STREAK = STATUS_LIGHTS.add(/* glsl */ `
void main() {
  float across = bell(2.0 * vUv.x - 1.0, 0.6);
  float bands = mix(0.45, 1.0, rise(0.25, 0.6, texture2D(uNoiseTex, vec2(0.1 * vUv.x, 0.7 * vUv.y + 1.65 * uTime)).r));
  float alpha = min(0.76, 0.72 * across * bands * rise(0.0, 0.24, vUv.y) * fall(0.28, 1.0, vUv.y));
  if (alpha < 0.015) discard;
  vec3 color = mix(picked(0.68, 0.34, 0.04), picked(0.96, 0.68, 0.14), across);
  paint(mix(color, picked(1.0, 0.96, 0.8), 0.65 * pow(across, 12.0)), alpha, 0.78 * alpha);
}`);
