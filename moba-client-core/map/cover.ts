import type { Vector3 } from 'three';
import { rasterizePolygons } from '#client/map/polygon-raster';
import type { BakedStand } from '#client/map/procedural/flora-bake';
import { SPECIES } from '#client/map/procedural/flora-species';
import { wallHeight } from '#client/map/procedural/rock-walls';
import { mapScale } from '#client/map/procedural/terrain-fields';
import { coreToScene, type ScenePoint } from '#client/platform/scene-coordinates';
import { placeJadePines, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { TORCH_ANCHORS } from '#client/scenery/palaces/torch-anchors';
import { isFullClassicMap } from '#core/map/layout-geometry';
import type { MapLayout } from '#core/model/map-layout';

/** Side of a cell in metres. */
const CELL_M = 0.3;
/** A crown fills this share of the sphere around the plant. */
const CROWN_SHARE = 0.55;
const LARGE_TREE = { radiusM: 1.6, heightM: 3.8 };
/** The fire's bowl or lantern, above the post or pier. */
const TORCH = { radiusM: 0.6, heightM: 1.4 };
/** Nothing that stands on a map is higher. */
const HIGHEST_M = 7.5;
/** Whoever is hidden up to here is hidden for the most part. */
const CHEST_M = 0.8;
const STEP_M = 0.25;

/** Knows how high the walls, torches, trees and shrubs of a map rise, and so whom they hide. */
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
      for (let cell = 0; cell < mask.length; cell += 1) if (mask[cell]) this.raise(cell, heightM);
    }
    const scale = mapScale(layout);
    const torches = layout.variant === 'aram' ? [] : TORCH_ANCHORS;
    for (const { at, topM } of torches) this.add({ x: scale * at.x, y: topM, z: -scale * at.y }, TORCH);
    const trees = isFullClassicMap(layout) ? [...placePeachTrees(), ...placeJadePines()] : [];
    for (const { x, y, yM } of trees) this.add({ ...coreToScene(x, y), y: yM }, LARGE_TREE);
  }

  /** Adds the trees and shrubs among the plants of the terrain. */
  plant(stands: readonly BakedStand[]): void {
    for (const { species, shape, places } of stands) {
      if (!SPECIES[species]!.hasCrown) continue;
      for (let at = 0; at < places.length; at += 16) {
        const size = places[at + 5]!;
        const radiusM = CROWN_SHARE * shape.radius * size;
        const foot = { x: places[at + 12]!, y: places[at + 13]!, z: places[at + 14]! };
        this.add(foot, { radiusM, heightM: shape.centre[1] * size + radiusM });
      }
    }
  }

  /** Adds something upright. */
  add({ x, y, z }: ScenePoint, { radiusM, heightM }: { radiusM: number; heightM: number }): void {
    for (let dx = -radiusM; dx <= radiusM; dx += CELL_M)
      for (let dz = -radiusM; dz <= radiusM; dz += CELL_M)
        this.raise(this.cellAt(x + dx, z + dz), y + heightM);
  }

  /** Whether most of a body is hidden from the eye. Called for every hero and frame; allocates nothing. */
  hides(feet: Vector3, eye: Vector3): boolean {
    const distance = Math.hypot(eye.x - feet.x, eye.z - feet.z);
    const chestY = feet.y + CHEST_M;
    for (let m = STEP_M; m < distance; m += STEP_M) {
      const share = m / distance;
      const sightY = chestY + share * (eye.y - chestY);
      if (sightY > HIGHEST_M) return false;
      const cell = this.cellAt(feet.x + share * (eye.x - feet.x), feet.z + share * (eye.z - feet.z));
      if (this.heightsM[cell]! > sightY) return true;
    }
    return false;
  }

  private raise(cell: number, topM: number): void {
    if (topM > this.heightsM[cell]!) this.heightsM[cell] = topM;
  }

  /** Outside the array if beside the map. */
  private cellAt(x: number, z: number): number {
    const column = Math.floor(x / CELL_M);
    return column >= 0 && column < this.cols ? Math.floor(-z / CELL_M) * this.cols + column : -1;
  }
}
