import { clamp, smoothShare } from '#core/kernel/geometry';

/** Noise in [0, 1] that repeats after the unit square. `frequency` is the number of cells along a side. */

const OCTAVES = 4;

export function fbmNoise2D(x: number, y: number, frequency: number, seed: number): number {
  let sum = 0;
  let total = 0;
  for (let octave = 0, amplitude = 0.54; octave < OCTAVES; octave += 1, amplitude /= 2) {
    sum += amplitude * valueNoise2D(x, y, frequency << octave, seed + 31 * octave);
    total += amplitude;
  }
  return sum / total;
}

export function valueNoise2D(x: number, y: number, frequency: number, seed: number): number {
  const lattice = latticeOf(frequency, seed);
  const column = Math.floor(x * frequency);
  const row = Math.floor(y * frequency);
  const across = smoothShare(x * frequency - column);
  const at = placeIn(frequency, column, row);
  const next = at + frequency + RIM;
  const near = lattice[at]! + (lattice[at + 1]! - lattice[at]!) * across;
  const far = lattice[next]! + (lattice[next + 1]! - lattice[next]!) * across;
  return near + (far - near) * smoothShare(y * frequency - row);
}

/** 1 on the borders between irregular cells, 0 inside them. */
export function cellEdgeNoise2D(x: number, y: number, frequency: number, seed: number): number {
  const offsetsX = latticeOf(frequency, seed);
  const offsetsY = latticeOf(frequency, seed + 17);
  const column = Math.floor(x * frequency);
  const row = Math.floor(y * frequency);
  const middle = placeIn(frequency, column, row);
  let nearestSq = Number.POSITIVE_INFINITY;
  let secondSq = Number.POSITIVE_INFINITY;
  for (let dy = -1; dy <= 1; dy += 1) {
    for (let dx = -1; dx <= 1; dx += 1) {
      const at = middle + dy * (frequency + RIM) + dx;
      const wayX = column + dx + 0.14 + 0.72 * offsetsX[at]! - x * frequency;
      const wayY = row + dy + 0.14 + 0.72 * offsetsY[at]! - y * frequency;
      const distanceSq = wayX * wayX + wayY * wayY;
      secondSq = Math.min(secondSq, Math.max(nearestSq, distanceSq));
      nearestSq = Math.min(nearestSq, distanceSq);
    }
  }
  return clamp(1 - 3.6 * (Math.sqrt(secondSq) - Math.sqrt(nearestSq)), 0, 1);
}

/**
 * The second product must be rounded as a double before it is reduced to 32 bits; otherwise the textures
 * would look different.
 */
function latticeHash2D(ix: number, iy: number, period: number, seed: number): number {
  const sum = (wrap(ix, period) * 374761393 + wrap(iy, period) * 668265263 + seed * 1442695041) | 0;
  const mixed = ((sum ^ (sum >>> 13)) * 1274126177) | 0;
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 4294967295;
}

/**
 * Each lattice also contains one repeated point beyond each side, so that neighbours can be read without
 * wrapping.
 */
const RIM = 2;
/** By seed and period. A texture needs only a few thousand points, but reads them millions of times. */
const lattices: Float64Array[][] = [];

function latticeOf(period: number, seed: number): Float64Array {
  return lattices[seed]?.[period] ?? hashLattice(period, seed);
}

function hashLattice(period: number, seed: number): Float64Array {
  const side = period + RIM;
  const lattice = Float64Array.from({ length: side * side }, (_, at) =>
    latticeHash2D((at % side) - 1, Math.floor(at / side) - 1, period, seed),
  );
  lattices[seed] ??= [];
  lattices[seed][period] = lattice;
  return lattice;
}

function placeIn(period: number, column: number, row: number): number {
  return (wrap(row, period) + 1) * (period + RIM) + wrap(column, period) + 1;
}

function wrap(index: number, period: number): number {
  return index >= 0 && index < period ? index : index - period * Math.floor(index / period);
}
