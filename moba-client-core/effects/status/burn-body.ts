/*
 * Wraps flames around a unit's chest as curved bands whose shader draws a rising, whipping tongue
 * of fire. The callback passes the time to each sheet and lets it bob and swing, with phases that
 * depend on its index so that the flames do not move in step.
 */
import { createHiddenPartRig, createPiece, type PartRig, several } from '#client/effects/status/part-rig';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createCurvedBandGeometry } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

/** Three flickering flames around the chest. */
export function createBurnBodyRig(radiusM = 0.24): PartRig {
  // Each flame has a material of its own because `uSeed` differs: 0, 0.31 and 0.62. The callback
  // must therefore set uTime on every sheet.
  const sheets = several(3, (k) => {
    const flame = createEffectMaterial({
      name: 'BurnSheet',
      uniforms: { uTime: 0, uSeed: 0.31 * k },
      drawing: BURN_SHEET,
    });
    const band = createCurvedBandGeometry(
      radiusM + 0.04 * (k % 2),
      0.4 + 0.07 * (k % 2),
      0.52 * Math.PI,
      16,
      0.03,
    );
    return createPiece(band, flame, { order: 32 });
  });

  return createHiddenPartRig('vuz_burn_body_group', sheets, (t) => {
    for (let k = 0; k < sheets.length; k += 1) {
      const sheet = sheets[k]!;
      sheet.material.uniforms.uTime.value = t;
      // The middle flame rests at 1.02 and the others at 0.88. Its band is also wider and 0.04
      // further out.
      sheet.position.y = 0.88 + 0.14 * (k % 2) + 0.035 * Math.sin(7 * t + 2.1 * k);
      sheet.rotation.y = (TURN * k) / 3 + 0.4 + 0.16 * Math.sin(2.6 * t + 1.5 * k);
    }
  });
}

/**
 * Subtracting time from the noise coordinate makes the pattern climb. The whip is zero at vUv.y =
 * 0, so the foot of the flame stays put while the tip sways, and the last factor of `shape` fades
 * the sides before the band ends.
 */
const BURN_SHEET = STATUS_LIGHTS.add(/* glsl */ `
uniform float uSeed;
void main() {
  float coarse = texture2D(uNoiseTex, vec2(0.6 * vUv.x + uSeed, 0.5 * vUv.y - 2.8 * uTime)).r;
  float fine = texture2D(uNoiseTex, vec2(vUv.x - uSeed, 0.8 * vUv.y - 4.0 * uTime)).a;
  float whip = 0.14 * vUv.y * vUv.y * sin(7.5 * uTime + 20.0 * uSeed) + 0.4 * vUv.y * (coarse - 0.5);
  float width = mix(0.68, 0.08, vUv.y);
  float column = fall(0.6 * width, 1.4 * width, abs(2.0 * vUv.x - 1.0 + whip));
  float shape = column * rise(0.0, 0.26, vUv.y) * fall(0.6, 1.0, vUv.y + 0.3 * (0.5 - fine)) * fall(0.38, 0.5, abs(vUv.x - 0.5));
  if (shape < 0.02) discard;
  float hot = rise(0.85, 1.1, shape * (0.6 + 0.6 * fine)) * (1.0 - vUv.y);
  vec3 color = mix(picked(0.76, 0.15, 0.08), picked(0.98, 0.48, 0.08), rise(0.2, 0.9, shape));
  float alpha = min(0.74, 0.7 * shape);
  paint(mix(color, 1.12 * picked(1.0, 0.95, 0.7), hot), alpha, min(0.8, alpha * mix(0.86, 0.5, hot)));
}`);
