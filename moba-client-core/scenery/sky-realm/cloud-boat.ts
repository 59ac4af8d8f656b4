/*
 * Builds a barge from a table of pieces. Each row names a role as its list, writePieces puts the
 * shape into that list, and the compound ties the list to a material. Both teams share the same
 * table, so only the looks differ between them.
 */
import { Compound, type RealmLook, type RealmPart } from '#client/scenery/sky-realm/realm-parts';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type BoatRole = 'stone' | 'roof' | 'gold' | 'spirit';

/** A barge that sails on the clouds. Its bow points toward +z. */
export function createCloudBoatMesh(isRed: boolean): RealmPart {
  // The tables used here are constants further down, so this can't be called until the module has
  // finished loading.
  const boat = new Compound<BoatRole>(isRed ? RED_LOOKS : BLUE_LOOKS);
  writePieces(BOAT, boat.lists);
  return { parts: boat.toParts() };
}

const BLUE_LOOKS: Record<BoatRole, RealmLook> = {
  stone: 'carvedJadeMat',
  roof: 'emeraldTileMat',
  gold: 'goldTrimMat',
  spirit: 'spiritCyanMat',
};
const RED_LOOKS: Record<BoatRole, RealmLook> = {
  stone: 'danxiaStoneMat',
  roof: 'vermilionTileMat',
  gold: 'goldTrimMat',
  spirit: 'spiritGoldMat',
};

/**
 * Positions are relative to the middle of the hull, which reaches from z = -4.6 to 4.6. The bow
 * cone is centred beyond it at 6.2, the stern cone at -5.8.
 */
const BOAT: PieceRow<BoatRole>[] = [
  { list: 'stone', shape: 'box', sizes: [2.6, 1.1, 9.2] },
  { list: 'stone', shape: 'cone', sizes: [1.5, 4.2, 4], turn: { x: 0.42 * Math.PI }, at: [0, 0.8, 6.2] },
  { list: 'stone', shape: 'cone', sizes: [1.3, 3.4, 4], turn: { x: -0.44 * Math.PI }, at: [0, 0.7, -5.8] },
  { list: 'stone', shape: 'box', sizes: [2, 1.7, 3.8], at: [0, 1.4, -0.4] },
  { list: 'roof', shape: 'hallRoof', sizes: [3.2, 4.8, 1.3, 1.24, 0.42], at: [0, 2.25, -0.4] },
  {
    list: 'gold',
    shape: 'box',
    sizes: [2.2, 0.14, 3.4],
    turn: { z: 0.18 },
    at: [2.1, 0.25, 0.2],
    repeat: { isMirrored: true },
  },
  { list: 'gold', shape: 'cylinder', sizes: [0.1, 0.14, 5.2, 5], at: [0, 3.6, 2.2] },
  { list: 'spirit', shape: 'box', sizes: [0.08, 3.6, 2.8], turn: { y: Math.PI / 2 }, at: [0, 4.1, 2.2] },
  { list: 'spirit', shape: 'box', sizes: [1.4, 0.22, 6.4], at: [0, -0.65, 0] },
];
