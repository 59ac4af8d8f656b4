/*
 * Assembles one island from tables of pieces and a few separately built ornaments. The three
 * tables, the vase and the bamboo write into the lists of a single Compound, which is packed only
 * after the last of them. Water and mist do not pass through that Compound: waterParts makes two
 * meshes for the fall at the pier and two more for the pair at the sides. Positions in the tables
 * and in the builder depend on each other, so parts that touch have to be moved together.
 */
import { buildBambooClumpGeos, buildWillowVaseGeos } from '#client/scenery/sky-realm/pieces/vase-and-bamboo';
import { Compound } from '#client/scenery/sky-realm/realm-parts';
import {
  addSanctuaryTwinWaterfalls,
  floatingPeak,
  lyingAt,
  type SanctuaryBuilder,
  sanctuaryHalo,
  waterParts,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';
import { sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { createCurvedWaterfallGeo } from '#client/scenery/sky-realm/shapes/waterfall-sheet';

type Role = 'stone' | 'vase' | 'wall' | 'roof' | 'trim' | 'lotus' | 'bamboo' | 'foliage' | 'window' | 'glow';

/** A jade terrace around a glowing pool, with a willow vase on a lotus and purple bamboo around it. */
export const buildGuanyinPutuoSanctuary: SanctuaryBuilder = (rules, seed) => {
  // The ten looks all differ, so each role becomes a mesh of its own. Giving two roles the same
  // look would merge them.
  const garden = new Compound<Role>({
    stone: 'whiteJadeMat',
    vase: 'carvedJadeMat',
    wall: 'celadonWallMat',
    roof: 'emeraldTileMat',
    trim: 'goldTrimMat',
    lotus: 'lotusPearlMat',
    bamboo: 'purpleBambooMat',
    foliage: 'foliageMat',
    window: 'warmWindowMat',
    glow: 'spiritCyanMat',
  });
  const { lists } = garden;
  writePieces([...TERRACE, ...PAVILION, ...SIDE_PAVILIONS], lists);
  const vase = { body: lists.vase, ring: lists.trim, glow: lists.glow, leaf: lists.foliage };
  // x = 0 and z = 8.2 are also the centre of the dais and its lotus rings in TERRACE.
  buildWillowVaseGeos(vase, placedAt(0, 4.6, 8.2, 0, 1.02));
  for (const [k, [x, z, scale]] of BAMBOO.entries()) {
    // The seed depends on the place in the table, for example 7.4 for the third clump, and not on
    // the island's seed. Reordering BAMBOO therefore changes the seeds of its clumps. The height
    // of 1.6 puts their origin below the top of the terrace, which is at 1.1 + 2.2 / 2 = 2.2.
    const clump = { at: [x, 1.6, z], scale, seed: 3.7 * k } as const;
    buildBambooClumpGeos({ stalk: lists.bamboo, leaf: lists.foliage }, clump);
  }
  const pierFall = waterParts(({ water, mist }) => {
    // The pier is 14.2 long around z = 28.2 and ends at 35.3, so the water starts at its front
    // edge.
    water.add(createCurvedWaterfallGeo(11, 82, 4), placedAt(0, 1.5, 35.2));
    mist.add(sharedShape('plane', [18, 18]), lyingAt(0, 1.2, 36.2));
    // The lower pool lies 4 in front of the sheet (35.2 + 4 = 39.2), the same 4 that is passed to
    // the sheet. The waterfalls at the sides follow this pattern with 3.2.
    mist.add(sharedShape('plane', [36, 36]), lyingAt(0, -37, 39.2));
  });
  return {
    name: 'GuanyinPutuoSanctuary',
    parts: [
      floatingPeak(rules, { seed, radius: 35, depth: 70, isPlateau: true }),
      ...garden.toParts(),
      sanctuaryHalo('guanyinHaloMat', 54, [0, 25.2, -23], -0.12),
      ...pierFall,
      ...addSanctuaryTwinWaterfalls({
        halfSpan: 29.5,
        y: 0.5,
        z: 19.5,
        width: 6.2,
        height: 76,
        mistY: -36,
      }),
    ],
  };
};

/** Position along x and z, and size. */
const BAMBOO = [
  [-22, -4, 1.25],
  [-19, -14, 1.35],
  [-13, -20, 1.2],
  [-25, 3, 1.1],
  [22, -4, 1.25],
  [19, -14, 1.35],
  [13, -20, 1.2],
  [25, 3, 1.1],
  [-11, 18, 1.05],
  [11, 18, 1.05],
  [0, -23, 1.4],
] as const;

/**
 * Rows that use it give only the piece at positive x. It has to be defined above the tables, which
 * read it while the module loads.
 */
const BOTH_SIDES = { isMirrored: true };
/**
 * The railing divides the circle into 16 places of 22.5 degrees. It starts at 135 degrees, and its
 * 13 posts end at 405, which is 45 again. The places at 67.5, 90 and 112.5 degrees stay empty.
 */
const DEGREE = Math.PI / 180;
/** Leaves a gap at the front, where the pier is. */
const RAILING = { times: 13, ring: 24.4, from: 6 * 22.5 * DEGREE, apart: 22.5 * DEGREE };

/**
 * The glowing disc ends at 1.12 + 2.35 / 2 = 2.295, just above the stone at 2.2. At equal heights
 * the two surfaces would flicker; the smaller radius leaves a rim of jade. The posts and their
 * octahedra share RAILING, so each post keeps its top.
 */
const TERRACE: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [25.2, 26.8, 2.2, 16], at: [0, 1.1, 0] },
  { list: 'glow', shape: 'cylinder', sizes: [23.2, 23.8, 2.35, 24], at: [0, 1.12, 0] },
  { list: 'stone', shape: 'box', sizes: [0.95, 2.4, 0.95], at: [0, 3.2, 0], repeat: RAILING },
  { list: 'trim', shape: 'octahedron', sizes: [0.55], at: [0, 4.7, 0], repeat: RAILING },
  // Pier
  { list: 'stone', shape: 'box', sizes: [11.6, 1.2, 14.2], at: [0, 1, 28.2] },
  { list: 'glow', shape: 'box', sizes: [9.6, 0.35, 14], at: [0, 1.65, 28.4] },
  { list: 'stone', shape: 'box', sizes: [1.1, 1.8, 14], at: [5.6, 2.1, 28.2], repeat: BOTH_SIDES },
  { list: 'trim', shape: 'octahedron', sizes: [0.7], at: [5.6, 3.5, 34.4], repeat: BOTH_SIDES },
  // Dais of the vase
  { list: 'stone', shape: 'cylinder', sizes: [6.8, 8.2, 2.2, 12], at: [0, 2.4, 8.2] },
  { list: 'lotus', shape: 'lotusRing', sizes: [4.8, 7.6, 4.2, 14, 4.6, 0.3], at: [0, 2.9, 8.2] },
  { list: 'lotus', shape: 'lotusRing', sizes: [2.8, 5, 3, 10, 4, 0.14, Math.PI / 10], at: [0, 3.9, 8.2] },
];

/**
 * Every row is centred on x = 0, z = -13.2, so moving the pavilion means changing them all. The
 * levels meet by their numbers: the base ends at 4.7 + 3.1 = 7.8, where the wall, 6.2 high around
 * 10.9, begins.
 */
const PAVILION: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [12.8, 14.8, 6.2, 8], at: [0, 4.7, -13.2] },
  { list: 'wall', shape: 'cylinder', sizes: [8.6, 9.2, 6.2, 8], at: [0, 10.9, -13.2] },
  { list: 'window', shape: 'cylinder', sizes: [8.9, 8.9, 3.2, 8], at: [0, 10.8, -13.2] },
  {
    list: 'stone',
    shape: 'cylinder',
    sizes: [0.42, 0.48, 6.6, 8],
    at: [0, 11, -13.2],
    repeat: { times: 8, ring: 10.6 },
  },
  { list: 'roof', shape: 'eavesRoof', sizes: [14.8, 4.8, 8, 1.35], at: [0, 14.1, -13.2] },
  { list: 'wall', shape: 'cylinder', sizes: [5.4, 5.8, 3.6, 8], at: [0, 18.8, -13.2] },
  { list: 'roof', shape: 'eavesRoof', sizes: [9.6, 4.4, 8, 1.12], at: [0, 20.5, -13.2] },
  { list: 'lotus', shape: 'lotusRing', sizes: [1, 2.8, 1.3, 8, 1.8, 0.2], at: [0, 24.8, -13.2] },
  { list: 'glow', shape: 'octahedron', sizes: [1.25, 1], at: [0, 27.4, -13.2] },
];

/** Reached over arched bridges. */
const SIDE_PAVILIONS: PieceRow<Role>[] = [
  ...[0, 1, 2, 3, 4, 5, 6].map((k): PieceRow<Role> => {
    // The middle of each seventh of the way, from 1/14 to 13/14. The divisor and the list of
    // indices must change together.
    const q = (k + 0.5) / 7;
    // The block in the middle, k = 3, has q = 0.5 and lies at [14.6, 5.6, 0], the highest point of
    // the arch. The last one, near [19, 3.3, 4.7], ends within the base of the side pavilion.
    const at = [9.5 + 10.2 * q, 2.6 + 3 * Math.sin(Math.PI * q), -5.5 + 11 * q] as const;
    return { list: 'stone', shape: 'box', sizes: [2.4, 0.72, 2.8], at, repeat: BOTH_SIDES };
  }),
  { list: 'stone', shape: 'cylinder', sizes: [4.4, 5.2, 2.4, 8], at: [20.5, 2.8, 6.2], repeat: BOTH_SIDES },
  {
    list: 'stone',
    shape: 'cylinder',
    sizes: [0.26, 0.3, 4.6, 6],
    at: [20.5, 6.2, 6.2],
    repeat: { times: 6, ring: 3, ...BOTH_SIDES },
  },
  { list: 'roof', shape: 'eavesRoof', sizes: [5.6, 3.2, 6, 0.85], at: [20.5, 8.4, 6.2], repeat: BOTH_SIDES },
  {
    list: 'lotus',
    shape: 'lotusRing',
    sizes: [0.7, 2.2, 1.1, 8, 1.2, 0.25],
    at: [20.5, 11.6, 6.2],
    repeat: BOTH_SIDES,
  },
];
