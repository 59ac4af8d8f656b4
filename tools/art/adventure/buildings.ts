/*
 * Composes houses, monuments and smaller furnishings from solids, with `addRoom`, `addHipRoof` and
 * `bridge` holding what several of them share. A building is stacked from the ground up by
 * absolute heights: the top of the base is the `y` of the room, and the roof starts slightly below
 * the top of the walls. These numbers are written out separately, so changing one storey means
 * moving whatever rests on it. Luminous parts go into the second sculptor and stand a few
 * centimetres proud of the wall, because they would otherwise vanish inside it.
 */
import { GOLD, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  ball,
  boulder,
  box,
  cone,
  cylinder,
  hewn,
  plate,
  ring,
  turned,
} from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import {
  addFlame,
  addRoof,
  around,
  BASALT,
  BRONZE,
  type HipRoof,
  hipRoof,
  LACQUER,
  LIGHT,
  PALE_STONE,
  type Prop,
  polar,
  STONE,
  shaded,
} from './prop-parts';

const { PI } = Math;
const PLASTER = shaded(0xf0e6d0, 0xb4a890);
const GREY_TILES = shaded(0x66707c, 0x2c3238);
const GILT_TILES = shaded(0xe0a83c, 0x7c4a1c);
const CANVAS = shaded(0xb4563c, 0x5c2420);

/**
 * `y` is the underside of the roof. The ridge beam and the horns at its ends are derived from
 * `roof`: a width of 6.6 gives a ridge of 3.63 and horns at x = ±1.815 that lean outwards.
 */
function addHipRoof(s: FigureSculptor, y: number, tiles: Surface, roof: HipRoof): void {
  s.add(hipRoof(roof), tiles, { at: [0, y, 0] });
  const ridge = 0.55 * roof.width;
  const top = y + roof.height;
  s.add(box(ridge + 0.3, 0.26, 0.26), tiles, { at: [0, top + 0.05, 0] });
  for (const side of [-1, 1])
    s.add(cone(0.2, 0.7, 4), tiles, { at: [(side * ridge) / 2, top + 0.35, 0], turn: [0, 0, -0.5 * side] });
}

/** A timber frame around a room, with lit windows in the front. */
function addRoom(
  s: FigureSculptor,
  light: FigureSculptor,
  {
    width,
    depth,
    height,
    y,
    bays,
  }: { width: number; depth: number; height: number; y: number; bays: number },
  [wall, frame]: readonly [Surface, Surface],
): void {
  s.add(box(width, height, depth), wall, { at: [0, y + height / 2, 0] });
  // Front and back get the same posts and beam. There is one post more than there are bays, so
  // both corners are covered. `bays` must be at least 1, since it is a divisor.
  for (const side of [-1, 1]) {
    for (const k of range(bays + 1))
      s.add(cylinder(0.13, 0.15, height, 6), frame, {
        at: [width * (k / bays - 0.5), y + height / 2, (side * depth) / 2],
      });
    s.add(box(width + 0.3, 0.22, 0.2), frame, { at: [0, y + height - 0.2, (side * depth) / 2] });
  }
  // `x` is the middle of the bay. With three bays of a width of 4.8 that gives -1.6, 0 and 1.6.
  for (const k of range(bays)) {
    const x = width * ((k + 0.5) / bays - 0.5);
    // The door takes this bay. It is central only for odd counts; with four bays it would sit an
    // eighth of the width to the right.
    if (k === Math.floor(bays / 2))
      s.add(box(1.1, 0.78 * height, 0.12), WOOD, { at: [x, y + 0.39 * height, depth / 2 + 0.02] });
    else {
      s.add(box(0.95, 0.95, 0.1), frame, { at: [x, y + 0.55 * height, depth / 2 + 0.02] });
      // Its front is 0.11 before the wall and that of the frame 0.07, so the smaller pane shows
      // with a border around it.
      light.add(box(0.72, 0.72, 0.1), LIGHT, { at: [x, y + 0.55 * height, depth / 2 + 0.06] });
    }
  }
}

/** Leads along z, up to `half` metres from its middle, over round arches at these places. */
function bridge(half: number, arches: readonly number[], posts: number): Prop {
  // Both lengths come through the closure, so one recipe serves long and short bridges. `half`
  // should be a multiple of 0.5, or the last row of paving has only one stone. `posts` must be at
  // least 2 because of the division by `posts - 1`.
  return {
    shadeM: 3,
    sculpt(s) {
      // Two stones per metre-long row, even `k` on the left. For `half` = 8.5 that makes 34
      // stones, with rows centred from z = -8 to 8. The remainders vary colour and height in a
      // fixed pattern, and the tops stay between 0.06 and 0.068.
      for (const k of range(4 * half))
        s.add(box(3, 0.5, 0.96), shaded([0xc8c8bc, 0xb8bab0, 0xd4d2c4][(5 * k) % 3]!, 0x8c9094), {
          at: [k % 2 ? 1.5 : -1.5, -0.19 + 0.004 * (k % 3), Math.floor(k / 2) + 0.5 - half],
        });
      for (const side of [-1, 1]) {
        s.within({ at: [3.05 * side, 0, 0] }, () => {
          s.add(hewn(box(0.5, 2.6, 2 * half - 1)), PALE_STONE, { at: [0, -1.05, 0] });
          // The arches are not openings but dark discs, turned to face sideways. Their outer face
          // is at 0.3 and that of the wall at 0.25, so they show only on the outside.
          for (const z of arches)
            s.add(cylinder(1.5, 1.5, 0.12, 14), BASALT, {
              at: [0.24 * side, -1.6, z],
              turn: [0, 0, PI / 2],
            });
          s.add(box(0.26, 0.18, 2 * half), PALE_STONE, { at: [0, 0.95, 0] });
          s.add(box(0.14, 0.5, 2 * half), shaded(0xc4ccc0, 0x78847c), { at: [0, 0.55, 0] });
          for (const k of range(posts)) {
            // Runs from -`half` to `half` inclusive: nine posts over 17 metres stand 2.125 apart.
            const z = half * ((2 * k) / (posts - 1) - 1);
            s.add(box(0.36, 1.5, 0.36), PALE_STONE, { at: [0, 0.55, z] });
            s.add(ball(0.22, 6, 4), PALE_STONE, { at: [0, 1.45, z] });
          }
        });
      }
    },
  };
}

export const BUILDINGS = {
  prop_cottage: {
    glow: '#ffb45c',
    shadeM: 6,
    sculpt(s, light) {
      // Reaches from -1.05 to 0.35. The deep part is hidden on level ground and fills the gap
      // where the terrain falls away; the top is the floor height passed to the room.
      s.add(hewn(box(5.6, 1.4, 4.6)), STONE, { at: [0, -0.35, 0] });
      addRoom(s, light, { width: 4.8, depth: 3.6, height: 2.5, y: 0.35, bays: 3 }, [PLASTER, WOOD]);
      addHipRoof(s, 2.75, GREY_TILES, { width: 6.6, depth: 5.6, height: 2 });
      // Things that a household keeps outside its door.
      s.add(cylinder(0.3, 0.24, 0.6, 8), WOOD, { at: [2, 0.65, 2.35] });
      // Pairs are radius and height, from the foot upwards. Ending at radius 0 closes the top.
      s.add(
        turned(
          [
            [0.2, 0],
            [0.36, 0.3],
            [0.18, 0.62],
            [0, 0.62],
          ],
          8,
        ),
        BRONZE,
        { at: [-2.1, 0.35, 2.3] },
      );
      for (const x of [-1.1, 1.1]) {
        s.add(cylinder(0.02, 0.02, 0.4, 3), WOOD, { at: [x, 2.55, 2.3] });
        light.add(ball(0.2, 7, 5), LIGHT, { at: [x, 2.2, 2.3], scale: [1, 1.15, 1] });
      }
    },
  },
  prop_tent: {
    glow: '#ff9a48',
    shadeM: 5,
    sculpt(s, light) {
      s.add(
        hewn(
          turned(
            [
              [2.75, -0.3],
              [2.6, 1.1],
              [1.5, 2.3],
              [0.15, 3.6],
              [0, 3.6],
            ],
            8,
          ),
        ),
        CANVAS,
      );
      // Lies flat at the height where the canvas has a radius of 2.6, and is slightly wider so
      // that it stays outside it.
      s.add(ring(2.64, 0.08, 2 * PI, 8), GOLD, { at: [0, 1.1, 0], turn: [PI / 2, 0, PI / 8] });
      s.add(cylinder(0.06, 0.06, 1.6, 4), WOOD, { at: [0, 4.1, 0] });
      s.add(
        plate(
          [
            [0, 4.85],
            [1.1, 4.6],
            [0, 4.3],
          ],
          0.04,
        ),
        LACQUER,
      );
      // The two flaps are one outline, mirrored by a negative x scale. The backward lean lets them
      // follow the slope of the canvas.
      for (const side of [-1, 1]) {
        s.add(
          plate(
            [
              [0, 0],
              [0.9, 0],
              [0.35, 1.9],
            ],
            0.08,
          ),
          shaded(0xd8b088, 0x6c4030),
          {
            at: [0.25 * side, 0, 2.62],
            turn: [-0.28, 0, 0],
            scale: [side, 1, 1],
          },
        );
      }
      // Has the same lean as the flaps but lies 0.06 behind them. Its lower corners at ±0.4 are
      // covered, since the flaps begin at ±0.25, and the light appears only in the gap.
      light.add(
        plate(
          [
            [-0.4, 0],
            [0.4, 0],
            [0, 1.7],
          ],
          0.06,
        ),
        LIGHT,
        { at: [0, 0, 2.56], turn: [-0.28, 0, 0] },
      );
      around(4, (angle) =>
        s.add(cylinder(0.05, 0.07, 1, 4), WOOD, {
          at: polar(angle + PI / 4, 2.9, 0.2),
          turn: [0.3, angle, 0],
        }),
      );
    },
  },
  prop_hall: {
    glow: '#ffc060',
    shadeM: 13,
    sculpt(s, light) {
      // The two terraces overlap: this one ends at 1.2, the next spans 1.1 to 1.6, and the room
      // starts at 1.6.
      s.add(hewn(box(13, 2.6, 10)), PALE_STONE, { at: [0, -0.1, 0] });
      s.add(hewn(box(11.6, 0.5, 8.6)), PALE_STONE, { at: [0, 1.35, 0] });
      // Goes from the top step down: `k` = 0 has its upper face at 1.1, `k` = 3 at 0.08, and each
      // step lies 0.4 further out.
      for (const k of range(4))
        s.add(box(3.6, 0.4, 0.5), PALE_STONE, { at: [0, 0.9 - 0.34 * k, 5.1 + 0.4 * k] });
      addRoom(s, light, { width: 9, depth: 6, height: 3.8, y: 1.6, bays: 5 }, [
        shaded(0xb8382c, 0x5c1c1c),
        LACQUER,
      ]);
      // Free-standing pillars in front of the room, from the terrace at 1.6 to 5.2, which is just
      // inside the roof that starts at 5.1.
      for (const k of range(6))
        s.add(cylinder(0.2, 0.24, 3.6, 8), LACQUER, { at: [2.1 * (k - 2.5), 3.4, 4.05] });
      addHipRoof(s, 5.1, GILT_TILES, { width: 13, depth: 10, height: 2.6, lift: 0.6 });
      // Starts at 6.5, inside the lower roof with its top at 7.7, so no gap shows between the
      // storeys.
      s.add(box(7, 1.8, 4.4), shaded(0xb8382c, 0x5c1c1c), { at: [0, 7.4, 0] });
      addHipRoof(s, 8.1, GILT_TILES, { width: 9.6, depth: 7, height: 2.8, lift: 0.6 });
      s.add(box(2, 0.9, 0.2), GOLD, { at: [0, 7.6, 2.3] });
    },
  },
  prop_pagoda: {
    glow: '#ffcf70',
    shadeM: 20,
    sculpt(s, light) {
      s.add(hewn(cylinder(4, 4.3, 2, 8)), PALE_STONE, { at: [0, 0, 0] });
      for (const k of range(6)) {
        // From storey to storey the radius shrinks from 2.7 to 1.3 while the floor climbs from 1
        // to 14.5. Everything below is measured from these two values.
        const [radius, y] = [2.7 - 0.28 * k, 1 + 2.7 * k];
        s.add(cylinder(radius, radius, 2.3, 8), shaded(0xd8c8a8, 0x8c6c50), { at: [0, y + 1.1, 0] });
        around(8, (angle) =>
          s.add(cylinder(0.1, 0.12, 2.2, 5), LACQUER, { at: polar(angle, radius + 0.02, y + 1.1) }),
        );
        // The windows belong on the flat sides of the octagon, half a side away from the pillars.
        // The middle of a side is at cos(PI / 8) = 0.924 of the radius, so 0.94 puts them just
        // outside the wall.
        around(4, (angle) =>
          light.add(box(0.5, 0.9, 0.1), LIGHT, {
            at: polar(angle + PI / 8, 0.94 * radius, y + 1),
            turn: [0, angle + PI / 8, 0],
          }),
        );
        addRoof(s, 1.62 * radius, y + 2.1, { sides: 8 });
      }
      s.add(cone(0.35, 3, 6), GOLD, { at: [0, 18.9, 0] });
      for (const k of range(3))
        s.add(ball(0.42 - 0.08 * k, 8, 5), GOLD, { at: [0, 17.9 + 0.6 * k, 0], scale: [1, 0.5, 1] });
    },
  },
  prop_shrine: {
    glow: '#7dffd0',
    shadeM: 6,
    sculpt(s, light) {
      s.add(hewn(box(4, 1.2, 3.4)), PALE_STONE, { at: [0, 0, 0] });
      s.add(box(2.5, 2, 1.4), LACQUER, { at: [0, 1.6, -0.5] });
      // A round window behind a lattice.
      light.add(cylinder(0.8, 0.8, 0.12, 18), LIGHT, { at: [0, 1.65, 0.22], turn: [PI / 2, 0, 0] });
      // One offset serves a vertical and a horizontal bar, so two passes make the whole lattice.
      // The bars reach z = 0.32, in front of the window at 0.28.
      for (const along of [-0.27, 0.27]) {
        s.add(box(0.07, 1.6, 0.08), LACQUER, { at: [along, 1.65, 0.28] });
        s.add(box(1.6, 0.07, 0.08), LACQUER, { at: [0, 1.65 + along, 0.28] });
      }
      for (const x of [-1.4, 1.4]) s.add(cylinder(0.12, 0.14, 2.4, 6), LACQUER, { at: [x, 1.8, 0.9] });
      addHipRoof(s, 2.75, shaded(0x3c8078, 0x183c3c), { width: 4.4, depth: 4, height: 1.6, lift: 0.4 });
      s.add(
        turned(
          [
            [0.25, 0],
            [0.5, 0.35],
            [0.42, 0.6],
            [0, 0.5],
          ],
          8,
        ),
        BRONZE,
        { at: [0, 0.6, 1.2] },
      );
    },
  },
  prop_fountain: {
    glow: '#6fe8e0',
    shadeM: 5,
    sculpt(s, light) {
      // The outline climbs the outside to 0.8, crosses the lip and returns down the inside to a
      // floor at 0.4. That leaves room for the water at 0.62.
      s.add(
        turned(
          [
            [2.6, -0.3],
            [2.6, 0.8],
            [2.3, 0.8],
            [2.25, 0.4],
            [0, 0.4],
          ],
          16,
        ),
        PALE_STONE,
      );
      s.add(
        turned(
          [
            [0.5, 0.3],
            [0.28, 1.3],
            [1.3, 1.8],
            [1.2, 1.9],
            [0.3, 1.7],
            [0.2, 2.5],
            [0.6, 2.8],
            [0, 2.75],
          ],
          12,
        ),
        PALE_STONE,
      );
      light.add(cylinder(2.26, 2.26, 0.05, 16), LIGHT, { at: [0, 0.62, 0] });
      light.add(cylinder(1.1, 1.1, 0.05, 12), LIGHT, { at: [0, 1.84, 0] });
      // The jets cover heights from 0.65 to 1.85, from the rim of the bowl to the surface of the
      // pool.
      around(6, (angle) => light.add(cylinder(0.03, 0.06, 1.2, 4), LIGHT, { at: polar(angle, 1.28, 1.25) }));
    },
  },
  prop_stele: {
    glow: '#8cf0c8',
    shadeM: 5,
    sculpt(s, light) {
      s.add(hewn(box(1.9, 1, 1.3)), STONE, { at: [0, 0.2, 0] });
      s.add(hewn(box(1.3, 3, 0.45)), STONE, { at: [0, 2.1, 0] });
      s.add(hewn(box(1.6, 0.55, 0.6)), STONE, { at: [0, 3.75, 0] });
      // Two trigrams, one above the other.
      for (const k of range(6)) {
        const y = 1.15 + 0.36 * k;
        // Remainder 1 is the middle line of either group of three, so both show solid, broken,
        // solid. The two short bars span the same 0.8 as a whole one.
        if (k % 3 !== 1) light.add(box(0.8, 0.12, 0.05), LIGHT, { at: [0, y, 0.24] });
        else for (const x of [-0.23, 0.23]) light.add(box(0.34, 0.12, 0.05), LIGHT, { at: [x, y, 0.24] });
      }
    },
  },
  // Players walk on the terrain itself; the bridge only adds paving, railings and arches.
  prop_stone_bridge: bridge(8.5, [-4.4, 0, 4.4], 9),
  // For narrow rivers, whose banks would bury the ends of the long one.
  prop_short_bridge: bridge(5, [-2.2, 2.2], 6),
  // Garden beds beside the houses, low enough to walk over.
  prop_garden: {
    sculpt(s) {
      for (const k of range(3)) {
        s.add(box(0.8, 0.24, 3), shaded(0x6c4830, 0x3c281c), { at: [1.05 * (k - 1), 0, 0] });
        for (const n of range(5))
          s.add(ball(0.24, 6, 4), shaded(k === 1 ? 0xd8e08c : 0x74b04c, 0x2c6030), {
            at: [1.05 * (k - 1), 0.2, 0.58 * (n - 2)],
            scale: [1, 0.8, 1],
          });
      }
      for (const side of [-1, 1]) {
        for (const k of range(4))
          s.add(box(0.08, 0.6, 0.08), WOOD, { at: [1.75 * side, 0.25, 1.1 * (k - 1.5)] });
        s.add(box(0.05, 0.07, 3.5), WOOD, { at: [1.75 * side, 0.42, 0] });
      }
      // The outline ends at the centre with a height of 0.3, below the rim at 0.5, which leaves
      // the vessel hollow.
      s.add(
        turned(
          [
            [0.25, 0],
            [0.3, 0.5],
            [0.24, 0.5],
            [0, 0.3],
          ],
          8,
        ),
        WOOD,
        { at: [1.2, 0, 1.9] },
      );
    },
  },
  prop_campfire: {
    glow: '#ff8428',
    sculpt(s, light) {
      around(8, (angle) => s.add(boulder(0.2, angle), STONE, { at: polar(angle, 0.75, 0.05) }));
      around(4, (angle) =>
        s.add(cylinder(0.07, 0.09, 1, 5), WOOD, { at: polar(angle, 0.22, 0.2), turn: [1.1, angle, 0] }),
      );
      addFlame(light, 0.15, 0.4);
      s.add(box(0.7, 0.5, 0.5), WOOD, { at: [1.7, 0.2, 0.4], turn: [0, 0.4, 0] });
      s.add(box(0.5, 0.4, 0.5), WOOD, { at: [1.5, 0.15, -0.5], turn: [0, 0.9, 0] });
    },
  },
  // Stands under a portal, level with the ground.
  prop_gate_dais: {
    glow: '#2c7ca8',
    sculpt(s, light) {
      s.add(hewn(cylinder(3.4, 3.8, 0.8, 12)), shaded(0x8c9498, 0x50585c), { at: [0, -0.32, 0] });
      around(6, (angle) => {
        s.add(hewn(box(0.7, 2.2, 0.4)), STONE, {
          at: polar(angle + PI / 6, 3.3, 0.7),
          turn: [0, angle + PI / 6, 0],
        });
        // Deeper than the stone, 0.44 against 0.4, so that one bar shows on its inner and outer
        // face.
        light.add(box(0.12, 1.1, 0.44), LIGHT, {
          at: polar(angle + PI / 6, 3.3, 0.95),
          turn: [0, angle + PI / 6, 0],
        });
      });
      // The centres of these tubes are level with the top of the dais at 0.08, so the upper half
      // stays visible.
      for (const radius of [1.4, 2.7])
        light.add(ring(radius, 0.05, 2 * PI, 32), LIGHT, { at: [0, 0.08, 0], turn: [PI / 2, 0, 0] });
    },
  },
} satisfies Record<string, Prop>;
