/*
 * Gathers what surrounds the battlefield: the rock beneath it, four corner cliffs with their
 * pines, six waterfalls and the perimeter of clouds. Coordinates are those of the field, which
 * covers x from 0 to `W` and z from `-W` to 0. The table of corner cliffs is read twice, for the
 * rocks and for their groves, so moving or resizing a cliff takes its trees along.
 */
import type { Vector3Tuple } from 'three';
import { SCENE_MAP_EXTENT_M as W } from '#client/platform/scene-coordinates';
import { packGeometry } from '#client/render/packed-geometry';
import { buildCloudTopPerimeter } from '#client/scenery/sky-realm/cloud-perimeter';
import { Compound, type RealmPart, type SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import {
  floatingPeak,
  lyingAt,
  type PeakPlan,
  waterParts,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { createFloatingIslandUndersideGeo } from '#client/scenery/sky-realm/shapes/island-underside';
import { placedAt } from '#client/scenery/sky-realm/shapes/piece-table';
import { sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { createCurvedWaterfallGeo } from '#client/scenery/sky-realm/shapes/waterfall-sheet';

/** The rock below the battlefield, and the waterfalls at its edge. */
export function buildFloatingIslandEdge(rules: SculptingRules): RealmPart {
  const rock = packGeometry(createFloatingIslandUndersideGeo(rules.cliffStyle));
  return {
    name: 'XianxiaFloatingIslandEdge',
    parts: [
      { name: 'FloatingIslandUnderside', look: 'cliffRockMat', shape: rock },
      ...CORNER_CLIFFS.map((plan) => floatingPeak(rules, { ...plan, isPlateau: true })),
      ...CORNER_CLIFFS.map(plantGrove),
      { name: 'XianxiaRimWaterfalls', parts: rimWaterfalls() },
      buildCloudTopPerimeter(rules),
    ],
  };
}

/** Behind a fountain, this space is taken by the halls of the palace, so trees start further out. */
const HALLS_M = 15;

/**
 * `clearOfField` is the margin in metres that `plantGrove` keeps around the field; corners without
 * it use the default from `GROVE`.
 */
const CORNER_CLIFFS: readonly (PeakPlan & { at: Vector3Tuple; clearOfField?: number })[] = [
  {
    name: 'BlueFountainFloatingCliff',
    seed: 71.3,
    radius: 25,
    depth: 42,
    at: [-4.5, -1.35, 4.5],
    clearOfField: HALLS_M,
  },
  {
    name: 'RedFountainFloatingCliff',
    seed: 89.7,
    radius: 25,
    depth: 42,
    at: [W + 4.5, -1.35, -W - 4.5],
    clearOfField: HALLS_M,
  },
  { name: 'NWCornerFloatingCliff', seed: 43.1, radius: 22, depth: 36, at: [-3.2, -0.55, -W - 3.2] },
  {
    name: 'SECornerFloatingCliff',
    seed: 57.9,
    radius: 18.5,
    depth: 36,
    warmth: 0.15,
    at: [145.5, -0.55, -3.2],
  },
];

/** The golden angle keeps the trees of a group from standing in a line. */
const TURN_BETWEEN_TREES = 2.4;
/**
 * `spots` counts the places tried, not the trees: those on or near the field are left empty.
 */
const GROVE = { spots: 34, clearOfField: 5, colours: [0x52b87c, 0x3b9b88, 0x6fb25a, 0xff86bd] };

/** Pines on the parts of a corner's plateau that are visible outside the battlefield. */
function plantGrove(cliff: (typeof CORNER_CLIFFS)[number]): RealmPart {
  const { seed, radius, clearOfField = GROVE.clearOfField } = cliff;
  const [x0, y0, z0] = cliff.at;
  const parts: RealmPart[] = [];
  for (let spot = 0; spot < GROVE.spots; spot += 1) {
    const turn = seed + spot * TURN_BETWEEN_TREES;
    // The square root gives each spot the same share of the area, so trees do not crowd the
    // middle. For a radius of 25 the first spot is about 2.6 m out and the last about 21.3 m,
    // inside the 0.86 limit.
    const out = 0.86 * radius * Math.sqrt((spot + 0.5) / GROVE.spots);
    const x = x0 + out * Math.cos(turn);
    const z = z0 + out * Math.sin(turn);
    // Measures from the middle of the field along the larger of the two axes, so the excluded zone
    // is a square. With a margin of 5, a spot at x = -3 beside the field is skipped and one at x =
    // -6 is planted. Being far enough out on one axis is sufficient.
    if (Math.max(Math.abs(x - W / 2), Math.abs(z + W / 2)) < W / 2 + clearOfField) continue;
    // Colour and size depend on the spot and not on the number of trees planted, so a different
    // margin leaves the remaining trees as they were. Colours repeat after four spots and sizes,
    // from 0.6 to 1, after five.
    const colour = GROVE.colours[spot % GROVE.colours.length]!;
    const scale = 0.6 + 0.1 * (spot % 5);
    // Each is a shape of its own, because the camera at the fountain sees only some of them.
    const pine = new Compound({ trunk: 'trunkMat', foliage: 'foliageMat' });
    buildCliffPineGeos({ at: [x, y0, z], scale, yaw: turn, colour }, pine.lists);
    parts.push(...pine.toParts());
  }
  return { name: 'CornerGrove', parts };
}

interface RimFall {
  at: Vector3Tuple;
  /** In degrees; 0 faces +z. */
  yaw: number;
  width: number;
  height: number;
}

/**
 * Each yaw points away from the field: -90 on the side of negative x, 90 beyond `W`, and diagonals
 * at two corners. A new fall needs the same, because its mist is moved out along this direction.
 */
const RIM_FALLS: readonly RimFall[] = [
  { at: [-3.5, -2.8, -W - 2.5], yaw: -135, width: 12, height: 52 },
  { at: [W + 3.5, -2.8, 2.5], yaw: 45, width: 12, height: 52 },
  { at: [-17.5, -3.2, -97], yaw: -90, width: 9.2, height: 48 },
  { at: [W + 17, -3.2, -60], yaw: 90, width: 9.2, height: 48 },
  { at: [62, -3.4, -W - 15], yaw: 180, width: 8.4, height: 46 },
  { at: [112, -4.2, 14.5], yaw: 0, width: 7.8, height: 44 },
];
/**
 * Shared by all falls and independent of their length. It is one below the island height of the
 * highest cloud layer, -14.5.
 */
const MIST_HEIGHT = -15.5;

function rimWaterfalls(): RealmPart[] {
  return RIM_FALLS.map(({ at, yaw, width, height }, index) => {
    const [x, y, z] = at;
    const turn = (yaw * Math.PI) / 180;
    const parts = waterParts(({ water, mist }) => {
      // Position and turn are baked into the shapes, so the part itself carries neither.
      water.add(createCurvedWaterfallGeo(width, height, 3.2), placedAt(x, y, z, turn));
      // Moves the mist 4.2 m along the direction the fall faces: for a yaw of 90 that is entirely
      // along +x.
      const out = lyingAt(x + 4.2 * Math.sin(turn), MIST_HEIGHT, z + 4.2 * Math.cos(turn));
      mist.add(sharedShape('plane', [24, 24]), out);
    });
    return { name: `XianxiaRimWaterfall_${index}`, parts };
  });
}
