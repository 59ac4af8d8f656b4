import type { NameplateEntry } from '#adventure/world-scene/overlay/plate-painter';

/** Pixels from a plate's origin up to the top of what it shows, and down to its end. */
const TOP = { bars: 5, name: 18, subtitle: 33, questMark: 54 };
const BOTTOM = 8;
const HALF_BAR = { player: 60, boss: 54, other: 36 };
const HALF_LETTER = { wide: 6, narrow: 3.5 };
const FIRST_WIDE_LETTER = 0x2e80;
/** Further from its bearer, a plate would seem to be another's. */
const MOST_LIFT = 64;

/** The player's plate is placed first, then whom he fights, then all others. */
export function rankOf({ kind, isTargeted }: NameplateEntry): 0 | 1 | 2 {
  if (kind === 'player') return 0;
  return kind === 'boss' || isTargeted ? 1 : 2;
}

/**
 * The room that the plates of a frame take: whoever comes later gives way upward, and in a crowd only those who matter
 * keep their names.
 */
export class PlateRooms {
  /** Left, right, top and bottom of each. */
  private readonly taken: number[] = [];
  /** Reused by every `find`. */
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

  /** How high what reaches `half` to both sides and `top` upward has to stand to cover no plate. */
  lift(x: number, y: number, half: number, top: number): number {
    const { taken } = this;
    let lifted = y;
    for (let at = 0; at < taken.length; at += 4) {
      const isBeside = x + half <= taken[at]! || x - half >= taken[at + 1]!;
      if (isBeside || lifted + BOTTOM <= taken[at + 2]! || lifted - top >= taken[at + 3]!) continue;
      lifted = taken[at + 2]! - BOTTOM;
      if (y - lifted > MOST_LIFT) return y - MOST_LIFT;
      // Higher up it may meet one that it had passed.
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
