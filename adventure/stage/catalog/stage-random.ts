import { fnv1a32 } from '#core/kernel/hashing';
import { Mulberry32Random } from '#core/kernel/random-streams';

/** Each call gives the next number in [0, 1). */
export type StageRandom = () => number;

export function createStageRandom(seed: number): StageRandom {
  const stream = new Mulberry32Random(seed >>> 0 || 1);
  return () => stream.next();
}

/** Returns a seed for a text, for example for the date of a daily stage. */
export function hashStageKey(text: string): number {
  return fnv1a32(text);
}

/** Draws different entries. Returns fewer if the list is too short. */
export function drawDistinct<Entry>(entries: readonly Entry[], count: number, random: StageRandom): Entry[] {
  const pool = [...entries];
  const drawn: Entry[] = [];
  while (drawn.length < count && pool.length > 0) {
    drawn.push(...pool.splice(Math.floor(random() * pool.length), 1));
  }
  return drawn;
}
