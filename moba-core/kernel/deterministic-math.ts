/**
 * Transcendental functions for the simulation. Those of `Math` may differ between script engines in the
 * last bit, which is enough to make two runs of the same match diverge. These use only operations that
 * every engine rounds exactly: + - * / and square root. They are accurate to a few units in the last place
 * (the tests allow 1e-14).
 */

const HALF_PI = Math.PI / 2;
const QUARTER_PI = Math.PI / 4;
const TWO_PI = Math.PI * 2;

export function sin(x: number): number {
  if (x >= -QUARTER_PI && x <= QUARTER_PI) return sinNearZero(x);
  const quadrant = reduceAngle(x);
  const value = (quadrant & 1) === 0 ? sinNearZero(reduced.angle) : cosNearZero(reduced.angle);
  return (quadrant & 2) === 0 ? value : -value;
}

export function cos(x: number): number {
  if (x >= -QUARTER_PI && x <= QUARTER_PI) return cosNearZero(x);
  const quadrant = reduceAngle(x);
  const value = (quadrant & 1) === 0 ? cosNearZero(reduced.angle) : sinNearZero(reduced.angle);
  return ((quadrant + 1) & 2) === 0 ? value : -value;
}

/** Angle of the vector (x, y) in [-π, π]; handles signs and zeros like `Math.atan2`. */
export function atan2(y: number, x: number): number {
  const absX = Math.abs(x);
  const absY = Math.abs(y);
  let angle: number;
  if (absY <= absX) {
    if (absX === 0) angle = 0;
    else if (absY === Number.POSITIVE_INFINITY) angle = QUARTER_PI;
    else angle = atanOfQuotient(absY, absX);
  } else {
    angle = HALF_PI - atanOfQuotient(absX, absY);
  }
  if (x < 0 || Object.is(x, -0)) angle = Math.PI - angle;
  return y < 0 || Object.is(y, -0) ? -angle : angle;
}

export function exp(x: number): number {
  if (x > 709.782712893384) return Number.POSITIVE_INFINITY;
  if (x < -745.1332191019412) return 0;
  const k = Math.floor(x * Math.LOG2E + 0.5);
  const r = x - k * LN2_HIGH - k * LN2_LOW;
  const value =
    1 +
    r *
      (1 +
        r *
          (1 / 2 +
            r *
              (1 / 6 +
                r *
                  (1 / 24 +
                    r *
                      (1 / 120 +
                        r *
                          (1 / 720 +
                            r *
                              (1 / 5040 +
                                r *
                                  (1 / 40320 +
                                    r *
                                      (1 / 362880 +
                                        r *
                                          (1 / 3628800 +
                                            r *
                                              (1 / 39916800 + r * (1 / 479001600 + r / 6227020800))))))))))));
  // In two steps, because 2^1024 overflows and a result below 2^-1022 must be rounded only once.
  const half = k >> 1;
  return value * powerOfTwo(half) * powerOfTwo(k - half);
}

/** Natural logarithm. */
export function log(x: number): number {
  if (!(x > 0)) return x === 0 ? Number.NEGATIVE_INFINITY : Number.NaN;
  if (x === Number.POSITIVE_INFINITY) return x;
  let exponent = 0;
  let mantissa = x;
  if (x < 2.2250738585072014e-308) {
    mantissa *= 18014398509481984; // 2^54 lifts a subnormal number into the normal range
    exponent = -54;
  }
  BITS.setFloat64(0, mantissa);
  const high = BITS.getInt32(0);
  exponent += (high >> 20) - 1023;
  BITS.setInt32(0, (high & 0xfffff) | 0x3ff00000);
  mantissa = BITS.getFloat64(0);
  if (mantissa > Math.SQRT2) {
    mantissa *= 0.5;
    exponent++;
  }
  // log m = 2 artanh((m - 1) / (m + 1)) = m - 1 - s (m - 1 - 2 (s²/3 + s⁴/5 + ...)), s the quotient:
  // written so, the leading term is exact and only its small correction is rounded.
  const f = mantissa - 1;
  const s = f / (mantissa + 1);
  const z = s * s;
  const series =
    2 *
    z *
    (1 / 3 +
      z *
        (1 / 5 +
          z *
            (1 / 7 +
              z *
                (1 / 9 +
                  z * (1 / 11 + z * (1 / 13 + z * (1 / 15 + z * (1 / 17 + z * (1 / 19 + z / 21)))))))));
  return exponent * LN2_HIGH + (f - (s * (f - series) - exponent * LN2_LOW));
}

/**
 * `base` to the power `exponent`. Common whole and half exponents use multiplication and a square root, so
 * that `pow(3, 2)` is exactly 9 and `pow(4, 1.5)` exactly 8.
 */
export function pow(base: number, exponent: number): number {
  if (exponent === 0) return 1;
  if (Number.isNaN(exponent) || Number.isNaN(base)) return Number.NaN;
  const magnitude = Math.abs(exponent);
  if (magnitude <= MAX_PRODUCT_EXPONENT) {
    const whole = Math.floor(magnitude);
    const fraction = magnitude - whole;
    if (fraction === 0 || (fraction === 0.5 && base > 0)) {
      let value = wholePower(base, whole);
      if (fraction !== 0) value *= Math.sqrt(base);
      return exponent < 0 ? 1 / value : value;
    }
  }
  if (base > 0) {
    if (base === 1) return magnitude === Number.POSITIVE_INFINITY ? Number.NaN : 1;
    return exp(exponent * log(base));
  }
  const isOdd = magnitude % 2 === 1;
  if (base === 0) {
    const value = exponent > 0 ? 0 : Number.POSITIVE_INFINITY;
    return isOdd && Object.is(base, -0) ? -value : value;
  }
  if (base === -1 && magnitude === Number.POSITIVE_INFINITY) return Number.NaN;
  const isFraction = magnitude !== Number.POSITIVE_INFINITY && magnitude % 1 !== 0;
  if (isFraction && base !== Number.NEGATIVE_INFINITY) return Number.NaN;
  const value = exp(exponent * log(-base));
  return isOdd ? -value : value;
}

/** Length of the vector (x, y). */
export function hypot(x: number, y: number): number {
  return Math.sqrt(x * x + y * y);
}

/** ln 2 as a sum whose first part has so few bits that its whole multiples are exact. */
const LN2_HIGH = 0.6931471803691238;
const LN2_LOW = 1.9082149292705877e-10;

const TWO_OVER_PI = 0.6366197723675814;
/** π / 2 as a sum of three, the first two short enough for exact multiples up to 2^20. */
const HALF_PI_HIGH = 1.5707963267341256;
const HALF_PI_MIDDLE = 6.077100506303966e-11;
const HALF_PI_LOW = 2.0222662487959506e-21;
/**
 * For larger angles, precision is limited by the number format itself, and a plain remainder is good
 * enough.
 */
const LARGE_ANGLE = 1e9;

const MAX_PRODUCT_EXPONENT = 64;

const ATAN_QUARTER = 0.24497866312686414;
const ATAN_HALF = 0.4636476090008061;
const ATAN_THREE_QUARTERS = 0.6435011087932844;

const BITS = new DataView(new ArrayBuffer(8));

/**
 * Remainder of `reduceAngle`, within [-π/4, π/4]. Kept in a record because some engines allocate for every
 * change of a fractional variable.
 */
const reduced = { angle: QUARTER_PI };

/**
 * Subtracts whole quarter turns from `x`. Returns their number (only its low two bits matter) and sets
 * `reduced.angle`.
 */
function reduceAngle(x: number): number {
  const angle = x > LARGE_ANGLE || x < -LARGE_ANGLE ? x % TWO_PI : x;
  const quarters = Math.floor(angle * TWO_OVER_PI + 0.5);
  reduced.angle = angle - quarters * HALF_PI_HIGH - quarters * HALF_PI_MIDDLE - quarters * HALF_PI_LOW;
  return quarters & 3;
}

function sinNearZero(x: number): number {
  const z = x * x;
  return (
    x -
    x *
      z *
      (1 / 6 -
        z *
          (1 / 120 -
            z *
              (1 / 5040 - z * (1 / 362880 - z * (1 / 39916800 - z * (1 / 6227020800 - z / 1307674368000))))))
  );
}

function cosNearZero(x: number): number {
  const z = x * x;
  return (
    1 -
    z *
      (1 / 2 -
        z *
          (1 / 24 -
            z *
              (1 / 720 -
                z *
                  (1 / 40320 -
                    z * (1 / 3628800 - z * (1 / 479001600 - z * (1 / 87178291200 - z / 20922789888000)))))))
  );
}

/** atan(y / x) for 0 ≤ y ≤ x, x > 0, computed relative to the nearest of five known angles. */
function atanOfQuotient(y: number, x: number): number {
  const quotient = y / x;
  if (quotient < 0.125) return atanNearZero(quotient);
  if (quotient < 0.375) return ATAN_QUARTER + atanNearZero((quotient - 0.25) / (1 + 0.25 * quotient));
  if (quotient < 0.625) return ATAN_HALF + atanNearZero((quotient - 0.5) / (1 + 0.5 * quotient));
  if (quotient < 0.875) return ATAN_THREE_QUARTERS + atanNearZero((quotient - 0.75) / (1 + 0.75 * quotient));
  return QUARTER_PI + atanNearZero((quotient - 1) / (1 + quotient));
}

function atanNearZero(x: number): number {
  const z = x * x;
  return (
    x -
    x *
      z *
      (1 / 3 - z * (1 / 5 - z * (1 / 7 - z * (1 / 9 - z * (1 / 11 - z * (1 / 13 - z * (1 / 15 - z / 17)))))))
  );
}

function wholePower(base: number, exponent: number): number {
  let value = 1;
  let square = base;
  let rest = exponent;
  for (;;) {
    if ((rest & 1) === 1) value *= square;
    rest >>= 1;
    if (rest === 0) return value;
    square *= square;
  }
}

function powerOfTwo(exponent: number): number {
  BITS.setInt32(0, (exponent + 1023) << 20);
  BITS.setInt32(4, 0);
  return BITS.getFloat64(0);
}
