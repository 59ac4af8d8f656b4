import { BALANCE_RULES } from '#core/model/balance-rules';
import type { ResistanceBreakdown } from '#core/model/damage-trace';

/**
 * A resistance after the shred on its owner and the attacker's penetration. Flat shred may make it
 * negative. Percentages do not change a resistance at or below 0, and flat penetration stops at 0.
 */
export function computeEffectiveResistance(
  resistance: number,
  flatShred: number,
  pctShred: number,
  pctPen: number,
  flatPen: number,
): number {
  const shredded = lowerByShare(resistance - flatShred, pctShred);
  return lowerToZero(lowerByShare(shredded, pctPen), flatPen);
}

/** The share of damage that gets through an effective resistance; above 1 for a negative one. */
export function resistanceMultiplier(resistance: number): number {
  const k = BALANCE_RULES.resistK;
  return resistance >= 0 ? k / (k + resistance) : 2 - k / (k - resistance);
}

/** The same result as the two functions above, with all intermediate values. */
export function buildResistanceBreakdown(
  resistType: 'armor' | 'mr',
  rawResist: number,
  flatShred: number,
  pctShred: number,
  pctPen: number,
  flatPen: number,
): ResistanceBreakdown {
  const afterFlatShred = rawResist - flatShred;
  const afterPctShred = lowerByShare(afterFlatShred, pctShred);
  const afterPctPen = lowerByShare(afterPctShred, pctPen);
  const effectiveResist = lowerToZero(afterPctPen, flatPen);
  const multiplier = resistanceMultiplier(effectiveResist);
  return {
    resistType,
    rawResist,
    flatShred,
    afterFlatShred,
    pctShred,
    afterPctShred,
    pctPen,
    afterPctPen,
    flatPen,
    effectiveResist,
    multiplier,
    mitigationPct: 1 - multiplier,
  };
}

function lowerByShare(resistance: number, share: number): number {
  return resistance > 0 ? resistance * (1 - share) : resistance;
}

function lowerToZero(resistance: number, amount: number): number {
  return resistance > 0 ? Math.max(0, resistance - amount) : resistance;
}
