import { sum } from '../terminal/report-text';
/** A measured value with its standard error. */
export interface Estimate {
  value: number;
  error: number;
}

export function meanOf(samples: readonly number[]): Estimate {
  const count = samples.length;
  const value = sum(samples) / count;
  const squares = sum(samples.map((sample) => (sample - value) ** 2));
  return { value, error: Math.sqrt(squares / Math.max(1, count - 1) / count) };
}

/** The members of both sides, and by how much the first side was ahead. */
export interface Contest {
  ones: readonly string[];
  others: readonly string[];
  margin: number;
}

const ROUNDS = 1000;

/**
 * How much each name adds to its side's margin, fitted by least squares. Unlike an average, this does not
 * depend on the strength of its teammates. Margins determine only differences, so the result is the solution
 * whose values add up to zero.
 */
export function fitWorths(contests: readonly Contest[]): Map<string, number> {
  const entrants = contests.flatMap(({ ones, others }) => [...ones, ...others]);
  const worths = new Map(entrants.map((name) => [name, 0]));
  const worthOf = (names: readonly string[]) => sum(names.map((name) => worths.get(name)!));
  const shift = (names: readonly string[], by: number) => {
    for (const name of names) worths.set(name, worths.get(name)! + by / entrants.length);
  };
  for (let round = 0; round < ROUNDS; round++) {
    const misses = contests.map(({ ones, others, margin }) => margin - worthOf(ones) + worthOf(others));
    contests.forEach(({ ones, others }, index) => {
      shift(ones, misses[index]!);
      shift(others, -misses[index]!);
    });
  }
  return worths;
}
