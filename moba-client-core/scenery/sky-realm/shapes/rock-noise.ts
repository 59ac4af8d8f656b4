/*
 * Derives repeatable noise from hashed grid corners: smoothNoise2D adds several layers of
 * latticeNoise, each twice as fine and half as strong.
 */
import { randomAt } from '#client/assets/tiling-noise';
import { lerp, smoothShare } from '#core/kernel/geometry';
import { mixSeed } from '#core/kernel/hashing';

/** A number in [0, 1) that is always the same for the same arguments. */
export function seededHash01(seed: number, salt: number): number {
  // Rounding keeps three decimals, so 11.3 becomes 11300 and smaller differences are lost.
  return randomAt(Math.round(seed * 1000), Math.round(salt * 1000));
}

/** Smooth noise in [0, 1] with an average of about 0.5. */
export function smoothNoise2D(x: number, y: number, octaves: number): number {
  let sum = 0;
  let total = 0;
  let amplitude = 1;
  let scale = 1;
  for (let octave = 0; octave < octaves; octave += 1) {
    sum += amplitude * latticeNoise(x * scale, y * scale, octave);
    total += amplitude;
    amplitude /= 2;
    scale *= 2;
  }
  // Three octaves weigh 1 + 0.5 + 0.25 = 1.75; dividing restores the range. Zero octaves would
  // give NaN.
  return sum / total;
}

function latticeNoise(x: number, y: number, seed: number): number {
  // Rounding down keeps the share positive for negative input: -0.3 lies in column -1 at 0.7.
  const column = Math.floor(x);
  const row = Math.floor(y);
  const u = smoothShare(x - column);
  const v = smoothShare(y - row);
  const near = lerp(cornerOf(column, row, seed), cornerOf(column + 1, row, seed), u);
  const far = lerp(cornerOf(column, row + 1, seed), cornerOf(column + 1, row + 1, seed), u);
  return lerp(near, far, v);
}

function cornerOf(column: number, row: number, seed: number): number {
  return randomAt(mixSeed(seed + 71, column), row);
}
