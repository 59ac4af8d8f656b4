import type { IUniform, ShaderMaterial } from 'three';
import { createGlowMaterial, SURFACE_INPUTS } from '#client/scenery/glow-material';
import { type GlowPalette, paletteUniforms } from '#client/scenery/glow-palette';

type MeteorPart = 'core' | 'shockCone' | 'trail' | 'crown' | 'pillar' | 'ripple';

/** `uniforms` hold the part's own strength beside the shared clock. */
export function createMeteorMaterial(
  part: MeteorPart,
  palette: GlowPalette,
  uniforms: Record<string, IUniform>,
): ShaderMaterial {
  const isRound = part === 'core' || part === 'shockCone' || part === 'pillar';
  return createGlowMaterial({
    name: `Meteor_${part}`,
    uniforms: { ...uniforms, ...paletteUniforms(palette) },
    vertex: isRound ? ROUND_VERTEX : undefined,
    fragment: (isRound ? ROUND_INPUTS : SURFACE_INPUTS) + FRAGMENTS[part],
    cover: COVER[part],
  });
}

/** Flames keep their colour before a bright sky. */
const COVER: Readonly<Record<MeteorPart, number>> = {
  core: 0.9,
  shockCone: 0.5,
  trail: 0.75,
  crown: 1,
  pillar: 0.45,
  ripple: 0.6,
};

const ROUND_INPUTS = /* glsl */ `
varying vec2 vUv;
varying float vFacing;
`;

/** `vFacing` is 1 where the surface faces the eye, and 0 on its outline. */
const ROUND_VERTEX = /* glsl */ `
${ROUND_INPUTS}
void main() {
  vec4 seen = modelViewMatrix * vec4(position, 1.0);
  vUv = uv;
  vFacing = abs(dot(normalize(normalMatrix * normal), normalize(seen.xyz)));
  gl_Position = projectionMatrix * seen;
}`;

const FRAGMENTS: Readonly<Record<MeteorPart, string>> = {
  /** A star that burns white inside, and fades into its team's colour towards its outline. */
  core: /* glsl */ `
void main() {
  float heat = pow(vFacing, 2.5);
  vec3 color = mix(uColMid, uColGold, 0.3 * ramp(0.3, 0.8, vFacing));
  shine(mix(color, uColBright, heat) * (1.0 + 0.35 * heat), ramp(0.08, 0.85, vFacing));
}`,

  /** The air that the meteor pushes aside: streaks that run back from its tip. */
  shockCone: /* glsl */ `
void main() {
  float back = 1.0 - vUv.y;
  float streaks = noise(vec2(22.0 * vUv.x, 5.0 * back - 9.0 * uTime));
  float shell = pow(1.0 - vFacing, 1.6);
  float alpha = (0.25 + 0.75 * ramp(0.35, 0.85, streaks)) * (0.25 + shell) * pow(1.0 - back, 1.3);
  if (alpha < 0.01) discard;
  shine(mix(uColMid, uColBright, 0.6 * (1.0 - back)), 0.8 * alpha);
}`,

  /** White-hot behind the head, then its team's colour, torn into flames towards the tail. */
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

  /** A wreath of water that rises in soft fingers and thins out. */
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

  /** A column of light, brightest at its foot. */
  pillar: /* glsl */ `
void main() {
  float v = vUv.y;
  float streaks = 0.6 + 0.4 * noise(vec2(18.0 * vUv.x, 3.0 * v - 5.0 * uTime));
  float soft = vFacing * vFacing;
  float alpha = uFlash * soft * streaks * pow(1.0 - v, 1.8);
  if (alpha < 0.006) discard;
  shine(mix(uColMid, uColBright, unit(soft * (1.1 - v))) * 1.4, unit(alpha));
}`,

  /** Rings that run outwards over the water, and the last of the heat in their middle. */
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
