import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const TIDY_EVERY_FRAMES = 120;

/**
 * Data remembered about each unit between frames. It is reset for units that were dead or out of sight,
 * because their changes in the meantime must not be reported.
 */
export class UnitTracks<Track> {
  private readonly entries = new Map<number, { track: Track; frame: number }>();
  private frame = 0;

  constructor(private readonly start: (unit: InterpolatedUnit) => Track) {}

  beginFrame(): void {
    if (++this.frame % TIDY_EVERY_FRAMES !== 0) return;
    for (const [id, { frame }] of this.entries) if (frame < this.frame - 1) this.entries.delete(id);
  }

  /** Undefined unless the unit is alive and visible, and was so in the last frame. */
  follow(unit: InterpolatedUnit): Track | undefined {
    if (!unit.alive || !unit.visible) return undefined;
    const entry = this.entries.get(unit.id);
    if (entry?.frame === this.frame - 1) {
      entry.frame = this.frame;
      return entry.track;
    }
    this.entries.set(unit.id, { track: this.start(unit), frame: this.frame });
    return undefined;
  }

  get(unitId: number): Track | undefined {
    return this.entries.get(unitId)?.track;
  }

  clear(): void {
    this.entries.clear();
  }
}
