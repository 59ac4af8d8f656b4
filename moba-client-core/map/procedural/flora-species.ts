import { BufferAttribute, type BufferGeometry } from 'three';
import type { FloraPlan } from '#client/map/procedural/flora-placement';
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

export interface Species {
  plantings: keyof FloraPlan;
  /** `detail` controls how finely the crowns of trees are modelled. */
  shape(detail: number): BufferGeometry;
  /** The same names as in a map file. They make bushes part around units, and leaves sway. */
  meshName: string;
  /** For plants that consist of blades. */
  bladeHeightM?: number;
  isStiff?: boolean;
  castsShadow?: boolean;
  /** For trees with leaves, which have a simplified shape for large distances. */
  hasCrown?: boolean;
}

/** `detail` controls how finely the crown is modelled; 0 is for a tree that is only seen from far away. */
export function shapeSpecies({ shape, bladeHeightM, isStiff }: Species, detail: number): BufferGeometry {
  const geometry = shape(detail);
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

export const SPECIES: readonly Species[] = [
  {
    plantings: 'pines',
    shape: pineShape,
    meshName: 'S38_Foliage_Pines',
    castsShadow: true,
    hasCrown: true,
  },
  {
    plantings: 'peaches',
    shape: peachShape,
    meshName: 'S38_Foliage_Peaches',
    castsShadow: true,
    hasCrown: true,
  },
  {
    plantings: 'maples',
    shape: mapleShape,
    meshName: 'S38_Foliage_Maples',
    castsShadow: true,
    hasCrown: true,
  },
  { plantings: 'shrubs', shape: shrubShape, meshName: 'S38_Foliage_Shrubs', hasCrown: true },
  { plantings: 'rocks', shape: rockShape, meshName: 'S38_Foliage_Rocks', isStiff: true },
  { plantings: 'lotuses', shape: lotusShape, meshName: 'S38_Foliage_LilyPads', isStiff: true },
  {
    plantings: 'lanterns',
    shape: lanternShape,
    meshName: 'S38_Foliage_Lanterns',
    isStiff: true,
    castsShadow: true,
  },
  {
    plantings: 'tufts',
    shape: () =>
      tuftShape({ blades: 7, height: 0.34, width: 0.028, spread: 0.2, root: 0x4c7038, tip: 0x9cc060 }),
    meshName: 'S38_Bush_Tufts',
    bladeHeightM: 0.34,
  },
  {
    plantings: 'flowers',
    shape: () =>
      tuftShape({
        blades: 8,
        height: 0.3,
        width: 0.024,
        spread: 0.26,
        root: 0x4c7038,
        tip: 0x8cb45a,
        flower: 0xfff0d8,
      }),
    meshName: 'S38_Bush_Flowers',
    bladeHeightM: 0.3,
  },
  {
    plantings: 'thickets',
    shape: () =>
      tuftShape({ blades: 12, height: 1.25, width: 0.075, spread: 0.34, root: 0x16382a, tip: 0x6a9c4c }),
    meshName: 'S38_Bush_Thickets',
    bladeHeightM: 1.25,
  },
];
