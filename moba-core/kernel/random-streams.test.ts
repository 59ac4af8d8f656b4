/*
 * Checks the hashes, both generators, the match streams and the critical rolls. Exact numbers pin
 * the algorithms, because a changed constant would alter what a seed produces. Other tests compare
 * generator states, parallel streams or hit counts instead.
 */
import { describe, expect, it } from 'vitest';
import { createPrdCritState, prdBaseChance, rollPrdChance } from '#core/kernel/critical-roll';
import { fnv1a32, mixSeed, splitMix32Next } from '#core/kernel/hashing';
import { createMatchRngStreams, Mulberry32Random, Xoshiro128Random } from '#core/kernel/random-streams';

describe('hashes', () => {
  it('match the published functions', () => {
    expect(fnv1a32('')).toBe(0x811c9dc5);
    expect(fnv1a32('foobar')).toBe(0xbf9cf968);
    // One step from state 0 leaves just the increment in `state`; the returned number is not
    // compared.
    const holder = { state: 0 };
    splitMix32Next(holder);
    expect(holder.state).toBe(0x9e3779b9);
  });

  it('take wide numbers modulo 2^32', () => {
    expect(mixSeed(2 ** 32 + 5, 7)).toBe(mixSeed(5, 7));
    expect(mixSeed(5, 7)).not.toBe(mixSeed(5, 8));
  });
});

describe('generators', () => {
  it('match the published sequences', () => {
    expect(new Mulberry32Random(1).next()).toBe(0.6270739405881613);
    const xoshiro = new Xoshiro128Random(0);
    xoshiro.setState([1, 2, 3, 4]);
    // The output depends on `s1` alone: 2 * 5 = 10, rotated by 7 bits is 1280, times 9 is 11520.
    // That step sets `s1` to 2 ^ (3 ^ 1) = 0, hence the 0, and the next step sets it to 1029.
    expect([xoshiro.nextU32(), xoshiro.nextU32(), xoshiro.nextU32()]).toEqual([11520, 0, 5927040]);
  });

  it('never get stuck at zero', () => {
    const xoshiro = new Xoshiro128Random(1);
    xoshiro.setState([0, 0, 0, 0]);
    expect(xoshiro.getState()).toEqual([305419896, 0, 0, 0]);
  });

  it.each([new Mulberry32Random(9), new Xoshiro128Random(9)])('draw nothing for certain answers', (rng) => {
    const before = rng.getState();
    expect([rng.chance(0), rng.chance(1), rng.int(5, 5)]).toEqual([false, true, 5]);
    // A needless draw would still give the right answers but shift later numbers, so the state
    // itself is compared.
    expect(rng.getState()).toEqual(before);
    const seen = new Set(Array.from({ length: 100 }, () => rng.int(0, 3)));
    expect([...seen].sort()).toEqual([0, 1, 2]);
  });

  it('give each user of a match its own stream, and the same seed the same streams', () => {
    const one = createMatchRngStreams(42);
    // `seed >>> 0` drops the 2^32, which leaves 42 for both.
    const same = createMatchRngStreams(42 + 2 ** 32);
    // Advances one match's `ai` only; with shared state the `jungle` numbers would differ.
    one.ai.next();
    expect(one.jungle.nextU32()).toBe(same.jungle.nextU32());
    expect(one.crit.nextU32()).not.toBe(same.misc.nextU32());
  });
});

describe('critical rolls', () => {
  it('interpolate the table of base chances', () => {
    expect(prdBaseChance(0.125)).toBeCloseTo((0.01475 + 0.03222) / 2, 12);
    expect([prdBaseChance(-1), prdBaseChance(0), prdBaseChance(1), prdBaseChance(2)]).toEqual([0, 0, 1, 1]);
  });

  it.each([
    [0.25, 11],
    [0.5, 3],
  ])('hit a chance of %f on average, with at most %i misses in a row', (chance, longest) => {
    const state = createPrdCritState(1, 2);
    let hits = 0;
    let longestStreak = 0;
    for (let i = 0; i < 20000; i++) {
      if (rollPrdChance(state, chance)) hits++;
      longestStreak = Math.max(longestStreak, state.missStreak);
    }
    // Two digits allow an error below 0.005, which is 100 hits in 20000 rolls.
    expect(hits / 20000).toBeCloseTo(chance, 2);
    expect(longestStreak).toBeLessThanOrEqual(longest);
  });

  it('keep the streak when nothing can hit and end it when everything does', () => {
    const state = createPrdCritState(1, 2);
    // Starts above zero so that keeping and resetting the streak can be told apart.
    state.missStreak = 4;
    expect([rollPrdChance(state, 0), state.missStreak]).toEqual([false, 4]);
    expect([rollPrdChance(state, 1), state.missStreak]).toEqual([true, 0]);
  });
});
