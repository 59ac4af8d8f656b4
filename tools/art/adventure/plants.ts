/*
 * Defines the plants of the adventure maps, along with small stones, mist and a shard of jade.
 * Each entry is a prop whose `sculpt` adds shapes to a sculptor, and those with a `glow` put their
 * bright parts into a second one. Scattered parts are placed by formulas of the loop counter
 * instead of random numbers, so their layout stays the same from run to run. Blades, tufts and
 * stones come from shared helpers, while the larger trees are imported.
 */
import { BufferAttribute, BufferGeometry, CylinderGeometry } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { ball, boulder, crystal, cylinder } from '#client/assets/fallback/solids';
import { addCrowns } from '#client/map/procedural/flora-shapes';
import { createMeadowTuftGeometry } from '#client/scenery/ecology/meadow-tufts';
import { range } from '../modelling/shapes';
import { oldPeach } from './old-peach';
import { farPine } from './pine';
import { around, type Prop, polar, shaded } from './prop-parts';
import { leafOf, peachTree } from './props';
import { rockBody, type StoneLook, weather } from './weathering';
import { willow } from './willow';

const { sin, cos } = Math;

/** A single blade, visible and equally lit from both sides. It grows along y and bends along z. */
function leaf(width: number, length: number, droop: number): BufferGeometry {
  // Two copies of one triangle. The index winds the second the other way round, so that each side
  // has a front face. In both, the third corner is the tip, which is brighter than the foot.
  const corners = [-width, 0, 0, width, 0, 0, 0, length, droop];
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array([...corners, ...corners]), 3))
    .setAttribute('normal', new BufferAttribute(new Float32Array(range(6).flatMap(() => [0, 1, 0.3])), 3))
    .setAttribute(
      'color',
      new BufferAttribute(
        new Float32Array(range(6).flatMap((k) => Array(3).fill(k % 3 === 2 ? 1.15 : 0.5))),
        3,
      ),
    )
    .setIndex([0, 1, 2, 3, 5, 4]);
}

/** Blades around the origin, at most `reach` away from it. */
function addBlades(
  s: FigureSculptor,
  look: Surface,
  { count, reach, length }: { count: number; reach: number; length: number },
): void {
  for (const k of range(count)) {
    const size = length * (0.6 + 0.5 * Math.abs(sin(7 * k)));
    // Turning by 2.4 radians and taking the root of the share spreads the blades evenly over the
    // disc. Their feet are sunk by 0.06, so no gap shows on uneven ground.
    const spot = polar(2.4 * k, reach * Math.sqrt((k + 0.5) / count), -0.06);
    s.add(leaf(0.014 + 0.035 * size, size, 0.5 * size), look, { at: spot, turn: [0, 5.3 * k, 0] });
  }
}

/** Tufts of bent blades like those of the battle map, visible from both sides. */
function addTufts(
  s: FigureSculptor,
  look: Surface,
  spots: readonly (readonly [x: number, z: number])[],
): void {
  const tuft = createMeadowTuftGeometry();
  const corners = [...tuft.index!.array];
  // Reversing the whole list also reverses the corners within each triangle, which yields the back
  // faces.
  tuft.setIndex([...corners, ...corners.toReversed()]);
  for (const [k, [x, z]] of spots.entries())
    s.add(tuft, look, { at: [x, -0.03, z], turn: [0, 2.4 * k, 0], scale: 1.12 - 0.14 * (k % 4) });
}

const GRASS_SPOTS = [
  [0, 0],
  [0.9, 0.35],
  [-0.55, 0.85],
  [0.2, -1.1],
] as const;

const grass = (top: number, foot: number): Prop => ({
  sculpt: (s) => addTufts(s, shaded(top, foot), GRASS_SPOTS),
});

/** Small stones, half buried in the grass. */
const stones = (look: StoneLook): Prop => ({
  shadeM: 0.6,
  // The centre is only a fifth of the radius above the ground, so the lower part is buried. The
  // number made from the radius differs for each stone (41, 27, 20 and 16), and only the two
  // larger ones get the finer body.
  sculpt(s) {
    for (const [x, z, radius] of [
      [0, 0, 0.46],
      [0.55, 0.3, 0.3],
      [-0.4, 0.42, 0.22],
      [0.3, -0.5, 0.18],
    ] as const)
      s.add(
        weather(rockBody(radius, Math.round(90 * radius), radius > 0.25 ? 1 : 0), look),
        matte(0xffffff),
        {
          at: [x, 0.2 * radius, z],
          scale: [1.15, 0.75, 1],
        },
      );
  },
});

/**
 * Both levels of detail share the same three crowns, so the outline hardly changes between the
 * near and the far shrub.
 */
const shrub = (detail: 0 | 1): Prop => ({
  sculpt: (s) =>
    addCrowns(
      s,
      detail,
      { light: 0x5c8c34, dark: 0x204c2c, flatness: 0.78, leaf: leafOf(detail, 0.35, 0.12) },
      [
        [[0, 0.4, 0], 0.66],
        [[0.62, 0.26, 0.2], 0.46],
        [[-0.45, 0.24, 0.4], 0.42],
      ],
    ),
});

/**
 * `satisfies` checks each entry but keeps the exact names as keys. Calls such as `oldPeach()` run
 * as soon as the module loads, whereas the `sculpt` functions wait until they are called.
 */
export const PLANTS = {
  prop_far_peach: peachTree(0),
  prop_far_pine: farPine,
  prop_old_peach: oldPeach(),
  prop_willow: willow(),
  prop_bamboo: {
    sculpt(s) {
      around(7, (angle, k) => {
        // The remainder mixes the heights, so that neighbours differ: 5.5, 7.3, 6.1, 7.9, 6.7, 5.5
        // and 7.3.
        const height = 5.5 + 0.6 * ((3 * k) % 5);
        const lean = 0.05 + 0.03 * (k % 3);
        // Stem and leaves are added within one tilted frame, so the leaves stay attached however
        // far the stem leans.
        s.within(
          { at: polar(angle, 0.28 + 0.12 * (k % 3), 0), turn: [lean * cos(angle), 0, -lean * sin(angle)] },
          () => {
            // The cylinder is centred on its origin, so it is raised by half its height to stand
            // on the ground.
            s.add(new CylinderGeometry(0.03, 0.075, height, 4, 1, true), shaded(0x86ac4c, 0x4c7434), {
              at: [0, height / 2, 0],
            });
            // Three leaves to each twig, which hang from the upper half.
            for (const n of range(15)) {
              const size = 0.85 + 0.3 * sin(5 * n + k);
              // The negative length makes the leaf hang. The five twigs sit at 42 to 90 percent of
              // the height, and the leaves of each are 0.75 radians apart.
              s.add(
                leaf(0.1 * size, -0.42 * size, 0.95 * size),
                shaded(n % 2 ? 0x78a844 : 0x4c8838, 0x2c5c2c),
                {
                  at: [0, height * (0.42 + 0.12 * Math.floor(n / 3)), 0],
                  turn: [0, 2.4 * Math.floor(n / 3) + 0.75 * (n % 3) + k, 0],
                },
              );
            }
          },
        );
      });
    },
  },
  prop_reeds: {
    sculpt(s) {
      addBlades(s, shaded(0x9ab86a, 0x40643c), { count: 14, reach: 0.5, length: 1.7 });
      around(3, (angle, k) => {
        const at = polar(angle, 0.2, 0.8 + 0.12 * k);
        s.add(cylinder(0.015, 0.02, 1.6, 3), shaded(0x8aa45c, 0x50703c), { at });
        // The head is centred 0.75 above the middle of a stem 1.6 long, so it covers the tip and
        // ends 0.1 beyond it.
        s.add(cylinder(0.05, 0.05, 0.3, 5), shaded(0x7a4c2c, 0x4c2c1c), { at: [at[0], at[1] + 0.75, at[2]] });
      });
    },
  },
  prop_meadow_grass: grass(0x4a7c2c, 0x4a7c2c),
  prop_cloud_grass: grass(0x3c6c54, 0x3c6c54),
  prop_ash_grass: grass(0x54302c, 0x54302c),
  // Lily pads for still water.
  prop_lotus: {
    glow: '#d0568c',
    sculpt(s, light) {
      for (const k of range(6)) {
        // Each pad lies 0.01 higher than the one before. At equal heights, overlapping pads would
        // flicker.
        const spot = polar(2.4 * k, 0.55 * Math.sqrt(k) + 0.1, 0.05 + 0.01 * k);
        s.add(cylinder(0.4 + 0.06 * (k % 3), 0.4, 0.02, 9), shaded(0x5ca05c, 0x2c6c44), { at: spot });
      }
      around(6, (angle) =>
        light.add(leaf(0.09, 0.36, 0.24), matte(0x6c3c50), { at: [0.3, 0.1, 0.2], turn: [0, angle, 0] }),
      );
    },
  },
  prop_meadow_flowers: {
    sculpt(s) {
      addTufts(s, matte(0x4a7c2c), GRASS_SPOTS.slice(0, 2));
      for (const k of range(9)) {
        const [x, , z] = polar(2.4 * k + 1, 0.95 * Math.sqrt((k + 0.5) / 9), 0);
        const height = 0.3 + 0.07 * (k % 3);
        s.add(leaf(0.014, height, 0), matte(0x6ca84c), { at: [x, 0, z] });
        // Each flower has five petals around its centre and faces upwards.
        const petals = matte([0xe0ac44, 0xd8d0c4, 0xd87ca0][k % 3]!);
        // Wide at the top and narrow at the bottom, with five sides. It sits at the height of its
        // stem's tip.
        s.add(cylinder(0.085, 0.02, 0.045, 5), petals, {
          at: [x, height, z],
          turn: [0.2 * sin(k), k, 0.2 * cos(k)],
        });
      }
    },
  },
  prop_far_shrub: shrub(0),
  prop_shrub: shrub(1),
  // Heaps of mist that float on the sea of clouds.
  prop_mist: {
    sculpt(s) {
      for (const k of range(8)) {
        // The first heap is the largest and lies in the middle. The others shrink from 2.07 to
        // 1.29 as they move outwards.
        const size = k ? 2.2 - 0.13 * k : 3.2;
        const [x, , z] = polar(2.4 * k, k ? 1.9 + 0.17 * k : 0, 0);
        s.add(ball(size, 9, 5), shaded(0xc2cee0, 0xacbbd1), {
          at: [1.5 * x, -0.4, z],
          scale: [1.35, 0.52, 1],
        });
      }
    },
  },
  prop_stones: stones({ top: 0x5c7c3c, rock: 0x9a9a90 }),
  prop_ash_stones: stones({ top: 0x70483c, rock: 0x40363e }),
  prop_jade_shard: {
    glow: '#2cc88c',
    sculpt(s, light) {
      s.add(boulder(0.4, 3), shaded(0x6c8478, 0x2c3c38), { at: [0, 0, 0], scale: [1, 0.5, 1] });
      // The crystals lean by 0.3 radians, each in its own direction, and only they go into the
      // glowing part.
      around(4, (angle, k) =>
        light.add(crystal(0.16 + 0.03 * k), matte(0x3c6c58), {
          at: polar(angle, 0.2, 0.24),
          turn: [0.3 * cos(angle), k, -0.3 * sin(angle)],
          scale: [1, 2.2, 1],
        }),
      );
    },
  },
  // Fallen petals for the ground under a tree in blossom.
  prop_petals: {
    sculpt(s) {
      // With a length of 0.01 and a droop of 0.1, these blades lie almost flat. They spread up to
      // 2.8 from the centre, and every third one is paler.
      for (const k of range(60))
        s.add(leaf(0.045, 0.01, 0.1), matte(k % 3 ? 0xf4a8c0 : 0xffd8e0), {
          at: polar(2.4 * k, 0.36 * Math.sqrt(k + 1), 0.05),
          turn: [0, k, 0],
        });
    },
  },
} satisfies Record<string, Prop>;
