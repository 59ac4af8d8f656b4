import { smoothShare } from '#core/kernel/geometry';
import { mixSeed } from '#core/kernel/hashing';

/**
 * Square noise fields that repeat without a seam, stored row by row. Filling a whole field at once is much
 * faster than computing single points.
 */

/** Several layers of smooth noise in [0, 1]. The first layer has `frequency` cells along a side. */
export function fractalNoiseField(
  size: number,
  options: { frequency: number; octaves: number; seed: number },
): Float32Array {
  const field = new Float32Array(size * size);
  let amplitude = 0.5;
  let total = 0;
  for (let octave = 0; octave < options.octaves; octave += 1) {
    const frequency = options.frequency << octave;
    addValueNoise(field, size, { frequency, amplitude, seed: mixSeed(options.seed, octave) });
    total += amplitude;
    amplitude /= 2;
  }
  for (let i = 0; i < field.length; i += 1) field[i] = (field[i] ?? 0) / total;
  return field;
}

export interface CellField {
  /** Distance to the nearest cell border, in cell widths. */
  border: Float32Array;
  /** Distance to the centre of the cell, in cell widths. */
  middle: Float32Array;
  /** A random number in [0, 1) that is the same within a cell. */
  tone: Float32Array;
}

/** Irregular cells, like those of cobblestones, with `cells` along a side. */
export function cellNoiseField(
  size: number,
  options: { cells: number; seed: number; jitter?: number },
): CellField {
  const { cells, seed, jitter = 0.8 } = options;
  const border = new Float32Array(size * size);
  const middle = new Float32Array(size * size);
  const tone = new Float32Array(size * size);
  // The centres of all cells, with a border of repeated cells, so that neighbours can be read without
  // wrapping.
  const wide = cells + 2;
  const centreX = new Float32Array(wide * wide);
  const centreY = new Float32Array(wide * wide);
  const tones = new Float32Array(wide * wide);
  for (let at = 0; at < centreX.length; at += 1) {
    const column = (at % wide) - 1;
    const row = Math.floor(at / wide) - 1;
    const cell = ((row + cells) % cells) * cells + ((column + cells) % cells);
    centreX[at] = column + 0.5 + (randomAt(seed, cell) - 0.5) * jitter;
    centreY[at] = row + 0.5 + (randomAt(seed + 1, cell) - 0.5) * jitter;
    tones[at] = randomAt(seed + 7, cell);
  }
  for (let y = 0, texel = 0; y < size; y += 1) {
    const v = (y / size) * cells;
    const row = Math.floor(v);
    for (let x = 0; x < size; x += 1, texel += 1) {
      const u = (x / size) * cells;
      const first = row * wide + Math.floor(u);
      let nearest = Number.POSITIVE_INFINITY;
      let second = Number.POSITIVE_INFINITY;
      let owner = 0;
      for (let at = first, k = 0; k < 9; k += 1, at += k % 3 === 0 ? wide - 2 : 1) {
        const dx = centreX[at]! - u;
        const dy = centreY[at]! - v;
        const distanceSq = dx * dx + dy * dy;
        if (distanceSq < nearest) {
          second = nearest;
          nearest = distanceSq;
          owner = at;
        } else if (distanceSq < second) {
          second = distanceSq;
        }
      }
      middle[texel] = Math.sqrt(nearest);
      border[texel] = (Math.sqrt(second) - middle[texel]!) / 2;
      tone[texel] = tones[owner]!;
    }
  }
  return { border, middle, tone };
}

/** A random number in [0, 1) that depends only on the seed and the index. */
export function randomAt(seed: number, index: number): number {
  return mixSeed(seed, index) / 4294967296;
}

function addValueNoise(
  field: Float32Array,
  size: number,
  octave: { frequency: number; amplitude: number; seed: number },
): void {
  const { frequency, amplitude, seed } = octave;
  const lattice = new Float32Array(frequency * frequency);
  for (let i = 0; i < lattice.length; i += 1) lattice[i] = randomAt(seed, i) * amplitude;
  // The position of a column between two lattice points is the same in all rows, so it is computed once.
  const columns = new Uint16Array(size);
  const shares = new Float32Array(size);
  for (let x = 0; x < size; x += 1) {
    const u = (x / size) * frequency;
    columns[x] = Math.floor(u);
    shares[x] = smoothShare(u - columns[x]!);
  }
  const line = new Float32Array(frequency + 1);
  for (let y = 0, at = 0; y < size; y += 1) {
    const v = (y / size) * frequency;
    const row = Math.floor(v);
    const share = smoothShare(v - row);
    const near = row * frequency;
    const far = ((row + 1) % frequency) * frequency;
    for (let k = 0; k < frequency; k += 1) {
      line[k] = lattice[near + k]! + (lattice[far + k]! - lattice[near + k]!) * share;
    }
    line[frequency] = line[0]!;
    for (let x = 0; x < size; x += 1, at += 1) {
      const left = line[columns[x]!]!;
      field[at] = field[at]! + left + (line[columns[x]! + 1]! - left) * shares[x]!;
    }
  }
}
