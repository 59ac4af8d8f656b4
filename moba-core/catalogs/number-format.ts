/**
 * Writes a number with at most `digits` decimals and no trailing zeros. Rounds halves away from zero;
 * infinite values and minus zero give "0".
 */
export function formatNum(value: number, digits = 1): string {
  if (!Number.isFinite(value)) return '0';
  return String(Number(value.toFixed(digits)) + 0);
}

/** A fraction as a percentage: 0.125 gives "12.5%". */
export function formatPercent(fraction: number, digits = 1): string {
  return `${formatNum(fraction * 100, digits)}%`;
}
