import type { NameplateEntry } from '#adventure/world-scene/overlay/plate-painter';

/** Distance in pixels from the origin of a nameplate to its upper and lower end, depending on its content. */
const TOP = { bars: 5, name: 18, subtitle: 33, questMark: 54 };
const BOTTOM = 8;
const HALF_BAR = { player: 60, boss: 54, other: 36 };
const HALF_LETTER = { wide: 6, narrow: 3.5 };
const FIRST_WIDE_LETTER = 0x2e80;
/** If a nameplate were moved further away, it would seem to belong to somebody else. */
const MOST_LIFT = 64;

/** The player's nameplate is placed first, then those of enemies in the fight, then all others. */
export function rankOf({ kind, isTargeted }: NameplateEntry): 0 | 1 | 2 {
  if (kind === 'player') return 0;
  return kind === 'boss' || isTargeted ? 1 : 2;
}

/**
 * Keeps nameplates from overlapping. Later ones are moved up, and in a crowd only important ones show their
 * names.
 */
export class PlateRooms {
  /** The left, right, top and bottom of each nameplate, one after the other. */
  private readonly taken: number[] = [];
  /** Reused by all calls of `find`. */
  private readonly found = { y: 0, hasName: true };

  clear(): void {
    this.taken.length = 0;
  }

  find(plate: NameplateEntry, x: number, y: number): Readonly<{ y: number; hasName: boolean }> {
    const { found } = this;
    const rank = rankOf(plate);
    let half = halfWidthOf(plate, true);
    let top = heightOf(plate);
    found.y = rank > 0 ? this.lift(x, y, half, top) : y;
    found.hasName = rank < 2 || !plate.maxHp || found.y === y;
    if (!found.hasName) {
      half = halfWidthOf(plate, false);
      top = TOP.bars;
      found.y = this.lift(x, y, half, top);
    }
    this.taken.push(x - half, x + half, found.y - top, found.y + BOTTOM);
    return found;
  }

  /**
   * Returns how far something must be moved up so that it covers no nameplate. It is `half` pixels wide to
   * each side and `top` pixels high.
   */
  lift(x: number, y: number, half: number, top: number): number {
    const { taken } = this;
    let lifted = y;
    for (let at = 0; at < taken.length; at += 4) {
      const isBeside = x + half <= taken[at]! || x - half >= taken[at + 1]!;
      if (isBeside || lifted + BOTTOM <= taken[at + 2]! || lifted - top >= taken[at + 3]!) continue;
      lifted = taken[at + 2]! - BOTTOM;
      if (y - lifted > MOST_LIFT) return y - MOST_LIFT;
      // At the new height, it may overlap others, so all are checked again.
      at = -4;
    }
    return lifted;
  }
}

function heightOf({ subtitle, questMark }: NameplateEntry): number {
  if (questMark) return TOP.questMark;
  return subtitle ? TOP.subtitle : TOP.name;
}

function halfWidthOf({ kind, name }: NameplateEntry, hasName: boolean): number {
  const bar = kind === 'player' || kind === 'boss' ? HALF_BAR[kind] : HALF_BAR.other;
  if (!hasName) return bar;
  let half = 0;
  for (let at = 0; at < name.length; at++)
    half += name.charCodeAt(at) >= FIRST_WIDE_LETTER ? HALF_LETTER.wide : HALF_LETTER.narrow;
  return Math.max(bar, half);
}
