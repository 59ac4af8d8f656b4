/*
 * Provides the particles for turret shots, collapsing towers and the fountain's laser. Turret
 * recipes are built at load for each heat level and leave their main color open, so the shot
 * function sets the team's colors on the burst before it plays one. The other two are builders
 * wrapped in switched: their boolean arguments select colors, sizes and heights, and they return a
 * recipe that the caller plays.
 */
import type { Burst } from '#client/effects/particles/burst';
import {
  around,
  EVEN,
  every,
  flame,
  type Layer,
  type Look,
  lightning,
  MIST,
  ODD,
  type Recipe,
  recipe,
  shard,
  spark,
  star,
  switched,
  WHITE,
} from '#client/effects/particles/burst-recipe';
import { clamp } from '#core/kernel/geometry';

/**
 * Also the key type of each heat level's record, so a kind added here does not compile until the
 * table has a recipe for it.
 */
export type TurretVfxKind = 'trail' | 'cast' | 'impact';

/**
 * Sets both the table's length and the limit of the lookup, which keeps the two in step.
 */
const HOTTEST = 3;

export function playTurretShot(burst: Burst, kind: TurretVfxKind, isRed: boolean, heat: number): void {
  // The shot recipes name no colorA, so the burst's colors decide the team. They are set before
  // play, and the white flashes replace only the second color.
  if (isRed) burst.colored(0xe62200, 0xffd166);
  else burst.colored(0x0284c7, 0x7dd3fc);
  // Heat is rounded before it is limited, so 1.5 uses level 2, 7 uses level 3 and -1 uses level 0.
  // The non-null assertion relies on this range matching the table's indices.
  burst.play(SHOTS_BY_HEAT[clamp(Math.round(heat), 0, HOTTEST)]![kind]);
}

/**
 * Four sets of recipes, for heat 0 to 3, where the index is the heat. They are built once, so that
 * a shot creates no recipes.
 */
const SHOTS_BY_HEAT = Array.from({ length: HOTTEST + 1 }, (_, heat): Record<TurretVfxKind, Recipe> => {
  // Common size factor: 1, 1.12, 1.24 and 1.36. At heat 3 a trail spark has size 0.3 * 1.36 =
  // 0.408.
  const c = 1 + 0.12 * heat;
  // Used by the trail alone, from heat 2 on; below that, spreading false adds nothing and the
  // trail stays all sparks.
  const flaming: Layer = { takesTurns: true, but: [[EVEN, { form: flame(0.66), size: 0.44 * c }]] };
  // Heat also raises the upper mote counts: from 8 to 14 for the cast and from 12 to 21 for the
  // impact.
  return {
    trail: recipe({
      form: spark(0.72, 0.36),
      opacity: 0.94,
      addMix: 0.38,
      life: 0.22 + 0.03 * heat,
      size: 0.3 * c,
      sizeEnd: 0.04,
      height: around(0, 0.14),
      scatter: 0.16,
      ahead: -1.1,
      drift: 0.4,
      vy: [0.45, 0.85],
      drag: 1.6,
      ...(heat >= 2 && flaming),
    }),
    cast: recipe(
      { form: star(4), colorB: WHITE, opacity: 0.96, addMix: 0.48, life: 0.22, size: 0.95 * c, sizeEnd: 0.1 },
      {
        count: [6, 8 + 2 * heat],
        jitter: 0.3,
        form: spark(0.7, 0.36),
        opacity: 0.96,
        addMix: 0.36,
        life: 0.24,
        size: 0.3 * c,
        sizeEnd: 0.04,
        forward: 0.16,
        out: [1.6 * c, 2.8 * c],
        ahead: 1.4,
        // The vertical speed follows the mote's angle: a quarter turn gives 1.15 and three
        // quarters give -0.65. The 0.25 lifts the whole ring a little against gravity.
        vy: ({ angle }) => 0.9 * Math.sin(angle) + 0.25,
        gravity: -1.8,
        drag: 2,
        but: [[every(3), { form: flame(0.68), size: 0.42 * c }]],
      },
    ),
    impact: recipe(
      {
        form: star(4.5),
        colorB: WHITE,
        opacity: 0.98,
        addMix: 0.5,
        life: 0.22,
        size: 1.15 * c,
        sizeEnd: 0.1,
      },
      {
        count: [9, 12 + 3 * heat],
        jitter: 0.3,
        form: spark(0.78, 0.34),
        opacity: 0.96,
        addMix: 0.34,
        life: [0.32, 0.44],
        size: 0.34 * c,
        sizeEnd: 0.04,
        radius: 0.18,
        height: around(0, 0.24),
        out: [2.2 * c, 4.4 * c],
        vy: [1.2, 2.8],
        gravity: -4.8,
        drag: 1.7,
        but: [
          [every(4, 2), { form: flame(0.66), size: 0.48 * c }],
          [
            every(4, 3),
            {
              form: MIST,
              opacity: 0.38,
              addMix: 0.16,
              life: 0.4,
              size: 0.62 * c,
              sizeEnd: 1.05,
              vy: 0.65,
              gravity: 0,
            },
          ],
        ],
      },
    ),
  };
});

/**
 * The three flags act independently: isRed picks the colors, large the amount, size and spread,
 * and low the starting height. For low, the flash drops from 1.45 to 0.9 and the debris by 0.5, so
 * change both together.
 */
export const towerCollapse = switched((isRed: boolean, large: boolean, low: boolean) => {
  const [colorA, colorB] = isRed ? [0xea580c, 0xfef08a] : [0x0ea5e9, 0xe0f2fe];
  // Overrides part of the debris, so it has to restate whatever must differ: without its own
  // gravity of -0.25 the dust would fall with the debris's -7.6. The radius is left out and stays
  // that of the debris. Spreading MIST adds a spin without changing the shared form.
  const dust: Partial<Look> = {
    form: { ...MIST, spin: around(0, 1.4) },
    colorA: 0x94a3b8,
    colorB: 0xe2e8f0,
    opacity: 0.34,
    addMix: 0.06,
    life: [0.82, 1.1],
    size: large ? 0.95 : 0.72,
    sizeEnd: large ? 1.75 : 1.32,
    height: [0.22, 0.77],
    out: large ? [1.45, 2.4] : [1.05, 2],
    vy: [0.48, 1.06],
    gravity: -0.25,
    drag: 2.1,
  };
  // The strong gravity bends the debris into arcs: ignoring drag, a piece launched at 2.1 turns
  // after 2.1 / 7.6 = 0.28 and one launched at 4 after 0.53, against a life of 0.52 to 0.74.
  return recipe(
    {
      form: star(2),
      colorA,
      colorB: WHITE,
      opacity: 0.88,
      addMix: 0.68,
      life: 0.24,
      size: large ? 1.45 : 1.05,
      sizeEnd: 0.14,
      height: low ? 0.9 : 1.45,
    },
    {
      count: [14, large ? 24 : 18],
      jitter: 0.32,
      form: shard(7),
      colorA,
      colorB,
      opacity: 0.92,
      addMix: 0.42,
      life: [0.52, 0.74],
      size: 0.24,
      sizeEnd: 0.03,
      radius: large ? 0.95 : 0.62,
      height: low ? [0.65, 1.65] : [1.15, 2.15],
      out: large ? [2.6, 4.55] : [1.95, 3.9],
      vy: [2.1, 4],
      gravity: -7.6,
      drag: 1.1,
      but: [
        [every(3), dust],
        [every(3, 2), { form: spark(0.62, 0.3), size: 0.18 }],
      ],
    },
  );
});

/** The burst must point straight from the source of the beam to its target. */
export const fountainLaser = switched((isBlue: boolean) => {
  // Spread first in each layer, so fields written after it win: both flashes replace colorB with
  // white, and the arcs at the source lower the opacity to 0.96.
  const common = isBlue
    ? { colorA: 0x0284c7, colorB: 0x9df8fa, opacity: 0.98 }
    : { colorA: 0xdc1e00, colorB: 0xffe47a, opacity: 0.98 };
  // The layers follow the beam: a flash and arcs at the source, bolts along the way, then a flash
  // and sparks at the target, where along is 1.
  return recipe(
    { ...common, form: star(4.5), colorB: WHITE, addMix: 0.56, life: 0.28, size: 1.65, sizeEnd: 0.14 },
    {
      ...common,
      count: 6,
      form: lightning(0.44),
      opacity: 0.96,
      addMix: 0.44,
      life: 0.26,
      size: 0.52,
      sizeEnd: 0.06,
      radius: 0.35,
      height: around(0, 0.35),
      out: 2.2,
      ahead: 2,
      // The arcs lean toward the target but do not follow the beam downward.
      vy: ({ angle, directionY }) => 1.4 * Math.sin(angle) - 2 * directionY,
      drag: 2,
    },
    {
      ...common,
      count: [8, 12],
      form: lightning(0.42),
      addMix: 0.44,
      life: [0.24, 0.32],
      size: 0.78,
      sizeEnd: 0.06,
      // Spreads the bolts evenly over the beam but short of its end: with n = 8 from 0.03 to 0.91.
      // The high ahead speed carries them onward.
      along: ({ i, n }) => (i + 0.25) / n,
      height: around(0, 0.24),
      scatter: 0.24,
      ahead: 10.5,
      drag: 1.5,
      but: [[ODD, { form: spark(0.95, 0.3), size: 0.42 }]],
    },
    {
      ...common,
      form: star(-4.2),
      colorB: WHITE,
      addMix: 0.54,
      life: 0.3,
      size: 1.75,
      sizeEnd: 0.14,
      along: 1,
    },
    {
      ...common,
      count: [12, 18],
      jitter: 0.3,
      form: spark(0.84, 0.34),
      addMix: 0.38,
      life: [0.4, 0.54],
      size: 0.42,
      sizeEnd: 0.05,
      along: 1,
      radius: 0.25,
      height: around(0, 0.35),
      out: [2.8, 5.6],
      vy: [1.6, 3.8],
      gravity: -4.2,
      drag: 1.5,
      but: [
        [every(3), { form: flame(0.66), size: 0.62 }],
        [every(3, 2), { form: lightning(0.44) }],
      ],
    },
  );
});
