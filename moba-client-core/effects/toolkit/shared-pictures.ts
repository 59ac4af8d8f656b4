/*
 * Computes the bytes of three square pictures whose red, green, blue and alpha channels carry
 * separate patterns instead of a colour. Each creator hands `paint` a function that fills one
 * texel from its position, and `paint` clamps and stores the result. Patterns are built from
 * periodic noise, from distances to lines and circles, and from `bell`, which turns a distance
 * into a soft line. The noise and hexagon pictures repeat at their borders, while the crack
 * picture is a disc that stays black outside radius 1.
 */
import { cellEdgeNoise2D, fbmNoise2D, valueNoise2D } from '#client/effects/toolkit/periodic-noise';
import { PICTURE_SIZES, type Pictures } from '#client/effects/toolkit/picture-sizes';
import { clamp } from '#core/kernel/geometry';

/** Each contains four independent patterns: see `SharedVfxTextures`. */
export function paintSharedPictures(): Pictures<'noiseTex' | 'runeCrackTex' | 'hexGridTex'> {
  return {
    noiseTex: createNoiseTexture(),
    runeCrackTex: createRuneCrackTexture(),
    hexGridTex: createHexGridTexture(),
  };
}

const { abs, cos, floor, max, min, sin, PI } = Math;

function createNoiseTexture(): Uint8Array<ArrayBuffer> {
  return paint(PICTURE_SIZES.noiseTex[0], (x, y, texel) => {
    // Subtracting 0.5 lets the warp push in both directions. Warped positions may leave 0..1,
    // which is harmless because the noise repeats.
    const warpX = fbmNoise2D(x, y, 4, 11) - 0.5;
    const warpY = fbmNoise2D(x + 0.37, y + 0.19, 4, 29) - 0.5;
    const veins = cellEdgeNoise2D(x + 0.08 * warpX, y + 0.08 * warpY, 6, 71);
    // Whole-number factors keep the pattern periodic. Scaling y more than x stretches the spots
    // along x: the second term has 6 cells across and 18 up. The weights add up to 1.
    const streaks =
      0.35 * valueNoise2D(x, y, 4, 131) +
      0.4 * valueNoise2D(x, 3 * y, 6, 157) +
      0.25 * valueNoise2D(2 * x, 6 * y, 8, 193);
    texel[0] = fbmNoise2D(x + 0.24 * warpX, y + 0.24 * warpY, 5, 43);
    texel[1] = max(veins, 0.5 * cellEdgeNoise2D(x, y, 12, 97)) ** 1.35;
    // Raises the contrast: 0.18 becomes 0 and about 0.905 becomes 1. Values beyond that are
    // clamped by `paint`.
    texel[2] = (streaks - 0.18) * 1.38;
    texel[3] = (fbmNoise2D(2 * x, 2 * y, 8, 223) - 0.22) * 1.55;
  });
}

function createRuneCrackTexture(): Uint8Array<ArrayBuffer> {
  const [size] = PICTURE_SIZES.runeCrackTex;
  return paint(size, (u, v, texel) => {
    // Moves the position to the pixel's centre, so that the disc is symmetric: with 256 pixels, x
    // runs from -255/256 to 255/256.
    const x = 2 * u - 1 + 1 / size;
    const y = 2 * v - 1 + 1 / size;
    const radius = Math.sqrt(x * x + y * y);
    if (radius > 1) return;
    const angle = (Math.atan2(y, x) + 2 * PI) % (2 * PI);
    texel[0] = max(cracksAt(radius, angle), 0.62 * bell(26 * (radius - 0.34)));
    texel[1] = runesAt(radius, angle);
    texel[2] = 0.8 * (1 - radius) ** 1.6 + 0.45 * bell(10 * (radius - 0.88));
    texel[3] =
      (1 - radius) ** 1.25 * (0.72 + 0.28 * sin(7 * angle + 9 * radius) * cos(5 * angle - 6 * radius));
  });
}

const CRACK_DIRECTIONS = [0.12, 0.94, 1.78, 2.52, 3.31, 4.18, 4.96, 5.72];

function cracksAt(radius: number, angle: number): number {
  // An angle, hence the division by the radius: about 0.07 at radius 0.5. The lower limit of 0.14
  // stops it from growing without bound at the centre.
  const halfWidth = (0.042 * (1 - 0.72 * radius) + 0.008) / max(0.14, radius);
  let crack = 0;
  for (let k = 0; k < CRACK_DIRECTIONS.length; k += 1) {
    const off = angle - CRACK_DIRECTIONS[k]!;
    // Skips points that are further away than any deviation or branch reaches.
    if (apart(off) > halfWidth + 0.3) continue;
    const wobble = radius * (0.085 * sin(22 * radius + 2.7 * k) + 0.032 * sin(47 * radius - 4.1 * k));
    crack = max(crack, max(0, 1 - apart(off - wobble) / halfWidth) ** 1.8);
    if (radius <= 0.36) continue;
    // Branches leave to alternate sides for even and odd `k`. Their angle grows with the radius,
    // from about 0.017 at 0.36 to 0.26 at 0.92.
    const fork = (k % 2 === 0 ? 1 : -1) * 0.24 * 1.8 * (radius - 0.32);
    crack = max(crack, 0.78 * max(0, 1 - apart(off - fork) / (0.62 * halfWidth)) ** 2);
  }
  // Fades the cracks out between radius 0.66 and 0.92, and also towards the centre below 1/7.
  return crack * clamp(3.8 * (0.92 - radius), 0, 1) * min(1, 7 * radius);
}

function runesAt(radius: number, angle: number): number {
  // The angle to the nearest of the four axes: 0 at 0 or 90 degrees, and PI / 4 halfway between
  // them.
  const offCardinal = abs(((angle + PI / 4) % (PI / 2)) - PI / 4);
  const dash = fract((8 * angle) / (2 * PI));
  return max(
    bell(34 * (radius - 0.94)),
    0.72 * bell(30 * (radius - 0.74)),
    1.05 * bell(18 * offCardinal) * bell(11 * (radius - 0.87)),
    dash > 0.18 && dash < 0.82 ? 0.65 * bell(22 * (radius - 0.83)) : 0,
  );
}

function createHexGridTexture(): Uint8Array<ArrayBuffer> {
  return paint(PICTURE_SIZES.hexGridTex[0], (x, y, texel) => {
    // Every second row is shifted by half a cell. The number of rows must stay even, or the shift
    // would not match across the upper and lower border.
    const across = abs(fract(6 * x + 0.5 * (floor(6 * y) % 2)) - 0.5);
    const up = abs(fract(6 * y) - 0.5);
    const outward = max(0.866025 * across + 0.5 * up, up);
    const offEquator = abs(y - 0.5);
    const isDiamond = offEquator < 0.11 && abs(fract(12 * x) - 0.5) + 2.2 * offEquator < 0.24;
    texel[0] = 10.5 * (outward - 0.39);
    texel[1] = max(0.9 * bell(52 * (offEquator - 0.14)), isDiamond ? 0.92 : 0);
    texel[2] = cellEdgeNoise2D(x, y, 5, 307);
    texel[3] = 1 - 1.9 * outward;
  });
}

/** `fill` gets a black texel. The values that it writes are clamped to 0..1. */
function paint(
  size: number,
  fill: (x: number, y: number, texel: Float64Array) => void,
): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(size * size * 4);
  const texel = new Float64Array(4);
  for (let at = 0; at < size * size; at += 1) {
    fill((at % size) / size, floor(at / size) / size, texel);
    for (let channel = 0; channel < 4; channel += 1) {
      bytes[4 * at + channel] = Math.round(255 * clamp(texel[channel]!, 0, 1));
      // The same array serves all pixels. Without the reset, a `fill` that returns early would
      // repeat the previous pixel.
      texel[channel] = 0;
    }
  }
  return bytes;
}

function apart(angle: number): number {
  // The shortest way around the circle, so 6.2 counts as about 0.083 from 0 and directions on both
  // sides of the seam match.
  return abs(angle - 2 * PI * Math.round(angle / (2 * PI)));
}

function bell(x: number): number {
  return Math.exp(-x * x);
}

function fract(x: number): number {
  return x - floor(x);
}
