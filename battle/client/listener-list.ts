/**
 * A list of listeners in order of registration. Changes create a new array, so a loop over `all` is not
 * affected by listeners that add or remove others.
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
