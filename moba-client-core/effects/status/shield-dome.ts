/*
 * Makes the see-through material of a dome from a mode, a colour and an opacity. The three modes
 * share one shader: the mode's index goes into `uMode`, and the fragment shader branches on it for
 * pattern, highlights and tint. Only starting values are set here. Whoever draws the dome has to
 * advance `uTime`, and can change colours, opacity and `uHitFlash` later through the material's
 * uniforms.
 */
import { Color, FrontSide } from 'three';
import { createEffectMaterial, deriveDeepColor, SHELLS } from '#client/effects/toolkit/effect-material';

export type DomeMode = 'damage' | 'spell' | 'stasis';

/**
 * `index` must fit the limits 0.5 and 1.5 in the shader: 0 takes the first branch, 1 the second
 * and 2 the last. Without `deepHex`, the dark tone is derived from the dome's own colour.
 */
const MODES: Record<DomeMode, { index: number; deepHex?: number }> = {
  damage: { index: 0 },
  spell: { index: 1, deepHex: 0x2e1065 },
  stasis: { index: 2, deepHex: 0x5c3409 },
};

/**
 * A transparent material for a sphere around its origin. It is most visible at the rim, so that the unit
 * inside can be seen.
 */
export function createShieldDomeMaterial(mode: DomeMode, colorHex: number, opacity = 0.72) {
  const { index, deepHex } = MODES[mode];
  return createEffectMaterial({
    name: 'ShieldDome',
    uniforms: {
      uColor: new Color(colorHex),
      uDeepColor: deepHex === undefined ? deriveDeepColor(colorHex, 0.26) : new Color(deepHex),
      uTime: 0,
      uOpacity: opacity,
      uHitFlash: 0,
      uMode: index,
    },
    drawing: SHIELD_DOME,
    side: FrontSide,
  });
}

/**
 * Powers of `edge` keep the middle clear: at 0.5, `fresnel` is about 0.12 and `rim` 0.02, while at
 * 1 both are 1. In the first mode the centre of the sheen moves from -1.6 to 1.6, but 0.7 * (x +
 * y) stays within about 0.99 on a sphere, so its restart every 2.67 seconds happens beside the
 * dome. With `uHitFlash` at 0 there is no ripple.
 */
const SHIELD_DOME = SHELLS.add(/* glsl */ `
uniform vec3 uDeepColor;
uniform float uHitFlash;
uniform float uMode;
void main() {
  vec3 way = normalize(vPlace);
  float edge = 1.0 - facing();
  float fresnel = pow(edge, 3.1);
  float rim = pow(edge, 5.4);
  float around = atan(way.z, way.x) / TURN;
  // A pattern wrapped around the axis would be squeezed together at the poles.
  vec2 drift = uTime * vec2(0.08, -0.05);
  vec4 wall = texture2D(uHexTex, vec2(2.2 * around, 0.8 * way.y) + drift);
  vec4 cells = mix(wall, texture2D(uHexTex, 0.45 * way.xz + drift), rise(0.65, 0.95, abs(way.y)));

  float pattern, shine, fill;
  vec3 tint;
  if (uMode < 0.5) {
    float sheen = bell(0.7 * (way.x + way.y) - 3.2 * fract(uTime / 2.67) + 1.6, 0.13);
    shine = 0.5 * sheen + 0.16 * bell(way.y - 0.52, 0.07);
    pattern = cells.r * mix(0.06, 1.7, rise(0.2, 0.7, edge)) + shine + 1.2 * rise(0.4, 0.75, edge);
    shine += 0.85 * uHitFlash;
    fill = 0.035;
    tint = vec3(0.92, 0.99, 1.0);
  } else if (uMode < 1.5) {
    float runes = texture2D(uHexTex, vec2(2.0 * around + 0.26 * uTime, 0.5 + 0.58 * way.y)).g * fall(0.3, 0.34, abs(way.y));
    float rings = bell(abs(way.y) - 0.24, 0.03);
    shine = 0.12 * max(runes, rings);
    pattern = 2.0 * max(runes, rings) + (0.5 * cells.r + 1.4) * rise(0.2, 0.65, edge);
    fill = 0.055;
    tint = vec3(0.96, 0.86, 1.0);
  } else {
    float waves = crest(16.0 * TURN * around + 5.0 * way.y - 2.6 * uTime, 3.0) * fall(0.75, 0.97, abs(way.y));
    shine = 0.15 * waves * edge;
    pattern = (0.6 * cells.b + 1.3 * waves) * mix(0.25, 1.4, edge) + 1.5 * rise(0.15, 0.6, edge);
    fill = 0.04;
    tint = vec3(1.0, 0.97, 0.76);
  }
  float ripple = uHitFlash * crest(22.0 * way.y - 28.0 * uTime, 2.0);
  float alpha = min(0.94, (0.92 * fresnel + 0.52 * pattern + fill + 0.48 * ripple) * uOpacity);
  if (alpha < 0.012) discard;
  float contour = rise(0.55, 0.8, edge);
  float hot = min(0.92, 1.2 * rim * (1.0 - contour) + shine + 0.5 * ripple);
  vec3 color = mix(mix(uColor, uDeepColor, 0.48 * contour), 1.18 * tint, hot);
  paint(color, alpha, min(0.94, alpha * mix(0.84, 0.42, hot)));
}`);
