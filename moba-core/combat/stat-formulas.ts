/*
 * Turns the arithmetic behind a stat into one line of text for display. The functions take numbers
 * that were computed elsewhere and keep no state between calls. Most print the final value they
 * are handed, so the text follows the real result even where a cap or rounding intervened. Parts
 * that would change nothing are left out, with a small tolerance deciding what counts as nothing.
 */
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import { resistanceMultiplier } from '#core/combat/damage/resistance';
import { levelGrowthFactor } from '#core/combat/stat-growth';
import type { GrowthCurve, StatContribution } from '#core/model/unit-stats';

// Formulas as text, to show how a stat was computed.

export interface StatFormula {
  label?: string;
  base: number;
  bonus: number;
  /**
   * A fraction: 0.1 is printed as 10%, and a negative value turns the sign inside the factor to
   * minus.
   */
  percent: number;
  /** Scaling of doom bots; 1 when absent. */
  doom?: number;
  final: number;
  digits?: number;
}

/** "(基础AD 64 + 额外 40) × (1 + 10%) = 114.4", without the parts that change nothing. */
export function formatStatFormula(formula: StatFormula): string {
  const { label = '基础', base, bonus, percent, doom = 1, final, digits = 1 } = formula;
  const hasFactors = !isZero(percent) || !isZero(doom - 1);
  const start = `${label} ${formatNum(base, digits)}`;
  if (isZero(bonus) && !hasFactors) return `${start} = ${formatNum(final, digits)}`;

  const withBonus = `${start} ${signOf(bonus)} 额外 ${formatNum(Math.abs(bonus), digits)}`;
  // Without factors the sum is the result, so `final` is not read on this path.
  if (!hasFactors) return `${withBonus} = ${formatNum(base + bonus, digits)}`;

  // The factors multiply the whole sum, so it needs brackets as soon as a bonus is shown.
  let text = isZero(bonus) ? start : `(${withBonus})`;
  if (!isZero(percent)) text += ` × (1 ${signOf(percent)} ${formatPercent(Math.abs(percent))})`;
  if (!isZero(doom - 1)) text += ` × 末日倍率 ${formatNum(doom, 2)}`;
  return `${text} = ${formatNum(final, digits)}`;
}

/** "1 - (1 - 35%) × (1 - 20%) = 48%" */
export function formatCompoundPctFormula(
  contributions: readonly StatContribution[],
  final: number,
  cap = Infinity,
): string {
  const shares = contributions
    .filter((row) => row.op === 'mult_comp' && row.value !== 0)
    .map((row) => row.value);
  // An undefined first share doubles as the test for an empty list.
  const [first] = shares;
  if (first === undefined) return '0%';
  const result = formatPercent(final);
  if (shares.length === 1) {
    // One share needs no product. With 0.5 and a cap of 0.4 the text starts with "min(40%, 50%)".
    return first > cap
      ? `min(${formatPercent(cap, 0)}, ${formatPercent(first)}) = ${result}`
      : formatPercent(first);
  }
  const text = `1 - ${shares.map((share) => `(1 - ${formatPercent(share)})`).join(' × ')}`;
  // Shares of 0.35 and 0.2 leave 0.65 × 0.8 = 0.52, so 0.48 is compared with the cap. A share
  // above 1 counts as leaving nothing, which keeps the product from turning negative.
  const combined = 1 - shares.reduce((left, share) => left * Math.max(0, 1 - share), 1);
  return combined > cap ? `min(${formatPercent(cap, 0)}, ${text}) = ${result}` : `${text} = ${result}`;
}

/** "0.9 × 0.7 = 0.63" */
export function formatMultFormula(contributions: readonly StatContribution[], final: number): string {
  const factors = contributions.filter((row) => row.op === 'mult').map((row) => formatNum(row.value, 2));
  const result = formatNum(final, 2);
  return factors.length > 1 ? `${factors.join(' × ')} = ${result}` : result;
}

/** "每级 108 × 3.95 = 426.6" */
export function formatGrowthFormula(
  growthPerLevel: number,
  level: number,
  curve: GrowthCurve | undefined,
  total: number,
): string {
  const steps = formatNum(levelGrowthFactor(level, curve), 3);
  return `每级 ${formatNum(growthPerLevel, 2)} × ${steps} = ${formatNum(total, 2)}`;
}

/** Describes how much damage the resistance blocks. */
export function formatResistNote(resistance: number, damageKind: string): string {
  // A multiplier of 0.6 reads as 40% blocked, one of 1.25 as 25% extra damage taken.
  const taken = resistanceMultiplier(resistance);
  return taken <= 1
    ? `减免 ${formatPercent(1 - taken)} ${damageKind}伤害`
    : `多承受 ${formatPercent(taken - 1)} ${damageKind}伤害`;
}

export function formatSum(base: number, bonus: number, final: number, digits = 1): string {
  return `${formatNum(base, digits)} + ${formatNum(bonus, digits)} = ${formatNum(final, digits)}`;
}

function signOf(value: number): string {
  return value >= 0 ? '+' : '-';
}

/**
 * The tolerance absorbs floating-point residue, such as what 0.1 + 0.2 - 0.3 leaves.
 */
export function isZero(value: number): boolean {
  return Math.abs(value) <= 1e-6;
}
