import { Mulberry32Random } from '#core/kernel/random-streams';

/**
 * Each call returns the next number in [0, 1). With a fixed seed, scenery is arranged in the same way in
 * every match.
 */
export function createSeededUnitRandom(seed: number): () => number {
  const random = new Mulberry32Random(seed);
  return () => random.next();
}
