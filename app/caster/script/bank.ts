import type { DiscourseMemory, LineTemplate } from '#app/caster/memory/discourse-memory';

/**
 * A list of wordings for the same thing, made from the given facts. Facts named by the second type may be
 * missing.
 */
export function bank<Known extends string, Missing extends string = never>(
  ...templates: LineTemplate<Record<Known, string | number> & Partial<Record<Missing, string | number>>>[]
) {
  return templates;
}

type Banks = Record<string, readonly LineTemplate<never>[]>;

/** Draws a line from the table entry with the given key. */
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
