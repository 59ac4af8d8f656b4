import { BufferAttribute, type BufferGeometry, Matrix4, Quaternion, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { FloraPlan, Planting } from '#client/map/procedural/flora-placement';
import {
  lanternShape,
  lotusShape,
  mapleShape,
  peachShape,
  pineShape,
  rockShape,
  shrubShape,
  tuftShape,
} from '#client/map/procedural/flora-shapes';
import { SPECIES, type Species } from '#client/map/procedural/flora-species';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';
import { type PackedGeometry, packGeometry } from '#client/render/packed-geometry';

/** All plants of one kind. */
export interface BakedStand {
  /** Index into the table of species. */
  species: number;
  shape: PackedGeometry;
  /** Index at which the simplified shape for large distances begins. */
  simpleShapeFrom?: number;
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
    // Reeds are rooted just below the surface, where their roots can be seen.
    const rootHeight = (x: number, y: number) => Math.max(groundHeight(x, y), RIVER_SURFACE_M - 0.12);
    const places = placePlants(plan[plantings], kind.bladeHeightM ? rootHeight : groundHeight);
    return { species, ...shapeStand(kind, detail), places };
  });
}

function shapeStand(kind: Species, detail: number): Pick<BakedStand, 'shape' | 'simpleShapeFrom'> {
  const near = shapeSpecies(kind, detail);
  if (!kind.hasCrown) return { shape: packGeometry(near) };
  const both: BufferGeometry = mergeGeometries([near, shapeSpecies(kind, 0)]);
  return { shape: packGeometry(both), simpleShapeFrom: near.index!.count };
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

/** `detail` controls how finely the crown is modelled; 0 is for a tree that is only seen from far away. */
function shapeSpecies({ plantings, bladeHeightM, isStiff }: Species, detail: number): BufferGeometry {
  const geometry = SHAPES[plantings](detail);
  // The builder adds data for animated limbs, which plants do not need.
  geometry.deleteAttribute('limb');
  if (!bladeHeightM) geometry.setAttribute('uv1', swayOf(geometry, isStiff ? 0 : 1));
  return geometry;
}

/**
 * How strongly each vertex moves in the wind, and a random number that keeps the plants of a species from
 * moving in step.
 */
function swayOf(geometry: BufferGeometry, most: number): BufferAttribute {
  const position = geometry.getAttribute('position');
  const values = new Float32Array(position.count * 2);
  for (let i = 0; i < position.count; i += 1) {
    values[i * 2] = (most * Math.max(0, position.getY(i))) / FULL_SWAY_M;
    values[i * 2 + 1] = 0.3;
  }
  return new BufferAttribute(values, 2);
}

/** Vertices at least this high above the ground move fully with the wind. */
const FULL_SWAY_M = 3.4;

/** `detail` controls how finely the crowns of trees are modelled. */
const SHAPES: Readonly<Record<keyof FloraPlan, (detail: number) => BufferGeometry>> = {
  pines: pineShape,
  peaches: peachShape,
  maples: mapleShape,
  shrubs: shrubShape,
  rocks: rockShape,
  lotuses: lotusShape,
  lanterns: lanternShape,
  tufts: () =>
    tuftShape({ blades: 7, height: 0.34, width: 0.028, spread: 0.2, root: 0x4c7038, tip: 0x9cc060 }),
  flowers: () =>
    tuftShape({
      blades: 8,
      height: 0.3,
      width: 0.024,
      spread: 0.26,
      root: 0x4c7038,
      tip: 0x8cb45a,
      flower: 0xfff0d8,
    }),
  thickets: () =>
    tuftShape({ blades: 12, height: 1.25, width: 0.055, spread: 0.34, root: 0x16382a, tip: 0x6a9c4c }),
};
