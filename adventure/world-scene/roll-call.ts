export interface RollCallRules<Entry, Shown> {
  create(entry: Entry): Shown;
  /** Also called directly after the object has been created. */
  update(shown: Shown, entry: Entry): void;
  remove(shown: Shown): void;
  /** If this returns false, the entry has changed too much and its object is created again. */
  fits?(shown: Shown, entry: Entry): boolean;
}

/**
 * Manages an object for each id in a list that is passed completely in every frame: creates it for new ids,
 * removes it for missing ones.
 */
export class RollCall<Entry extends { id: string }, Shown> {
  private readonly present = new Map<string, { shown: Shown; call: number }>();
  private call = 0;

  constructor(private readonly rules: RollCallRules<Entry, Shown>) {}

  get(id: string | undefined): Shown | undefined {
    return id === undefined ? undefined : this.present.get(id)?.shown;
  }

  sync(entries: readonly Entry[]): void {
    const { present, rules } = this;
    this.call += 1;
    for (const entry of entries) {
      let kept = present.get(entry.id);
      if (!kept || rules.fits?.(kept.shown, entry) === false) {
        if (kept) rules.remove(kept.shown);
        kept = { shown: rules.create(entry), call: 0 };
        present.set(entry.id, kept);
      }
      kept.call = this.call;
      rules.update(kept.shown, entry);
    }
    if (present.size > entries.length) present.forEach(this.removeIfAbsent);
  }

  dispose(): void {
    this.sync([]);
  }

  private readonly removeIfAbsent = (kept: { shown: Shown; call: number }, id: string): void => {
    if (kept.call === this.call) return;
    this.rules.remove(kept.shown);
    this.present.delete(id);
  };
}
