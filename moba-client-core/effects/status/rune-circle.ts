/*
 * Draws the circles below units with one shader that holds several styles. The style's number
 * travels as a uniform, and the shader rounds it and picks the matching function, or the generic
 * ring if none matches. That function returns three strengths: the larger of the first two sets
 * the opacity, the first also blends from the deep to the main colour, and the third mixes in the
 * bright colour. The channel function serves both recall and teleport, which differ in the number
 * of segments, the speed and the period.
 */
import { Color } from 'three';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import {
  createEffectMaterial,
  deriveDeepColor,
  STATUS_LIGHTS,
} from '#client/effects/toolkit/effect-material';
import { RUNE_CIRCLE_STYLE_INDEX as STYLE } from '#client/effects/toolkit/rune-circle-styles';

/**
 * The circle below a unit, for a horizontal square. `colorAHex` is its main colour, `colorBHex` that of its
 * brightest lines.
 */
export function createRuneCircleMaterial(
  kind: keyof typeof STYLE,
  colorAHex: number,
  colorBHex: number,
  opacity = 0.78,
) {
  // The deep colour is computed here, once, from `colorAHex`. `uTime` stays 0 until the owner
  // advances it. `uProgress` matters only to the two channel styles, where it shifts the wave that
  // runs inward: for a recall at 1.3 seconds the wave is halfway, at radius 0.56, and a progress
  // of 0.25 moves it on to 0.40. `uSpin` turns the crests of the generic ring and the noise that
  // shapes the frost.
  return createEffectMaterial({
    name: 'RuneCircle',
    uniforms: {
      uColorA: new Color(colorAHex),
      uColorB: new Color(colorBHex),
      uDeep: deriveDeepColor(colorAHex, 0.22),
      uOpacity: opacity,
      uTime: 0,
      uSpin: 1.35,
      uProgress: 0,
      uStyle: STYLE[kind] as number,
    },
    drawing: RUNE_CIRCLE,
    isOnGround: true,
  });
}

/**
 * The colour itself selects the style: these two exact values give the teleport pattern, and any
 * other number gives the recall one. A new shade of violet has to be added here to count as a
 * teleport.
 */
const TELEPORT_COLORS = [0x9333ea, 0xa855f7];

/** The circle of a recall or, in violet, of a teleport. `uColor` is an alias of `uColorA`. */
export function createChannelRingMaterial(colorHex: number) {
  const material = TELEPORT_COLORS.includes(colorHex)
    ? createRuneCircleMaterial('teleport', colorHex, 0xf5d0fe, 0.86)
    : createRuneCircleMaterial('recall', colorHex, 0xe0f2fe, 0.86);
  // Both names hold the same uniform object, so a change to the `value` of one is seen through the
  // other. Putting a new object under one name would break that link, and the shader reads only
  // `uColorA`.
  const uniforms = Object.assign(material.uniforms, { uColor: material.uniforms.uColorA });
  // Returns the same material, not a copy; the assignment serves to give its type the extra
  // uniform name.
  return Object.assign(material, { uniforms });
}

/**
 * Each style returns its main colour, the dark outline that keeps it readable on bright ground, and its
 * bright core.
 */
const RUNE_CIRCLE = STATUS_LIGHTS.add(/* glsl */ `
uniform vec3 uColorA;
uniform vec3 uColorB;
uniform float uSpin;
uniform float uStyle;
vec3 generic(float r, float angle) {
  float crests = crest(4.0 * (angle - 0.9 * uSpin * uTime), 6.0);
  float width = 0.045 + 0.07 * crests;
  return vec3(1.5 * bell(r - 0.82, width), 0.8 * bell(r - 0.82, width + 0.05), bell(r - 0.82, 0.02) * (0.3 + crests));
}

vec3 sunfire(vec2 at, float r) {
  float waver = texture2D(uNoiseTex, 0.5 * at + 0.07 * uTime).r;
  float wisps = texture2D(uNoiseTex, 0.8 * at + uTime * vec2(-0.05, 0.13)).a;
  float breath = 0.73 + 0.27 * sin(2.1 * uTime);
  float halo = bell(r + 0.3 * (waver - 0.5) - 0.66, 0.24) * fall(0.8, 1.0, r) * breath;
  return vec3(min(0.58, halo * (0.6 + wisps)), 0.9 * halo, min(0.44, 0.5 * halo * wisps * wisps));
}

vec3 channel(float r, float angle, float segments, float speed, float period) {
  float turned = angle - speed * uTime;
  float rims = bell(r - 0.9, 0.022) + 0.8 * bell(r - 0.72, 0.015);
  float blocks = rise(0.35, 0.5, crest(segments * turned, 1.0)) * fall(0.025, 0.05, abs(r - 0.81));
  float marks = crest(4.0 * turned, 60.0) * fall(0.08, 0.12, abs(r - 0.86));
  float run = fract(uTime / period + uProgress);
  float wave = bell(r - mix(0.88, 0.24, run), 0.04) * sin(0.5 * TURN * run);
  float body = unit(1.2 * rims + 0.9 * blocks + marks + 0.8 * wave + 0.2 * fall(0.88, 0.92, r));
  return vec3(body, 0.6 * bell(r - 0.82, 0.14), 0.5 * bell(r - 0.9, 0.01) + 0.7 * marks + 0.3 * wave * wave);
}

vec3 freeze(float r, float angle, float noise, float cracks) {
  float rays = crest(6.0 * angle, 14.0);
  float edge = 0.74 + 0.3 * (noise - 0.5) + 0.17 * rays;
  float frost = fall(edge - 0.07, edge, r);
  float lines = unit(cracks + 0.8 * rays + bell(r - edge + 0.08, 0.035)) * frost;
  return vec3(unit(0.6 * frost + 0.5 * lines), 0.7 * fall(edge, edge + 0.07, r), lines * lines);
}

vec3 exhaust(float r) {
  float run = fract(uTime / 1.47);
  float wave = bell(r - mix(0.84, 0.28, run), 0.06) * sin(0.5 * TURN * run);
  return vec3(1.2 * bell(r - 0.86, 0.06) + 0.8 * wave, 0.7 * fall(0.88, 0.98, r) * rise(0.0, 0.8, r), 0.45 * bell(r - 0.86, 0.02));
}

void main() {${DISC_GLSL}
  float angle = atan(at.y, at.x);
  float noise = texture2D(uNoiseTex, vec2(2.0 * (angle + 0.1 * uSpin * uTime) / TURN, 0.5 * r - 0.35 * uTime)).r;
  float cracks = texture2D(uRuneCrackTex, vUv).r;
  int style = int(uStyle + 0.5);
  vec3 look;
  if (style == ${STYLE.sunfire}) look = sunfire(at, r);
  else if (style == ${STYLE.recall}) look = channel(r, angle, 8.0, 0.95, 2.6);
  else if (style == ${STYLE.teleport}) look = channel(r, angle, 6.0, 1.55, 1.6);
  else if (style == ${STYLE.freeze}) look = freeze(r, angle, noise, cracks);
  else if (style == ${STYLE.exhaust}) look = exhaust(r);
  else look = generic(r, angle);
  float alpha = unit(max(look.x, look.y) * uOpacity) * fall(0.97, 1.0, r);
  if (alpha < 0.012) discard;
  float hot = min(0.9, look.z);
  vec3 color = mix(mix(uDeep, uColorA, rise(0.0, 0.6, look.x)), 1.12 * uColorB, hot);
  paint(color, alpha, min(0.96, alpha * mix(0.94, 0.54, hot)));
}`);
