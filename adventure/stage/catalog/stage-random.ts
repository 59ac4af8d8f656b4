import { fnv1a32 } from '#core/kernel/hashing';
import { Mulberry32Random } from '#core/kernel/random-streams';

/** Each call gives the next number in [0, 1). */
export type StageRandom = () => number;

export function createStageRandom(seed: number): StageRandom {
  const stream = new Mulberry32Random(seed >>> 0 || 1);
  return () => stream.next();
}

/** Makes a seed of a text, such as the date of a daily stage. */
export function hashStageKey(text: string): number {
  return fnv1a32(text);
}

/** No entry comes twice; fewer come when the list runs out. */
export function drawDistinct<Entry>(entries: readonly Entry[], count: number, random: StageRandom): Entry[] {
  const pool = [...entries];
  const drawn: Entry[] = [];
  while (drawn.length < count && pool.length > 0) {
    drawn.push(...pool.splice(Math.floor(random() * pool.length), 1));
  }
  return drawn;
}
