/*
 * Computes where the thirty slots of the wheel lie, ten for each colour, six on the outer ring and
 * four on the inner one. The result is built once, when the module loads.
 */
import type { InscriptionColor } from '#core/model/inscriptions';

// The wheel is drawn in a square of 400 units. Angles are in degrees, 0 to the right and growing clockwise.

export const WHEEL_CENTER = 200;
export const OUTER_RING = 152;
export const INNER_RING = 104;

export interface WheelSlotPosition {
  color: InscriptionColor;
  index: number;
  ring: 'outer' | 'inner';
  angle: number;
  xSvg: number;
  ySvg: number;
  xPct: number;
  yPct: number;
}

type Span = readonly [start: number, end: number];

export const INSCRIPTION_SLOT_LAYOUT: readonly WheelSlotPosition[] = [
  ...buildColorSlotRing('red', [160, 260], [172.5, 247.5]),
  ...buildColorSlotRing('blue', [-80, 20], [-67.5, 7.5]),
  ...buildColorSlotRing('green', [40, 140], [52.5, 127.5]),
];

/**
 * Each arc reaches 6 degrees beyond the outer slots of its colour, as 160 - 6 = 154. The borders
 * below lie in the middle of the 8 degree gaps: 30 is between 26 and 34.
 */
export const COLOR_ARCS: Readonly<Record<InscriptionColor, Span>> = {
  red: [154, 266],
  blue: [-86, 26],
  green: [34, 146],
};
export const SECTOR_BORDERS = [-90, 30, 150];

/**
 * Adding the sine gives clockwise angles because y grows downwards in SVG: 90 degrees on the outer
 * ring is [200, 352], at the bottom.
 */
export function wheelPoint(degrees: number, radius: number): [x: number, y: number] {
  const angle = (degrees * Math.PI) / 180;
  return [WHEEL_CENTER + radius * Math.cos(angle), WHEEL_CENTER + radius * Math.sin(angle)];
}

function buildColorSlotRing(color: InscriptionColor, outer: Span, inner: Span): WheelSlotPosition[] {
  // Both ends are included, so red's outer slots are 20 degrees apart and its inner ones 25. The
  // count must be at least 2, or the division is by zero.
  const spread = ([start, end]: Span, count: number) =>
    Array.from({ length: count }, (_, k) => start + (k * (end - start)) / (count - 1));
  const places = [
    ...spread(outer, 6).map((angle) => ({ angle, ring: 'outer' as const, radius: OUTER_RING })),
    ...spread(inner, 4).map((angle) => ({ angle, ring: 'inner' as const, radius: INNER_RING })),
  ];
  return places.map(({ angle, ring, radius }, index) => {
    const [xSvg, ySvg] = wheelPoint(angle, radius);
    // Indices 0 to 5 are the outer slots and 6 to 9 the inner ones. Dividing by 4 turns the 400
    // units into percent.
    return { color, index, ring, angle, xSvg, ySvg, xPct: xSvg / 4, yPct: ySvg / 4 };
  });
}
