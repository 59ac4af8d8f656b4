import { type BufferGeometry, Vector2 } from 'three';
import { blend } from '#client/assets/fallback/figure-palette';
import { randomAt } from '#client/assets/tiling-noise';
import { type StoneLook, StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import { mapScale } from '#client/map/procedural/terrain-fields';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Height of the stones above the water. */
const TOP_M = RIVER_SURFACE_M + 0.1;
const FOOT_M = RIVER_SURFACE_M - 0.6;
/** Sizes on the classic map in metres, along and across the lane. */
const SLAB = { length: 1.5, width: 2.05, gap: 0.2 };
const ROWS = 7;
const COLUMNS = 5;
const MEDALLION_RADIUS = 2.7;
/** The curved stones around the medallion. */
const RING = { stones: 14, inner: 2.95, outer: 3.95 };

const MARBLE = { side: 'marble', top: 'marble' } as const;
const SLAB_TINTS = [0xc9c4ae, 0xbdbba6, 0xd2ccb6, 0xb4b6a4];

/**
 * Where the middle lane crosses the river: stepping stones as wide as the road, around a medallion in the
 * stone of both teams.
 */
export function buildRiverCrossing(layout: MapLayout): { stone: BufferGeometry; walkway: BufferGeometry } {
  const stone = new StoneMeshBuilder();
  const walkway = new StoneMeshBuilder();
  if (layout.riverSpine.length >= 2 && layout.lanes.mid.length >= 2) {
    const scale = mapScale(layout);
    const centre = { x: layout.width / 200, y: layout.height / 200 };
    layStones(stone, centre, scale);
    addMedallion(stone, centre, scale);
    // The walkable surface has no gaps between the stones.
    const at = placeOnLane(centre, scale);
    const along = (ROWS / 2) * (SLAB.length + SLAB.gap);
    const across = (COLUMNS / 2) * (SLAB.width + SLAB.gap);
    const corners = [at(-along, -across), at(along, -across), at(along, across), at(-along, across)];
    walkway.addFace({ ...MARBLE, tint: 0 }, ...corners.map(({ x, y }) => [x, TOP_M, -y] as const));
  }
  return { stone: stone.build(), walkway: walkway.build() };
}

/** Converts metres along the lane (toward the red base) and across it to map metres. */
function placeOnLane(centre: Vec2, scale: number): (along: number, across: number) => Vec2 {
  const unit = scale * Math.SQRT1_2;
  return (along, across) => ({
    x: centre.x + (along - across) * unit,
    y: centre.y + (along + across) * unit,
  });
}

function layStones(builder: StoneMeshBuilder, centre: Vec2, scale: number): void {
  const at = placeOnLane(centre, scale);
  for (let row = 0; row < ROWS; row += 1) {
    // Every second row is shifted by half a stone and has a smaller one at either end.
    const isShifted = row % 2 === 1;
    for (let column = 0; column < COLUMNS + (isShifted ? 1 : 0); column += 1) {
      const seed = row * 16 + column;
      const isHalf = isShifted && (column === 0 || column === COLUMNS);
      const width = isHalf ? SLAB.width / 2 - SLAB.gap / 2 : SLAB.width;
      const pitch = SLAB.width + SLAB.gap;
      let across = (column - (COLUMNS - 1) / 2 - (isShifted ? 0.5 : 0)) * pitch;
      if (isHalf) across += (column === 0 ? 0.25 : -0.25) * pitch;
      const along = (row - (ROWS - 1) / 2) * (SLAB.length + SLAB.gap);
      const [halfLength, halfWidth] = [SLAB.length / 2, width / 2];
      const toMiddle = Math.hypot(
        Math.max(0, Math.abs(along) - halfLength),
        Math.max(0, Math.abs(across) - halfWidth),
      );
      if (toMiddle < RING.outer + SLAB.gap / 2) continue;
      const outline = ROUNDED.map(([u, v], corner) => {
        const wear = 1 - 0.05 * randomAt(71, seed * 12 + corner);
        const { x, y } = at(along + u * halfLength * wear, across + v * halfWidth * wear);
        return new Vector2(x, -y);
      });
      addStone(builder, outline, seed);
    }
  }
  for (let stone = 0; stone < RING.stones; stone += 1) {
    const outline = CURVED.map(([turn, out]) => {
      const angle = ((stone + 0.5 + turn) / RING.stones) * Math.PI * 2;
      const reach = (RING.inner + (RING.outer - RING.inner) * out) * scale;
      return new Vector2(centre.x + Math.cos(angle) * reach, -centre.y - Math.sin(angle) * reach);
    });
    addStone(builder, outline, 200 + stone);
  }
}

/** The stone is dark and green where the water touches it. */
function addStone(builder: StoneMeshBuilder, outline: readonly Vector2[], seed: number): void {
  const lift = TOP_M - 0.03 * randomAt(72, seed);
  const tint = SLAB_TINTS[seed % SLAB_TINTS.length]!;
  const rings = [
    { out: 0.1, height: FOOT_M, tint: blend(tint, 0x2c4a44, 0.7) },
    { out: 0.03, height: RIVER_SURFACE_M + 0.01, tint: blend(tint, 0x3f5a50, 0.5) },
    { out: 0, height: lift - 0.04 },
    { out: -0.06, height: lift },
  ];
  builder.addBody(outline, rings, { ...MARBLE, tint });
}

/** Corners of a curved stone: angle from its centre and position across the ring, both as shares. */
const CURVED = [
  [-0.42, 0.12],
  [-0.36, 0],
  [0, -0.04],
  [0.36, 0],
  [0.42, 0.12],
  [0.44, 0.88],
  [0.38, 1],
  [0, 1.03],
  [-0.38, 1],
  [-0.44, 0.88],
].reverse() as [number, number][];

/** A slab with worn corners. Positions are shares of half its length and half its width. */
const ROUNDED = [
  [1, -0.8],
  [1, 0.8],
  [0.86, 1],
  [-0.86, 1],
  [-1, 0.8],
  [-1, -0.8],
  [-0.86, -1],
  [0.86, -1],
] as const;

const STONES = { rim: 0xcac5b0, floor: 0xa5a796, gold: 0xb39154, blue: 0x48766c, red: 0x8a5044 };
const SIDES = 48;
const PETALS = 12;

/** A lotus. Each petal has the stone of the team toward which it points. */
function addMedallion(builder: StoneMeshBuilder, centre: Vec2, scale: number): void {
  const radius = MEDALLION_RADIUS * scale;
  const at = (angle: number, share: number, lift: number) => {
    const out = share * radius;
    return [centre.x + Math.cos(angle) * out, TOP_M + lift, -centre.y - Math.sin(angle) * out] as const;
  };
  const disc = (share: number) =>
    Array.from({ length: SIDES }, (_, k) => {
      const [x, , z] = at((k / SIDES) * Math.PI * 2, share, 0);
      return new Vector2(x, z);
    });
  const rim = [
    { out: 0.14, height: FOOT_M, tint: blend(STONES.rim, 0x2c4a44, 0.7) },
    { out: 0.04, height: RIVER_SURFACE_M, tint: blend(STONES.rim, 0x3f5a50, 0.5) },
    { out: 0, height: TOP_M + 0.03 },
    { out: -0.2 * scale, height: TOP_M + 0.04 },
    { out: -0.24 * scale, height: TOP_M },
  ];
  builder.addBody(disc(1), rim, { ...MARBLE, tint: STONES.rim, lidTint: STONES.floor });
  const flat = (tint: number): StoneLook => ({ ...MARBLE, tint });
  for (const [share, tint, lift] of [
    [0.22, STONES.gold, 0.02],
    [0.17, STONES.rim, 0.03],
  ] as const) {
    const height = [
      { out: 0, height: TOP_M + lift - 0.01 },
      { out: 0, height: TOP_M + lift },
    ];
    builder.addBody(disc(share), height, flat(tint));
  }
  for (let petal = 0; petal < PETALS; petal += 1) {
    const angle = ((petal + 0.5) / PETALS) * Math.PI * 2 + Math.PI / 4;
    const color = Math.cos(angle - Math.PI / 4) > 0 ? STONES.red : STONES.blue;
    // A golden petal, and a smaller coloured one on top.
    for (const [tint, inset, lift] of [
      [STONES.gold, 0, 0.01],
      [color, 0.022, 0.02],
    ] as const) {
      const points = PETAL.map(([share, turn]) => {
        const shrink = 1 - inset / 0.2;
        return at(angle + turn * shrink, 0.56 + (share - 0.56) * (1 - inset * 2.6), lift);
      });
      builder.addFace(flat(tint), ...points);
    }
  }
}

/** Corners of a petal: a share of the radius, and the angle from the petal's centre line. */
const PETAL = [
  [0.26, 0],
  [0.44, -0.2],
  [0.62, -0.235],
  [0.76, -0.17],
  [0.89, 0],
  [0.76, 0.17],
  [0.62, 0.235],
  [0.44, 0.2],
] as const;
