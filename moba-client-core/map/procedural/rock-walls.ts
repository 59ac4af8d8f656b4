import { Vector2 } from 'three';
import { blend } from '#client/assets/fallback/figure-palette';
import { randomAt } from '#client/assets/tiling-noise';
import {
  resampleOutline,
  type StoneLook,
  type StoneMeshBuilder,
  type StoneRing,
} from '#client/map/procedural/stone-mesh';
import { clamp, smoothShare } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import type { MapLayout, MapWall } from '#core/model/map-layout';

const THIN_WALL_HEIGHT_M = 1.75;
const WALL_HEIGHT_M = 2.85;
const FOREGROUND_HEIGHT_M = 0.7;
/** These walls are lower than others, because the braziers in their middle would otherwise sink into them. */
const BRAZIER_WALLS: ReadonlySet<string> = new Set(['w_mid_up', 'w_mid_up_r']);
const BRAZIER_WALL_HEIGHT_M = 2;

/** At walking height, walls follow the outlines exactly; overhangs are above or below. */
export function addWalls(layout: MapLayout, rocks: StoneMeshBuilder, masonry: StoneMeshBuilder): void {
  for (const [index, wall] of layout.walls.entries()) {
    if (wall.polygon.length < 3) continue;
    const outline = toSceneOutline(wall.polygon);
    if (isRampart(wall)) addRampart(masonry, resampleOutline(outline, 0.34), wall.team);
    else addCliff(rocks, resampleOutline(outline, 0.68), wall, index);
  }
}

export function wallHeight(wall: MapWall): number {
  if (isForeground(wall)) return FOREGROUND_HEIGHT_M;
  if (BRAZIER_WALLS.has(wall.id)) return BRAZIER_WALL_HEIGHT_M;
  return wall.thin ? THIN_WALL_HEIGHT_M : WALL_HEIGHT_M;
}

/** The cliff on the near side of the single lane stands between the camera and units at its foot. */
export function isForeground({ id }: MapWall): boolean {
  return id === 'aram_wall_south';
}

/** Walls of a base are masonry, those of the jungle are rock. */
export function isRampart(wall: MapWall): boolean {
  return wall.name.includes('城墙');
}

export function toSceneOutline(polygon: readonly Vec2[]): Vector2[] {
  const outline = polygon.map(({ x, y }) => new Vector2(x / 100, -y / 100));
  return isClockwise(polygon) ? outline.reverse() : outline;
}

/**
 * The colours of mountains in traditional paintings: ochre at the foot and malachite green toward the top.
 * Where the rock is bare, the top is as green as the meadow next to it.
 */
export const CLIFF_TINTS = {
  root: 0x6d5a42,
  foot: 0xa48d6b,
  flank: 0xc9bd9c,
  shoulder: 0xbfc6a0,
  brow: 0x8fb08a,
  crest: 0x8aa765,
  moss: 0x6f9c4c,
} as const;

const CLIFF_LOOK: StoneLook = {
  side: 'rock',
  top: 'meadow',
  tint: CLIFF_TINTS.flank,
  roundness: 0.22,
};

function addCliff(builder: StoneMeshBuilder, outline: Vector2[], wall: MapWall, seed: number): void {
  const height = wallHeight(wall);
  const rings: StoneRing[] = [
    { out: 0.3, height: -1, tint: CLIFF_TINTS.root },
    { out: 0.2, height: 0.02 * height, tint: CLIFF_TINTS.root },
    { out: 0.1, height: 0.17 * height, tint: CLIFF_TINTS.foot },
    { out: 0.06, height: 0.42 * height, tint: CLIFF_TINTS.flank },
    { out: -0.1, height: 0.55 * height, tint: CLIFF_TINTS.shoulder },
    { out: -0.04, height: 0.8 * height, tint: CLIFF_TINTS.brow },
    { out: -0.22, height: 0.98 * height, tint: CLIFF_TINTS.crest },
    { out: -0.6, height: height * 1.05, tint: CLIFF_TINTS.moss },
  ];
  const last = rings.length - 1;
  const tints = rings.map(({ tint }) => tint ?? CLIFF_TINTS.flank);
  builder.addBody(outline, rings, CLIFF_LOOK, (point, ring) => {
    if (ring === 0) return { out: 0, height: 0 };
    const share = ring / last;
    // Each pillar of the rock spans the whole height and has its own ledges. The crest is slightly wavy.
    const pillar = wave(seed * 8 + 7, point / 3.4) + 0.7 * (randomAt(seed * 8 + 6, point >> 1) - 0.5);
    const ledge = randomAt(seed * 8 + ring, point >> 1) - 0.5;
    const crest = 0.3 * share * wave(seed * 8 + 5, point / 7);
    if (ring === last) return { out: 0, height: crest };
    const bulge = Math.sin(Math.PI * Math.min(0.92, share + 0.12));
    return {
      out: (0.24 * pillar * bulge + 0.16 * ledge) * Math.min(1, 2.4 * (1 - share)),
      height: 0.14 * height * ledge * (1 - share) + crest,
      // Lichen grows higher on some pillars than on others.
      tint: blend(tints[ring]!, tints[Math.max(1, ring - 1)]!, clamp(0.5 - pillar, 0, 1) * 0.7),
    };
  });
}

/** One-dimensional smooth noise between -1 and 1. */
function wave(seed: number, at: number): number {
  const left = Math.floor(at);
  const t = at - left;
  const share = smoothShare(t);
  const from = randomAt(seed, left);
  return 2 * (from + (randomAt(seed, left + 1) - from) * share) - 1;
}

interface RampartTints {
  plinth: number;
  wall: number;
  beam: number;
  tile: number;
  tileGap: number;
  ridge: number;
}

const RAMPART_TINTS: Readonly<Record<'blue' | 'red', RampartTints>> = {
  blue: {
    plinth: 0x9fb0ac,
    wall: 0xf4f1e6,
    beam: 0xd9a648,
    tile: 0x5a9a90,
    tileGap: 0x2f635e,
    ridge: 0xe2b65a,
  },
  red: {
    plinth: 0x4a3d42,
    wall: 0x9c3529,
    beam: 0xd9a648,
    tile: 0x4d4650,
    tileGap: 0x292430,
    ridge: 0xd98a3a,
  },
};

/** The colour of distant buildings. */
const HAZE = 0x9fb2b4;

interface RampartShape {
  heightM?: number;
  /** Makes the wall look further away. */
  haze?: number;
  /** How much higher the wall is at a point of its outline. */
  liftM?: (point: Vector2) => number;
}

/** A palace wall with a glazed tile roof. */
export function addRampart(
  builder: StoneMeshBuilder,
  outline: Vector2[],
  team: Team,
  { heightM = THIN_WALL_HEIGHT_M, haze = 0, liftM = () => 0 }: RampartShape = {},
): void {
  const lifts = outline.map(liftM);
  const lift = (point: number) => ({ out: 0, height: lifts[point]! });
  const tints = RAMPART_TINTS[team === 'red' ? 'red' : 'blue'];
  const tintOf = (part: keyof RampartTints) => blend(tints[part], HAZE, haze);
  const eaves = heightM - 0.25;
  const masonry: StoneLook = { side: 'masonry', top: 'masonry', tint: tintOf('wall'), isOpen: true };
  builder.addBody(
    outline,
    [
      { out: 0.2, height: -1, tint: tintOf('plinth') },
      { out: 0.17, height: 0.3, tint: tintOf('plinth') },
      { out: 0.02, height: 0.36, tint: tintOf('plinth') },
    ],
    masonry,
  );
  builder.addBody(
    outline,
    [
      { out: 0.02, height: 0.36 },
      { out: 0, height: eaves - 0.14 },
    ],
    masonry,
    (point, ring) => ({ out: 0, height: ring === 0 ? 0 : lifts[point]! }),
  );
  const beam = { ...masonry, side: 'marble', top: 'marble', tint: tintOf('beam') } as const;
  builder.addBody(
    outline,
    [
      { out: 0.08, height: eaves - 0.16 },
      { out: 0.1, height: eaves },
      { out: 0.34, height: eaves - 0.02 },
    ],
    beam,
    lift,
  );
  const tiles = {
    ...beam,
    tint: tintOf('tile'),
    roundness: 0.7,
    isOpen: false,
    lidTint: tintOf('tile'),
  } as const;
  const roof = [
    { out: 0.36, height: eaves - 0.03 },
    { out: 0.37, height: eaves + 0.06 },
    { out: 0.1, height: eaves + 0.2 },
    { out: -0.28, height: eaves + 0.46 },
    { out: -0.74, height: eaves + 0.86 },
    { out: -0.75, height: eaves + 1.0, tint: tintOf('ridge') },
    { out: -0.88, height: eaves + 1.02, tint: tintOf('ridge') },
  ];
  const gap = tintOf('tileGap');
  // Every second row of tiles is slightly lower.
  builder.addBody(outline, roof, tiles, (point, ring) => {
    if (ring > 4) return lift(point);
    const isRow = point % 2 === 0;
    const height = lifts[point]! + (isRow ? 0.035 : -0.035);
    return { out: 0, height, tint: isRow ? undefined : gap };
  });
}

function isClockwise(polygon: readonly Vec2[]): boolean {
  let area = 0;
  let a = polygon[polygon.length - 1]!;
  for (const b of polygon) {
    area += a.x * b.y - b.x * a.y;
    a = b;
  }
  return area < 0;
}
