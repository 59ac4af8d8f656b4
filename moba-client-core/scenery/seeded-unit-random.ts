import { Mulberry32Random } from '#core/kernel/random-streams';

/** Each call gives the next number in [0, 1). Scenery that draws from a fixed seed lies the same way in every match. */
export function createSeededUnitRandom(seed: number): () => number {
  const random = new Mulberry32Random(seed);
  return () => random.next();
}
