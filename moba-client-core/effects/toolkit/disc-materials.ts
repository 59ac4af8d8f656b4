/*
 * Makes the materials for effects drawn as a disc on a quad: marks that lie on the ground, and the
 * flash of a hit. Each factory copies its options into uniforms and picks a drawing by index; the
 * drawings join `DISC_LIGHTS` when the module loads, so all these materials can share one shader
 * program. The owner then moves `uProgress` from 0 to 1. Each drawing derives its shape from `r`,
 * fades it so that nothing is left at 1, and hands colour, alpha and cover to `paint`.
 */
import { Color } from 'three';
import { colorUniforms, createEffectMaterial, DISC_LIGHTS } from '#client/effects/toolkit/effect-material';

/**
 * The start of `main` for materials that show a disc on a square: `at` is the position on it, `r` the
 * distance from the centre.
 */
export const DISC_GLSL = /* glsl */ `
  vec2 at = 2.0 * vUv - 1.0;
  float r = length(at);
  if (r > 1.0) discard;`;

export interface GroundRuneDiscOptions {
  primaryHex: number;
  rimHex?: number;
  deepHex?: number | undefined;
  opacity?: number;
  /**
   * Scaled by `1 - waterMode`, so it has no effect at a water mode of 1.
   */
  crackStrength?: number;
  /**
   * Water weakens the runes too, but a quarter of their strength remains at a water mode of 1.
   */
  runeStrength?: number;
  /**
   * The shader uses 0.22 of this as the width of the line, but at least 0.014. The default 0.11
   * gives 0.0242, and values below about 0.064 all look the same.
   */
  ringWidth?: number;
  /** 0 looks like cracked stone, 1 like a whirlpool. */
  waterMode?: number;
  /** Colours the whole rim and not only its bright line, for areas whose rim shows the team. */
  hasBroadRim?: boolean;
}

/** The area of a skill: a rim with runes, and a shock wave that runs out to it. */
export function createGroundRuneDiscMaterial(options: GroundRuneDiscOptions) {
  const { primaryHex, rimHex = 0xfff8e6, deepHex, opacity = 0.9 } = options;
  const {
    crackStrength = 0.45,
    runeStrength = 0.72,
    ringWidth = 0.11,
    waterMode = 0,
    hasBroadRim = false,
  } = options;
  // The rim colour takes the place of the core. Without `deepHex`, the dark colour gets 0.22 of
  // the main colour's lightness, but at least 0.05: 0.5 becomes 0.11.
  const { uPrimary, uCore, uDeep } = colorUniforms({ primaryHex, coreHex: rimHex, deepHex }, 0.22);
  // `uProgress` starts at 0, where the alpha is 0, so the disc stays invisible until its owner
  // advances it. `uTime` must advance too, or the noise, foam and runes stand still.
  return createEffectMaterial({
    name: 'GroundRuneDisc',
    uniforms: {
      uPrimary,
      uRim: uCore,
      uDeep,
      uOpacity: opacity,
      uProgress: 0,
      uTime: 0,
      uCrackStrength: crackStrength,
      uRuneStrength: runeStrength,
      uRingWidth: ringWidth,
      uWaterMode: waterMode,
      uBroadRim: Number(hasBroadRim),
    },
    drawing: GROUND_RUNE_DISC,
    isOnGround: true,
  });
}

/**
 * The rim lies at `r` 0.908, and noise shifts it by up to 0.02. The shock wave runs from 0.22 to
 * 0.9, arrives when `uProgress` is 0.71 and has then lost 85% of its strength. From 0.45 on,
 * `erode` dissolves the disc, faint parts first. The factors of `angle` are whole numbers so that
 * patterns meet where `atan` jumps from π to -π; 2.5 would show a seam. The 0.001 prevents a
 * division by zero where there is neither scorch nor light. A broad rim keeps its cover at 0.86 of
 * alpha, so its colour isn't washed out by the ground.
 */
const GROUND_RUNE_DISC = DISC_LIGHTS.add(/* glsl */ `
uniform vec3 uRim;
uniform float uCrackStrength;
uniform float uRuneStrength;
uniform float uRingWidth;
uniform float uWaterMode;
uniform float uBroadRim;
void main() {${DISC_GLSL}
  float angle = atan(at.y, at.x);
  vec4 drifting = texture2D(uNoiseTex, vec2(2.0 * angle / TURN, 0.7 * r - 0.55 * uTime));
  vec4 turning = texture2D(uNoiseTex, vec2(3.0 * angle / TURN + 0.18 * uTime, 0.9 * r));
  vec4 marks = texture2D(uRuneCrackTex, vUv);

  float offRim = r + 0.02 * (drifting.r + turning.r - 1.0) - 0.908;
  float width = max(0.014, 0.22 * uRingWidth);
  float rim = bell(offRim, width) + 0.42 * bell(offRim, 2.0 * width);
  float rimCore = bell(offRim, 0.4 * width);
  float wash = mix(0.02, 0.13, rise(0.1, 0.9, r)) * fall(0.9, 0.94, r);
  float run = easeOut(uProgress / 0.71, 2.2);
  float shock = bell(r - mix(0.22, 0.9, run), 0.05) * (1.0 - 0.85 * run) * (0.35 + 0.6 * drifting.b);
  float stone = uCrackStrength * (1.0 - uWaterMode);
  float cracks = unit(1.6 * marks.r * stone);
  float scorch = min(0.35, 0.7 * marks.a * stone) * (1.0 - 0.6 * uProgress);
  float foam = 0.6 * crest(3.0 * angle + 9.0 * r - 3.0 * uTime, 6.0) + 0.2 * crest(46.0 * r - 5.0 * uTime, 4.0);
  float caustics = uWaterMode * foam * (0.5 + drifting.r) * rise(0.04, 0.25, r) * fall(0.75, 0.9, r);
  float runes = marks.g * uRuneStrength * mix(1.0, 0.25, uWaterMode) * (0.7 + 0.3 * sin(4.0 * angle - 2.6 * uTime));

  float lasting = unit(rim + cracks + caustics);
  float light = lasting + wash + shock + 1.3 * runes;
  float alpha = unit(light + scorch) * erode(0.65 * turning.a + 0.55 * lasting, unit((uProgress - 0.45) / 0.55));
  alpha *= rise(0.0, 0.08, uProgress) * fall(0.86, 1.0, uProgress) * fall(0.97, 1.0, r) * uOpacity;
  if (alpha < 0.012) discard;
  float hot = min(0.92, 0.8 * rimCore + 0.6 * cracks * cracks * (1.0 - uProgress) + 0.5 * caustics * caustics + 0.2 * shock);
  vec3 color = mix(mix(uPrimary, uDeep, scorch / (scorch + light + 0.001)), 1.15 * uRim, hot);
  color = mix(color, uRim, uBroadRim * unit(1.4 * rim));
  paint(color, alpha, min(0.94, alpha * mix(0.86, 0.54, hot * (1.0 - uBroadRim))));
}`);

/** A thin ring of light on the ground. It grows as its owner scales the quad. */
export function createThinRingMaterial(primaryHex: number, coreHex = 0xffffff, opacity = 0.88) {
  // All four uniforms are among `CROWD_UNIFORMS`, so rings that are drawn together can still
  // differ in each of them.
  return createEffectMaterial({
    name: 'ThinRing',
    uniforms: { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uOpacity: opacity, uProgress: 0 },
    drawing: THIN_RING,
    isOnGround: true,
  });
}

/**
 * The tail exists only inside the ring: at `r` 0.78 it is 0.2 * exp(-0.9), about 0.08. `fall`
 * reaches 0 at the edge of the disc, which hides the cut made by `discard`. The light rises during
 * the first 8% of the duration and then decays, to about 0.37 at half time. `unit` keeps the base
 * of `pow` from going negative if `uProgress` exceeds 1, as the result would be undefined.
 */
const THIN_RING = DISC_LIGHTS.addFrequent(/* glsl */ `
void main() {${DISC_GLSL}
  float off = r - 0.88;
  float core = bell(off, 0.016);
  float tail = off < 0.0 ? 0.2 * exp(9.0 * off) : 0.0;
  float life = rise(0.0, 0.08, uProgress) * pow(1.0 - unit(uProgress), 1.45);
  float alpha = min(0.9, (max(bell(off, 0.044), tail) + 0.35 * core) * fall(0.92, 1.0, r) * life * uOpacity);
  if (alpha < 0.01) discard;
  paint(mix(uPrimary, uCore, 0.65 * core), alpha, min(0.94, alpha * mix(0.92, 0.62, core)));
}`);

/**
 * A spot of light without a rim, brightest in the middle. It rises during the first 12% of its
 * duration and fades for the rest.
 */
export function createSoftGlowDiscMaterial(primaryHex: number, coreHex = 0xdcfce7, opacity = 0.42) {
  return createEffectMaterial({
    name: 'SoftGlowDisc',
    uniforms: { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uOpacity: opacity, uProgress: 0 },
    drawing: SOFT_GLOW_DISC,
    isOnGround: true,
  });
}

/**
 * The two bells add up to 1.7 in the centre. With the default opacity of 0.42 alpha peaks at about
 * 0.59, so the limit of 0.65 matters only for stronger glows.
 */
const SOFT_GLOW_DISC = DISC_LIGHTS.addFrequent(/* glsl */ `
void main() {${DISC_GLSL}
  float centre = bell(r, 0.28);
  float life = rise(0.0, 0.12, uProgress) * pow(1.0 - unit(uProgress), 1.5);
  float alpha = min(0.65, (1.2 * bell(r, 0.62) * fall(0.6, 1.0, r) + 0.5 * centre) * life * uOpacity);
  if (alpha < 0.008) discard;
  paint(mix(uPrimary, uCore, 0.55 * centre), alpha, 0.78 * alpha);
}`);

/** Burnt ground with molten cracks that cool down. */
export function createScorchCraterMaterial(primaryHex = 0xf59e0b, coreHex = 0xffffff, scorchHex = 0x291507) {
  // Unlike the other ground effects, this one has no fade-in: it is at full strength while
  // `uProgress` is still 0.
  return createEffectMaterial({
    name: 'ScorchCrater',
    uniforms: {
      uPrimary: new Color(primaryHex),
      uCore: new Color(coreHex),
      uScorch: new Color(scorchHex),
      uProgress: 0,
      uOpacity: 0.94,
    },
    drawing: SCORCH_CRATER,
    isOnGround: true,
  });
}

/**
 * Noise moves the charred edge by up to 0.25, so that it isn't a circle. Heat is full until
 * `uProgress` 0.32 and then sinks to 0.28, which scales the veins by about 0.6. The core colour
 * needs veins above 0.9, so it disappears first while the main colour still glows. Veins also
 * raise the density for `erode` and therefore outlast the burnt ground around them. They cover
 * little and add light, whereas char mostly covers.
 */
const SCORCH_CRATER = DISC_LIGHTS.add(/* glsl */ `
uniform vec3 uScorch;
void main() {${DISC_GLSL}
  vec4 noise = texture2D(uNoiseTex, 0.9 * vUv);
  vec4 marks = texture2D(uRuneCrackTex, vUv);
  float charred = fall(0.55, 0.92, r + 0.5 * (noise.r - 0.5)) * (0.9 + 0.2 * marks.a);
  float heat = max(0.28, fall(0.32, 0.96, uProgress));
  float veins = unit(1.15 * marks.r * (0.5 + noise.r) + 0.5 * noise.g * noise.g * fall(0.3, 0.8, r) + bell(r, 0.15));
  veins *= 0.45 + 0.55 * heat;
  float alpha = unit(charred + veins) * fall(0.9, 1.0, r) * fall(0.56, 1.0, uProgress);
  alpha = min(0.94, alpha * erode(0.6 * noise.a + 0.35 * charred + 0.6 * veins, 0.65 * uProgress) * uOpacity);
  if (alpha < 0.014) discard;
  vec3 color = mix(mix(uScorch, 1.35 * uPrimary, veins * veins), 1.45 * uCore, 0.6 * heat * rise(0.9, 1.0, veins));
  paint(color, alpha, min(0.96, alpha * mix(0.82, 0.24, veins * veins)));
}`);

export interface ImpactStarburstOptions {
  primaryHex: number;
  coreHex?: number;
  deepHex?: number | undefined;
  /**
   * Widens the arms from 0.085 to 0.115 and raises the diagonal ones from 28% to full strength.
   */
  isCrit?: boolean;
  /** Strength of a ring that spreads from the hit. */
  ringMix?: number;
}

/** The flash of a hit, for a quad that faces the camera. Critical hits have a cross. */
export function createImpactStarburstMaterial(options: ImpactStarburstOptions) {
  const { primaryHex, coreHex = 0xfffbeb, deepHex, isCrit = false, ringMix = 0 } = options;
  // `uIsCrit` is a number because crowds pass it in the fourth component of an input. `uRingMix`
  // is not among `CROWD_UNIFORMS`, so flashes that are drawn together must agree on it.
  return createEffectMaterial({
    name: 'ImpactStarburst',
    uniforms: {
      ...colorUniforms({ primaryHex, coreHex, deepHex }, 0.24),
      uProgress: 0,
      uOpacity: 0.96,
      uIsCrit: Number(isCrit),
      uRingMix: ringMix,
    },
    drawing: IMPACT_STARBURST,
  });
}

/**
 * In `ray`, `left` falls from 1 in the centre to 0 at `reach` and narrows the arm; the 0.004 keeps
 * the width above 0 at the tip, where `bell` would divide by zero. `slant` holds the position in
 * axes turned by 45 degrees, so the same function draws the diagonals. The parts go out in turn:
 * `pop` by 0.62, `halo` by 0.86 and the rest by 1.
 */
const IMPACT_STARBURST = DISC_LIGHTS.addFrequent(/* glsl */ `
uniform float uIsCrit;
uniform float uRingMix;
float ray(vec2 at, float reach, float width) {
  float left = unit(1.0 - abs(at.x) / reach);
  return bell(at.y, 0.004 + width * left) * rise(0.0, 0.3, left);
}
void main() {${DISC_GLSL}
  float width = mix(0.085, 0.115, uIsCrit);
  vec2 slant = 0.7071068 * vec2(at.x + at.y, at.x - at.y);
  float diagonals = max(ray(slant, 0.92, 0.075), ray(slant.yx, 0.92, 0.075)) * mix(0.28, 1.0, uIsCrit);
  float rays = max(max(ray(at, 0.98, width), ray(at.yx, 0.86, width)), diagonals);
  float pop = bell(r, 0.2) * fall(0.15, 0.62, uProgress);
  float halo = 0.5 * bell(r, 0.42) * fall(0.28, 0.86, uProgress);
  float ring = uRingMix * bell(r - mix(0.2, 0.86, easeOut(uProgress, 2.2)), 0.045) * (1.0 - uProgress);
  float shape = unit(rays + pop + halo + ring);
  float left = erode(0.5 * texture2D(uNoiseTex, 0.6 * vUv).a + 0.6 * shape, 0.85 * uProgress);
  float alpha = shape * left * fall(0.74, 1.0, uProgress) * uOpacity;
  if (alpha < 0.015) discard;
  float hot = unit(pop + pow(rays, 4.0) * (1.0 - r) * (1.0 - 0.7 * uProgress));
  vec3 color = mix(mix(uDeep, uPrimary, rise(0.02, 0.3, shape)), 1.22 * uCore, hot);
  paint(color, alpha, min(0.96, alpha * mix(0.9, 0.48, hot)));
}`);
