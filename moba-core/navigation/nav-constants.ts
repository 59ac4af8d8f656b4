/** Sizes and steps of the navigation grid, in map units. */

export const NAV_CELL_SIZE = 50;

/** How far a unit's centre keeps from walls and from the playable edge. */
export const NAV_HERO_CLEARANCE = 48;
export const NAV_SMALL_CLEARANCE = 30;

/** A structure blocks centres within its radius plus this. */
export const NAV_HERO_STRUCTURE_PAD = 67;
export const NAV_SMALL_STRUCTURE_PAD = 50;

/** Coarse buckets that list the walls and boundary edges near them. */
export const NAV_WALL_BUCKET_SIZE = 500;
/** An empty boundary bucket means that the boundary is at least this far away. */
export const NAV_BOUNDARY_EDGE_PAD = 260;

/** Farther than anybody looks ahead for structures in the way. */
export const NAV_STRUCTURE_SURROUNDINGS = 700;

/** Most cells that one path search closes: enough between any two places of the largest map. */
export const NAV_PATH_NODE_BUDGET = 24000;

/** The eight grid directions: four straight, then four diagonal. Searches expand them in this order. */
export const NAV_DIR_DX: readonly number[] = [1, -1, 0, 0, 1, 1, -1, -1];
export const NAV_DIR_DY: readonly number[] = [0, 0, 1, -1, 1, -1, 1, -1];
/** Step costs in tenths of a cell. */
export const NAV_DIR_COST: readonly number[] = [10, 10, 10, 10, 14, 14, 14, 14];

/** Shares of the wanted step that a slide along an obstacle tries, longest first. */
export const NAV_SLIDE_STEP_FACTORS: readonly number[] = [1, 0.85, 0.55];
/** Extra pushes away from the wall that a slide tries. */
export const NAV_SLIDE_NORMAL_OFFSETS: readonly number[] = [0, 2, 5];
/** Turns off the wanted direction, in radians, that a blocked unit tries when it cannot slide. */
export const NAV_DETOUR_ANGLES: readonly number[] = [18, -18, 36, -36, 54, -54, 72, -72].map(
  (degrees) => (degrees * Math.PI) / 180,
);
export const NAV_DETOUR_STEP_FACTORS: readonly number[] = [0.92, 0.62];

/** Bits of a cell in `NavGrid.staticGrid`. */
export const NAV_CELL_WALL = 1;
/** Thin walls and nothing else block the cell for heroes. */
export const NAV_CELL_THIN = 2;
export const NAV_CELL_HERO_BLOCKED = 4;
export const NAV_CELL_SMALL_BLOCKED = 8;
export const NAV_CELL_OUTSIDE = 16;
export const NAV_CELL_THICK = 32;
/** Set in `NavGrid.cellFlags` only: a ring wall blocks the team there. */
export const NAV_CELL_RING_BLUE = 64;
export const NAV_CELL_RING_RED = 128;
