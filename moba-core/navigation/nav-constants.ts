/** Sizes and step lengths of the navigation grid, in map units. */

export const NAV_CELL_SIZE = 50;

/** Minimum distance between a unit's centre and walls or the edge of the playable area. */
export const NAV_HERO_CLEARANCE = 48;
export const NAV_SMALL_CLEARANCE = 30;

/** Added to a structure's radius to get the area blocked for units' centres. */
export const NAV_HERO_STRUCTURE_PAD = 67;
export const NAV_SMALL_STRUCTURE_PAD = 50;

/** Size of the large squares that list nearby walls and boundary edges. */
export const NAV_WALL_BUCKET_SIZE = 500;
/** If a square lists no boundary edges, the boundary is at least this far away. */
export const NAV_BOUNDARY_EDGE_PAD = 260;

/** Radius within which structures are listed; no caller looks farther ahead. */
export const NAV_STRUCTURE_SURROUNDINGS = 700;

/** Maximum number of cells in one path search: enough for any path on the largest map. */
export const NAV_PATH_NODE_BUDGET = 24000;

/** The eight grid directions: four straight, then four diagonal. Searches use this order. */
export const NAV_DIR_DX: readonly number[] = [1, -1, 0, 0, 1, 1, -1, -1];
export const NAV_DIR_DY: readonly number[] = [0, 0, 1, -1, 1, -1, 1, -1];
/** Step costs in tenths of a cell. */
export const NAV_DIR_COST: readonly number[] = [10, 10, 10, 10, 14, 14, 14, 14];

/** When sliding along an obstacle, these shares of the intended step are tried in order. */
export const NAV_SLIDE_STEP_FACTORS: readonly number[] = [1, 0.85, 0.55];
/** Additional distances from the wall that are tried when sliding. */
export const NAV_SLIDE_NORMAL_OFFSETS: readonly number[] = [0, 2, 5];
/** Turns relative to the intended direction, in radians, tried when a unit cannot slide. */
export const NAV_DETOUR_ANGLES: readonly number[] = [18, -18, 36, -36, 54, -54, 72, -72].map(
  (degrees) => (degrees * Math.PI) / 180,
);
export const NAV_DETOUR_STEP_FACTORS: readonly number[] = [0.92, 0.62];

/** Bits of a cell in `NavGrid.staticGrid`. */
export const NAV_CELL_WALL = 1;
/** The cell is blocked for heroes by thin walls only. */
export const NAV_CELL_THIN = 2;
export const NAV_CELL_HERO_BLOCKED = 4;
export const NAV_CELL_SMALL_BLOCKED = 8;
export const NAV_CELL_OUTSIDE = 16;
export const NAV_CELL_THICK = 32;
/** Only used in `NavGrid.cellFlags`: a ring wall blocks this team there. */
export const NAV_CELL_RING_BLUE = 64;
export const NAV_CELL_RING_RED = 128;
