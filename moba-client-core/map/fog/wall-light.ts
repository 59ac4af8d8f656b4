import { FOG_TEX_SIZE, VISIBLE } from '#client/map/fog/fog-grid';
import { rasterizeOutside, rasterizePolygons } from '#client/map/polygon-raster';
import type { MapLayout } from '#core/model/map-layout';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

/** Brightness of a wall cell by its distance from visible ground. */
const WALL_FOG_LEVELS = [255, 255, 255, 250, 240, 222, 198, 170, 144] as const;
const WALL_FOG_MAX_DIST = WALL_FOG_LEVELS.length - 1;
const STRAIGHT_STEP = 2;
const DIAGONAL_STEP = 3;
const FAR = 255;
const ROW = FOG_TEX_SIZE;
/**
 * Distances are stored like texels, with a border that is never lit, so that every cell has eight neighbours.
 */
const MARGIN = ROW + 1;

/** Lets the light of visible ground continue a few cells into the walls next to it. */
export class WallLight {
  /** By texel: 1 inside walls that block sight, and outside the playable area. */
  private readonly isWall = new Uint8Array(ROW * ROW);
  /** The indexes of these texels in ascending order. */
  private readonly wallTexels: Int32Array;
  private readonly distances = new Uint8Array(MARGIN + ROW * ROW).fill(FAR);

  constructor({ walls, outerBoundary, width, height }: MapLayout) {
    const side = FOG_GRID_SIDE;
    const grid = { cols: side, rows: side, cellWidth: width / side, cellHeight: height / side };
    const blinds = walls.filter(({ blocksVision }) => blocksVision).map(({ polygon }) => polygon);
    const inWall = rasterizePolygons(blinds, grid);
    const outside = rasterizeOutside(outerBoundary, grid);
    const texels: number[] = [];
    for (let cell = 0; cell < inWall.length; cell += 1) {
      if (inWall[cell] || outside[cell]) texels.push(Math.floor(cell / side) * ROW + (cell % side));
    }
    for (const texel of texels) this.isWall[texel] = 1;
    this.wallTexels = Int32Array.from(texels);
  }

  /** Writes the wall fog for a ground fog. Called with every vision update; allocates nothing. */
  derive(ground: Uint8Array, wallFog: Uint8Array): void {
    const { distances, wallTexels } = this;
    wallFog.set(ground);
    for (let first = 0; first < FOG_GRID_SIDE * ROW; first += ROW) {
      for (let at = first; at < first + FOG_GRID_SIDE; at += 1) {
        distances[MARGIN + at] = ground[at] === VISIBLE ? 0 : FAR;
      }
    }
    for (let pass = 0; pass < WALL_FOG_MAX_DIST / STRAIGHT_STEP; pass += 1) if (!this.spread()) break;
    for (let k = 0; k < wallTexels.length; k += 1) {
      const distance = distances[MARGIN + wallTexels[k]!]!;
      if (distance <= WALL_FOG_MAX_DIST) this.light(wallFog, wallTexels[k]!, WALL_FOG_LEVELS[distance]!);
    }
  }

  /** One pass over the walls. Returns false when no distance became shorter. */
  private spread(): boolean {
    const { distances: d, wallTexels } = this;
    let hasChanged = false;
    for (let k = 0; k < wallTexels.length; k += 1) {
      const at = MARGIN + wallTexels[k]!;
      if (d[at]! <= STRAIGHT_STEP) continue;
      const straight = Math.min(d[at - 1]!, d[at + 1]!, d[at - ROW]!, d[at + ROW]!);
      const diagonal = Math.min(d[at - ROW - 1]!, d[at - ROW + 1]!, d[at + ROW - 1]!, d[at + ROW + 1]!);
      const best = Math.min(straight + STRAIGHT_STEP, diagonal + DIAGONAL_STEP);
      if (best >= d[at]! || best > WALL_FOG_MAX_DIST) continue;
      d[at] = best;
      hasChanged = true;
    }
    return hasChanged;
  }

  /** Lights a wall cell, and the open ground at its foot. */
  private light(wallFog: Uint8Array, texel: number, level: number): void {
    for (let middle = texel - ROW; middle <= texel + ROW; middle += ROW) {
      for (let at = Math.max(0, middle - 1); at <= middle + 1; at += 1) {
        if ((at === texel || this.isWall[at] === 0) && wallFog[at]! < level) wallFog[at] = level;
      }
    }
  }
}
