/*
 * Builds glowing materials for strips of triangles. Each factory passes a name, starting uniforms
 * and a fragment shader to `createEffectMaterial`. The shaders extend `STRIP_LIGHTS` and get their
 * shape from `vUv`, while `uTime` moves the pattern and `uProgress` takes the effect from its
 * start at 0 to its end at 1. Both start at 0, and the factories don't advance them, so the owner
 * of a material has to. The shader constants may stand below the factories because they are read
 * only when a factory is called.
 */
import {
  colorUniforms,
  createEffectMaterial,
  type EffectColors,
  STRIP_LIGHTS,
} from '#client/effects/toolkit/effect-material';

/** A ring of flames or waves, for `createFlameCrownGeometry`. */
export function createFlameCrownMaterial({ opacity = 0.92, ...colors }: EffectColors & { opacity?: number }) {
  // `opacity` is split off above, so `colorUniforms` receives only the colours.
  return createEffectMaterial({
    name: 'FlameCrown',
    uniforms: { ...colorUniforms(colors, 0.2), uOpacity: opacity, uProgress: 0, uTime: 0 },
    drawing: FLAME_CROWN,
  });
}

/**
 * The phase `9.0 * TURN * vUv.x + 0.4` repeats that of `tongue` in `createFlameCrownGeometry`, so
 * the bright petals sit on the tongues; change both together. The mirrored noise coordinate is
 * 2.25 at both `vUv.x` 0 and 1. Both noise layers climb about 2.2 strip heights per unit of
 * `uTime` (3.0 / 1.35 and 4.2 / 1.9).
 */
const FLAME_CROWN = STRIP_LIGHTS.add(/* glsl */ `
void main() {
  // The coarse noise is mirrored at the middle, so that it has no seam where the ring closes.
  float coarse = texture2D(uNoiseTex, vec2(abs(vUv.x - 0.5) * 4.5, vUv.y * 1.35 - uTime * 3.0)).r;
  vec4 fine = texture2D(uNoiseTex, vec2(vUv.x * 8.0, vUv.y * 1.9 - uTime * 4.2));
  float petals = mix(0.35, 1.0, crest(9.0 * TURN * vUv.x + 0.4 + 3.0 * (coarse - 0.5), 0.7));
  float climb = vUv.y + 0.5 * (0.5 - coarse) + 0.3 * (0.5 - fine.r);
  float flame = fall(0.14, 0.9, climb) * fall(0.88, 1.0, vUv.y);
  float density = unit(1.7 * flame) * petals * rise(0.0, 0.1, vUv.y);
  float eaten = rise(0.28, 1.0, uProgress);
  float alpha = density * erode(0.6 * density + 0.5 * fine.a, eaten) * fall(0.86, 1.0, uProgress);
  alpha = min(0.95, 1.25 * alpha * uOpacity);
  if (alpha < 0.02) discard;
  float tips = 0.25 * bell(flame - 0.3, 0.12) * petals;
  float hot = min(0.9, (0.75 * bell(vUv.y - 0.16, 0.08) * petals + tips) * (1.0 - 0.5 * eaten));
  vec3 color = mix(uPrimary * mix(0.8, 1.08, density), 1.16 * uCore, hot);
  paint(color, alpha, min(0.94, alpha * mix(0.84, 0.5, hot)));
}`);

/** A blade that sweeps outward and dissolves from its end, for `createSlashArcGeometry`. */
export function createSlashArcMaterial(options: EffectColors & { opacity?: number; scrollSpeed?: number }) {
  // The defaults replace only undefined values, so a `scrollSpeed` of 0 stops the scrolling.
  const { opacity = 0.94, scrollSpeed = 1.8 } = options;
  return createEffectMaterial({
    name: 'SlashArc',
    uniforms: {
      ...colorUniforms(options, 0.22),
      uOpacity: opacity,
      uProgress: 0,
      uTime: 0,
      uScrollSpeed: scrollSpeed,
    },
    drawing: SLASH_ARC,
  });
}

/**
 * The front sweeps along the blade until `uProgress` is 0.18. There `head` is 1.1 and its soft
 * edge spans 1.02 to 1.12, beyond the last `vUv.x` of 1; with a factor of 1.0 the end of the sweep
 * would stay dim. Dissolving already starts at 0.14, and at 0.57 `eaten` is 0.5. The 0.8 * `vUv.x`
 * in `tail` makes the low end vanish first.
 */
const SLASH_ARC = STRIP_LIGHTS.add(/* glsl */ `
uniform float uScrollSpeed;
void main() {
  float run = uTime * uScrollSpeed;
  vec4 broad = texture2D(uNoiseTex, vec2(vUv.x * 0.7 - run, vUv.y * 0.45));
  vec4 fine = texture2D(uNoiseTex, vec2(vUv.x * 1.3 - run * 1.45, vUv.y * 0.7 + 0.37));
  float brush = 0.6 * broad.b + 0.4 * fine.b;
  float head = 1.1 * unit(uProgress / 0.18);
  float eaten = unit((uProgress - 0.14) / 0.86);
  float tail = erode(0.8 * vUv.x + 0.35 * brush + 0.14 * vUv.y, 1.1 * eaten);
  float along = fall(head - 0.08, head + 0.02, vUv.x) * rise(0.0, 0.12, vUv.x) * fall(0.9, 1.0, vUv.x);
  float across = rise(0.0, 0.25, vUv.y) * fall(0.88, 1.0, vUv.y);
  float ridge = bell(vUv.y - 0.86, 0.075) * rise(0.08, 0.4, vUv.x) * fall(0.9, 1.0, vUv.x);
  float glow = rise(0.15, 0.8, vUv.y) * (0.45 + brush);
  float alpha = along * across * tail * unit(0.2 + 0.4 * brush + 0.6 * glow + ridge);
  alpha *= erode(0.6 * fine.a + 0.5 * across, 0.85 * eaten) * fall(0.84, 1.0, uProgress);
  alpha = min(0.94, alpha * uOpacity);
  if (alpha < 0.015) discard;
  float hot = ridge * (1.0 - 0.5 * eaten);
  vec3 color = mix(uPrimary * mix(0.8, 1.08, unit(glow)), 1.18 * uCore, hot);
  paint(color, alpha, min(0.96, alpha * mix(0.86, 0.52, hot)));
}`);

/** A flickering line that breaks up, for `createLightningBoltGeometry`. */
export function createLightningStrikeMaterial(primaryHex = 0xf59e0b, coreHex = 0xfffbeb, deepHex = 0x7c2d12) {
  const colors = colorUniforms({ primaryHex, coreHex, deepHex });
  return createEffectMaterial({
    name: 'LightningStrike',
    uniforms: { ...colors, uOpacity: 1, uProgress: 0, uTime: 0 },
    drawing: LIGHTNING_STRIKE,
  });
}

/**
 * Here `vUv.x` runs across the line and `vUv.y` along it, unlike in the other strips. Noise moves
 * the centre of the bolt between 0.39 and 0.61. The corona is also cut off by the distance from
 * the fixed middle, so it fades at the borders however far the bolt moves. Nothing breaks up
 * before `uProgress` passes 0.36.
 */
const LIGHTNING_STRIKE = STRIP_LIGHTS.add(/* glsl */ `
void main() {
  vec4 noise = texture2D(uNoiseTex, vec2(0.3 + 0.06 * vUv.x, vUv.y * 2.4 - uTime * 16.0));
  float off = vUv.x - 0.5 - 0.22 * (noise.r - 0.5);
  float corona = bell(off, 0.27) * fall(0.36, 0.5, abs(vUv.x - 0.5));
  float bolt = bell(off, 0.085);
  float flicker = 1.0 + 0.16 * sin(68.0 * uTime + 9.0 * vUv.y);
  float left = erode(0.8 * noise.a + 0.2 * bolt, unit((uProgress - 0.36) / 0.64));
  float alpha = unit((0.75 * corona + bolt) * flicker) * left * uOpacity;
  if (alpha < 0.02) discard;
  vec3 color = mix(mix(uDeep, uPrimary, rise(0.05, 0.5, corona)), 1.28 * uCore, bolt);
  paint(color, alpha, min(0.98, alpha * mix(0.92, 0.5, bolt)));
}`);

/** A soft trail with a bright line, for any strip. */
export function createSilkRibbonMaterial(
  primaryHex: number,
  coreHex: number,
  deepHex?: number,
  opacity = 0.88,
) {
  const colors = colorUniforms({ primaryHex, coreHex, deepHex });
  return createEffectMaterial({
    name: 'SilkRibbon',
    uniforms: { ...colors, uOpacity: opacity, uTime: 0, uProgress: 0 },
    drawing: RIBBON,
  });
}

/**
 * Holds only `main`, so whatever it is added to must supply the helpers, `vUv` and the uniforms.
 * It reads no noise texture. `off` runs from -1 to 1 across the strip.
 */
export const SILK_RIBBON = /* glsl */ `
void main() {
  float off = 2.0 * vUv.y - 1.0;
  float body = bell(off, 0.68) * fall(0.75, 1.0, abs(off));
  float flow = 1.0 + 0.2 * sin(11.0 * vUv.x - 5.2 * uTime);
  float thread = bell(off, 0.15) * (1.0 + 0.12 * sin(27.0 * vUv.x - 8.4 * uTime));
  float ends = rise(0.0, 0.26, vUv.x) * fall(0.72, 1.0, vUv.x);
  float alpha = min(0.92, (body * flow + 0.3 * thread) * ends * fall(0.35, 1.0, uProgress) * uOpacity);
  if (alpha < 0.014) discard;
  float hot = min(0.84, 0.8 * thread);
  vec3 color = mix(mix(uDeep, uPrimary, rise(0.05, 0.55, body)), 1.12 * uCore, hot);
  paint(color, alpha, min(0.97, alpha * mix(0.95, 0.54, hot)));
}`;

/**
 * Has to stay below `SILK_RIBBON`, which is read as soon as the module loads.
 */
const RIBBON = STRIP_LIGHTS.add(SILK_RIBBON);
