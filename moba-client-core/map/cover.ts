import type { Vector3 } from 'three';
import { rasterizePolygons } from '#client/map/polygon-raster';
import type { BakedStand } from '#client/map/procedural/flora-bake';
import { SPECIES } from '#client/map/procedural/flora-species';
import { wallHeight } from '#client/map/procedural/rock-walls';
import { placeJadePines, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { isFullClassicMap } from '#core/map/layout-geometry';
import type { MapLayout } from '#core/model/map-layout';

/** Side of a cell in metres. */
const CELL_M = 0.3;
/** A crown fills this share of the sphere around the plant. */
const CROWN_SHARE = 0.55;
const LARGE_TREE = { radiusM: 1.6, heightM: 3.8 };
/** Whoever is hidden up to here is hidden for the most part. */
const CHEST_M = 0.8;
/** Nothing further away is high enough to hide somebody from a camera above. */
const REACH_M = 4;
const STEP_M = 0.25;

/** Knows how high the walls, trees and shrubs of a map rise, and so whom they hide. */
export class Cover {
  private readonly cols: number;
  private readonly heightsM: Float32Array;

  constructor(layout: MapLayout) {
    const { width, height, walls } = layout;
    const side = 100 * CELL_M;
    const [cols, rows] = [Math.ceil(width / side), Math.ceil(height / side)];
    this.cols = cols;
    this.heightsM = new Float32Array(cols * rows);
    for (const heightM of new Set(walls.map(wallHeight))) {
      const alike = walls.filter((wall) => wallHeight(wall) === heightM).map(({ polygon }) => polygon);
      const mask = rasterizePolygons(alike, { cols, rows, cellWidth: side, cellHeight: side });
      for (let cell = 0; cell < mask.length; cell += 1) if (mask[cell]) this.heightsM[cell] = heightM;
    }
    if (!isFullClassicMap(layout)) return;
    for (const { x, y, yM } of [...placePeachTrees(), ...placeJadePines()])
      this.raise(x / 100, -y / 100, LARGE_TREE.radiusM, yM + LARGE_TREE.heightM);
  }

  /** Adds the trees and shrubs among the plants of the terrain. */
  plant(stands: readonly BakedStand[]): void {
    for (const { species, shape, places } of stands) {
      if (!SPECIES[species]!.hasCrown) continue;
      for (let at = 0; at < places.length; at += 16) {
        const size = places[at + 5]!;
        const crownM = CROWN_SHARE * shape.radius * size;
        const topM = places[at + 13]! + shape.centre[1] * size + crownM;
        this.raise(places[at + 12]!, places[at + 14]!, crownM, topM);
      }
    }
  }

  /** Whether most of a body is hidden from the eye. Called for every hero and frame; allocates nothing. */
  hides(feet: Vector3, eye: Vector3): boolean {
    const distance = Math.hypot(eye.x - feet.x, eye.z - feet.z);
    const chestY = feet.y + CHEST_M;
    for (let m = STEP_M; m < REACH_M; m += STEP_M) {
      const share = m / distance;
      const cell = this.cellAt(feet.x + share * (eye.x - feet.x), feet.z + share * (eye.z - feet.z));
      if (this.heightsM[cell]! > chestY + share * (eye.y - chestY)) return true;
    }
    return false;
  }

  private raise(x: number, z: number, radiusM: number, heightM: number): void {
    for (let dx = -radiusM; dx <= radiusM; dx += CELL_M) {
      for (let dz = -radiusM; dz <= radiusM; dz += CELL_M) {
        const cell = this.cellAt(x + dx, z + dz);
        this.heightsM[cell] = Math.max(heightM, this.heightsM[cell]!);
      }
    }
  }

  /** -1 beside the map. */
  private cellAt(x: number, z: number): number {
    const column = Math.floor(x / CELL_M);
    return column >= 0 && column < this.cols ? Math.floor(-z / CELL_M) * this.cols + column : -1;
  }
}
