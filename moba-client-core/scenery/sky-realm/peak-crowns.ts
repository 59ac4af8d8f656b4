/*
 * Describes the crowns as rows of data: role list, primitive shape, sizes and position.
 * `PEAK_CROWNS` chooses the function for a style, and the caller has the rows written into its
 * lists. Origins lie at the middle of the peak, with y pointing up. Radii and spans may grow with
 * R but heights are fixed, so a wider peak gets a broader building and not a taller one.
 */
import type { Vector3Tuple } from 'three';
import type { PieceRow } from '#client/scenery/sky-realm/shapes/piece-table';

/** What stands on top of the small floating peaks. Sizes that contain R grow with the peak's radius. */

export type CrownRole =
  'stone' | 'wall' | 'pillar' | 'roof' | 'gold' | 'window' | 'spirit' | 'trunk' | 'foliage';
export type CrownStyle = 'pagoda' | 'pavilion' | 'bridge' | 'swordpeak';
type Row = PieceRow<CrownRole>;

export const PEAK_CROWNS: Readonly<Record<CrownStyle, (R: number) => Row[]>> = {
  pagoda: pagodaRows,
  pavilion: pavilionRows,
  bridge: bridgeRows,
  swordpeak: swordRows,
};

function pagodaRows(R: number): Row[] {
  const tiers: Row[] = [];
  // Floor of the current tier. Tiers shrink by the factors 1, 0.835, 0.67 and 0.505 and each takes
  // 4.37 times its factor, so the top pieces start from about 15.75.
  let y = 2.6;
  for (let tier = 0; tier < 4; tier += 1) {
    const s = 1 - 0.165 * tier;
    const height = 3.25 * s;
    const radius = 0.26 * R * s;
    const eaves = { list: 'roof', shape: 'eavesRoof' } as const;
    // Four windows on an eight-sided wall: starting at π/8, half the angle of a side, puts them in
    // the middle of every second side.
    tiers.push(
      upright('wall', [0.94 * radius, radius, height, 8], y + height / 2),
      ring(8, 1.02 * radius, upright('pillar', [0.18 * s, 0.21 * s, height, 8], y + height / 2)),
      {
        list: 'window',
        shape: 'box',
        sizes: [0.75 * s, 1.35 * s, 0.18],
        at: [0, y + 0.52 * height, 0],
        repeat: { times: 4, ring: 0.97 * radius, from: Math.PI / 8, isFacingOut: true },
      },
      upright('stone', [1.3 * radius, 1.24 * radius, 0.36 * s, 16], y + 0.18 * s),
      upright('gold', [1.18 * radius, 1.04 * radius, 0.42 * s, 16], y + height - 0.18 * s),
      { ...eaves, sizes: [2.02 * radius, 2.15 * s, 8, 0.72 * s], at: [0, y + height - 0.08, 0] },
    );
    y += height + 1.12 * s;
  }
  return [
    upright('stone', [0.5 * R, 0.56 * R, 1.35, 16], 0.95),
    upright('stone', [0.42 * R, 0.46 * R, 1.05, 16], 2.05),
    upright('gold', [0.44 * R, 0.44 * R, 0.18, 16], 2.55),
    ring(8, 0.47 * R, upright('stone', [0.14, 0.18, 1.05, 8], 2)),
    ...tiers,
    upright('gold', [0.85, 1.15, 0.65, 12], y + 0.3),
    { list: 'gold', shape: 'cone', sizes: [0.42, 3.8, 12], at: [0, y + 2.4, 0] },
    pearl(0.68, [0, y + 4.65, 0]),
  ];
}

function pavilionRows(R: number): Row[] {
  // Neighbouring pieces overlap a little so that no gap shows: the first step reaches 1.575 while
  // the second begins at 1.5. The eight columns stand at 0.32 R, outside the walled core of about
  // 0.21 R, which leaves an open gallery between them.
  return [
    upright('stone', [0.52 * R, 0.58 * R, 1.25, 16], 0.95),
    upright('stone', [0.44 * R, 0.47 * R, 0.9, 16], 1.95),
    upright('gold', [0.46 * R, 0.46 * R, 0.18, 16], 2.38),
    ring(8, 0.32 * R, upright('stone', [0.4, 0.48, 0.45, 10], 2.55)),
    ring(8, 0.32 * R, upright('pillar', [0.26, 0.3, 4.9, 10], 5.15)),
    ring(8, 0.32 * R, upright('gold', [0.44, 0.3, 0.42, 10], 7.65)),
    ring(8, 0.44 * R, upright('stone', [0.14, 0.17, 1.05, 8], 2.88)),
    upright('wall', [0.21 * R, 0.22 * R, 4.4, 8], 4.85),
    upright('window', [0.16 * R, 0.16 * R, 2.6, 8], 5.05),
    { list: 'roof', shape: 'eavesRoof', sizes: [0.58 * R, 3.25, 8, 0.92], at: [0, 7.55, 0] },
    upright('pillar', [0.22 * R, 0.24 * R, 1.55, 8], 10.2),
    { list: 'roof', shape: 'eavesRoof', sizes: [0.36 * R, 2.45, 8, 0.62], at: [0, 10.85, 0] },
    { list: 'gold', shape: 'cone', sizes: [0.38, 2.4, 10], at: [0, 14.3, 0] },
    pearl(0.68, [0, 15.8, 0]),
  ];
}

/** Position of the second rock of a peak with a bridge. */
export function farRockOf(R: number): Vector3Tuple {
  // The height of 2.4 and the offset of 3.5 are also the total rise and sideways drift in
  // `deckAt`. The deck thus ends 1.6 above the far rock's origin, as it begins 1.6 above the near
  // one's.
  return [bridgeSpan(R), 2.4, 3.5];
}

const PLANKS = 14;
/**
 * Indices of planks, so they must stay below `PLANKS`.
 */
const LANTERN_PLANKS = [1, 4, 7, 10, 13];

function bridgeRows(R: number): Row[] {
  const span = bridgeSpan(R);
  const deckAt = (plank: number): Vector3Tuple => {
    // Middle of the plank as a fraction of the way across.
    const n = (plank + 0.5) / PLANKS;
    // A steady climb of 2.4 plus an arch of 3.4. Halfway over, the deck is at 1.6 + 1.2 + 3.4 =
    // 6.2.
    return [n * span, 1.6 + 2.4 * n + 3.4 * Math.sin(Math.PI * n), 3.5 * n];
  };
  // The extra 0.42 makes sloping neighbours overlap. For R = 14 each plank is 2.17 long, at a
  // spacing of 1.75.
  const length = span / PLANKS + 0.42;
  const bridge = Array.from({ length: PLANKS }, (_, plank): Row[] => {
    const [x, y, z] = deckAt(plank);
    // The derivative of the height in `deckAt`, divided by the span, so any change to the arch has
    // to be made here as well. For R = 14 the first plank rises by about 0.53 per metre, which is
    // a tilt of 28 degrees.
    const slope = (2.4 + 3.4 * Math.PI * Math.cos((Math.PI * (plank + 0.5)) / PLANKS)) / span;
    const turn = { z: Math.atan(slope) };
    // Railings run 1.32 to either side, just inside the deck's half width of 1.45.
    const sides = [-1.32, 1.32].map((side) => z + side);
    return [
      { list: 'stone', shape: 'box', sizes: [length, 0.55, 2.9], at: [x, y, z], turn },
      ...sides.flatMap((at): Row[] => [
        { list: 'stone', shape: 'box', sizes: [length, 0.22, 0.16], at: [x, y + 0.92, at], turn },
        ...(LANTERN_PLANKS.includes(plank) ? lanternPost(x, y, at) : []),
      ]),
    ];
  });
  return [
    ...bridge.flat(),
    upright('stone', [0.42 * R, 0.48 * R, 1.2, 12], 1),
    upright('wall', [0.26 * R, 0.28 * R, 4.1, 8], 3.5),
    ring(6, 0.3 * R, upright('pillar', [0.2, 0.24, 4.2, 8], 3.5)),
    { list: 'roof', shape: 'eavesRoof', sizes: [0.48 * R, 2.85, 8, 0.72], at: [0, 5.55, 0] },
    { list: 'gold', shape: 'cone', sizes: [0.32, 1.9, 8], at: [0, 9.2, 0] },
  ];
}

function bridgeSpan(R: number): number {
  // Used for the planks and for the far rock, which keeps the two together. `floating-peak.ts`
  // gives that rock a radius of 0.62 R, so the nominal rims are about 0.13 R apart.
  return 1.75 * R;
}

function lanternPost(x: number, y: number, z: number): Row[] {
  // Takes no `turn`, so posts stay vertical on sloping planks.
  return [
    { list: 'gold', shape: 'cylinder', sizes: [0.13, 0.16, 1.45, 8], at: [x, y + 0.85, z] },
    pearl(0.28, [x, y + 1.75, z]),
  ];
}

/** A large sword that is stuck in the rock, point down. */
function swordRows(R: number): Row[] {
  // The half turn around x points the blade's tip down, and the z scale of 0.3 flattens it. At
  // 12.6 long around 8.2 it spans 1.9 to 14.5; the pedestal reaches above 2.2, so the tip is
  // buried in it.
  return [
    upright('stone', [0.46 * R, 0.54 * R, 1.25, 16], 0.9),
    upright('stone', [0.34 * R, 0.38 * R, 0.75, 16], 1.85),
    upright('gold', [0.36 * R, 0.36 * R, 0.16, 16], 2.24),
    {
      list: 'spirit',
      shape: 'cone',
      sizes: [0.88, 12.6, 4],
      scale: [1, 1, 0.3],
      turn: { x: Math.PI },
      at: [0, 8.2, 0],
    },
    upright('gold', [0.16, 0.08, 11.8, 6], 8.5),
    upright('gold', [0.62, 0.78, 0.95, 8], 14.5),
    {
      list: 'gold',
      shape: 'cone',
      sizes: [0.55, 2.8, 6],
      turn: { z: -1.25 },
      at: [1.55, 14.7, 0],
      repeat: { isMirrored: true },
    },
    upright('pillar', [0.24, 0.28, 3.2, 10], 16.4),
    pearl(0.58, [0, 18.2, 0]),
  ];
}

/** Six swords that circle around a sword peak. */
export function orbitingSwords(R: number): PieceRow<'spirit'>[] {
  return Array.from({ length: 6 }, (_, k) => {
    // Sixty degrees apart. Doubling the angle for the height gives 0, 1.56 and -1.56, repeated
    // once, so neighbouring swords fly at different levels.
    const angle = (k * Math.PI) / 3;
    const at: Vector3Tuple = [
      0.65 * R * Math.cos(angle),
      1.8 * Math.sin(2 * angle),
      0.65 * R * Math.sin(angle),
    ];
    const turn = { x: Math.PI, z: 0.25, y: -angle };
    return { list: 'spirit', shape: 'cone', sizes: [0.24, 4.4, 4], scale: [1, 1, 0.28], turn, at };
  });
}

/** `sizes`: radius at the top and at the bottom, height, number of sides. */
function upright(list: CrownRole, sizes: readonly [number, number, number, number], y: number): Row {
  // `y` is the middle of the cylinder and not its foot: a height of 1.35 at 0.95 covers 0.275 to
  // 1.625.
  return { list, shape: 'cylinder', sizes, at: [0, y, 0] };
}

function ring(times: number, radius: number, row: Row): Row {
  // Returns a copy and replaces any `repeat` the row already had.
  return { ...row, repeat: { times, ring: radius } };
}

function pearl(radius: number, at: Vector3Tuple): Row {
  // The 1 is the level of subdivision, which makes the octahedron rounder.
  return { list: 'spirit', shape: 'octahedron', sizes: [radius, 1], at };
}
