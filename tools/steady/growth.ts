/**
 * Finds lists, sets and maps that only ever grow: a queue that nobody drains, a memory that forgets nothing. Looks at
 * everything that a match holds, however deep.
 */
export class GrowthWatch {
  /** Sizes by place, one for each look. */
  private readonly sizes = new Map<string, number[]>();
  private looks = 0;

  constructor(private readonly root: object) {}

  look(): void {
    const largest = new Map<string, number>();
    measure(this.root, largest);
    for (const [place, size] of largest) {
      const history = this.sizes.get(place) ?? new Array(this.looks).fill(0);
      history.push(size);
      this.sizes.set(place, history);
    }
    this.looks++;
  }

  /** What was larger at each of the last looks than ever before, and is large by now. */
  findGrowing(): string[] {
    const growing: string[] = [];
    if (this.looks < LEAST_LOOKS) return growing;
    for (const [place, sizes] of this.sizes) {
      const size = sizes.at(-1)!;
      const recent = sizes.slice(-LEAST_LOOKS);
      const onlyGrows = recent.every((value, index) => index === 0 || value > recent[index - 1]!);
      if (sizes.length === this.looks && onlyGrows && size > LARGE)
        growing.push(`${place} (${recent.join(', ')})`);
    }
    return growing;
  }
}

const LEAST_LOOKS = 5;
const LARGE = 300;

/** Walks by hand: a recursion could run out of stack. Members of collections count as one place. */
function measure(root: object, largest: Map<string, number>): void {
  const seen = new Set<object>([root]);
  const open: [object, string][] = [[root, '']];
  for (let next = open.pop(); next; next = open.pop()) {
    const [record, place] = next;
    const isCollection = Array.isArray(record) || record instanceof Map || record instanceof Set;
    if (isCollection) {
      const size = Array.isArray(record) ? record.length : record.size;
      largest.set(place, Math.max(size, largest.get(place) ?? 0));
    }
    const members: Iterable<[unknown, unknown]> =
      record instanceof Map || record instanceof Set ? record.entries() : Object.entries(record);
    for (const [key, value] of members) {
      if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value) || seen.has(value))
        continue;
      seen.add(value);
      open.push([value, isCollection ? `${place}[]` : `${place}.${String(key)}`]);
    }
  }
}
