/** A waiting line in which addresses alternate, so that many requests from one do not delay the others. */
export class FairLine<Waiting> {
  private readonly lines = new Map<string, Waiting[]>();

  lengthFor(address: string): number {
    return this.lines.get(address)?.length ?? 0;
  }

  add(address: string, waiting: Waiting): void {
    const line = this.lines.get(address);
    if (line) line.push(waiting);
    else this.lines.set(address, [waiting]);
  }

  /** Further ones from the same address are placed behind all others. */
  next(): Waiting | undefined {
    const [first] = this.lines;
    if (!first) return undefined;
    const [address, line] = first;
    const waiting = line.shift();
    this.lines.delete(address);
    if (line.length > 0) this.lines.set(address, line);
    return waiting;
  }

  clear(): void {
    this.lines.clear();
  }
}
