/** Outlines of the classic map's terrain as x, y, x, y ... */

export const WALL_OUTLINES: readonly (readonly number[])[] = [];

export const BUSH_OUTLINES: readonly (readonly number[])[] = [];

export const BOUNDARY_OUTLINE: readonly number[] = [];
