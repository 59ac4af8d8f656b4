import type { SplitMix32State } from '#core/kernel/hashing';
import { mixSeed, splitMix32Next } from '#core/kernel/hashing';

/**
 * The random streams of a match. Each subsystem has its own, so that an extra decision of a bot does not
 * change the next jungle spawn. `crit` and `misc` are saved but unused: critical strikes use each unit's
 * own generator.
 */
export interface MatchRngStreams {
  /**
   * The match seed as an unsigned 32-bit number; units' critical strikes and some decisions of bots derive
   * from it.
   */
  seed: number;
  crit: Xoshiro128Random;
  jungle: Xoshiro128Random;
  ai: Xoshiro128Random;
  misc: Xoshiro128Random;
}

export function createMatchRngStreams(seed: number): MatchRngStreams {
  const seed32 = seed >>> 0;
  return {
    seed: seed32,
    crit: new Xoshiro128Random(mixSeed(seed32, 0x11111111)),
    jungle: new Xoshiro128Random(mixSeed(seed32, 0x22222222)),
    ai: new Xoshiro128Random(mixSeed(seed32, 0x33333333)),
    misc: new Xoshiro128Random(mixSeed(seed32, 0x44444444)),
  };
}

export abstract class SeededRandom {
  /** The next unsigned 32-bit number. */
  abstract nextU32(): number;

  /** A fraction in [0, 1). */
  next(): number {
    return this.nextU32() / 4294967296;
  }

  /** A number in [lo, hi). */
  range(lo: number, hi: number): number {
    return lo + this.next() * (hi - lo);
  }

  /**
   * An integer from `lo` up to but excluding `hi`. Returns `lo` without using a random number when the
   * range is empty.
   */
  int(lo: number, hi: number): number {
    return hi <= lo ? lo : lo + Math.floor(this.next() * (hi - lo));
  }

  /** True with probability `p`; 0 and 1 use no random number. */
  chance(p: number): boolean {
    if (p <= 0) return false;
    if (p >= 1) return true;
    return this.next() < p;
  }
}

/** A copy in random order. */
export function shuffled<Item>(items: readonly Item[], random: SeededRandom): Item[] {
  const copy = [...items];
  for (let last = copy.length - 1; last > 0; last--) {
    const other = Math.floor(random.next() * (last + 1));
    [copy[last], copy[other]] = [copy[other]!, copy[last]!];
  }
  return copy;
}

/** The small generator (mulberry32) for single units. */
export class Mulberry32Random extends SeededRandom {
  private state: number;

  constructor(seed: number) {
    super();
    this.state = seed >>> 0;
  }

  getState(): number {
    return this.state;
  }

  setState(value: number): void {
    this.state = value >>> 0;
  }

  nextU32(): number {
    this.state = (this.state + 0x6d2b79f5) >>> 0;
    let z = Math.imul(this.state ^ (this.state >>> 15), this.state | 1);
    z = (z + Math.imul(z ^ (z >>> 7), z | 61)) ^ z;
    return (z ^ (z >>> 14)) >>> 0;
  }
}

export type Xoshiro128State = [s0: number, s1: number, s2: number, s3: number];

/** The generator (xoshiro128**) of the match streams. */
export class Xoshiro128Random extends SeededRandom {
  private s0 = 0;
  private s1 = 0;
  private s2 = 0;
  private s3 = 0;

  constructor(seed: number) {
    super();
    const holder: SplitMix32State = { state: seed >>> 0 };
    this.setState([
      splitMix32Next(holder),
      splitMix32Next(holder),
      splitMix32Next(holder),
      splitMix32Next(holder),
    ]);
  }

  getState(): Xoshiro128State {
    return [this.s0, this.s1, this.s2, this.s3];
  }

  setState(words: Readonly<Xoshiro128State>): void {
    this.s0 = words[0] >>> 0;
    this.s1 = words[1] >>> 0;
    this.s2 = words[2] >>> 0;
    this.s3 = words[3] >>> 0;
    // With an all-zero state the generator would return zero forever.
    if ((this.s0 | this.s1 | this.s2 | this.s3) === 0) this.s0 = 0x12345678;
  }

  nextU32(): number {
    const s1 = this.s1;
    const result = Math.imul(rotateLeft(Math.imul(s1, 5), 7), 9) >>> 0;
    this.s2 ^= this.s0;
    this.s3 ^= s1;
    this.s1 = (s1 ^ this.s2) >>> 0;
    this.s0 = (this.s0 ^ this.s3) >>> 0;
    this.s2 = (this.s2 ^ (s1 << 9)) >>> 0;
    this.s3 = rotateLeft(this.s3, 11) >>> 0;
    return result;
  }
}

function rotateLeft(word: number, bits: number): number {
  return (word << bits) | (word >>> (32 - bits));
}
