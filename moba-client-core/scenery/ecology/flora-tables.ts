import * as spots from '#client/scenery/ecology/flora-spots';
import type { Vec2 } from '#core/model/basics';

/*
 * Reads the tables of flora-spots.ts and defines what their numbers mean. Points are in map units, heights in
 * scene metres.
 */

export interface TreeSpot extends Vec2 {
  elevM: number;
  /** Height of the ground at the mirrored position, if the tree has one there. */
  redElevM?: number;
  scale: number;
}

export interface PlantSpot extends Vec2 {
  scale: number;
}

/** Each has a counterpart that is mirrored at the centre of the map. */
export const PEACH_TREE_SPOTS = readRows(spots.PEACH_TREES, 5, pairedTree);
export const JADE_PINE_SPOTS = readRows(spots.JADE_PINES, 5, pairedTree);
export const PEACH_TREE_EXTRA_SPOTS = readRows(spots.PEACH_TREES_EXTRA, 4, singleTree);
export const JADE_PINE_EXTRA_SPOTS = readRows(spots.JADE_PINES_EXTRA, 4, singleTree);

/** Each has a counterpart on the other side of the river. */
export const SPIRIT_FLOWER_CLUSTER_SPOTS = readRows(spots.FLOWER_CLUSTERS, 3, plant);
export const SPIRIT_FLOWER_SPOTS = readRows(spots.SPIRIT_FLOWERS, 4, (x, y, scale, palette) => {
  return { x, y, scale, palette };
});
export const RABBIT_HOMES = readRows(spots.RABBITS, 2, point);

export const RIVER_LOTUS_SPOTS = readRows(spots.LOTUSES, 3, plant);
export const MEADOW_TUFT_SPOTS_LARGE = readRows(spots.TUFTS_LARGE, 2, point);
export const MEADOW_TUFT_SPOTS_SMALL = readRows(spots.TUFTS_SMALL, 2, point);
export const SHORE_PEBBLE_SPOTS = readRows(spots.SHORE_PEBBLES, 4, (x, y, yaw, small) => {
  return { x, y, yaw, isSmall: small === 1 };
});

export const SPIRIT_FLOWER_PALETTES = [
  { petal: 0xff9fd0, emissive: 0xc23c86 },
  { petal: 0xc9b2ff, emissive: 0x6a48d8 },
  { petal: 0x9fe8ff, emissive: 0x1f8fc4 },
  { petal: 0xffe08c, emissive: 0xc8861c },
  { petal: 0xa6ffcf, emissive: 0x1fa868 },
] as const;

export const BUTTERFLY_WING_COLORS = [0xffc84a, 0x7fd8ff, 0xff8fc8, 0xb79cff, 0xfff3c0, 0x8affc0] as const;

function readRows<Row>(numbers: readonly number[], width: number, read: (...row: number[]) => Row): Row[] {
  const rows: Row[] = [];
  for (let at = 0; at < numbers.length; at += width) rows.push(read(...numbers.slice(at, at + width)));
  return rows;
}

function point(x = 0, y = 0): Vec2 {
  return { x, y };
}

function plant(x = 0, y = 0, scale = 1): PlantSpot {
  return { x, y, scale };
}

function pairedTree(x = 0, y = 0, elevM = 0, redElevM = 0, scale = 1): TreeSpot {
  return { x, y, elevM, redElevM, scale };
}

function singleTree(x = 0, y = 0, elevM = 0, scale = 1): TreeSpot {
  return { x, y, elevM, scale };
}
