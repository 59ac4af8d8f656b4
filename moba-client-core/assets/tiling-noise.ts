import { mixSeed } from '#core/kernel/hashing';

/**
 * Square noise fields that repeat without a seam, row by row. Whole fields are filled at once, which
 * costs far less than asking for single points.
 */

/** Layered soft noise in [0, 1]; `frequency` lattice cells lie along a side of the first octave. */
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
  /** A random number in [0, 1) that is the same all over a cell. */
  tone: Float32Array;
}

/** Irregular cells like those of cobbles and flagstones, `cells` along a side. */
export function cellNoiseField(
  size: number,
  options: { cells: number; seed: number; jitter?: number },
): CellField {
  const { cells, seed, jitter = 0.8 } = options;
  const border = new Float32Array(size * size);
  const tone = new Float32Array(size * size);
  const centre = (column: number, row: number, axis: number) => {
    const c = (column + cells) % cells;
    const r = (row + cells) % cells;
    return 0.5 + (randomAt(seed + axis, r * cells + c) - 0.5) * jitter;
  };
  for (let y = 0; y < size; y += 1) {
    const v = (y / size) * cells;
    const row = Math.floor(v);
    for (let x = 0; x < size; x += 1) {
      const u = (x / size) * cells;
      const column = Math.floor(u);
      let nearest = Number.POSITIVE_INFINITY;
      let second = Number.POSITIVE_INFINITY;
      let owner = 0;
      for (let dr = -1; dr <= 1; dr += 1) {
        for (let dc = -1; dc <= 1; dc += 1) {
          const dx = column + dc + centre(column + dc, row + dr, 0) - u;
          const dy = row + dr + centre(column + dc, row + dr, 1) - v;
          const distance = Math.sqrt(dx * dx + dy * dy);
          if (distance < nearest) {
            second = nearest;
            nearest = distance;
            owner = ((row + dr + cells) % cells) * cells + ((column + dc + cells) % cells);
          } else if (distance < second) {
            second = distance;
          }
        }
      }
      border[y * size + x] = (second - nearest) / 2;
      tone[y * size + x] = randomAt(seed + 7, owner);
    }
  }
  return { border, tone };
}

/** A random number in [0, 1) for a seed and an index. */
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
  for (let i = 0; i < lattice.length; i += 1) lattice[i] = randomAt(seed, i);
  for (let y = 0; y < size; y += 1) {
    const v = (y / size) * frequency;
    const row = Math.floor(v);
    const fv = smooth(v - row);
    const near = row * frequency;
    const far = ((row + 1) % frequency) * frequency;
    for (let x = 0; x < size; x += 1) {
      const u = (x / size) * frequency;
      const column = Math.floor(u);
      const next = (column + 1) % frequency;
      const fu = smooth(u - column);
      const a = lattice[near + column] ?? 0;
      const b = lattice[near + next] ?? 0;
      const c = lattice[far + column] ?? 0;
      const d = lattice[far + next] ?? 0;
      const value = a + (b - a) * fu + (c - a + (a - b - c + d) * fu) * fv;
      const at = y * size + x;
      field[at] = (field[at] ?? 0) + value * amplitude;
    }
  }
}

function smooth(t: number): number {
  return t * t * (3 - 2 * t);
}
