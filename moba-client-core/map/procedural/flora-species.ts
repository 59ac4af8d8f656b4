import type { BufferGeometry } from 'three';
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
  /** `detail` subdivides the crowns of trees. */
  shape(detail: number): BufferGeometry;
  /** Movement of the tip in the wind, in metres. */
  sway: number;
  isBlades?: boolean;
  castsShadow?: boolean;
  useWallFog?: boolean;
}

export const SPECIES: readonly Species[] = [
  { plantings: 'pines', shape: pineShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'peaches', shape: peachShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'maples', shape: mapleShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'shrubs', shape: shrubShape, sway: 0.02, useWallFog: true },
  { plantings: 'rocks', shape: rockShape, sway: 0, useWallFog: true },
  { plantings: 'lotuses', shape: lotusShape, sway: 0 },
  { plantings: 'lanterns', shape: lanternShape, sway: 0, castsShadow: true, useWallFog: true },
  {
    plantings: 'tufts',
    shape: () =>
      tuftShape({ blades: 7, height: 0.34, width: 0.028, spread: 0.2, root: 0x4c7038, tip: 0x9cc060 }),
    sway: 0.07,
    isBlades: true,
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
    sway: 0.05,
    isBlades: true,
  },
  {
    plantings: 'thickets',
    shape: () =>
      tuftShape({ blades: 12, height: 1.25, width: 0.075, spread: 0.34, root: 0x16382a, tip: 0x6a9c4c }),
    sway: 0.16,
    isBlades: true,
  },
];
