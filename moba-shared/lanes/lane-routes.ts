/*
 * Supplies the curves that the lane picker draws from a base to a lane, along with their end
 * points. The numbers are read back out of the SVG path text, so the text is the single source for
 * the route, its ends and the two silk lines beside it.
 */
import type { SeatRole } from '#core/model/systems';

/** Size in pixels of the picture used by the lane picker. */
export const LANE_PICKER_SIZE = { width: 1376, height: 768 } as const;

/** A point of that picture, in pixels and percent. */
interface PickerPoint {
  x: number;
  y: number;
  xPct: number;
  yPct: number;
}

interface LanePath {
  origin: PickerPoint;
  anchor: PickerPoint;
  pathD: string;
  /** Two thin additional lines with the same start and end. */
  silkUpperD: string;
  silkLowerD: string;
}

/** Each route leads from the team's base to the marker of the lane. */
const ROUTES: Readonly<Record<'blue' | 'red', Record<SeatRole, string>>> = {
  blue: {
    top: 'M 314 553 C 254 456, 258 346, 284 264 S 304 216, 316 198',
    jungle: 'M 314 553 C 344 494, 382 446, 412 406 S 436 376, 449 361',
    mid: 'M 314 553 C 425 496, 520 442, 608 386 S 675 346, 713 324',
    bot: 'M 314 553 C 392 614, 512 628, 718 628 S 1034 626, 1142 582',
    support: 'M 314 553 C 422 604, 570 606, 726 608 S 882 612, 970 616',
  },
  red: {
    top: 'M 1025 137 C 876 112, 690 112, 530 126 S 366 158, 316 198',
    jungle: 'M 1025 137 C 1002 192, 978 232, 943 275',
    mid: 'M 1025 137 C 930 200, 840 252, 713 324',
    bot: 'M 1025 137 C 1132 238, 1192 365, 1202 465 S 1186 554, 1142 582',
    support: 'M 1025 137 C 1122 264, 1148 402, 1094 510 S 1030 594, 970 616',
  },
};

const SILK_SHIFT = 11;
/**
 * Matches whole numbers separated by one space. A route written with decimals or with a comma
 * inside a pair would be misread.
 */
const POINT = /(\d+) (\d+)/g;

export function getLanePath(lane: SeatRole, team: string = 'blue'): LanePath {
  // Any team other than "red" gets the blue routes.
  const pathD = ROUTES[team === 'red' ? 'red' : 'blue'][lane];
  const points = [...pathD.matchAll(POINT)].map(([, x, y]) => pickerPoint(Number(x), Number(y)));
  const origin = points[0]!;
  const anchor = points.at(-1)!;
  const length = Math.hypot(anchor.x - origin.x, anchor.y - origin.y);
  const silk = (shift: number): string => {
    // The shift is perpendicular to the straight line from start to end. For blue mid, that line
    // runs 399 right and 229 up with a length of about 460, so a shift of 11 gives dx -5 and dy
    // -10.
    const dx = Math.round(((anchor.y - origin.y) / length) * shift);
    const dy = Math.round(((origin.x - anchor.x) / length) * shift);
    let index = 0;
    return pathD.replace(POINT, (asWritten) => {
      // The replacement visits the pairs in the order in which they were collected, so the counter
      // stays in step with the points.
      const point = points[index++]!;
      // Only the two end points stay, so that all three lines meet there.
      return point === origin || point === anchor ? asWritten : `${point.x + dx} ${point.y + dy}`;
    });
  };
  return { origin, anchor, pathD, silkUpperD: silk(SILK_SHIFT), silkLowerD: silk(-SILK_SHIFT) };
}

function pickerPoint(x: number, y: number): PickerPoint {
  // Rounds to two decimals: 316 of 1376 gives 22.97.
  const percent = (part: number, whole: number) => Math.round((part / whole) * 10_000) / 100;
  return { x, y, xPct: percent(x, LANE_PICKER_SIZE.width), yPct: percent(y, LANE_PICKER_SIZE.height) };
}
