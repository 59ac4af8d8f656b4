/*
 * Builds a temple from tables of primitive shapes. The fixed tables and the computed rows of the
 * stupas go into one compound together with four pines, and its lists become the static parts. The
 * seated figure and the lanterns each fill a compound of their own, because they are handled as
 * separate parts with a name or an ornament. The tables use coordinates of the whole temple, while
 * the lanterns are placed around the origin of their own part.
 */
import type { Vector3Tuple } from 'three';
import { buildPrimitiveBuddhaGeos } from '#client/scenery/sky-realm/pieces/seated-figure';
import { Compound, type RealmPart } from '#client/scenery/sky-realm/realm-parts';
import { RULAI_TEMPLE, TEMPLE_FIGURE } from '#client/scenery/sky-realm/realm-places';
import {
  addSanctuaryTwinWaterfalls,
  floatingPeak,
  type SanctuaryBuilder,
  sanctuaryHalo,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

/**
 * Each role is a key of the compound and also the `list` of a row. `trunk` and `foliage` are the
 * two lists that the pines require.
 */
type Role = 'stone' | 'wall' | 'pillar' | 'roof' | 'trim' | 'window' | 'glow' | 'trunk' | 'foliage';

/**
 * A temple with golden roofs on a terrace of lotus leaves, with a seated figure on its roof and a stupa on
 * each side.
 */
export const buildRulaiLeiyinTemple: SanctuaryBuilder = (rules, seed) => {
  const temple = new Compound<Role>({
    stone: 'whiteJadeMat',
    wall: 'celadonWallMat',
    pillar: 'cinnabarPillarMat',
    roof: 'buddhaGoldTileMat',
    trim: 'goldTrimMat',
    window: 'warmWindowMat',
    glow: 'spiritGoldMat',
    trunk: 'trunkMat',
    foliage: 'foliageMat',
  });
  const { lists } = temple;
  writePieces([...TERRACE, ...HALL, ...ALTAR, ...stupaRows()], lists);
  for (const side of [-1, 1]) {
    // The colour is written into the vertices of the foliage, so golden and green trees can share
    // one list and one material.
    const gold = { at: [25.5 * side, 2.2, -9.5], scale: 1.45, yaw: 0.9 * side, colour: 0xe8b954 } as const;
    const green = { at: [16.5 * side, 2.6, -17], scale: 1.25, yaw: -0.6 * side, colour: 0x54b268 } as const;
    buildCliffPineGeos(gold, lists);
    buildCliffPineGeos(green, lists);
  }
  return {
    name: RULAI_TEMPLE,
    parts: [
      floatingPeak(rules, { seed, radius: 37, depth: 76, warmth: 0.36, isPlateau: true }),
      ...temple.toParts(),
      sanctuaryHalo('dharmaHaloMat', 60, [0, 35.5, -13], 0.14),
      seatedFigure(),
      ringOfLanterns(),
      ...addSanctuaryTwinWaterfalls({
        halfSpan: 31.5,
        y: 0.6,
        z: 20.5,
        width: 7.6,
        height: 82,
        mistY: -39,
      }),
    ],
  };
};

/**
 * A torus stands upright in the xy plane. A quarter turn around x lays it flat.
 */
const LYING = { x: Math.PI / 2 };
/**
 * For rows that give only the piece at positive x. The repeat adds its mirror image at negative x.
 */
const BOTH_SIDES = { isMirrored: true };
/**
 * Converts degrees to radians. The railing below starts at 7 * 18 = 126 degrees, and its 17 posts
 * end at 126 + 16 * 18 = 414, which is 54 degrees. Three of the 20 places in a full circle stay
 * empty, centred on 90 degrees.
 */
const DEGREE = Math.PI / 180;
/** Leaves a gap at the front, where the stairs are. */
const RAILING = { times: 17, ring: 27.2, from: 7 * 18 * DEGREE, apart: 18 * DEGREE };
/**
 * Starting at x = -9.3, seven columns with a distance of 3.1 end at x = 9.3, so the row is
 * centred. The shafts and their bases share this repeat and must keep the same start to stay
 * aligned.
 */
const COLUMNS = { times: 7, step: [3.1, 0, 0] } as const;

/**
 * Posts and knobs use the same `RAILING`, so a knob sits on each post. A post reaches from 2.7 to
 * 4.9 and is thus sunk slightly into the terrace, which ends at 2.8.
 */
const TERRACE: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [28, 31, 2.8, 16], at: [0, 1.4, 0] },
  { list: 'stone', shape: 'box', sizes: [0.85, 2.2, 0.85], at: [0, 3.8, 0], repeat: RAILING },
  { list: 'trim', shape: 'octahedron', sizes: [0.48], at: [0, 5.15, 0], repeat: RAILING },
  { list: 'stone', shape: 'torus', sizes: [27.2, 0.24, 6, 32], turn: LYING, at: [0, 4.45, 0] },
  { list: 'trim', shape: 'lotusRing', sizes: [21.5, 9.5, 5.8, 16, 4.4, 0.28], at: [0, 1.5, 0] },
  { list: 'stone', shape: 'lotusRing', sizes: [16, 6.8, 4.6, 12, 4.2, 0.16, Math.PI / 12], at: [0, 3.4, 0] },
  { list: 'stone', shape: 'cylinder', sizes: [20.5, 22.5, 2.4, 16], at: [0, 4, -1] },
  // Stair
  {
    list: 'stone',
    shape: 'box',
    sizes: [8.8, 0.9, 2.4],
    at: [0, 0.9, 21.5],
    repeat: { times: 5, step: [0, 0.95, -2.1] },
  },
  {
    list: 'stone',
    shape: 'box',
    sizes: [0.95, 1.85, 2.5],
    at: [4.85, 1.55, 21.5],
    repeat: { times: 5, step: [0, 0.95, -2.1], ...BOTH_SIDES },
  },
  { list: 'trim', shape: 'octahedron', sizes: [0.68, 1], at: [4.85, 3, 22.4], repeat: BOTH_SIDES },
];

/**
 * The front of the lower wall is at z = -3.2 + 6.5 = 3.3. The windows have their centre close to
 * that plane, so they are half sunk into the wall and their faces don't coincide with it. The
 * upper storey repeats this with its wall at z = 1.3 and its window at 1.35.
 */
const HALL: PieceRow<Role>[] = [
  { list: 'wall', shape: 'box', sizes: [22, 6.2, 13], at: [0, 8.4, -3.2] },
  { list: 'trim', shape: 'box', sizes: [23.4, 0.85, 14.4], at: [0, 11.2, -3.2] },
  { list: 'pillar', shape: 'cylinder', sizes: [0.46, 0.56, 6.5, 10], at: [-9.3, 8.4, 3.6], repeat: COLUMNS },
  { list: 'stone', shape: 'cylinder', sizes: [0.76, 0.86, 0.72, 8], at: [-9.3, 5.5, 3.6], repeat: COLUMNS },
  {
    list: 'window',
    shape: 'box',
    sizes: [2.1, 3.4, 0.45],
    at: [6.2, 8.4, 3.35],
    repeat: { times: 2, step: [3.1, 0, 0], ...BOTH_SIDES },
  },
  { list: 'window', shape: 'box', sizes: [5.6, 5, 0.7], at: [0, 7.9, 3.4] },
  { list: 'trim', shape: 'box', sizes: [4.8, 1.45, 0.45], at: [0, 10.7, 3.85] },
  { list: 'roof', shape: 'hallRoof', sizes: [24.4, 16.5, 4.2, 1.24, 1.32], at: [0, 11.4, -3.2] },
  // Upper storey
  { list: 'wall', shape: 'box', sizes: [14.8, 4.4, 9], at: [0, 16.5, -3.2] },
  { list: 'trim', shape: 'box', sizes: [15.8, 0.75, 10], at: [0, 18.4, -3.2] },
  {
    list: 'pillar',
    shape: 'cylinder',
    sizes: [0.34, 0.4, 4.5, 8],
    at: [-6.2, 16.5, 1.5],
    repeat: { times: 5, step: [3.1, 0, 0] },
  },
  { list: 'window', shape: 'box', sizes: [8.6, 2.4, 0.45], at: [0, 16.5, 1.35] },
  { list: 'roof', shape: 'hallRoof', sizes: [20, 13, 3.8, 1.24, 1.18], at: [0, 18.5, -3.2] },
  { list: 'trim', shape: 'box', sizes: [9.6, 0.85, 0.85], at: [0, 22.35, -3.2] },
  { list: 'trim', shape: 'cone', sizes: [0.65, 2.1, 6], at: [4.9, 23.1, -3.2], repeat: BOTH_SIDES },
];

/** The base of the seated figure, on the roof. */
const ALTAR: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [7.2, 8.6, 3.2, 16], at: [0, 22.6, -2.5] },
  { list: 'trim', shape: 'lotusRing', sizes: [4.8, 5.4, 3.2, 14, 3.2, 0.22], at: [0, 23.6, -2.5] },
  {
    list: 'trim',
    shape: 'lotusRing',
    sizes: [3.6, 3.8, 2.4, 12, 2.6, 0.12, Math.PI / 12],
    at: [0, 24.4, -2.5],
  },
];

/**
 * Stacks one stupa from the bottom to the top and mirrors it at the end. The rows are computed
 * because each tier is smaller than the one below and begins where that one stops.
 */
function stupaRows(): PieceRow<Role>[] {
  // The vertical axis of the stupa at positive x. Only the height differs from row to row.
  const at = (y: number): Vector3Tuple => [25.8, y, 9.8];
  const rows: PieceRow<Role>[] = [
    { list: 'stone', shape: 'cylinder', sizes: [5.2, 6.2, 2.8, 8], at: at(3.4) },
    { list: 'trim', shape: 'cylinder', sizes: [4.6, 4.9, 0.75, 8], at: at(4.95) },
  ];
  // Foot of the current tier. It starts slightly below the top of the base plate, which is at 4.95
  // + 0.375 = 5.325, so no gap shows.
  let y = 5.3;
  for (let tier = 0; tier < 5; tier += 1) {
    // Scale of the tier: 1, 0.86, 0.72, 0.58 and 0.44. Widths, heights and offsets all use it, so
    // the tiers keep their proportions.
    const q = 1 - 0.14 * tier;
    const height = 2.75 * q;
    const radius = 2.95 * q;
    // The two radii are shares of the tier's radius, but `tall` is a length in its own right. The
    // window drum is as wide as the foot of the tapering wall behind it, and therefore stands out
    // a little where the wall is narrower.
    const upright = (top: number, foot: number, tall: number) => [top * radius, foot * radius, tall, 8];
    rows.push(
      { list: 'stone', shape: 'cylinder', sizes: upright(1.18, 1.14, 0.55 * q), at: at(y + 0.28 * q) },
      {
        list: 'pillar',
        shape: 'cylinder',
        sizes: upright(0.9, 0.96, height),
        at: at(y + 0.5 * height + 0.35 * q),
      },
      {
        list: 'window',
        shape: 'cylinder',
        sizes: upright(0.96, 0.96, 0.42 * height),
        at: at(y + 0.52 * height + 0.35 * q),
      },
      {
        list: 'roof',
        shape: 'eavesRoof',
        sizes: [1.88 * radius, 1.75 * q, 8, 0.64 * q],
        at: at(y + height + 0.22 * q),
      },
    );
    // A tier takes up 2.75 * q + 1.25 * q = 4 * q. The scales add up to 3.6, so `y` ends at 5.3 +
    // 14.4 = 19.7.
    y += height + 1.25 * q;
  }
  // A cone is placed by its centre, so half of its length puts the base exactly on `y`. The tip is
  // at `y` + 5.2, inside the glowing stone that is centred at `y` + 5.7.
  rows.push({ list: 'trim', shape: 'cone', sizes: [0.45, 5.2, 8], at: at(y + 2.6) });
  for (let k = 0; k < 4; k += 1) {
    const sizes = [0.92 - 0.16 * k, 0.12, 6, 12];
    rows.push({ list: 'trim', shape: 'torus', sizes, turn: LYING, at: at(y + 1.1 + 0.85 * k) });
  }
  rows.push({ list: 'glow', shape: 'octahedron', sizes: [0.88, 1], at: at(y + 5.7) });
  // This replaces any `repeat` that a row may have, so a row above can't bring its own.
  return rows.map((row) => ({ ...row, repeat: BOTH_SIDES }));
}

/** A separate part, because a detailed model may replace it. */
function seatedFigure(): RealmPart {
  const figure = new Compound({ body: 'goldTrimMat', glow: 'spiritGoldMat' });
  // The x and z match those of the altar, and the height puts the figure above its upper ring of
  // petals. Move both together.
  buildPrimitiveBuddhaGeos(figure.lists, placedAt(0, 24.8, -2.5, 0, 1.14));
  return { name: TEMPLE_FIGURE, parts: figure.toParts() };
}

/** Eight lotus lanterns that circle around the hall. */
function ringOfLanterns(): RealmPart {
  const lanterns = new Compound({ cup: 'goldTrimMat', light: 'warmWindowMat' });
  for (let k = 0; k < 8; k += 1) {
    const angle = 45 * DEGREE * k;
    const x = 30 * Math.cos(angle);
    // Two waves for each circle: the heights run 0, 2.8, 0, -2.8 and then the same again.
    const y = 2.8 * Math.sin(2 * angle);
    const z = 30 * Math.sin(angle);
    const lantern: PieceRow<'cup' | 'light'>[] = [
      { list: 'cup', shape: 'lotusRing', sizes: [0.25, 1.15, 0.55, 6, 0.65, 0.25], at: [x, y - 0.15, z] },
      { list: 'light', shape: 'sphere', sizes: [0.55, 8, 6], at: [x, y + 0.35, z] },
    ];
    writePieces(lantern, lanterns.lists);
  }
  // The lanterns are built around the origin, and only the part is moved up to the hall. A turn of
  // the part therefore carries them around the centre of their circle.
  return { at: [0, 21, -2], ornament: { kind: 'floatingLanterns' }, parts: lanterns.toParts() };
}
