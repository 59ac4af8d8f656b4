/*
 * Registers the fragment shader of a glowing sun with the shared family for pieces and exports the
 * resulting material maker.
 */
import { REALM_PIECES } from '#client/scenery/sky-realm/surfaces/realm-shader';

/**
 * The centre lies at (0.36, 0.30) of the card. The glow is still visible at the nearer borders, so
 * `edge` fades it to 0 there. The two sets of rays turn in opposite directions, and their angle
 * factors 7 and 13 must stay whole to avoid a seam.
 */
const FRAGMENT = /* glsl */ `
void main() {
  vec2 p = vec2(1.45 * (vUv.x - 0.36), vUv.y - 0.30);
  float r = length(p);
  float a = atan(p.y, p.x);
  float ray1 = pow(0.5 + 0.5 * sin(7.0 * a + 0.06 * uTime), 2.2);
  float ray2 = pow(0.5 + 0.5 * sin(13.0 * a - 0.045 * uTime + 1.2), 3.0);
  float rays = (0.62 * ray1 + 0.38 * ray2) * smoothstep(0.04, 0.22, r) * (1.0 - smoothstep(0.14, 0.92, r));
  float core = 0.85 * exp(-11.0 * r * r);
  float halo = 0.52 * exp(-2.5 * r * r);
  float edge = smoothstep(0.0, 0.2, vUv.x) * (1.0 - smoothstep(0.8, 1.0, vUv.x))
    * smoothstep(0.0, 0.22, vUv.y) * (1.0 - smoothstep(0.72, 1.0, vUv.y));
  float pulse = 0.94 + 0.06 * sin(0.65 * uTime);
  float alpha = clamp((0.72 * core + 0.55 * halo + 0.42 * rays) * edge * pulse, 0.0, 0.78);
  if (alpha < 0.01) discard;
  vec3 color = mix(vec3(1.00, 0.94, 0.68), vec3(0.99, 0.77, 0.36), smoothstep(0.06, 0.38, r));
  paint(mix(color, vec3(0.95, 0.64, 0.34), 0.52 * smoothstep(0.36, 0.80, r)), alpha);
}`;

/** A rising sun with rotating rays on a flat card. Its centre is to the lower left of the card's centre. */
export const createSunriseGlowMaterial = REALM_PIECES.add({ name: 'sunrise-glow', fragment: FRAGMENT });
