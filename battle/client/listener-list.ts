/**
 * Listeners in the order in which they registered. A change makes a new list: whoever runs through `all`
 * while a listener adds or removes others still reaches exactly those it began with.
 */
export class ListenerList<Listener> {
  all: readonly Listener[] = [];

  /** Returns what removes this registration, and no other one of the same listener. */
  add(listener: Listener): () => void {
    this.all = [...this.all, listener];
    let isRegistered = true;
    return () => {
      const index = isRegistered ? this.all.indexOf(listener) : -1;
      isRegistered = false;
      if (index >= 0) this.all = this.all.toSpliced(index, 1);
    };
  }
}
