/*
 * Builds two animated materials for strips, a wind curtain and a plasma rail. Each function picks
 * a palette, lets `streaming` turn it into uniforms and combines them with a drawing that is
 * registered once when the module loads. The drawings move only as `uTime` grows.
 */
import { Color } from 'three';
import { createEffectMaterial, STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';

/** Main colour, bright colour, dark colour and gold. */
const CURTAIN = {
  crimson: [0xe11d48, 0xffa69e, 0x5c0a18, 0xfdba74],
  jade: [0x0d9488, 0x7efce8, 0x053a3a, 0xe5c268],
} as const;
/**
 * The same order as in `CURTAIN`, but without gold.
 */
const RAIL = { fire: [0xea580c, 0xfef3c7, 0x5c1106], ice: [0x0284c7, 0x9df8fa, 0x062f4f] } as const;

/** A wall of wind with golden threads. For an upright plane with enough segments to sway. */
export function createWindCurtainMaterial(crimson: boolean) {
  const [primary, bright, deep, gold] = crimson ? CURTAIN.crimson : CURTAIN.jade;
  return createEffectMaterial({
    name: 'WindCurtain',
    uniforms: { ...streaming(primary, bright, deep), uGold: new Color(gold), uOpacity: 0.9 },
    drawing: WIND_CURTAIN,
  });
}

/**
 * The first sine is 0 at the bottom and top, so those edges stay in place while the middle sways
 * by up to 0.1. This string must stand before `WIND_CURTAIN`, which reads it while the module
 * loads.
 */
const WIND_CURTAIN_VERTEX = /* glsl */ `
void main() {
  place(position + vec3(0.0, 0.0, 0.1 * sin(3.1415927 * uv.y) * sin(6.2831853 * uv.x - 3.4 * uTime)));
}`;

/**
 * The noise makes the upper edge ragged: `top` lies between 0.70 and 0.94 for `coarse` from 0 to
 * 1. Nearly invisible pixels are discarded.
 */
const WIND_CURTAIN = STRIP_LIGHTS.add(
  /* glsl */ `
uniform vec3 uBright;
uniform vec3 uGold;
void main() {
  float coarse = texture2D(uNoiseTex, vUv * vec2(2.2, 1.4) - uTime * vec2(0.72, 0.55)).r;
  float fine = texture2D(uNoiseTex, vUv * vec2(4.0, 2.6) + uTime * vec2(0.45, -1.15)).g;
  float gust = crest(TURN * dot(vUv, vec2(5.2, 2.4)) - 3.1 * uTime + 1.6 * coarse, 1.0);
  float streaks = rise(0.52, 0.92, gust * (0.88 + 0.08 * fine));
  float top = 0.82 + 0.24 * (coarse - 0.5);
  float seam = bell(vUv.y, 0.1);
  float body = (0.34 + 0.56 * coarse + 0.38 * streaks) * fall(top - 0.26, top, vUv.y) + 0.85 * seam;
  float alpha = min(0.94, body * rise(0.0, 0.14, vUv.x) * fall(0.86, 1.0, vUv.x) * uOpacity);
  if (alpha < 0.02) discard;
  vec3 color = mix(mix(uDeep, uPrimary, max(0.35, coarse)), uBright, max(0.5 * streaks * streaks, 0.45 * seam));
  color = mix(color, 1.15 * uGold, 0.75 * rise(0.6, 1.0, fine) * streaks);
  paint(color, alpha, min(0.92, alpha * mix(0.88, 0.54, streaks)));
}`,
  WIND_CURTAIN_VERTEX,
);

/** Edge lines and chevrons that move along a strip toward its end. */
export function createPlasmaRailMaterial(fiery: boolean) {
  const [primary, bright, deep] = fiery ? RAIL.fire : RAIL.ice;
  return createEffectMaterial({
    name: 'PlasmaRail',
    uniforms: { ...streaming(primary, bright, deep), uOpacity: 0.92 },
    drawing: PLASMA_RAIL,
  });
}

/**
 * `off` is 0 on the centre line and 0.5 at the edges. Five chevrons fit on the strip and travel
 * 0.44 of its length per second. The term `0.9 * off` bends them: at `off` 0.3 they are 0.054 of
 * the length ahead of the centre.
 */
const PLASMA_RAIL = STRIP_LIGHTS.add(/* glsl */ `
uniform vec3 uBright;
void main() {
  float off = abs(vUv.y - 0.5);
  float envelope = rise(0.0, 0.08, vUv.x) * fall(0.92, 1.0, vUv.x) * fall(0.4, 0.5, off);
  float noise = texture2D(uNoiseTex, vec2(2.0 * vUv.x - 1.6 * uTime, 0.6 * vUv.y)).r;
  float chevrons = bell(fract(5.0 * (vUv.x - 0.44 * uTime) - 0.9 * off) - 0.5, 0.09) * fall(0.28, 0.38, off);
  float centre = bell(off, 0.045);
  float edges = 0.72 * bell(off - 0.39, 0.025);
  float alpha = min(0.94, (mix(0.28, 0.62, noise) + 0.68 * chevrons + 0.82 * centre + edges) * envelope * uOpacity);
  if (alpha < 0.02) discard;
  vec3 color = mix(uDeep, uPrimary, unit(envelope * (0.4 + noise)));
  paint(mix(color, 1.18 * uBright, 0.8 * unit(0.7 * chevrons + centre + edges)), alpha, min(0.9, alpha * mix(0.84, 0.44, centre)));
}`);

/**
 * Creates new colours on each call, so materials do not share them and can be recoloured
 * separately.
 */
function streaming(primaryHex: number, brightHex: number, deepHex: number) {
  return {
    uTime: 0,
    uPrimary: new Color(primaryHex),
    uBright: new Color(brightHex),
    uDeep: new Color(deepHex),
  };
}
