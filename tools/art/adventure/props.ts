/*
 * Describes each prop as a recipe that runs only when its `sculpt` is called with two empty
 * sculptors, one for the body and one for the parts that glow. Solids added to the second one
 * carry the dark LIGHT surface and take their visible colour from `glow`, which `writePropGlb`
 * passes on as the emissive colour. Pillars, boulders and peach trees come from factories, so
 * their variants differ only in the arguments; the rest are written out in the table. Solids
 * overlap or sink into one another on purpose, so moving one usually means checking its
 * neighbours.
 */
import { ConeGeometry, CylinderGeometry } from 'three';
import { GOLD, matte, WOOD } from '#client/assets/fallback/figure-palette';
import type { Triple } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  ball,
  box,
  cone,
  crystal,
  cylinder,
  hewn,
  plate,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { addCrowns } from '#client/map/procedural/flora-shapes';
import { range } from '../modelling/shapes';
import { addCrag } from './crag';
import { pine } from './pine';
import {
  addBranches,
  addFlame,
  addRoof,
  around,
  BARK,
  BASALT,
  BRONZE,
  LACQUER,
  LIGHT,
  PALE_STONE,
  type Prop,
  polar,
  STONE,
  shaded,
} from './prop-parts';
import { rockBody, type StoneLook, weather } from './weathering';

const { PI, sin, cos } = Math;

/** Its foot is as wide as the obstacle into which a charging boss can run. */
function pillar(stone: Surface, trim: Surface, glow: string): Prop {
  return {
    glow,
    sculpt(s, light) {
      s.add(
        hewn(
          turned(
            [
              [1.75, 0],
              [1.75, 0.45],
              [1.45, 0.5],
              [1.45, 0.9],
              [1.1, 1.2],
              [1, 5],
              [1.45, 5],
              [1.45, 5.4],
              [0, 5.5],
            ],
            8,
          ),
        ),
        stone,
      );
      for (const y of [1.3, 4.9]) s.add(cylinder(1.16, 1.16, 0.2, 8), trim, { at: [0, y, 0] });
      // Thirteen points, 0.95 radians apart, wind about 1.8 times around the shaft and climb from
      // 1.5 to 4.38, which keeps the coil between the two bands. Its centre line runs at 1.12,
      // just outside the shaft, so the inner half is buried in the stone.
      const coil = range(13).map((k) => polar(0.95 * k, 1.12, 1.5 + 0.24 * k));
      s.add(
        tube(coil, 0.2, (t) => 0.4 + 0.8 * t, { along: 36, around: 5 }),
        trim,
      );
      light.add(crystal(0.55), LIGHT, { at: [0, 6.5, 0], scale: [1, 1.6, 1] });
    },
  };
}

/** A pointed stone, open below, where it stands in the ground. */
const shard = (radius: number, height: number, sides: number) =>
  new ConeGeometry(radius, height, sides, 1, true);

type Crown = readonly [at: Triple, radius: number];

const rock = (look: StoneLook): Prop => ({
  shadeM: 1.6,
  sculpt(s) {
    // The colours of the look enter only through `weather`; the surface given with each stone is
    // the same white for both kinds of boulder. Smaller stones get less detail.
    const stone = (radius: number, seed: number, detail: number) =>
      weather(rockBody(radius, seed, detail), look);
    s.add(stone(1.65, 2, 4), matte(0xffffff), { at: [0, 0.45, 0], scale: [1, 0.85, 0.9] });
    s.add(stone(0.85, 5, 2), matte(0xffffff), { at: [1.25, 0.15, 0.7] });
    s.add(stone(0.5, 8, 1), matte(0xffffff), { at: [-0.9, 0.05, 1.3] });
  },
});

/** The length and half the width of leaves. Those of detail 0 would be too large for trees that one may walk up to. */
export const leafOf = (detail: 0 | 1, length: number, halfWidth: number) =>
  [length, halfWidth].map((size) => (detail ? 1 : 0.72) * size) as [number, number];

/** Detail 0 is for plants that are far away. */
export const peachTree = (detail: 0 | 1): Prop => ({
  sculpt(s) {
    const crowns: Crown[] = [];
    // The callback has run for all five branches when `addBranches` returns, so the list is
    // complete before `addCrowns` reads it. Crowns sit slightly inwards of the tips and above
    // them: the first tip, at radius 2.1 and height 3.1, gets a crown at 1.93 and 3.45.
    addBranches(s, BARK, (tip, k) =>
      crowns.push([[0.92 * tip[0], tip[1] + 0.35, 0.92 * tip[2]], 1.42 - 0.06 * k]),
    );
    // Fills the middle of the tree, where no branch ends.
    crowns.push([[0, 5.2, 0], 1.3]);
    addCrowns(
      s,
      detail,
      { light: 0xffb8ce, dark: 0xc45a86, flatness: 0.7, leaf: leafOf(detail, 0.45, 0.15) },
      crowns,
    );
  },
});

/**
 * `satisfies` checks the entries against Prop but keeps their names in the type, which a plain
 * annotation as a Record would widen to string.
 */
export const PROPS = {
  prop_jade_pillar: pillar(shaded(0x9cc4b0, 0x486c60), GOLD, '#5eead4'),
  prop_basalt_pillar: pillar(BASALT, matte(0xb8622c), '#ff7a30'),
  prop_marble_pillar: pillar(PALE_STONE, GOLD, '#ffd870'),
  prop_peach_tree: peachTree(1),
  prop_pine: pine(),
  prop_dead_tree: { sculpt: (s) => addBranches(s, shaded(0x5c5050, 0x241e22)) },
  prop_boulder: rock({ top: 0x5c7c3c, rock: 0x9a9a90 }),
  prop_basalt_boulder: rock({ top: 0x70483c, rock: 0x40363e }),
  prop_stone_spire: {
    shadeM: 6,
    sculpt(s) {
      const look = { top: 0x647860, rock: 0x74747c, girth: 0.2 };
      addCrag(s, { at: [0, -1, 0], tall: 12, seed: 4, look });
      addCrag(s, { at: [1.3, -1, 0.9], tall: 6.5, seed: 5, look });
    },
  },
  prop_obsidian_spike: {
    glow: '#ff5a1e',
    sculpt(s, light) {
      // One rises above the others, which lean away from it; embers are caught at their feet.
      for (const [k, height] of [5.4, 3.7, 2.1, 3, 1.5, 2.5, 1.2].entries()) {
        // For k = 0, `k &&` yields 0, so the tallest spike stands upright in the centre. Steps of
        // 2.4 radians spread the others around it without lining them up.
        const [angle, lean] = [2.4 * k, k && 0.3 + 0.06 * (k % 3)];
        // A cone's origin is its middle, so a leaning spike is moved outwards by half its height
        // times the sine, which keeps its foot near 0.62 from the centre. The extra 0.6 of length
        // goes underground: the upright one reaches from -0.6 to 5.4.
        s.add(hewn(shard(0.42 + 0.1 * height, height + 0.6, 5)), BASALT, {
          at: polar(angle, k && 0.62 + 0.5 * height * sin(lean), 0.5 * height * cos(lean) - 0.3),
          turn: [lean * cos(angle), 0, -lean * sin(angle)],
        });
      }
      for (const k of range(6)) {
        const [angle, lean] = [2.4 * k + 1.3, 0.5 + 0.1 * (k % 3)];
        light.add(shard(0.15, 0.8 + 0.2 * (k % 3), 4), LIGHT, {
          at: polar(angle, 1.08 + 0.1 * (k % 2), 0.14),
          turn: [lean * cos(angle), k, -lean * sin(angle)],
        });
      }
    },
  },
  prop_stone_lantern: {
    glow: '#ffc860',
    sculpt(s, light) {
      s.add(
        hewn(
          turned(
            [
              [0.55, 0],
              [0.5, 0.25],
              [0.2, 0.4],
              [0.2, 1.2],
              [0.48, 1.4],
              [0, 1.42],
            ],
            6,
          ),
        ),
        STONE,
      );
      // Spans 1.41 to 1.91, so it closes the gap between the bowl's top at 1.42 and the roof set
      // at 1.9.
      light.add(cylinder(0.28, 0.28, 0.5, 6), LIGHT, { at: [0, 1.66, 0] });
      addRoof(s, 0.7, 1.9, { sides: 6 });
    },
  },
  prop_brazier: {
    glow: '#ff8428',
    sculpt(s, light) {
      // After the rim at 1.45 the profile falls to 1.3 in the centre, which leaves a shallow bowl
      // for the flame.
      s.add(
        hewn(
          turned(
            [
              [0.6, 0],
              [0.25, 0.3],
              [0.22, 1],
              [0.75, 1.45],
              [0.6, 1.45],
              [0, 1.3],
            ],
            8,
          ),
        ),
        BASALT,
      );
      addFlame(light, 1.35, 0.7);
    },
  },
  prop_war_banner: {
    sculpt(s) {
      s.add(cylinder(0.07, 0.1, 5.4, 5), WOOD, { at: [0, 2.7, 0] });
      s.add(cone(0.14, 0.6, 4), GOLD, { at: [0, 5.6, 0] });
      s.add(box(1.7, 0.1, 0.1), GOLD, { at: [0, 5, 0.1] });
      s.add(
        plate(
          [
            [-0.7, 5],
            [-0.7, 2],
            [0, 2.6],
            [0.7, 2],
            [0.7, 5],
          ],
          0.04,
        ),
        LACQUER,
        { at: [0, 0, 0.12] },
      );
      s.add(ring(0.38, 0.06, 2 * PI, 10), GOLD, { at: [0, 4, 0.15] });
    },
  },
  prop_memorial_arch: {
    sculpt(s) {
      for (const x of [-5, -2.4, 2.4, 5]) {
        const height = Math.abs(x) > 3 ? 4.4 : 6;
        // Reaches 1.35 below the origin, so the base still meets the ground where it falls away
        // under the arch.
        s.add(box(1.15, 1.9, 1.65), PALE_STONE, { at: [x, -0.4, 0] });
        s.add(box(0.8, 0.55, 1.2), PALE_STONE, { at: [x, 0.75, 0] });
        s.add(new CylinderGeometry(0.28, 0.32, height, 8, 1, true), LACQUER, { at: [x, height / 2, 0] });
      }
      s.add(box(10.8, 0.45, 0.5), LACQUER, { at: [0, 4.1, 0] });
      s.add(box(5.8, 0.45, 0.5), LACQUER, { at: [0, 5.7, 0] });
      s.add(box(2.5, 1, 0.4), GOLD, { at: [0, 4.9, 0.1] });
      // The plaque: a dark board with gilded blossoms, seen from both sides.
      s.add(box(2.26, 0.76, 0.46), shaded(0x1c4048, 0x122c34), { at: [0, 4.9, 0.1] });
      for (const [x, size] of [
        [-0.72, 0.7],
        [0, 1],
        [0.72, 0.7],
      ] as const)
        s.add(crystal(0.3), GOLD, { at: [x, 4.9, 0.1], scale: [size, size, 1] });
      addRoof(s, 4.2, 5.9, { sides: 6, depth: 0.35 });
      // `addRoof` takes only a height, so the side roofs are shifted by `within`.
      for (const x of [-4.1, 4.1])
        s.within({ at: [x, 0, 0] }, () => addRoof(s, 2.2, 4.35, { sides: 6, depth: 0.55 }));
    },
  },
  prop_pavilion: {
    sculpt(s) {
      // The platform's top lies at 0.6, exactly where the columns start; they end at 4, a little
      // above the height at which the lower roof is set.
      s.add(hewn(cylinder(3, 3.2, 1.6, 6)), PALE_STONE, { at: [0, -0.2, 0] });
      around(6, (angle) => s.add(cylinder(0.18, 0.2, 3.4, 6), LACQUER, { at: polar(angle, 2.4, 2.3) }));
      addRoof(s, 3.9, 3.8, { sides: 6 });
      addRoof(s, 2.2, 5.4, { sides: 6 });
      s.add(ball(0.3, 6, 4), GOLD, { at: [0, 6.7, 0] });
    },
  },
} satisfies Record<string, Prop>;

/** The cauldron of the escort stages. */
export const SPIRIT_CAULDRON: Prop = {
  glow: '#5ef0b0',
  sculpt(s, light) {
    s.add(hewn(cylinder(2.5, 2.8, 0.4, 8)), PALE_STONE, { at: [0, 0.2, 0] });
    s.add(
      turned(
        [
          [0, 1.1],
          [1.3, 1.3],
          [1.85, 2.1],
          [1.55, 2.9],
          [1.85, 3.1],
          [1.45, 3.1],
          [0, 2.8],
        ],
        16,
      ),
      BRONZE,
    );
    s.add(ring(1.85, 0.09), GOLD, { at: [0, 2.1, 0], turn: [PI / 2, 0, 0] });
    // The legs run from 0.35 to 1.65, so their ends are hidden in the platform and in the belly.
    around(3, (angle) => s.add(cylinder(0.4, 0.22, 1.3, 6), BRONZE, { at: polar(angle, 1.2, 1) }));
    for (const x of [-1.65, 1.65])
      s.add(ring(0.42, 0.11, 2 * PI, 10), GOLD, { at: [x, 3.45, 0], turn: [0, PI / 2, 0] });
    addFlame(light, 2.8, 1);
  },
};
