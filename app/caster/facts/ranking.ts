/** The entry with the highest score; the first of equals. */
export function bestOf<Entry>(
  entries: readonly Entry[],
  scoreOf: (entry: Entry) => number,
): Entry | undefined {
  return entries.toSorted((a, b) => scoreOf(b) - scoreOf(a))[0];
}
