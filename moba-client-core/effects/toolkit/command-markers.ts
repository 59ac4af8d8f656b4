import { Color, NormalBlending } from 'three';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import {
  colorUniforms,
  createEffectMaterial,
  DISC_LIGHTS,
  type EffectDrawing,
} from '#client/effects/toolkit/effect-material';

/** Marks where a hero has been sent: four chevrons that move inward. */
export function createMoveOrderPingMaterial(primaryHex: number, coreHex: number) {
  return createMarkerMaterial('MoveOrderPing', { primaryHex, coreHex }, MOVE_ORDER_PING);
}

/** Marks the unit that a hero was ordered to attack: four brackets that close in. */
export function createAttackTargetPulseMaterial(primaryHex = 0xff2b22, coreHex = 0xffd2cc) {
  return createMarkerMaterial('AttackTargetPulse', { primaryHex, coreHex }, ATTACK_TARGET_PULSE);
}

/** Drawn over ground and units, so that the player always sees that an order was accepted. */
function createMarkerMaterial(
  name: string,
  colors: { primaryHex: number; coreHex: number },
  drawing: EffectDrawing,
) {
  const uniforms = { ...colorUniforms(colors, 0.2), uProgress: 0, uOpacity: 0.96 };
  const material = createEffectMaterial({ name, uniforms, drawing });
  material.depthTest = false;
  return material;
}

/** `arm.x` is the distance along the nearest axis of the quad, `arm.y` the distance from that axis. */
const ARMS_GLSL = /* glsl */ `${DISC_GLSL}
  vec2 arm = vec2(max(abs(at.x), abs(at.y)), min(abs(at.x), abs(at.y)));`;

const MOVE_ORDER_PING = DISC_LIGHTS.add(/* glsl */ `
void main() {${ARMS_GLSL}
  float closed = easeOut(uProgress, 2.1);
  float offChevron = abs(arm.x - mix(0.76, 0.2, closed) - 0.04 - 0.9 * arm.y);
  float fill = fall(0.02, 0.045, offChevron) * fall(0.12, 0.15, arm.y);
  float outline = fall(0.07, 0.1, offChevron) * fall(0.16, 0.19, arm.y);
  float ring = bell(r - mix(0.26, 0.62, closed), 0.035) * mix(1.0, 0.15, closed);
  float diamond = fall(0.07, 0.12, arm.x + arm.y) * mix(1.0, 0.55, closed);
  float shape = unit(outline + ring + diamond);
  float alpha = min(0.98, shape * rise(0.0, 0.08, uProgress) * fall(0.62, 1.0, uProgress) * uOpacity);
  if (alpha < 0.02) discard;
  vec3 color = mix(mix(uDeep, uPrimary, rise(0.1, 0.8, shape)), 1.15 * uCore, 0.6 * max(fill, diamond));
  paint(color, alpha, alpha * mix(0.95, 0.62, shape));
}`);

const ATTACK_TARGET_PULSE = DISC_LIGHTS.add(/* glsl */ `
void main() {${ARMS_GLSL}
  float off = r - mix(0.88, 0.64, easeOut(uProgress, 3.0));
  float arc = fall(0.34, 0.42, atan(arm.y, arm.x));
  float core = bell(off, 0.018) * arc;
  float tick = bell(arm.y, 0.028) * rise(-0.17, -0.12, off) * fall(0.0, 0.03, off);
  float shape = unit((1.3 * bell(off, 0.045) + 0.35 * bell(off, 0.09)) * arc + tick) * fall(0.96, 1.0, r);
  float alpha = min(0.98, shape * rise(0.0, 0.08, uProgress) * fall(0.65, 1.0, uProgress) * uOpacity);
  if (alpha < 0.02) discard;
  paint(mix(mix(uDeep, uPrimary, rise(0.05, 0.6, shape)), 1.16 * uCore, 0.6 * core), alpha, alpha * mix(0.95, 0.65, core));
}`);

/** The edge of a lasting area. With `uStyle` 1 it flickers faster. */
export function createGroundRingMaterial(colorHex: number, opacity: number) {
  const material = createEffectMaterial({
    name: 'GroundRing',
    uniforms: { uColor: new Color(colorHex), uOpacity: opacity, uTime: 0, uStyle: 0 },
    drawing: GROUND_RING,
    isOnGround: true,
  });
  material.blending = NormalBlending;
  return material;
}

const GROUND_RING = DISC_LIGHTS.add(/* glsl */ `
uniform float uStyle;
void main() {${ARMS_GLSL}
  if (r < 0.46) discard;
  float angle = atan(at.y, at.x);
  float shimmer = 1.0 + 0.1 * (uStyle > 0.5 ? sin(6.0 * angle - 2.8 * uTime) : sin(4.0 * angle - 1.4 * uTime));
  float line = max(bell(r - 0.86, 0.024), bell(arm.y, 0.016) * fall(0.06, 0.09, abs(r - 0.86)));
  float bright = unit(line + 0.35 * bell(r - 0.72, 0.009));
  float halo = 0.42 * bell(r - 0.86, 0.065);
  float alpha = min(0.96, max(bright, halo) * shimmer * uOpacity);
  if (alpha < 0.01) discard;
  vec3 lit = mix(uColor, vec3(1.0, 0.96, 0.88), 0.1 * line * line);
  paint(mix(0.18 * uColor, lit, unit(bright / (halo + 0.001))), 1.0, alpha);
}`);
