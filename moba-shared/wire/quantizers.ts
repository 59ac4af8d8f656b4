import type { BuffIconEntry } from '#core/catalogs/status-icons';

/**
 * Converts the simulation's values into small integers of the network format, and back. Positions are sent
 * in thirds of a map unit, angles in 65536 or 256 steps per turn, times in tenths of a second. Infinite and
 * invalid numbers become 0.
 */

const FULL_TURN = Math.PI * 2;
/** Buffs that can last longer than this are sent in whole seconds. */
const LONG_BUFF_SEC = 25;

export function clampU16(value: number): number {
  if (!(value > 0 && value < Infinity)) return 0;
  return value >= 65535 ? 65535 : Math.round(value);
}

export function quantizePos(coordinate: number): number {
  return clampU16(coordinate * 3);
}

export function dequantizePos(quantized: number): number {
  return (quantized & 65535) / 3;
}

/** Signed and without limits. */
export function quantizeHeight(z: number): number {
  // Adding 0 converts -0 to 0, so that comparisons with a baseline of 0 succeed.
  return z === 0 || !Number.isFinite(z) ? 0 : Math.round(z * 3) + 0;
}

export function quantizeAngle16(angle: number): number {
  return Math.round((normalizeAngle(angle) / FULL_TURN) * 65536) & 65535;
}

export function dequantizeAngle16(quantized: number): number {
  return ((quantized & 65535) / 65536) * FULL_TURN;
}

export function quantizeAngle8(angle: number): number {
  return Math.round((normalizeAngle(angle) / FULL_TURN) * 256) & 255;
}

/** In [0, 2π). */
export function dequantizeAngle8(quantized: number): number {
  return ((quantized & 255) / 256) * FULL_TURN;
}

/** 64 means normal speed. */
export function quantizeAnimRate(rate: number): number {
  if (!(rate > 0 && rate < Infinity)) return 0;
  return Math.min(255, Math.round(rate * 64));
}

/** Remaining seconds of a buff as one byte, rounded up in steps that depend on the buff. */
export function quantizeBuffDuration(seconds: number, icon: BuffDurationRules): number {
  if (!(seconds > 0 && seconds < Infinity)) return 0;
  if ((icon.maxDurationSec ?? 0) > LONG_BUFF_SEC) return Math.min(255, Math.ceil(seconds));
  return icon.isMark ? quantizeFifths(seconds) : quantizeHalves(seconds);
}

export function dequantizeBuffDuration(quantized: number, icon: BuffDurationRules): number {
  if (quantized <= 0) return 0;
  return (icon.maxDurationSec ?? 0) > LONG_BUFF_SEC ? quantized : quantized / 10;
}

export type BuffDurationRules = Pick<BuffIconEntry, 'maxDurationSec' | 'isMark'>;

/** In tenths of a second, rounded up to a multiple of 0.2 s. */
export function quantizeFifths(seconds: number): number {
  return Math.min(250, Math.ceil(seconds * 5) * 2);
}

/** In tenths of a second, rounded up to a multiple of 0.5 s. */
export function quantizeHalves(seconds: number): number {
  return Math.min(250, Math.ceil(seconds * 2) * 5);
}

function normalizeAngle(angle: number): number {
  // Avoids the slow remainder operation, because nearly all angles are already within one turn.
  if (angle >= 0 && angle < FULL_TURN) return angle;
  if (angle < 0 && angle >= -FULL_TURN) return angle + FULL_TURN;
  return Number.isFinite(angle) ? ((angle % FULL_TURN) + FULL_TURN) % FULL_TURN : 0;
}

/**
 * Never negative. Infinite and invalid values become 0, so that a single one cannot make a whole frame
 * fail.
 */
export function wholeAmount(value: number): number {
  return value > 0 && value < Infinity ? Math.round(value) : 0;
}
