import { Matrix4, PlaneGeometry, type Vector3Tuple } from 'three';
import { packGeometry } from '#client/render/packed-geometry';
import type { RealmLook, RealmPart, SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import { createFloatingPeakGeo, drawGroupOf } from '#client/scenery/sky-realm/shapes/floating-rock';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { placedAt } from '#client/scenery/sky-realm/shapes/piece-table';
import { sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { createCurvedWaterfallGeo } from '#client/scenery/sky-realm/shapes/waterfall-sheet';

/** A building on its own island. It faces +z, and the top of the island is at the origin. */
interface Sanctuary {
  name: string;
  parts: RealmPart[];
}

/** `seed` determines the shape of the island's rock. */
export type SanctuaryBuilder = (rules: SculptingRules, seed: number) => Sanctuary;

export interface PeakPlan {
  seed: number;
  radius: number;
  depth: number;
  warmth?: number;
  isPlateau?: boolean;
  name?: string;
  at?: Vector3Tuple;
}

export function floatingPeak({ cliffStyle }: SculptingRules, plan: PeakPlan): RealmPart {
  const { seed, radius, depth, warmth, isPlateau, ...place } = plan;
  const rock = createFloatingPeakGeo(seed, radius, depth, warmth, isPlateau, cliffStyle);
  return {
    ...place,
    parts: [
      { look: 'cliffRockMat', shape: packGeometry(drawGroupOf(rock, 0)) },
      { look: 'summitGrassMat', shape: packGeometry(drawGroupOf(rock, 1)) },
    ],
  };
}

/** A rotating disc of light behind a sanctuary. `speed` is in radians per second. */
export function sanctuaryHalo(look: RealmLook, side: number, at: Vector3Tuple, speed: number): RealmPart {
  const shape = packGeometry(new PlaneGeometry(side, side));
  return { look, shape, at, ornament: { kind: 'halo', speed } };
}

interface TwinWaterfalls {
  /** Distance from the centre to each waterfall. */
  halfSpan: number;
  y: number;
  z: number;
  width: number;
  height: number;
  mistY: number;
}

/**
 * What a sanctuary adds to its parts: a waterfall on each side of its front, with a pool and rising mist below.
 */
export function addSanctuaryTwinWaterfalls(falls: TwinWaterfalls): RealmPart[] {
  const { halfSpan, y, z, width, height, mistY } = falls;
  const sheet = createCurvedWaterfallGeo(width, height, 3.2);
  const pool = sharedShape('plane', [3.6 * width, 3.6 * width]);
  const plume = sharedShape('plane', [2.8 * width, 2.1 * width]);
  return waterParts(({ water, mist }) => {
    for (const side of [-1, 1]) {
      const x = side * (halfSpan + 1.8);
      water.add(sheet, placedAt(side * halfSpan, y, z, 0.52 * side));
      mist.add(pool, lyingAt(x, mistY, z + 3.2));
      mist.add(plume, placedAt(x, mistY + 4.8, z + 3.2, 0.52 * side));
    }
  });
}

/** The falling water and the mist below it, as one mesh each. */
export function waterParts(pour: (lists: Record<'water' | 'mist', PieceList>) => void): RealmPart[] {
  const falls = { water: new PieceList(), mist: new PieceList() };
  pour(falls);
  return [
    { look: 'waterfallMat', shape: packGeometry(falls.water.build()) },
    { look: 'mistPlumeMat', shape: packGeometry(falls.mist.build()) },
  ];
}

/** Rotates a vertical plane so that it faces up. */
export function lyingAt(x: number, y: number, z: number) {
  return placedAt(x, y, z).multiply(LYING);
}

const LYING = new Matrix4().makeRotationX(-Math.PI / 2);
