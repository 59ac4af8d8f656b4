import type { FloraPlan } from '#client/map/procedural/flora-placement';

export interface Species {
  plantings: keyof FloraPlan;
  /** The same names as in a map file. They make bushes part around units, and leaves sway. */
  meshName: string;
  /** For plants that consist of blades. */
  bladeHeightM?: number;
  isStiff?: boolean;
  castsShadow?: boolean;
  /** For trees with leaves, which have a simplified shape for large distances. */
  hasCrown?: boolean;
}

export const SPECIES: readonly Species[] = [
  {
    plantings: 'pines',
    meshName: 'S38_Foliage_Pines',
    castsShadow: true,
    hasCrown: true,
  },
  {
    plantings: 'peaches',
    meshName: 'S38_Foliage_Peaches',
    castsShadow: true,
    hasCrown: true,
  },
  {
    plantings: 'maples',
    meshName: 'S38_Foliage_Maples',
    castsShadow: true,
    hasCrown: true,
  },
  { plantings: 'shrubs', meshName: 'S38_Foliage_Shrubs', hasCrown: true },
  { plantings: 'rocks', meshName: 'S38_Foliage_Rocks', isStiff: true },
  { plantings: 'lotuses', meshName: 'S38_Foliage_LilyPads', isStiff: true },
  {
    plantings: 'lanterns',
    meshName: 'S38_Foliage_Lanterns',
    isStiff: true,
    castsShadow: true,
  },
  {
    plantings: 'tufts',
    meshName: 'S38_Bush_Tufts',
    bladeHeightM: 0.34,
  },
  {
    plantings: 'flowers',
    meshName: 'S38_Bush_Flowers',
    bladeHeightM: 0.3,
  },
  {
    plantings: 'thickets',
    meshName: 'S38_Bush_Thickets',
    bladeHeightM: 1.25,
  },
];
