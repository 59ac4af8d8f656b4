/*
 * Computes the RGBA bytes of six signs from formulas, without a canvas. Each creator gives `paint`
 * a function that maps a position, measured from the centre in half picture sizes, to a colour and
 * an alpha. Shapes are mostly written as distances that are negative inside and positive outside;
 * `within` turns these into soft edges and `bell` draws thin glowing lines. Sizes come from the
 * shared table, so the byte count follows from the name.
 */
import { PICTURE_SIZES, type PictureName, type Pictures } from '#client/effects/toolkit/picture-sizes';
import { clamp01, lerp } from '#core/kernel/geometry';

export type SignName = Exclude<PictureName, 'noiseTex' | 'runeCrackTex' | 'hexGridTex'>;

/** Signs on the ground and over units. */
export function paintSignPictures(): Pictures<SignName> {
  return {
    turretCrosshairTex: createTurretCrosshairTexture(),
    runeCircleTex: createBaguaRuneTexture(),
    scannerRadarTex: createScannerRadarTexture(),
    scannerSweepTex: createScannerSweepTexture(),
    scannerBeamTex: createScannerBeamTexture(),
    healCrossTex: createHealCrossTexture(),
  };
}

const { abs, atan2, cos, max, min, sin, PI } = Math;

function createTurretCrosshairTexture(): Uint8Array<ArrayBuffer> {
  return paint('turretCrosshairTex', (x, y, r) => {
    // Four bars with a half thickness of 0.04, reaching from 0.36 to 0.84 along each axis. `max`
    // keeps what lies inside both limits, and the `min` below joins the bars with the ring and the
    // central dot.
    const bars = max(min(abs(x), abs(y)) - 0.04, abs(max(abs(x), abs(y)) - 0.6) - 0.24);
    const outside = min(abs(r - 0.6) - 0.045, bars, r - 0.11);
    const solid = within(outside, 0, 0.02);
    const hot = within(r, 0.05, 0.06);
    // The wider limit lets the alpha reach beyond the red shape. There `solid` is 0, which leaves
    // a dark outline of at most 0.88.
    const alpha = max(solid, 0.88 * within(outside, 0.035, 0.025));
    return [lerp(24, 255, solid), 6 + 26 * solid + 150 * hot, 6 + 18 * solid + 95 * hot, alpha];
  });
}

function createBaguaRuneTexture(): Uint8Array<ArrayBuffer> {
  return paint('runeCircleTex', (x, y, r) => {
    const angle = atan2(y, x);
    const rings = bell(r - 0.92, 0.02) + 0.8 * bell(r - 0.68, 0.016) + 0.7 * bell(r - 0.36, 0.016);
    // The cosine is positive in four sectors, which gives four petals, and the cube makes them
    // narrower. Without `max` the negative sectors would subtract from the rings.
    const petals = 0.6 * bell(r - 0.54, 0.08) * max(0, cos(4 * angle)) ** 3;
    const marks = 0.7 * within(abs(r - 0.8), 0.06, 0.02) * clamp01(4 * cos(16 * angle));
    // The constant 0.06 tints the whole disc, so the corners beyond radius 1 must be cut off
    // explicitly. Sums above 1 are clamped by `paint`.
    return [255, 255, 255, r > 1 ? 0 : rings + petals + marks + 0.4 * bell(r, 0.18) + 0.06];
  });
}

function createScannerRadarTexture(): Uint8Array<ArrayBuffer> {
  return paint('scannerRadarTex', (x, y, r) => {
    const angle = atan2(y, x);
    // Close to a tick the sine is nearly its own argument, so the term becomes the radius times
    // the angle to that tick. Ticks therefore have the same thickness for 4, 12 or 24 of them.
    const ticks = (count: number, from: number) =>
      r > from && r < 0.962 ? bell((2 * r * sin((count * angle) / 2)) / count, 0.006) : 0;
    const isOnCross = r > 0.22 && r < 0.82 && abs(r - 0.5) > 0.04;
    const bright = max(bell(r - 0.962, 0.011), ticks(4, 0.84), 0.8 * ticks(12, 0.89), 0.6 * ticks(24, 0.925));
    const faint =
      bell(r - 0.66, 0.006) + bell(r - 0.34, 0.006) + (isOnCross ? bell(min(abs(x), abs(y)), 0.005) : 0);
    const alpha = bright + 0.3 * faint + 0.3 * bell(r - 0.962, 0.035) + 0.03 + 0.12 * r ** 3;
    return [255, lerp(180, 255, bright), lerp(185, 255, bright), r > 1 ? 0 : alpha];
  });
}

function createScannerSweepTexture(): Uint8Array<ArrayBuffer> {
  return paint('scannerSweepTex', (x, y, r) => {
    const behind = atan2(y, x) / (0.68 * PI);
    // Covers 122.4 degrees from the bright edge. The return also protects the power below, since a
    // negative base with a fractional exponent gives NaN.
    if (behind < 0 || behind > 1) return [255, 140, 150, 0];
    const edge = bell(behind * r, 0.012);
    const reach =
      clamp01((r - 0.06) / 0.1) * within(r, 0.95, 0.02) * (0.45 + 0.55 * r) * (0.94 + 0.06 * sin(90 * r));
    const white = clamp01(edge + 0.4 * r ** 8);
    return [255, lerp(140, 255, white), lerp(150, 255, white), reach * (edge + 0.55 * (1 - behind) ** 2.2)];
  });
}

function createScannerBeamTexture(): Uint8Array<ArrayBuffer> {
  return paint('scannerBeamTex', (x, y) => {
    const up = (y + 1) / 2;
    const strength = up ** 1.35;
    // Grows stronger towards the last row, then drops to 0.35 of its strength over the final 0.08.
    // The cosine adds faint lengthwise streaks, brightest at x 0 and ±2/3.
    const alpha = 0.72 * strength * lerp(0.35, 1, within(up, 0.92, 0.08)) * (0.85 + 0.15 * cos(3 * PI * x));
    return [255, lerp(125, 250, strength), lerp(135, 250, strength), alpha];
  });
}

/** The dark outline keeps it visible on pale ground. */
function createHealCrossTexture(): Uint8Array<ArrayBuffer> {
  return paint('healCrossTex', (x, y, r) => {
    // Two crossing bars with a half thickness of 0.26 and a half length of 0.82. The body fades
    // out at 0.02 outside this shape, the alpha only at 0.14, and the dark green between them is
    // the outline.
    const outside = max(min(abs(x), abs(y)) - 0.26, max(abs(x), abs(y)) - 0.82);
    const body = within(outside, -0.04, 0.06);
    const core = bell(r, 0.4);
    return [
      8 + 44 * body + 170 * core,
      96 + 135 * body + 24 * core,
      60 + 60 * body + 110 * core,
      within(outside, 0.08, 0.06),
    ];
  });
}

/** Red, green and blue from 0 to 255. Alpha is clamped to 0..1. */
type Texel = readonly [red: number, green: number, blue: number, alpha: number];

/**
 * `texelAt` gets the position of a pixel and its distance from the centre, both relative to half the size of
 * the picture.
 */
function paint(
  name: PictureName,
  texelAt: (x: number, y: number, r: number) => Texel,
): Uint8Array<ArrayBuffer> {
  const [width, height] = PICTURE_SIZES[name];
  // This array type rounds and clamps on writing, so creators may return sums above the range.
  const bytes = new Uint8ClampedArray(4 * width * height);
  for (let at = 0; at < width * height; at += 1) {
    // Uses pixel centres, so a width of 32 gives -0.96875 to 0.96875. Both axes cover the same
    // range in a picture that is not square, where `r` therefore describes an ellipse.
    const x = (2 * (at % width) + 1) / width - 1;
    const y = (2 * Math.floor(at / width) + 1) / height - 1;
    const texel = texelAt(x, y, Math.sqrt(x * x + y * y));
    for (let channel = 0; channel < 3; channel += 1) bytes[4 * at + channel] = texel[channel]!;
    bytes[4 * at + 3] = 255 * texel[3];
  }
  // A view of the same memory, not a copy.
  return new Uint8Array(bytes.buffer);
}

function bell(off: number, width: number): number {
  return Math.exp((-off * off) / (width * width));
}

/** 1 up to the limit, and falling to 0 over the distance `softness`. */
function within(value: number, limit: number, softness: number): number {
  // With limit 0.035 and softness 0.025, a value of 0.05 gives 0.4, and 0.06 or more gives 0.
  return clamp01(1 - (value - limit) / softness);
}
