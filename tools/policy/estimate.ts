/** A mean and its margin of error: with a probability of 95 %, the true mean is within the margin. */
export interface Estimate {
  mean: number;
  margin: number;
}

const STANDARD_ERRORS = 2;

/** The values must be independent of each other. */
export function estimate(values: readonly number[]): Estimate {
  const count = values.length;
  const mean = values.reduce((sum, value) => sum + value, 0) / count;
  const variance = values.reduce((sum, value) => sum + (value - mean) ** 2, 0) / (count - 1);
  return { mean, margin: STANDARD_ERRORS * Math.sqrt(variance / count) };
}

export function describeEstimate({ mean, margin }: Estimate, digits = 0): string {
  return `${mean.toFixed(digits)} ± ${margin.toFixed(digits)}`;
}
