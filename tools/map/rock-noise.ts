/*
 * Blends two layers of lattice noise, a coarse one and a finer one with its own seed; equal seeds
 * and positions give equal values.
 */
import { fnv1a32, mixSeed } from '#core/kernel/hashing';

/** Smooth seeded noise in [-1, 1] that makes cliffs look like rock: broad bulges with small edges. */
export function createRockNoise(seed: string): (x: number, y: number) => number {
  const base = fnv1a32(seed);
  return (x, y) =>
    0.7 * latticeNoise(base, x / 170, y / 170) + 0.3 * latticeNoise(mixSeed(base, 1), x / 65, y / 65);
}

function latticeNoise(seed: number, x: number, y: number): number {
  const [column, row] = [Math.floor(x), Math.floor(y)];
  const [u, v] = [ease(x - column), ease(y - row)];
  const valueAt = (c: number, r: number) => mixSeed(mixSeed(seed, c), r) / 2 ** 31 - 1;
  const near = valueAt(column, row) * (1 - u) + valueAt(column + 1, row) * u;
  const far = valueAt(column, row + 1) * (1 - u) + valueAt(column + 1, row + 1) * u;
  return near * (1 - v) + far * v;
}

function ease(t: number): number {
  // Flat at 0 and 1, so neighbouring cells join without a crease.
  return t * t * (3 - 2 * t);
}
