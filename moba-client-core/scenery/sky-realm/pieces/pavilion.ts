/*
 * Writes a pavilion from a fixed table of rows, scaled and placed by one matrix, and then has two
 * pines built beside it. The pines do not go through that matrix, so their positions and sizes are
 * multiplied by the scale here.
 */
import type { Vector3Tuple } from 'three';
import { SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type PavilionList = 'jade' | 'wall' | 'pillar' | 'roof' | 'gold' | 'lantern';

interface Pavilion {
  at: Readonly<Vector3Tuple>;
  scale: number;
  /** Chooses the colour of the pines. */
  isRed: boolean;
}

/** An octagonal pavilion with two roofs, and two pines on the side away from the battlefield. */
export function buildOctagonalPavilionGeos(
  lists: Record<PavilionList | 'trunk' | 'foliage', PieceList>,
  { at: [x, y, z], scale, isRed }: Pavilion,
): void {
  writePieces(PAVILION, lists, placedAt(x, y, z, 0, scale));
  // Points away from the realm's centre: a pavilion at a smaller x than the centre gets -1 and so
  // has its pines on the side of smaller x. A pavilion exactly at the centre gets 1.
  const east = x < SKY_REALM_CENTER.x ? -1 : 1;
  const south = z < SKY_REALM_CENTER.z ? -1 : 1;
  const colour = isRed ? 0xc27848 : 0x267460;
  const near = [x + 5.6 * scale * east, y - 0.3 * scale, z - 3.6 * scale] as const;
  buildCliffPineGeos({ at: near, scale: 0.82 * scale, yaw: 0.7, colour }, lists);
  const far = [x + 4.4 * scale * east, y - 0.4 * scale, z + 5.4 * scale * south] as const;
  buildCliffPineGeos({ at: far, scale: 0.74 * scale, yaw: -1.1, colour }, lists);
}

/**
 * Listed from the ground up. The base is centred at 0.2 and 2.2 high, so it reaches from -0.9,
 * below the ground, to 1.3. The pillars start there and end at 4.9, slightly above the start of
 * the lower roof at 4.75. The lantern cylinder is wider than the wall, 2.52 against 2.45, and
 * therefore shows as a band around it.
 */
const PAVILION: PieceRow<PavilionList>[] = [
  { list: 'jade', shape: 'cylinder', sizes: [4.8, 5.8, 2.2, 8], at: [0, 0.2, 0] },
  { list: 'gold', shape: 'cylinder', sizes: [4.95, 5.05, 0.18, 8], at: [0, 1.32, 0] },
  { list: 'wall', shape: 'cylinder', sizes: [2.35, 2.45, 3.2, 8], at: [0, 2.9, 0] },
  { list: 'lantern', shape: 'cylinder', sizes: [2.52, 2.52, 1.75, 8], at: [0, 2.95, 0] },
  {
    list: 'pillar',
    shape: 'cylinder',
    sizes: [0.22, 0.26, 3.6, 6],
    at: [0, 3.1, 0],
    repeat: { times: 8, ring: 3.7 },
  },
  { list: 'roof', shape: 'eavesRoof', sizes: [5.6, 2.3, 8, 0.68], at: [0, 4.75, 0] },
  { list: 'lantern', shape: 'cylinder', sizes: [1.7, 1.8, 1.5, 8], at: [0, 6.75, 0] },
  { list: 'roof', shape: 'eavesRoof', sizes: [3.6, 2.2, 8, 0.56], at: [0, 7.45, 0] },
  { list: 'gold', shape: 'cone', sizes: [0.36, 1.9, 6], at: [0, 10.4, 0] },
  { list: 'lantern', shape: 'octahedron', sizes: [0.45], at: [0, 11.6, 0] },
];
