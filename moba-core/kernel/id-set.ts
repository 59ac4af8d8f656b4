/**
 * A set of small non-negative integers, such as unit ids, stored as bits. Lookups are one array access, and
 * nothing is allocated once it has held the largest id. Iterates in ascending order.
 */
export class IdSet implements ReadonlySet<number> {
  size = 0;
  private words = new Int32Array(4);

  has(id: number): boolean {
    const word = id >>> 5;
    return word < this.words.length && (this.words[word]! & (1 << id)) !== 0;
  }

  add(id: number): void {
    if (this.has(id)) return;
    const word = id >>> 5;
    if (word >= this.words.length) this.makeRoom(2 * word);
    this.words[word]! |= 1 << id;
    this.size++;
  }

  delete(id: number): void {
    if (!this.has(id)) return;
    this.words[id >>> 5]! ^= 1 << id;
    this.size--;
  }

  clear(): void {
    this.words.fill(0);
    this.size = 0;
  }

  *keys(): SetIterator<number> {
    for (let word = 0; word < this.words.length; word++) {
      for (let bits = this.words[word]!; bits !== 0; bits &= bits - 1) {
        yield 32 * word + 31 - Math.clz32(bits & -bits);
      }
    }
  }

  values(): SetIterator<number> {
    return this.keys();
  }

  *entries(): SetIterator<[number, number]> {
    for (const id of this) yield [id, id];
  }

  [Symbol.iterator](): SetIterator<number> {
    return this.keys();
  }

  forEach(visit: (id: number, sameId: number, set: ReadonlySet<number>) => void): void {
    for (const id of this) visit(id, id, this);
  }

  private makeRoom(length: number): void {
    const words = new Int32Array(length);
    words.set(this.words);
    this.words = words;
  }
}
