/*
 * Builds landmark models from primitive solids, one recipe per key. `sculpt` puts the body into
 * its first sculptor and, in entries that declare `glow`, the luminous parts into a second one.
 * Coordinates belong to the prop, with the ground at y = 0, and `within` gives a group of parts
 * one common shift, turn and scale. Uneven spacing and lean come from sines of the loop index
 * instead of random numbers, so the layout repeats exactly from call to call.
 */
import { BONE, GOLD, WOOD } from '#client/assets/fallback/figure-palette';
import {
  ball,
  boulder,
  box,
  cone,
  crystal,
  cylinder,
  hewn,
  ring,
  tube,
} from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import {
  addFlame,
  addRoof,
  around,
  BARK,
  BASALT,
  LACQUER,
  LIGHT,
  OLD_BONE,
  type Prop,
  polar,
  STONE,
  shaded,
} from './prop-parts';

const { PI, sin, cos } = Math;
const LOG = shaded(0x6c4a38, 0x2c1c18);
const CLOUD_STONE = shaded(0xe4ecf8, 0x8c9cc0);

/** What tells the regions apart at the first glance: it stands where players arrive. */
export const ARRIVALS = {
  prop_well: {
    sculpt(s) {
      around(10, (angle, k) =>
        s.add(hewn(boulder(0.36, k)), STONE, { at: polar(angle, 0.95, 0.3), scale: [1, 1.3, 1] }),
      );
      s.add(cylinder(0.85, 0.85, 0.1, 12), shaded(0x2c5c68, 0x10282c), { at: [0, 0.42, 0] });
      for (const x of [-1.05, 1.05]) s.add(cylinder(0.09, 0.11, 2.5, 6), WOOD, { at: [x, 1.25, 0] });
      s.add(cylinder(0.13, 0.13, 2, 8), BARK, { at: [0, 1.9, 0], turn: [0, 0, PI / 2] });
      // Spans 0.9 to 1.9, from the axle down into the bucket, whose rim is at 1.07. Moving the
      // bucket means changing this length too.
      s.add(cylinder(0.02, 0.02, 1, 4), BONE, { at: [0.2, 1.4, 0] });
      s.add(cylinder(0.2, 0.16, 0.34, 8), WOOD, { at: [0.2, 0.9, 0] });
      addRoof(s, 1.75, 2.4);
    },
  },
  // A ring of stone that frames the way into the clouds.
  prop_moon_gate: {
    glow: '#9cd0ff',
    sculpt(s, light) {
      s.within({ at: [0, 4.3, 0] }, () => {
        s.add(ring(5, 0.55, 2 * PI, 48), CLOUD_STONE, { scale: [1, 1, 1.5] });
        for (const size of [4.42, 5.62]) s.add(ring(size, 0.09, 2 * PI, 48), GOLD, { at: [0, 0, 0.45] });
        light.add(ring(5, 0.1, 2 * PI, 48), LIGHT, { at: [0, 0, 0.8] });
        // Angle 0 is the top of the ring. A jewel's height is 4.3 + 5 * cos(angle), so the test
        // drops those below 1.8, where the stone clouds and the ground are.
        around(8, (angle) => {
          if (cos(angle) < -0.5) return;
          s.add(crystal(0.5), GOLD, { at: [5 * sin(angle), 5 * cos(angle), 0.6], scale: [1, 1, 0.6] });
        });
      });
      // Clouds of stone carry the ring.
      for (const side of [-1, 1])
        for (const [x, y, size] of [
          [3.3, 0.3, 1.3],
          [4.6, 0.2, 1.15],
          [5.7, 0, 0.85],
          [4.2, 1.3, 0.9],
          [5.1, 1.7, 0.6],
        ] as const)
          s.add(ball(size, 12, 8), CLOUD_STONE, { at: [side * x, y, 0], scale: [1, 0.8, 0.85] });
    },
  },
  // The ribs of something that was larger than the camp.
  prop_tusk_gate: {
    glow: '#ff7a30',
    sculpt(s, light) {
      for (const side of [-1, 1]) {
        for (const [z, size] of [
          [0, 1],
          [2.6, 0.8],
        ] as const) {
          // The feet start at -0.6, under the ground. The last x ignores `size`, so the smaller
          // pair of ribs closes to the same gap of 1 between the tips as the large pair.
          const rib = [
            [side * 4.2 * size, -0.6, z],
            [side * 5.6 * size, 3.2 * size, z],
            [side * 3.9 * size, 6.6 * size, z],
            [side * 0.5, 8.4 * size, z + 0.5],
          ] as const;
          s.add(
            tube(rib, 0.62 * size, (t) => 1.1 - 0.95 * t, { along: 14, around: 8 }),
            OLD_BONE,
          );
        }
        s.add(hewn(boulder(1.2, side + 3, 1)), BASALT, { at: [side * 4.3, 0.1, 0.9], scale: [1, 0.8, 1.6] });
        s.add(cylinder(0.03, 0.03, 1.7, 4), BASALT, { at: [side * 2.6, 6, 0] });
        light.add(ball(0.42, 8, 6), LIGHT, { at: [side * 2.6, 4.9, 0], scale: [1, 1.25, 1] });
      }
      // A horned skull looks down on whoever leaves the camp.
      s.within({ at: [0, 7.5, 0.9], turn: [0.35, 0, 0], scale: 1.5 }, () => {
        s.add(ball(0.62, 12, 9), OLD_BONE, { scale: [1, 0.85, 1.05] });
        s.add(hewn(box(0.62, 0.5, 0.7)), OLD_BONE, { at: [0, -0.42, 0.42] });
        for (const x of [-1, 1]) {
          s.add(ball(0.17, 8, 6), BASALT, { at: [x * 0.24, -0.02, 0.52] });
          // Reaches z = 0.73 while the dark socket ends at 0.69, so only a small spot of light
          // shows in it.
          light.add(ball(0.09, 6, 4), LIGHT, { at: [x * 0.24, -0.02, 0.64] });
          const horn = [
            [x * 0.5, 0.2, 0],
            [x * 1.3, 0.4, 0.1],
            [x * 1.6, 1.2, 0.4],
          ] as const;
          s.add(
            tube(horn, 0.2, (t) => 1.1 - t, { along: 8, around: 7 }),
            BASALT,
          );
        }
      });
    },
  },
  prop_palisade: {
    sculpt(s) {
      for (const k of range(9)) {
        const at = [0.46 * (k - 4), 0, 0.08 * sin(5 * k)] as const;
        const height = 2.5 + 0.35 * sin(7 * k);
        const lean = [0.1, 0, 0.03 * sin(3 * k)] as const;
        // Subtracting 0.3 sinks the foot to -0.3 and puts the top at `height` - 0.3, which is
        // exactly where the point of 0.6 begins.
        s.add(cylinder(0.2, 0.23, height, 6), LOG, { at: [at[0], height / 2 - 0.3, at[2]], turn: lean });
        // Leaning by 0.1 carries the top of a log of 2.5 about 0.125 towards +z. The extra 0.12
        // keeps the point on it.
        s.add(cone(0.2, 0.6, 6), shaded(0xb48c64, 0x5c4030), {
          at: [at[0], height, at[2] + 0.12],
          turn: lean,
        });
      }
      for (const y of [0.8, 1.7]) s.add(box(4, 0.16, 0.14), WOOD, { at: [0, y, 0.26] });
      // The negative turn tips these stakes away from the rails: the foot is near z = 0 on the
      // ground, the tip near z = -1.8 at a height of 1.4.
      for (const x of [-1.4, 0, 1.4])
        s.add(cone(0.13, 2.3, 5), LOG, { at: [x, 0.7, -0.9], turn: [-0.95, 0, 0] });
    },
  },
  prop_watchtower: {
    glow: '#ff8428',
    shadeM: 9,
    sculpt(s, light) {
      // The signs in `turn` make the legs lean towards the middle, from about 1.5 at the foot to
      // 1.0 at the top.
      for (const x of [-1, 1])
        for (const z of [-1, 1])
          s.add(cylinder(0.17, 0.22, 6.4, 6), LOG, {
            at: [1.25 * x, 3, 1.25 * z],
            turn: [-0.08 * z, 0, 0.08 * x],
          });
      for (const y of [1.6, 3.4])
        for (const turn of [0, PI / 2]) {
          s.within({ at: [0, y, 0], turn: [0, turn, 0] }, () => {
            for (const z of [-1.3, 1.3])
              s.add(box(2.9, 0.14, 0.14), WOOD, { at: [0, 0, z], turn: [0, 0, 0.55] });
          });
        }
      s.add(box(3.6, 0.22, 3.6), WOOD, { at: [0, 5.3, 0] });
      // One quarter turn supplies one side and one corner post, so four of them close the platform
      // without doubling a post.
      for (const turn of range(4))
        s.within({ turn: [0, (turn * PI) / 2, 0] }, () => {
          s.add(box(3.6, 0.8, 0.14), turn % 2 ? LACQUER : LOG, { at: [0, 5.8, 1.75] });
          s.add(cylinder(0.1, 0.1, 2.2, 5), WOOD, { at: [1.7, 6.4, 1.7] });
        });
      addRoof(s, 3.2, 7.3);
      addFlame(light, 5.4, 0.5);
    },
  },
} satisfies Record<string, Prop>;
