import { MathUtils, RingGeometry } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { REGION_FRAME } from '#adventure/world/catalog/regions/populate';
import { landformHeight } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import type { WorldPropPlacement } from '#adventure/world-scene/map/map-meta';
import { GOLD, matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { boulder, box, cylinder, hewn, turned } from '#client/assets/fallback/solids';
import { createRockNoise } from '../../map/rock-noise';
import { range } from '../modelling/shapes';
import { addCrag } from './crag';
import type { MapFrame } from './map-frame';
import { PALE_STONE, shaded } from './prop-parts';

/** What players see beyond the edge of a region, where nobody can walk. */
interface Horizon {
  /** Added to the height of the land beyond the map's square; without it there is no such land. */
  rise?(x: number, z: number): number;
  /** Bands of the region's liquid that flow down to it; points without a height lie on the land. */
  falls: readonly { width: number; through: readonly (readonly [x: number, z: number, y?: number])[] }[];
  sculpt?(s: FigureSculptor): void;
  /** Mountains, walls and buildings that are too far away to reach. */
  props: readonly WorldPropPlacement[];
}

type Span = readonly [number, number];

const { PI, sin, cos, hypot } = Math;
const rock = createRockNoise('horizon');
/** Smooth noise between -1 and 1, with features of the given size in metres. */
const swell = (x: number, z: number, size: number) => rock((170 * x) / size, (170 * z) / size);
const at = (degrees: number, r: number, y: number): Triple => [
  r * sin((degrees * PI) / 180),
  y,
  r * cos((degrees * PI) / 180),
];

/** Single mountains around the region, each in a different direction. */
function peaks(type: string, count: number, [near, far]: Span, [least, most]: Span): WorldPropPlacement[] {
  return range(count).map((k) => {
    const share = ((k * 7) % count) / count;
    const [x, y, z] = at((360 * (k + 0.7 * sin(5 * k))) / count, near + (far - near) * share, 0);
    const scale = least + (most - least) * (0.6 * share + 0.4 * Math.abs(sin(3 * k)));
    return { type, x, y, z, rotY: 2.4 * k, scale };
  });
}

const clouds = (count: number, low: number): WorldPropPlacement[] =>
  peaks('prop_cloud', count, [170, 330], [0.9, 2.4]).map((cloud, k) => ({
    ...cloud,
    y: low + 50 * Math.abs(sin(2.3 * k)),
    rotY: Math.atan2(cloud.x, cloud.z),
  }));

/** A wall around the capital, with a tower at each corner and gates on both axes. */
const cityWall = range(24).flatMap((k): WorldPropPlacement[] => {
  const [x, , z] = at(15 * k, 117, 0);
  const [towerX, , towerZ] = at(15 * k + 7.5, 118, 0);
  return [
    { type: k % 6 ? 'prop_city_wall' : 'prop_city_gate', x, y: 0, z, rotY: (k * PI) / 12 + PI },
    { type: 'prop_wall_tower', x: towerX, y: 0, z: towerZ },
  ];
});

/** The palace above the capital: halls on the steps of the northern mountain. */
const PALACE = range(4).map((k) => ({
  y: 12 + 15 * k,
  z: -152 - 24 * k,
  width: 104 - 20 * k,
  scale: 2.4 + 0.3 * k,
}));

function addPalaceSteps(s: FigureSculptor): void {
  for (const { y, z, width } of PALACE) {
    s.add(hewn(box(width, 44, 40)), PALE_STONE, { at: [0, y - 22, z - 6] });
    s.add(box(9, 1, 26), GOLD, { at: [0, y - 7, z + 20], turn: [0.6, 0, 0] });
  }
}

const palaceHalls = PALACE.flatMap(({ y, z, width, scale }, k): WorldPropPlacement[] => [
  { type: 'prop_hall', x: 0, y, z: z - 4, scale },
  ...[-1, 1].map((side) => ({
    type: k % 2 ? 'prop_hall' : 'prop_pagoda',
    x: 0.4 * side * width,
    y,
    z,
    scale: 1.8 - 0.1 * k,
  })),
]);

/** Floating rocks with a green top and a building or a tree on it. */
const ISLES = [
  { at: at(205, 165, 29), size: 1.7, type: 'prop_pagoda' },
  { at: at(150, 150, 23), size: 1.3, type: 'prop_pavilion' },
  { at: at(70, 170, 30), size: 1.5, type: 'prop_pagoda' },
  { at: at(300, 160, 26), size: 1.4, type: 'prop_pavilion' },
  { at: at(10, 175, 28), size: 1.5, type: 'prop_pagoda' },
] as const;

function addIsle(s: FigureSculptor, { at, size }: (typeof ISLES)[number]): void {
  s.within({ at, scale: size }, () => {
    s.add(cylinder(7.6, 8, 0.9, 16), shaded(0x6c9c58, 0x88a878), { at: [0, -0.3, 0] });
    // A crag that hangs upside down.
    s.within({ turn: [PI, 0, 0] }, () =>
      addCrag(s, {
        at: [0, 0.4, 0],
        tall: 15,
        seed: Math.round(10 * size),
        look: { top: 0xa8c0c0, rock: 0xc8d4ec, girth: 0.5 },
      }),
    );
  });
}

const isleProps = ISLES.flatMap(({ at: [x, y, z], size, type }): WorldPropPlacement[] => [
  { type, x, y, z, scale: size },
  ...range(4).map((k) => ({
    type: 'prop_pine',
    x: x + 6 * size * sin(1.7 * k + size),
    y,
    z: z + 6 * size * cos(1.7 * k + size),
    scale: 0.8 * size,
  })),
]);

const VOLCANO = {
  x: 0,
  z: -235,
  profile: [
    [150, -8],
    [96, 22],
    [58, 62],
    [34, 104],
    [25, 118],
    [19, 108],
    [0, 100],
  ],
} as const;

/** A stream of lava from the crater down the side that faces the region. */
function lavaStream(degrees: number, width: number): Horizon['falls'][number] {
  const through = range(13).map((k) => {
    const along = (k / 12) * 3.98;
    const from = Math.min(3, Math.floor(along));
    const [lower, upper] = [VOLCANO.profile[4 - from - 1]!, VOLCANO.profile[4 - from]!];
    const share = along - from;
    const r = upper[0] + (lower[0] - upper[0]) * share;
    const y = upper[1] + (lower[1] - upper[1]) * share;
    const [x, , z] = at(degrees + 5 * sin(1.3 * k), r + 1.5, 0);
    return [VOLCANO.x + x, VOLCANO.z + z, y + 1.2] as const;
  });
  return { width, through };
}

/** From the hills to the cliff at the valley's edge, and over it into the river. */
const BROOK = [
  ...range(9).map((k) => [120.8 + 1.15 * k, -44, 17.3 * (1 - (1 - k / 8) ** 2)] as const),
  ...range(24).map((k) => [132 + 2.2 * k, -44 - 3 * sin(0.4 * k)] as const),
];

export const HORIZONS: Readonly<Record<RegionId, Horizon>> = {
  // Green hills, then towers of limestone.
  taoyuan: {
    rise: (x, z) => 0.14 * (hypot(x, z) - 110) + 14 * Math.max(-0.3, swell(x, z, 80)),
    falls: [{ width: 5.6, through: BROOK }],
    props: [...peaks('prop_green_peak', 30, [170, 310], [0.7, 1.5]), ...clouds(16, 80)],
  },
  // Walls, a palace on the mountain, and long blue ridges.
  yujing: {
    rise: (x, z) => 0.12 * (hypot(x, z) - 110) + 24 * Math.max(0, swell(x, z, 120)),
    falls: [],
    props: [
      ...clouds(14, 90),
      ...cityWall,
      ...palaceHalls,
      ...peaks('prop_blue_ridge', 15, [260, 330], [0.9, 1.7]),
    ],
    sculpt: addPalaceSteps,
  },
  // Only clouds, and peaks that rise out of them.
  yunhai: {
    falls: [],
    props: [...clouds(20, 40), ...isleProps, ...peaks('prop_cloud_peak', 26, [145, 320], [0.7, 1.8])],
    sculpt(s) {
      for (const isle of ISLES) addIsle(s, isle);
      // Without it, the clouds would show where the ground under them ends.
      s.add(new RingGeometry(104, 470, 48).rotateX(-PI / 2), matte(0xb0c4dc), { at: [0, -1.6, 0] });
    },
  },
  // The volcano dominates the view.
  yaoyu: {
    rise: (x, z) => 44 * Math.abs(swell(x, z, 70)) + 8 * swell(x, z, 18),
    falls: [lavaStream(0, 9), lavaStream(-24, 6), lavaStream(31, 7)],
    props: [],
    sculpt: addVolcano,
  },
};

/** Distances of the rings of land beyond the square, as multiples of half its side. */
export const SEEN_FAR = [1, 1.02, 1.05, 1.09, 1.14, 1.2, 1.27, 1.35, 1.45, 1.57, 1.7, 1.86, 2.05, 2.3, 2.7];

export function frameOf(regionId: RegionId): MapFrame {
  const { halfSize } = REGION_FRAME;
  return HORIZONS[regionId].rise ? { halfSize, farM: SEEN_FAR.at(-1)! * halfSize } : { halfSize };
}

/** The height of the land, also beyond the map's square. */
export function landHeightAt(regionId: RegionId, x: number, z: number): number {
  const beyond = Math.max(Math.abs(x), Math.abs(z)) - REGION_FRAME.halfSize;
  const height = landformHeight(regionLayouts[regionId], x, z);
  if (beyond <= 0) return height;
  return height + MathUtils.smoothstep(beyond, 0, 70) * (HORIZONS[regionId].rise?.(x, z) ?? 0);
}

function addVolcano(s: FigureSculptor): void {
  const { x, z, profile } = VOLCANO;
  const cone = turned(
    profile.map(([r, y]) => [r, y] as const),
    30,
  );
  s.add(hewn(cone), shaded(0x54403e, 0x2c1c24), { at: [x, 0, z] });
  // Smoke of the volcano, lit from below.
  for (const k of range(12))
    s.add(boulder(13 + 2.6 * k, k, 1), shaded(0x3c2c38, k < 7 ? 0xff6a28 : 0x8c4438), {
      at: [x + 3.4 * k + 9 * sin(2.1 * k), 122 + 10 * k, z + 7 * cos(1.7 * k)],
      scale: [1, 0.75, 1],
    });
}
