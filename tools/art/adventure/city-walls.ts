/*
 * Shapes a fortification from three pieces: a straight segment that can be repeated, a tower and a
 * gatehouse. The masonry reaches 4.5 to 6 below y = 0, so the ground may drop in front of it. Wall
 * and gate share z as their depth.
 */
import { box, cone, cylinder, hewn } from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import { BASALT, hipRoof, LACQUER, LIGHT, type Prop, shaded } from './prop-parts';

const WALL = shaded(0xc8c0a8, 0x78705c);
const TILES = shaded(0xe0a83c, 0x7c4a1c);

/** Distance between the centres of neighbouring wall segments, in metres. */
const WALL_STRETCH = 30.8;

/** Their front faces +z, towards the city. */
export const CITY_WALLS = {
  prop_city_wall: {
    sculpt(s) {
      // The additional 0.6 makes neighbours overlap by that much, which hides the seam between
      // them.
      s.add(hewn(box(WALL_STRETCH + 0.6, 16, 4)), WALL, { at: [0, 3, 0] });
      s.add(box(WALL_STRETCH, 0.5, 4.6), shaded(0xe0d8c0, 0x8c8068), { at: [0, 9.4, 0] });
      // The first and last battlement stand half a step from the ends, so the spacing of about
      // 2.57 continues across segments.
      for (const n of range(12))
        s.add(box(1.4, 1.5, 0.8), WALL, { at: [(WALL_STRETCH * (n - 5.5)) / 12, 11.7, 1.6] });
    },
  },
  prop_wall_tower: {
    glow: '#ffc060',
    sculpt(s, light) {
      s.add(hewn(cylinder(4, 4.8, 18, 8)), WALL, { at: [0, 4.5, 0] });
      s.add(cylinder(3.4, 3.4, 3.4, 8), LACQUER, { at: [0, 15, 0] });
      light.add(cylinder(3.45, 3.45, 1, 8), LIGHT, { at: [0, 15.2, 0] });
      s.add(cone(6.2, 4.4, 8), TILES, { at: [0, 18.6, 0] });
    },
  },
  prop_city_gate: {
    glow: '#ffc060',
    sculpt(s, light) {
      s.add(hewn(box(22, 20, 9)), WALL, { at: [0, 4, 0] });
      // The gateway is a dark block with a cylinder as its arch, not a hole. At a depth of 9.3 it
      // projects 0.15 from both faces of the wall.
      s.add(box(6, 8, 9.3), BASALT, { at: [0, 5, 0] });
      s.add(cylinder(3, 3, 9.3, 14), BASALT, { at: [0, 9, 0], turn: [Math.PI / 2, 0, 0] });
      // The lower storey stands on the wall at 14 and its roof spans 18.7 to 22.7, so the upper
      // one, starting at 21, rises out of it.
      for (const [y, width, depth, height] of [
        [14, 17, 6.5, 5],
        [21, 12, 4.4, 4],
      ] as const) {
        s.add(box(width, height, depth), LACQUER, { at: [0, y + height / 2, 0] });
        for (const k of range(5))
          light.add(box(0.13 * width, 0.5 * height, 0.2), LIGHT, {
            at: [0.19 * width * (k - 2), y + 0.45 * height, depth / 2],
          });
        s.add(hipRoof({ width: width + 6, depth: depth + 5, height: 4, lift: 1.2 }), TILES, {
          at: [0, y + height - 0.3, 0],
        });
      }
    },
  },
} satisfies Record<string, Prop>;
