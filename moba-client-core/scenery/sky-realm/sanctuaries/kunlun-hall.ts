/*
 * Builds a sanctuary on two rocks, joined by a bridge that is computed block by block. Everything
 * that stands still goes into one Compound, so the hall, the bridge and the great sword share
 * meshes by look although they are far apart. The circling swords have a separate Compound,
 * because they move as a group. The second rock's centre, x = 34 and z = 4, is repeated in the
 * peak, the great sword and the ring, and has to be changed in all of them.
 */
import type { Vector3Tuple } from 'three';
import { Compound, type RealmPart } from '#client/scenery/sky-realm/realm-parts';
import {
  addSanctuaryTwinWaterfalls,
  floatingPeak,
  type SanctuaryBuilder,
  sanctuaryHalo,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos, type CliffPine } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type Role = 'stone' | 'wall' | 'roof' | 'trim' | 'window' | 'glow' | 'trunk' | 'foliage';

/** A hall, and a floating bridge to a rock with a giant sword around which smaller swords circle. */
export const buildKunlunYuxuDaoHall: SanctuaryBuilder = (rules, seed) => {
  const hall = new Compound<Role>({
    stone: 'whiteJadeMat',
    wall: 'celadonWallMat',
    roof: 'emeraldTileMat',
    trim: 'goldTrimMat',
    window: 'warmWindowMat',
    glow: 'spiritCyanMat',
    trunk: 'trunkMat',
    foliage: 'foliageMat',
  });
  writePieces([...HALL, ...skyBridge(), ...GREAT_SWORD], hall.lists);
  for (const pine of PINES) buildCliffPineGeos(pine, hall.lists);
  // The offset on the seed gives the second rock a different seed from the main one.
  return {
    name: 'KunlunYuxuDaoHall',
    parts: [
      floatingPeak(rules, { seed, radius: 30, depth: 66, isPlateau: true }),
      floatingPeak(rules, { seed: seed + 53.7, radius: 16.5, depth: 48, at: [34, 4.5, 4] }),
      ...hall.toParts(),
      ringOfSwords(),
      sanctuaryHalo('haloRingMatBlue', 46, [0, 19, -14], 0.16),
      ...addSanctuaryTwinWaterfalls({
        halfSpan: 25.5,
        y: 0.5,
        z: 17,
        width: 6.4,
        height: 74,
        mistY: -35,
      }),
    ],
  };
};

const HALL: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [22.5, 25, 2.6, 8], at: [0, 1.3, 0] },
  { list: 'wall', shape: 'box', sizes: [17.2, 5.4, 11.2], at: [0, 5.3, -2] },
  { list: 'window', shape: 'box', sizes: [4.6, 4.2, 0.7], at: [0, 5, 3.8] },
  { list: 'roof', shape: 'hallRoof', sizes: [23.2, 15.2, 3.8, 1.26, 1.25], at: [0, 8, -2] },
  { list: 'wall', shape: 'box', sizes: [11.6, 4.2, 7.6], at: [0, 12.6, -2] },
  { list: 'roof', shape: 'hallRoof', sizes: [16.8, 11.2, 3.6, 1.27, 1.15], at: [0, 14.6, -2] },
  { list: 'trim', shape: 'cone', sizes: [0.75, 4.6, 6], at: [0, 20.2, -2] },
];

/**
 * The stone base ends at 5.5 + 1 = 6.5, and the blade, 22 high around 17.5, begins exactly there.
 */
const GREAT_SWORD: PieceRow<Role>[] = [
  { list: 'stone', shape: 'cylinder', sizes: [8.5, 9.8, 2, 8], at: [34, 5.5, 4] },
  { list: 'glow', shape: 'box', sizes: [1.6, 22, 0.45], at: [34, 17.5, 4] },
  { list: 'trim', shape: 'box', sizes: [6.2, 1, 1.1], at: [34, 24.5, 4] },
  { list: 'trim', shape: 'cylinder', sizes: [0.36, 0.42, 4.8, 6], at: [34, 27.4, 4] },
];

/**
 * The third pine stands on the second rock and must move with it.
 */
const PINES: readonly CliffPine[] = [
  { at: [-18.5, 1.8, 4.5], scale: 1.45, yaw: 0.8, colour: 0x3b9b88 },
  { at: [-14, 2, -12.5], scale: 1.35, yaw: -0.7, colour: 0x4db59c },
  { at: [43.5, 5.2, 6], scale: 1.3, yaw: 1.1, colour: 0x3b9b88 },
];

/** Ten blocks. Every second one has a lamp on each side. */
function skyBridge(): PieceRow<Role>[] {
  return Array.from({ length: 10 }, (_, k): PieceRow<Role>[] => {
    const q = (k + 0.5) / 10;
    // The term 3.8 * q raises the far end to the second rock, and the sine adds the arch. The
    // first block is at about [14.3, 3.6, 0.2] and the last at [28.7, 7.1, 3.8].
    const [x, y, z] = [13.5 + 16 * q, 2.8 + 3.8 * q + 4.2 * Math.sin(Math.PI * q), 4 * q];
    const block: PieceRow<Role> = { list: 'stone', shape: 'box', sizes: [2.6, 0.75, 3.2], at: [x, y, z] };
    if (k % 2 === 0) return [block];
    const repeat = { times: 2, step: [0, 0, 2.9] } as const;
    // The lamps are at z - 1.45 and, one step of 2.9 further, at z + 1.45, just inside the block's
    // half depth of 1.6.
    return [block, { list: 'glow', shape: 'octahedron', sizes: [0.42], at: [x, y + 1.8, z - 1.45], repeat }];
  }).flat();
}

function ringOfSwords(): RealmPart {
  const swords = new Compound({ blade: 'spiritCyanMat' });
  const blades = Array.from({ length: 8 }, (_, k): PieceRow<'blade'> => {
    const angle = (Math.PI * k) / 4;
    // Doubling the angle gives two waves per circle: the sword at 45 degrees is 2.4 up, the one at
    // 135 degrees 2.4 down, and those at 0 and 90 degrees are level.
    const at: Vector3Tuple = [11.5 * Math.cos(angle), 2.4 * Math.sin(2 * angle), 11.5 * Math.sin(angle)];
    // Turning by -angle points the broad side of each blade away from the centre.
    return { list: 'blade', shape: 'box', sizes: [0.38, 5.8, 0.12], turn: { z: 0.24, y: -angle }, at };
  });
  writePieces(blades, swords.lists);
  // The blades are placed around the origin and the group carries the position, so that they
  // circle the great sword and not the hall.
  return { at: [34, 19.5, 4], ornament: { kind: 'orbitSwords' }, parts: swords.toParts() };
}
