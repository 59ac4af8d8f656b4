/*
 * Checks which cells a viewer lights on small hand-built maps and on two full layouts. `look`
 * casts sight into a fresh bitmap and turns the set bits into offsets from the viewer, and
 * `shadowOf` subtracts these from the open disc, so the table lists only dark cells. The random
 * test compares two algorithms bit by bit instead.
 */
import { expect, test } from 'vitest';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { buildMapLayout } from '#core/map/map-layouts';
import type { MapLayout } from '#core/model/map-layout';
import { box, openMap, roundBush, wall } from '#core/testing/open-map';
import { castFarSight } from './far-sight.ts';
import { castSight, lightOrigin, type SightCast } from './shadowcast.ts';
import { visionGridsOf } from './vision-grids.ts';

const VIEWER = { col: 40, row: 40 };
/**
 * Corner of the viewer's cell in map units. The shapes below rely on cells 100 units wide: a box
 * from `x0 + 100` to `x0 + 200` fills just cell 1,0.
 */
const x0 = VIEWER.col * 100;
const y0 = VIEWER.row * 100;

function look(map: MapLayout, options: Partial<SightCast> = {}): string[] {
  const grids = visionGridsOf(map);
  const bitmap = new Uint32Array(grids.wordCount);
  castSight({
    grids,
    bitmap,
    ...VIEWER,
    radius: 4,
    layer: 1,
    bushId: 0,
    ignoreWalls: false,
    litLo: 0,
    litHi: 0,
    litBushes: undefined,
    ...options,
  });
  const seen: string[] = [];
  for (let cell = 0; cell < grids.cellCount; cell++) {
    // Compared with 0 rather than tested as positive, because bit 31 makes the masked value
    // negative.
    if ((bitmap[cell >>> 5]! & (1 << (cell & 31))) === 0) continue;
    seen.push(`${(cell % grids.cols) - VIEWER.col},${Math.floor(cell / grids.cols) - VIEWER.row}`);
  }
  return seen;
}

test('open ground is seen as a disc', () => {
  const sizes = [13.5, 12, 4].map((radius) => look(openMap(), { radius }).length);
  expect(sizes).toEqual([577, 441, 49]);
});

const disc = look(openMap());
const shadowOf = (map: MapLayout, options?: Partial<SightCast>) => {
  const seen = new Set(look(map, options));
  return disc.filter((cell) => !seen.has(cell));
};
/**
 * Blocking cells stay dark themselves. Next to the viewer, a blocker's edge has slope 0.5 / 0.5 =
 * 1: cell 2,1 reaches 1.5 / 1.5 = 1 and is seen, but 3,1 only 1.5 / 2.5 = 0.6. One cell farther
 * away the edge drops to 1/3, so only the row straight behind stays dark.
 */
const behindNext = ['3,-1', '1,0', '2,0', '3,0', '4,0', '3,1'];
const behindSecond = ['2,0', '3,0', '4,0'];

// Bush 7 is lit by bit 6 of `litLo`; ids above 64 have no mask bit and need `litBushes`.
test.each([
  ['a wall next to the viewer', { walls: [wall(box(x0 + 100, y0, x0 + 200, y0 + 100))] }, {}, behindNext],
  [
    'a wall before a turret',
    { walls: [wall(box(x0 + 100, y0, x0 + 200, y0 + 100))] },
    { ignoreWalls: true },
    [],
  ],
  [
    'high ground seen from below',
    { visionLayerZones: [{ id: 'h', layer: 2 as const, polygon: box(x0 + 200, y0, x0 + 300, y0 + 100) }] },
    {},
    behindSecond,
  ],
  [
    'high ground seen from high ground',
    { visionLayerZones: [{ id: 'h', layer: 2 as const, polygon: box(x0 + 200, y0, x0 + 300, y0 + 100) }] },
    { layer: 2 },
    [],
  ],
  ['a dark bush', { bushes: [roundBush(7, x0 + 250, y0 + 50, 40)] }, {}, behindSecond],
  [
    'a bush that the team sees into',
    { bushes: [roundBush(7, x0 + 250, y0 + 50, 40)] },
    { litLo: 1 << 6 },
    [],
  ],
  ['a dark bush past the masks', { bushes: [roundBush(70, x0 + 250, y0 + 50, 40)] }, {}, behindSecond],
  [
    'a lit bush past the masks',
    { bushes: [roundBush(70, x0 + 250, y0 + 50, 40)] },
    { litBushes: new Set([70]) },
    [],
  ],
])('%s', (_, parts, options, shadow) => {
  expect(shadowOf(openMap(parts), options).sort()).toEqual([...shadow].sort());
});

// The radius stays 4, so cell 6,0 is lit only because it belongs to the viewer's own bush.
test('a viewer sees the whole of its own bush', () => {
  const seen = look(openMap({ bushes: [roundBush(3, x0 + 50, y0 + 50, 700)] }), { bushId: 3 });
  expect(seen).toContain('6,0');
});

test.each(['classic_5v5', 'aram'])(
  'rows of bits show the same on %s as going from cell to cell',
  (variant) => {
    const grids = visionGridsOf(buildMapLayout(variant));
    const rng = new Mulberry32Random(3);
    for (let i = 0; i < 1500; i++) {
      const col = rng.int(0, grids.cols - 1);
      const row = rng.int(0, grids.rows - 1);
      const cast: SightCast = {
        grids,
        bitmap: new Uint32Array(grids.wordCount),
        col,
        row,
        radius: rng.chance(0.5) ? 13.5 : rng.range(0, 15),
        layer: rng.int(1, 2),
        bushId: grids.bushGrid[row * grids.cols + col]!,
        ignoreWalls: rng.chance(0.2),
        litLo: rng.int(0, 2 ** 31),
        litHi: rng.int(0, 2 ** 31),
        litBushes: undefined,
      };
      // Copied before the first cast writes to it, so both start empty.
      const byCells = { ...cast, bitmap: cast.bitmap.slice() };
      castSight(cast);
      // `castFarSight` leaves out the viewer's own cell.
      lightOrigin(byCells);
      castFarSight(byCells);
      const isSame = cast.bitmap.every((word, i) => word === byCells.bitmap[i]);
      expect(isSame, `from ${col}, ${row} as far as ${cast.radius}`).toBe(true);
    }
  },
);

// Radius 20 exceeds `NEAR_REACH`, so the row-based scan cannot serve it.
test('a viewer may look farther than any unit does', () => {
  const seen = look(openMap({ walls: [wall(box(x0 + 100, y0, x0 + 200, y0 + 100))] }), { radius: 20 });
  expect(seen).toContain('-20,0');
  expect(seen).not.toContain('20,0');
});
