import type { DiscourseMemory, LineTemplate } from '#app/caster/memory/discourse-memory';

/** Ways to say one thing, from these facts; the second list names those that may be missing. */
export function bank<Known extends string, Missing extends string = never>(
  ...templates: LineTemplate<Record<Known, string | number> & Partial<Record<Missing, string | number>>>[]
) {
  return templates;
}

type Banks = Record<string, readonly LineTemplate<never>[]>;

/** Draws from a table whose banks are named after their pools. */
export type Draw<Table extends Banks> = <Key extends keyof Table & string>(
  key: Key,
  facts: Parameters<Table[Key][number]>[0],
  seedOffset?: number,
) => string;

export function drawFrom<Table extends Banks>(
  table: Table,
  discourse: DiscourseMemory,
  seed: number,
): Draw<Table> {
  return (key, facts, seedOffset = 0) =>
    discourse.pickLine(key, table[key]!, facts as never, seed + seedOffset);
}
