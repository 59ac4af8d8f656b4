type Section = Record<string, unknown>;

/**
 * Joins the numbers that the match uses with those that only describe it. The type of the result has only the first: to
 * use a described number in code, move it to the rules.
 */
export function describedTable<Rules extends Section>(
  rules: Rules,
  description: Section,
): DeepReadonly<Rules> {
  const table: Section = { ...rules };
  for (const [key, value] of Object.entries(description)) {
    const ruled = table[key];
    table[key] = isSection(ruled) && isSection(value) ? describedTable(ruled, value) : value;
  }
  return table as DeepReadonly<Rules>;
}

function isSection(value: unknown): value is Section {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export type DeepReadonly<T> = {
  readonly [K in keyof T]: T[K] extends object ? DeepReadonly<T[K]> : T[K];
};
