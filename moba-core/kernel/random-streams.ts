import type { SplitMix32State } from '#core/kernel/hashing';
import { mixSeed, splitMix32Next } from '#core/kernel/hashing';

/**
 * The random streams of a match, one for each user, so that a bot's extra decision never shifts the
 * next jungle spawn. `crit` and `misc` are kept and saved, but nothing draws from them: critical
 * strikes roll each unit's own generator.
 */
export interface MatchRngStreams {
  /** The match seed as a 32-bit word; units' crit rolls and some choices of bots derive from it. */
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
  /** The next 32-bit word. */
  abstract nextU32(): number;

  /** A fraction in [0, 1). */
  next(): number {
    return this.nextU32() / 4294967296;
  }

  /** A number in [lo, hi). */
  range(lo: number, hi: number): number {
    return lo + this.next() * (hi - lo);
  }

  /** A whole number from `lo` up to but excluding `hi`; `lo` without a draw when nothing lies between. */
  int(lo: number, hi: number): number {
    return hi <= lo ? lo : lo + Math.floor(this.next() * (hi - lo));
  }

  /** True with probability `p`; certain answers take no draw. */
  chance(p: number): boolean {
    if (p <= 0) return false;
    if (p >= 1) return true;
    return this.next() < p;
  }

  /** A copy in random order. */
  shuffled<Item>(items: readonly Item[]): Item[] {
    const copy = [...items];
    for (let last = copy.length - 1; last > 0; last--) {
      const other = Math.floor(this.next() * (last + 1));
      [copy[last], copy[other]] = [copy[other]!, copy[last]!];
    }
    return copy;
  }
}

/** The small generator (mulberry32) that every unit owns. */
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
    // Four zero words would repeat zero for ever.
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
