/*
 * Describes one sanctuary as a list of parts. The rows of two tables and four pines are written
 * into the lists of a single compound, one list for each role, and `toParts` turns the filled
 * lists into parts. The rings above the roof stay outside that compound, as parts with their own
 * position and turn. The peak, the halo and the waterfalls come from shared helpers.
 */
import { TorusGeometry, type Vector3Tuple } from 'three';
import { packGeometry } from '#client/render/packed-geometry';
import { Compound, type RealmPart } from '#client/scenery/sky-realm/realm-parts';
import {
  addSanctuaryTwinWaterfalls,
  floatingPeak,
  type SanctuaryBuilder,
  sanctuaryHalo,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type Role = 'stone' | 'wall' | 'roof' | 'trim' | 'window' | 'glow' | 'trunk' | 'foliage';

/** An alchemist's palace, with a furnace in front of it and an armillary sphere high above. */
export const buildLaojunTushitaPalace: SanctuaryBuilder = (rules, seed) => {
  const palace = new Compound<Role>({
    stone: 'whiteJadeMat',
    wall: 'celadonWallMat',
    roof: 'emeraldTileMat',
    trim: 'goldTrimMat',
    window: 'warmWindowMat',
    glow: 'spiritCyanMat',
    trunk: 'trunkMat',
    foliage: 'foliageMat',
  });
  const { lists } = palace;
  writePieces([...PALACE, ...FURNACE], lists);
  for (const side of [-1, 1]) {
    // `side` mirrors the position in x, so this pair stands at x = -22 and x = 22. The yaw changes
    // its sign as well, which points the two leans to opposite sides in z.
    const back = { at: [22 * side, 2.2, -9], scale: 1.5, yaw: 0.7 * side, colour: 0x2c8c7c } as const;
    const front = { at: [16 * side, 2.4, 14.5], scale: 1.25, yaw: -1.1 * side, colour: 0x3ba68e } as const;
    buildCliffPineGeos(back, lists);
    buildCliffPineGeos(front, lists);
  }
  return {
    name: 'LaojunTushitaPalace',
    parts: [
      floatingPeak(rules, { seed, radius: 34, depth: 70, warmth: 0.08, isPlateau: true }),
      ...palace.toParts(),
      ...armillarySphere(),
      sanctuaryHalo('haloRingMatBlue', 52, [0, 27.5, -18.5], 0.2),
      ...addSanctuaryTwinWaterfalls({
        halfSpan: 28.5,
        y: 0.5,
        z: 19,
        width: 6.6,
        height: 76,
        mistY: -36,
      }),
    ],
  };
};

const DEGREE = Math.PI / 180;
/**
 * Shared by the steles and the glowing stones, so that one stone hangs over each stele: a stele
 * ends at 5 + 2.3 = 7.3 and a stone begins at 8 - 0.6 = 7.4. The start of 22.5 degrees is the
 * middle of a side of the eight-sided terrace, not a corner.
 */
const STELES = { times: 8, from: 22.5 * DEGREE, ring: 23.5 };

/**
 * A cylinder is placed by its centre, so each height depends on the piece below. The terrace fills
 * 0 to 2.8, the platform 2.8 to 5.2 and the first wall 5.2 to 11.6, where the roof starts. A
 * change to one height means moving the rows above it.
 */
const PALACE: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [26, 29, 2.8, 8], at: [0, 1.4, 0] },
  { list: 'stone', shape: 'cylinder', sizes: [18.5, 20.5, 2.4, 8], at: [0, 4, -2] },
  {
    list: 'stone',
    shape: 'box',
    sizes: [1.4, 4.6, 0.65],
    at: [0, 5, 0],
    repeat: { ...STELES, isFacingOut: true },
  },
  { list: 'glow', shape: 'octahedron', sizes: [0.6], at: [0, 8, 0], repeat: STELES },
  { list: 'wall', shape: 'cylinder', sizes: [11.4, 12.2, 6.4, 8], at: [0, 8.4, -3.5] },
  { list: 'window', shape: 'cylinder', sizes: [11.8, 11.8, 3, 8], at: [0, 8.4, -3.5] },
  {
    list: 'trim',
    shape: 'cylinder',
    sizes: [0.45, 0.52, 6.8, 8],
    at: [0, 8.4, -3.5],
    repeat: { times: 8, ring: 13.6 },
  },
  { list: 'roof', shape: 'eavesRoof', sizes: [17.8, 4.8, 8, 1.4], at: [0, 11.6, -3.5] },
  { list: 'wall', shape: 'cylinder', sizes: [7.6, 8.2, 4.8, 8], at: [0, 17.5, -3.5] },
  { list: 'roof', shape: 'eavesRoof', sizes: [12.6, 4.4, 8, 1.15], at: [0, 19.8, -3.5] },
  { list: 'wall', shape: 'cylinder', sizes: [4.4, 4.8, 3.6, 8], at: [0, 24.8, -3.5] },
  { list: 'roof', shape: 'eavesRoof', sizes: [7.6, 4.2, 8, 0.96], at: [0, 26.5, -3.5] },
  { list: 'trim', shape: 'cylinder', sizes: [1.6, 2.4, 2.2, 8], at: [0, 31.6, -3.5] },
];

/**
 * The three legs reach from 3.6 to 6.8. They tie the base, which ends at 4.5, to the flattened
 * bowl, which begins at 7.6 - 3.3 * 0.82 = 4.9.
 */
const FURNACE: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [4.6, 5.4, 1.8, 8], at: [0, 3.6, 12.2] },
  { list: 'trim', shape: 'sphere', sizes: [3.3, 14, 10], scale: [1, 0.82, 1], at: [0, 7.6, 12.2] },
  { list: 'trim', shape: 'torus', sizes: [2.65, 0.36, 8, 18], turn: { x: Math.PI / 2 }, at: [0, 9.7, 12.2] },
  {
    list: 'trim',
    shape: 'torus',
    sizes: [1.05, 0.22, 6, 12],
    at: [3.35, 8.6, 12.2],
    repeat: { isMirrored: true },
  },
  {
    list: 'trim',
    shape: 'cylinder',
    sizes: [0.42, 0.56, 3.2, 6],
    at: [0, 5.2, 12.2],
    repeat: { times: 3, ring: 2.4 },
  },
  { list: 'glow', shape: 'octahedron', sizes: [1.55, 1], scale: [0.85, 1.45, 0.85], at: [0, 11.4, 12.2] },
];

/**
 * Common centre of the rings and the jewel. With its tilt of 0.35 the largest ring reaches down to
 * about 33.1, just above the top of the palace at 32.7.
 */
const SPHERE_MIDDLE: Vector3Tuple = [0, 40.8, -3.5];

/** From the outermost to the innermost. */
const RINGS = [
  { radius: 7.8, tube: 0.34, turn: [0.35, 0, 0] },
  { radius: 6.2, tube: 0.28, turn: [1.15, 0, 0.55] },
  { radius: 4.7, tube: 0.22, turn: [0.75, 0, -0.82] },
] as const;

function armillarySphere(): RealmPart[] {
  // Each ring is modelled around its own origin and gets its place from `at`, so a turn keeps its
  // centre fixed. The radii leave room for any turn: the middle ring ends at 6.48, and the outer
  // one begins at 7.46.
  const rings = RINGS.map(({ radius, tube, turn }, ring): RealmPart => {
    const shape = packGeometry(new TorusGeometry(radius, tube, 8, 28));
    const ornament = { kind: 'armillaryRing', ring } as const;
    return { look: 'goldTrimMat', shape, at: SPHERE_MIDDLE, turn: [...turn], ornament };
  });
  const jewel = new Compound({ glow: 'spiritCyanMat' });
  // Unlike the rings, the jewel has its position written into the shape itself.
  writePieces([{ list: 'glow', shape: 'octahedron', sizes: [1.9, 1], at: SPHERE_MIDDLE }], jewel.lists);
  return [...rings, ...jewel.toParts()];
}
