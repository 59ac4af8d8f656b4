/**
 * Finds lists, sets and maps that never shrink, such as a queue that is never drained. Checks everything that
 * a match references, at any depth.
 */
export class GrowthWatch {
  /** The size of each collection at every check, by its path. */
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

  /** Collections that were larger at each of the last checks than ever before, and are now large. */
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

/**
 * Uses its own list of pending objects, because recursion could exceed the stack. All elements of a
 * collection share one path.
 */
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
