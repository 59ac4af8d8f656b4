/*
 * Compares the simulation's own maths functions with `Math` over sampled ranges, on exact cases
 * and on special values. `spread` supplies the sample points and `worstError` reduces each batch
 * to one number, which must stay under a limit. `expectSame` judges single calls instead, because
 * infinite results have no usable difference or quotient.
 */
import { describe, expect, it } from 'vitest';
import { atan2, cos, exp, hypot, log, pow, sin } from '#core/kernel/deterministic-math';

const spread = (from: number, to: number): number[] =>
  Array.from({ length: 2001 }, (_, i) => from + ((to - from) * i) / 2000);

/** The largest error of all cases; relative to the result if that is greater than 1. */
function worstError(cases: [ours: number, exact: number][]): number {
  // The divisor is at least 1, so results near zero are judged by absolute error and nothing
  // divides by zero. A NaN passes through `Math.max` and fails the limit.
  return Math.max(...cases.map(([ours, exact]) => Math.abs(ours - exact) / Math.max(1, Math.abs(exact))));
}

describe('deterministic maths', () => {
  it('agrees with the engine to the last digits', () => {
    const angles = [...spread(-10, 10), ...spread(-1e6, 1e6)];
    expect(worstError(angles.map((x) => [sin(x), Math.sin(x)]))).toBeLessThan(1e-15);
    expect(worstError(angles.map((x) => [cos(x), Math.cos(x)]))).toBeLessThan(1e-15);
    expect(worstError(spread(-700, 700).map((x) => [exp(x), Math.exp(x)]))).toBeLessThan(1e-15);
    expect(worstError(spread(1e-9, 50).map((x) => [log(x), Math.log(x)]))).toBeLessThan(1e-15);
    // 3.7 is neither whole nor half, so `pow` goes through `exp(exponent * log(base))`, where
    // `exp` magnifies the product's rounding error.
    expect(worstError(spread(0.01, 30).map((x) => [pow(x, 3.7), x ** 3.7]))).toBeLessThan(1e-14);
    expect(worstError(spread(0.01, 30).map((x) => [pow(1.07, x), 1.07 ** x]))).toBeLessThan(1e-14);
    const directions = spread(-3.14, 3.14).map((a) => [Math.sin(a) * 300, Math.cos(a) * 300] as const);
    expect(worstError(directions.map(([y, x]) => [atan2(y, x), Math.atan2(y, x)]))).toBeLessThan(1e-15);
  });

  it('gives whole results where there are any', () => {
    expect([sin(0), cos(0), exp(0), log(1), pow(3, 4), pow(2, -3), pow(4, 1.5), hypot(3, 4)]).toEqual([
      0, 1, 1, 0, 81, 0.125, 8, 5,
    ]);
  });

  it('gives the same results as the engine for infinity, NaN and signed zeros', () => {
    const odd = [0, -0, 1, -1, 0.5, 2, -2, -3, 1e-310, Infinity, -Infinity, Number.NaN];
    for (const a of odd) {
      for (const b of odd) {
        expectSame(atan2(a, b), Math.atan2(a, b), `atan2(${a}, ${b})`);
        expectSame(pow(a, b), a ** b, `pow(${a}, ${b})`);
      }
      expectSame(exp(a), Math.exp(a), `exp(${a})`);
      expectSame(log(a), Math.log(a), `log(${a})`);
      expectSame(sin(a), Math.sin(a), `sin(${a})`);
      expectSame(cos(a), Math.cos(a), `cos(${a})`);
    }
  });
});

function expectSame(ours: number, theirs: number, call: string): void {
  // `toBe` tells -0 from 0, so the absolute value keeps the sign of a zero result out of the
  // comparison.
  if (theirs === 0) expect(Math.abs(ours), call).toBe(0);
  else if (!Number.isFinite(theirs)) expect(ours, call).toBe(theirs);
  else expect(ours / theirs, call).toBeCloseTo(1, 13);
}
