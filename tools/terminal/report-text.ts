/* Formats numbers and lines of reports. */

export function clock(seconds: number): string {
  // Fractions are dropped, not rounded: 119.9 gives 1:59, never 1:60.
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}

export function percent(share: number): string {
  return `${Math.round(100 * share)}%`;
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

export function mean(values: readonly number[]): number {
  // An empty list gives 0 rather than NaN, since 0 is divided by 1.
  return sum(values) / Math.max(1, values.length);
}

export function print(line: string): void {
  console.log(line);
}
