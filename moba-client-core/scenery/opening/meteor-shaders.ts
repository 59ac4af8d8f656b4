import type { IUniform, ShaderMaterial } from 'three';
import { GLOW_SHEETS, type GlowMaker } from '#client/render/glow-material';
import { type GlowPalette, PALETTE_INPUTS, paletteUniforms } from '#client/scenery/glow-palette';

type MeteorPart = 'core' | 'shockCone' | 'flare' | 'trail' | 'crown' | 'pillar' | 'ripple';

/** `uniforms` contains the strength of this part and the shared time. */
export function createMeteorMaterial(
  part: MeteorPart,
  palette: GlowPalette,
  uniforms: Record<string, IUniform>,
): ShaderMaterial {
  return MAKERS[part]({ ...uniforms, ...paletteUniforms(palette) });
}

/** How much each part covers the background, so that flames keep their colour in front of a bright sky. */
const COVER: Readonly<Record<MeteorPart, number>> = {
  core: 0.9,
  shockCone: 0.5,
  // Pure light would be invisible in front of a bright sky, so the flare also darkens the background.
  flare: 0.6,
  trail: 0.75,
  crown: 1,
  pillar: 0.45,
  ripple: 0.6,
};

const INPUTS = /* glsl */ `
uniform float uTime;
uniform float uTailFade;
uniform float uSplash;
uniform float uFlash;
uniform float uRipple;
uniform float uFlare;
varying float vFacing;
${PALETTE_INPUTS}`;

/** `vFacing` is 1 where the surface faces the camera, and 0 at its outline. */
const ROUND_VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vec4 seen = modelViewMatrix * vec4(position, 1.0);
  vUv = uv;
  vFacing = abs(dot(normalize(normalMatrix * normal), normalize(seen.xyz)));
  gl_Position = projectionMatrix * seen;
}`;

/** A flat card that always faces the camera. */
const CARD_VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  vec4 eye = modelViewMatrix * vec4(0.0, 0.0, 0.0, 1.0);
  eye.xy += position.xy * vec2(length(modelMatrix[0].xyz), length(modelMatrix[1].xyz));
  gl_Position = projectionMatrix * eye;
}`;

const FRAGMENTS: Readonly<Record<MeteorPart, string>> = {
  /** A sphere that is white inside and has the team's colour toward its outline. */
  core: /* glsl */ `
void main() {
  float heat = pow(vFacing, 2.5);
  vec3 color = mix(uColMid, uColGold, 0.3 * ramp(0.3, 0.8, vFacing));
  shine(mix(color, uColBright, heat) * (1.0 + 0.35 * heat), ramp(0.08, 0.85, vFacing));
}`,

  /** The shock wave in front of the meteor: streaks that run back from its tip. */
  shockCone: /* glsl */ `
void main() {
  float back = 1.0 - vUv.y;
  float streaks = noise(vec2(22.0 * vUv.x, 5.0 * back - 9.0 * uTime));
  float shell = pow(1.0 - vFacing, 1.6);
  float alpha = (0.25 + 0.75 * ramp(0.35, 0.85, streaks)) * (0.25 + shell) * pow(1.0 - back, 1.3);
  if (alpha < 0.01) discard;
  shine(mix(uColMid, uColBright, 0.6 * (1.0 - back)), 0.8 * alpha);
}`,

  /**
   * A star with a long horizontal streak: white in the centre, then the team's colour, with a golden streak.
   */
  flare: /* glsl */ `
void main() {
  vec2 p = 2.0 * vUv - 1.0;
  vec2 a = abs(p);
  float d = length(p);
  float level = exp(-16.0 * a.y - 1.45 * a.x);
  float upright = 0.85 * exp(-14.0 * a.x - 3.4 * a.y);
  float slanted = 0.45 * (exp(-14.0 * abs(p.x - p.y) - 3.8 * d) + exp(-14.0 * abs(p.x + p.y) - 3.8 * d));
  float core = exp(-24.0 * d * d);
  float alpha = unit((0.95 * level + upright + slanted + 0.72 * exp(-5.2 * d * d) + core) * ramp(1.0, 0.75, d));
  vec3 color = uColMid * (0.55 - 0.2 * core) + uColGold * 0.45 * level + 1.15 * core;
  glow(1.4 * sRGBTransferEOTF(vec4(min(color, 1.0), 1.0)).rgb, alpha * uFlare);
}`,

  /** White behind the head, then the team's colour, breaking up into flames toward the tail. */
  trail: /* glsl */ `
void main() {
  float back = vUv.x;
  float across = 2.0 * abs(vUv.y - 0.5);
  float flames = noise(vec2(9.0 * back - 7.0 * uTime, 3.0 * vUv.y + 2.0 * back));
  float fine = noise(vec2(26.0 * back - 15.0 * uTime, 7.0 * vUv.y));
  float torn = mix(1.0, ramp(0.25, 0.8, 0.6 * flames + 0.4 * fine), ramp(0.05, 0.6, back));
  float core = bell(across / (0.42 - 0.24 * back));
  float body = pow(max(0.0, 1.0 - across), 0.8) * torn;
  float alpha = (0.95 * core + 0.9 * body) * pow(1.0 - back, 0.85) * ramp(0.0, 0.02, back) * uTailFade;
  if (alpha < 0.008) discard;
  vec3 color = mix(uColMid, uColDeep, ramp(0.45, 1.0, back));
  color = mix(color, uColGold, 0.55 * fine * ramp(0.1, 0.5, back) * (1.0 - back));
  color = mix(color, uColBright, core * (1.0 - ramp(0.0, 0.5, back)));
  shine(1.35 * color, unit(alpha));
}`,

  /** A ring of water that rises and thins out. */
  crown: /* glsl */ `
void main() {
  float u = vUv.x, v = vUv.y;
  float fingers = 0.5 + 0.5 * sin(81.681 * u + 1.6 * sin(18.85 * u));
  float reach = 0.5 + 0.42 * fingers * (0.7 + 0.3 * sin(43.982 * u));
  float veins = noise(vec2(48.0 * u, 4.0 * v - 5.0 * uSplash));
  float sheet = ramp(reach, reach - 0.4, v) * (0.55 + 0.45 * veins);
  float thin = 1.0 - ramp(0.3, 1.0, uSplash + 0.3 * (1.0 - veins) * uSplash);
  float alpha = 0.85 * sheet * thin * ramp(0.0, 0.08, uSplash);
  if (alpha < 0.01) discard;
  vec3 water = mix(vec3(0.05, 0.55, 0.69), vec3(0.58, 0.95, 0.97), v);
  vec3 foam = vec3(0.96, 1.0, 1.0);
  shine(mix(mix(water, uColMid, 0.35), foam, unit(0.7 * veins * v + 0.5 * fingers * ramp(0.3, 0.8, v))), unit(alpha));
}`,

  /** A column of light, brightest at its base. */
  pillar: /* glsl */ `
void main() {
  float v = vUv.y;
  float streaks = 0.6 + 0.4 * noise(vec2(18.0 * vUv.x, 3.0 * v - 5.0 * uTime));
  float soft = vFacing * vFacing;
  float alpha = uFlash * soft * streaks * pow(1.0 - v, 1.8);
  if (alpha < 0.006) discard;
  shine(mix(uColMid, uColBright, unit(soft * (1.1 - v))) * 1.4, unit(alpha));
}`,

  /** Rings that spread over the water, with a last glow in the middle. */
  ripple: /* glsl */ `
void main() {
  float rho = 2.0 * length(vUv - 0.5);
  if (rho > 1.0) discard;
  float front = 1.0 - pow(1.0 - uRipple, 2.2);
  float left = 1.0 - uRipple;
  float rings = bell((rho - 0.94 * front) / 0.045) + 0.6 * bell((rho - 0.66 * front) / 0.04) + 0.35 * bell((rho - 0.4 * front) / 0.035);
  float ember = exp(-9.0 * rho * rho) * left * left;
  float alpha = (rings * left + 0.9 * ember) * (1.0 - ramp(0.9, 1.0, rho));
  if (alpha < 0.01) discard;
  shine(mix(mix(uColMid, uColGold, 0.4 * rings), uColBright, unit(ember + 0.3 * rings)), unit(alpha));
}`,
};

const MAKERS: Readonly<Record<MeteorPart, GlowMaker>> = {
  core: addPart('core', ROUND_VERTEX),
  shockCone: addPart('shockCone', ROUND_VERTEX),
  flare: addPart('flare', CARD_VERTEX),
  trail: addPart('trail'),
  crown: addPart('crown'),
  pillar: addPart('pillar', ROUND_VERTEX),
  ripple: addPart('ripple'),
};

function addPart(part: MeteorPart, vertex?: string): GlowMaker {
  return GLOW_SHEETS.add({
    name: `Meteor_${part}`,
    inputs: INPUTS,
    vertex,
    fragment: FRAGMENTS[part],
    cover: COVER[part],
  });
}
