/*
 * Builds the animated shader materials that aims are drawn with. A shared GLSL header holds
 * uniforms and painting helpers, `addAim` wraps a shader body in a `main` with clamped `uv`, and
 * the factories pair the resulting drawing with uniforms taken from a palette or a look. They all
 * go through `createIndicatorMaterial`, which adds `uTime` and `uProgress` at 0. Both have to be
 * written as time passes, or marks, stripes and waves stand still and a countdown stays at its
 * start.
 */
import {
  createEffectMaterial,
  type EffectDrawing,
  EffectFamily,
  type EffectMaterial,
} from '#client/effects/toolkit/effect-material';
import type { IndicatorPalette } from '#client/indicators/indicator-palettes';

/** Options that all decals of one aim share. */
export interface IndicatorLook {
  palette: IndicatorPalette;
  /**
   * Scales the base fill of corridors, cones and circles. Range rings and arrowheads don't read
   * it.
   */
  fillAlpha: number;
  /**
   * Scales the edge lines and the glow beside them. On an arrowhead it scales the whole drawing,
   * fill included.
   */
  edgeAlpha: number;
  /** For a warning: the shape fills up with `uProgress` until the cast hits. */
  isTelegraph: boolean;
}

/**
 * Names just the two uniforms that can be animated without knowing which shape the material draws.
 */
export type IndicatorMaterial = EffectMaterial<{ uTime: number; uProgress: number }>;

/**
 * Round meshes are larger than the shape by this factor: the rim line is drawn at 0.965 of the mesh and needs
 * space to fade out.
 */
export const RIM_MARGIN = 1.035;

/**
 * `paintArea` caps the density at 0.96 and drops pixels below 0.012. The body colour goes from
 * deep to primary as the density rises from 0.08 to 0.55, then toward the glow colour by `glow`.
 * `lines` finally pulls it toward the core colour, by 95 % at most.
 */
const AIMS = new EffectFamily(/* glsl */ `
uniform vec3 uGlow;
uniform float uFillAlpha;
uniform float uEdgeAlpha;
uniform float uTelegraph;
uniform float uLengthM;
uniform float uWidthM;
uniform float uRadiusM;
uniform float uFullAngle;
uniform float uTargetLock;
float fourMarks(float angle, float sharpness) { return pow(abs(cos(2.0 * angle)), sharpness); }
// The colours are blended as display colours. Blended as light, every colour would be white on pale paving.
void paintDecal(vec3 color, float alpha, float cover) { paint(picked(color.r, color.g, color.b), alpha, cover); }
// Dark where it is thin, in the normal colour where it is dense, and bright on its lines.
void paintArea(float density, float glow, float lines, float coreGain, float lineCover) {
  float alpha = min(density, 0.96);
  if (alpha < 0.012) discard;
  float light = min(lines, 0.95);
  vec3 body = mix(mix(uDeep, uPrimary, rise(0.08, 0.55, alpha)), uGlow, glow);
  paintDecal(mix(body, coreGain * uCore, light), alpha, min(alpha * mix(0.84, lineCover, light), 0.95));
}`);

/**
 * With multisampling, coordinates are sampled slightly outside the triangle, where `pow` of a negative one
 * would give NaN.
 */
const addAim = (body: string) => AIMS.add(`void main() {\n  vec2 uv = clamp(vUv, 0.0, 1.0);${body}\n}`);

/** A thin rim with four marks that drift around it. */
export function createRangeRingMaterial(palette: IndicatorPalette, opacity: number): IndicatorMaterial {
  // A ring takes no look: its strength is set by the opacity alone, so fill, edge and warning
  // settings don't touch it.
  return createIndicatorMaterial('RangeRing', { ...paletteUniforms(palette), uOpacity: opacity }, RANGE_RING);
}

/**
 * `r` is 1 at the mesh edge and the line widths are fractions of it, so a larger ring has thicker
 * lines. `fourMarks` peaks four times a turn; at 0.14 rad/s the marks look the same again after a
 * quarter turn, about 11 s.
 */
const RANGE_RING = addAim(/* glsl */ `
    vec2 p = 2.0 * uv - 1.0;
    float r = length(p);
    if (r > 1.0 || r < 0.8) discard;
    float angle = atan(p.y, p.x);
    float rim = bell(r - 0.965, 1.0 / 62.0);
    float band = rise(0.84, 0.965, r) * fall(0.965, 0.995, r) * 0.24;
    float innerLine = bell(r - 0.93, 1.0 / 90.0) * 0.34;
    float marks = fourMarks(angle - 0.14 * uTime, 42.0) * rise(0.89, 0.94, r) * fall(0.96, 0.99, r) * 0.72;
    float shimmer = 0.82 + 0.18 * sin(4.0 * angle - 1.8 * uTime);
    float strength = unit((0.92 * rim + band + innerLine + marks) * shimmer);
    float alpha = strength * uOpacity;
    if (alpha < 0.012) discard;
    float light = min(0.72 * rim + 0.85 * marks, 0.92);
    vec3 color = mix(mix(uPrimary, uGlow, rise(0.1, 0.65, strength)), 1.12 * uCore, light);
    paintDecal(color, alpha, min(alpha * mix(0.86, 0.56, light), 0.92));`);

/** Two edge lines, and between them chevrons that run toward the tip. */
export function createLineCorridorMaterial(look: IndicatorLook, lengthM: number, widthM: number) {
  // `uLengthM` is a starting value: `LineRectRig.lay` overwrites it with the body length, while
  // the width stays. The return type is left to inference because `IndicatorMaterial` would hide
  // `uLengthM` from the rig.
  const size = { uLengthM: Math.max(0.5, lengthM), uWidthM: Math.max(0.3, widthM) };
  return createIndicatorMaterial('Corridor', { ...lookUniforms(look), ...size }, CORRIDOR);
}

/**
 * `u` runs from start to tip, `side` from the centre line (0) to an edge (1). On a 70 m corridor
 * `lead` is 5u and reaches 1 after 14 m; on a 6 m one it equals `u`. Chevrons lie 1 / 0.82 = 1.22
 * m apart and move at 2.35 / 0.82 = 2.9 m/s; adding `side` to the phase makes the edges trail the
 * middle, so they point at the tip. `fwidth` widens the rails with the size of a pixel, so that
 * they don't break up at a distance.
 */
const CORRIDOR = addAim(/* glsl */ `
    float u = uv.x;
    float side = abs(uv.y - 0.5) * 2.0;
    float inside = fall(0.9, 1.0, side);
    // Of a corridor across the map only the first metres are on the screen: it gains its strength within them.
    float lead = unit(u * max(1.0, uLengthM / 14.0));
    float gain = rise(0.0, 0.14, lead) * mix(0.28, 1.0, pow(lead, 0.72));
    float toEdgeM = (1.0 - side) * uWidthM / 2.0;
    float fill = (0.34 + 0.42 * pow(side, 1.6)) * gain * uFillAlpha * inside;
    float rails = bell(toEdgeM, max(0.032, 1.2 * fwidth(toEdgeM))) * rise(0.0, 0.05, lead);
    float glow = bell(toEdgeM, 0.12) * 0.36 * gain;
    float cap = bell(u * uLengthM, 0.045) * inside * 0.58;
    float stripes = bell(fract(0.82 * u * uLengthM - 2.35 * uTime + 0.48 * side) - 0.5, 0.085)
      * fall(0.25, 0.92, side) * rise(0.04, 0.2, lead) * fall(0.88, 1.0, u) * 0.56;
    float axis = bell(side, 0.055) * gain * 0.28;
    float countdown = uTelegraph * inside
      * (fall(uProgress - 0.04, uProgress + 0.06, u) * 0.36 + bell(u - uProgress, 1.0 / 14.0) * 0.75);
    paintArea(
      fill + glow * uEdgeAlpha + 0.65 * stripes + axis + unit((rails + cap) * uEdgeAlpha) + countdown,
      rise(0.25, 0.82, glow + stripes + 0.45 * gain),
      0.82 * rails + 0.74 * stripes + 0.65 * axis + 0.65 * countdown, 1.15, 0.52);`);

/**
 * Takes neither the fill strength nor the warning flag, so a head shows no countdown even when its
 * corridor does.
 */
export function createArrowHeadMaterial({ palette, edgeAlpha }: IndicatorLook): IndicatorMaterial {
  return createIndicatorMaterial(
    'ArrowHead',
    { ...paletteUniforms(palette), uEdgeAlpha: edgeAlpha },
    ARROW_HEAD,
  );
}

/**
 * The mesh narrows toward u = 1, so the value inside `max` is 0 on both slanted sides and 1 in the
 * middle of the base. `max` holds tiny negative results at the border to 0.
 */
const ARROW_HEAD = addAim(/* glsl */ `
    float u = uv.x;
    float edge = bell(max(0.0, 1.0 - u - abs(uv.y - 0.5) * 2.0), 0.1);
    float shoulder = bell(u, 0.1) * 0.52;
    float tip = bell(1.0 - u, 0.24) * 0.72;
    float fill = (0.34 + 0.36 * u) * (0.84 + 0.16 * sin(6.5 * uTime - 4.0 * u));
    float alpha = min((fill + 0.88 * edge + shoulder + 0.45 * tip) * uEdgeAlpha, 0.96);
    if (alpha < 0.015) discard;
    float light = min(0.8 * edge + 0.85 * tip, 0.96);
    vec3 color = mix(mix(uPrimary, uGlow, rise(0.15, 0.75, fill + 0.5 * edge)), 1.18 * uCore, light);
    paintDecal(color, alpha, min(alpha * mix(0.84, 0.5, light), 0.95));`);

/** A sector with two waves that run outward. */
export function createConeSectorMaterial(
  look: IndicatorLook,
  radiusM: number,
  fullAngleRad: number,
): IndicatorMaterial {
  // The lower limits keep the shader's distances from shrinking to almost nothing on a tiny or
  // very narrow cone.
  const size = { uRadiusM: Math.max(0.5, radiusM), uFullAngle: Math.max(0.15, fullAngleRad) };
  return createIndicatorMaterial('Cone', { ...lookUniforms(look), ...size }, CONE);
}

/**
 * `r` runs from tip to arc, `uv.y` across the angle. Distance to a side is measured along the arc:
 * at 6 m, 1 rad, r = 0.5 and uv.y = 0.1 it is 0.1 * 1 * 3 = 0.3 m, so side lines keep their width
 * in metres. The floor of 0.25 m keeps it from collapsing at the tip. The two waves are half a
 * cycle apart and take 1.22 s to run out; they fade at both ends, which hides the jump of `fract`.
 */
const CONE = addAim(/* glsl */ `
    float r = uv.x;
    float toSideM = min(uv.y, 1.0 - uv.y) * uFullAngle * max(0.25, r * uRadiusM);
    float toArcM = (1.0 - r) * uRadiusM;
    float fill = rise(0.02, 0.2, r) * mix(0.22, 1.0, pow(r, 0.85)) * uFillAlpha;
    float sides = bell(toSideM, 0.036) * rise(0.03, 0.14, r);
    float arc = bell(toArcM, 0.042);
    float glow = bell(toArcM, 0.18) * 0.34;
    float innerArc = bell((r - 0.92) * uRadiusM, 0.035) * 0.32;
    float axis = bell((uv.y - 0.5) * uFullAngle * max(0.3, r * uRadiusM), 0.032) * rise(0.1, 0.3, r) * 0.24;
    float waves = (bell(r - fract(0.82 * uTime), 0.055) + bell(r - fract(0.82 * uTime + 0.5), 0.055))
      * rise(0.05, 0.22, r) * fall(0.84, 1.0, r) * 0.44;
    float countdown = uTelegraph
      * (fall(uProgress - 0.03, uProgress + 0.05, r) * 0.34 + bell(r - uProgress, 1.0 / 14.0) * 0.78);
    paintArea(
      fill + glow * uEdgeAlpha + innerArc + axis + waves + unit((sides + arc) * uEdgeAlpha) + countdown,
      rise(0.22, 0.78, glow + waves + 0.45 * r),
      0.84 * arc + 0.76 * sides + 0.78 * waves + 0.65 * countdown, 1.15, 0.52);`);

/**
 * A disc with a crosshair. Locked on a unit, the marks turn faster and the cross disappears so that the unit
 * stays visible.
 */
export function createAoeCircleMaterial(look: IndicatorLook, targetLock: boolean): IndicatorMaterial {
  // As a number, 0 or 1, the lock can blend speeds and strengths in the shader without a branch.
  return createIndicatorMaterial(
    'Circle',
    { ...lookUniforms(look), uTargetLock: Number(targetLock) },
    CIRCLE,
  );
}

/**
 * `front` ends at 0.965, so the filling meets the rim line at progress 1; at 0.5 it stands at
 * 0.4825. The 1e-6 keeps `atan` away from (0, 0), where GLSL leaves the result undefined. A lock
 * raises the marks from 0.55 to 1.45 rad/s and leaves 35 % of the crosshair. The pulse runs out to
 * the rim in 1 / 0.72 = 1.39 s and fades to nothing on the way, so its restart doesn't show as a
 * jump.
 */
const CIRCLE = addAim(/* glsl */ `
    vec2 p = 2.0 * uv - 1.0;
    float r = length(p);
    if (r > 1.0) discard;
    float fill = (0.28 + 0.72 * pow(r, 1.7)) * fall(0.955, 0.99, r) * uFillAlpha;
    float rim = bell(r - 0.965, 1.0 / 46.0);
    float glow = bell(r - 0.94, 1.0 / 15.0) * 0.34;
    float innerRing = bell(r - 0.86, 1.0 / 56.0) * 0.36;
    float marks = fourMarks(atan(p.y, p.x + 1e-6) - mix(0.55, 1.45, uTargetLock) * uTime, 22.0)
      * rise(0.76, 0.88, r) * fall(0.955, 1.0, r) * 0.82;
    vec2 q = abs(p);
    float hairs = bell(q.y, 1.0 / 44.0) * fall(0.06, 0.24, q.x) * rise(0.02, 0.07, q.x)
      + bell(q.x, 1.0 / 44.0) * fall(0.06, 0.24, q.y) * rise(0.02, 0.07, q.y);
    float sight = min(0.62 * hairs + 0.78 * exp(-360.0 * r * r), 0.9) * (1.0 - 0.65 * uTargetLock);
    float beat = fract(0.72 * uTime);
    float pulse = bell(r - 0.965 * beat, 1.0 / 18.0) * (1.0 - beat) * 0.38;
    float front = 0.965 * uProgress;
    float countdown = uTelegraph
      * (fall(front - 0.03, front + 0.04, r) * (0.28 + 0.24 * uProgress) + bell(r - front, 1.0 / 26.0) * 0.88);
    float edges = unit((rim + 0.75 * marks) * uEdgeAlpha);
    paintArea(
      fill + glow * uEdgeAlpha + innerRing + 0.72 * sight + pulse + edges + countdown,
      rise(0.2, 0.8, glow + pulse + 0.5 * fill),
      0.82 * rim + 0.85 * marks + 0.8 * sight + 0.7 * countdown, 1.16, 0.5);`);

/**
 * Generic over the uniforms, so that the result still knows the extra ones of its shape, such as
 * `uLengthM`.
 */
function createIndicatorMaterial<Values extends ReturnType<typeof paletteUniforms>>(
  name: string,
  uniforms: Values,
  drawing: EffectDrawing,
) {
  const material = createEffectMaterial({
    name: `Indicator${name}`,
    uniforms: { ...uniforms, uTime: 0, uProgress: 0 },
    drawing,
    isOnGround: true,
  });
  // Negative offsets bias the depth test toward the camera, which helps a decal win against ground
  // at nearly the same depth. They count only while the material's `polygonOffset` is on.
  material.polygonOffsetFactor = material.polygonOffsetUnits = -2;
  // Tone mapping would shift the palette colours, which are chosen as they should appear on the
  // screen.
  material.toneMapped = false;
  return material;
}

/**
 * Passes on the palette's own `Color` objects, without cloning them here. Treat palettes as
 * constant, since the tone palettes serve many materials.
 */
function paletteUniforms({ primary, glow, core, deep }: IndicatorPalette) {
  return { uPrimary: primary, uGlow: glow, uCore: core, uDeep: deep };
}

/**
 * The warning flag becomes 1 or 0, a factor that keeps or removes the countdown term in the
 * shaders.
 */
function lookUniforms({ palette, fillAlpha, edgeAlpha, isTelegraph }: IndicatorLook) {
  return {
    ...paletteUniforms(palette),
    uFillAlpha: fillAlpha,
    uEdgeAlpha: edgeAlpha,
    uTelegraph: Number(isTelegraph),
  };
}
