import { type BufferGeometry, Matrix4, Quaternion, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { FloraPlan, Planting } from '#client/map/procedural/flora-placement';
import { SPECIES, type Species, shapeSpecies } from '#client/map/procedural/flora-species';
import { type PackedGeometry, packGeometry } from '#client/map/procedural/packed-geometry';
import { RIVER_SURFACE_M } from '#client/map/river-water';

/** All plants of one kind. */
export interface BakedStand {
  /** Index into the table of species. */
  species: number;
  shape: PackedGeometry;
  /** Index at which the simplified shape for large distances begins. */
  afarFrom?: number;
  /** The matrices of the plants. */
  places: Float32Array;
}

type GroundHeight = (x: number, y: number) => number;

const MATRIX_SIZE = 16;

/** `detail` controls how finely the crowns of trees are modelled. */
export function bakeFlora(plan: FloraPlan, detail: number, groundHeight: GroundHeight): BakedStand[] {
  return SPECIES.flatMap((kind, species) => {
    const { plantings } = kind;
    if (plan[plantings].length === 0) return [];
    const places = placePlants(plan[plantings], groundHeight);
    return { species, ...shapeStand(kind, detail), places };
  });
}

function shapeStand(kind: Species, detail: number): Pick<BakedStand, 'shape' | 'afarFrom'> {
  const near = shapeSpecies(kind, detail);
  if (!kind.hasCrown) return { shape: packGeometry(near) };
  const both: BufferGeometry = mergeGeometries([near, shapeSpecies(kind, 0)]);
  return { shape: packGeometry(both), afarFrom: near.index!.count };
}

function placePlants(plantings: readonly Planting[], groundHeight: GroundHeight): Float32Array {
  const matrices = new Float32Array(plantings.length * MATRIX_SIZE);
  const matrix = new Matrix4();
  const position = new Vector3();
  const rotation = new Quaternion();
  const scale = new Vector3();
  const up = new Vector3(0, 1, 0);
  for (const [index, { x, y, lift, turn, scale: size, floats }] of plantings.entries()) {
    const height = (floats ? RIVER_SURFACE_M + 0.02 : groundHeight(x, y)) + lift;
    position.set(x / 100, height, -y / 100);
    rotation.setFromAxisAngle(up, turn);
    scale.setScalar(size);
    matrix.compose(position, rotation, scale).toArray(matrices, index * MATRIX_SIZE);
  }
  return matrices;
}
