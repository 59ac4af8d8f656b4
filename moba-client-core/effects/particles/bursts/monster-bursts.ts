/*
 * Chooses the particle recipe for a monster's attack by its numeric template id. Two builders make
 * the recipes: one for blows that burst at the target, one for breath that streams from the mouth
 * and splashes on arrival. Both take colors, sizes and a look, and spread the look over their
 * defaults. The table is filled once at load, so a lookup returns a ready, shared recipe.
 */
import {
  around,
  DROPLET,
  EVEN,
  every,
  flame,
  type Layer,
  lightning,
  MIST,
  ODD,
  ORB,
  type Recipe,
  recipe,
  shard,
  spark,
  star,
} from '#client/effects/particles/burst-recipe';
import { monsterTemplateWireId } from '#shared/wire/template-ids';

/**
 * By the monster's template id in the network format. The burst starts at the monster and points to its
 * target.
 */
export function monsterAttack(code: number): Recipe {
  // A code without an entry still shows a blow, so a new monster is visible before it has a recipe
  // of its own.
  return ATTACKS.get(code) ?? PLAIN_STRIKE;
}

type Colors = readonly [body: number, core: number];

/** Height at which a monster's breath hits its target. */
const CHEST = 1.02;

/**
 * The type of this object is also the parameter type of breath, so a field added here must be
 * added to TOAD too; ELDER and BARON inherit it by spreading.
 */
const DRAGON = {
  mouth: 1.85,
  arc: 0.22,
  width: 0.42,
  speed: 6.4,
  streamCount: 13,
  streamSize: 0.54,
  splashCount: 12,
  splashSpeed: 2.6,
  splashSize: 0.48,
  puffSize: 0.78,
};
const ELDER = { ...DRAGON, mouth: 2.15, streamCount: 16, splashCount: 16 };
/**
 * Builds on ELDER, not DRAGON: changing ELDER's counts of 16 changes this body as well.
 */
const BARON = { ...ELDER, mouth: 2.45, speed: 8.2 };
const TOAD = {
  mouth: 0.88,
  arc: 0.36,
  width: 0.24,
  speed: 4.8,
  streamCount: 8,
  streamSize: 0.34,
  splashCount: 9,
  splashSpeed: 1.8,
  splashSize: 0.36,
  puffSize: 0.56,
};

/**
 * As a stream look it overrides breath's defaults, so bolts get size 0.72 in place of the dragon's
 * streamSize of 0.54.
 */
const BOLTS = { form: lightning(0.44), addMix: 0.4, size: 0.72 };
const ACID = { form: DROPLET, colorA: 0x15803d, colorB: 0x86efac };

/**
 * Returns two layers, the stream between mouth and target and the splash at the target. The given
 * looks are spread after the defaults and win over them. The exception is the splash's but list:
 * it is joined with the mist puff, because a plain spread would lose one of the two.
 */
function breath(
  body: typeof DRAGON,
  [colorA, colorB]: Colors,
  { stream, splash }: { stream: Layer; splash: Layer },
): Recipe {
  // gravity must be 0 here, or the puff would take over the splash's -4.2 and sink.
  const puff = {
    form: MIST,
    opacity: 0.42,
    addMix: 0.14,
    life: 0.54,
    size: body.puffSize,
    sizeEnd: 1.22,
    vy: 0.65,
    gravity: 0,
  };
  return recipe(
    {
      count: [6, body.streamCount],
      colorA,
      colorB,
      opacity: 0.96,
      addMix: 0.28,
      life: [0.26, 0.4],
      size: body.streamSize,
      sizeEnd: 0.06,
      // The offset keeps motes off both ends: with n = 13 the values run from 0.35 / 13 = 0.03 to
      // 12.35 / 13 = 0.95.
      along: ({ i, n }) => (i + 0.35) / n,
      // A straight line from mouth to chest height plus a sine bulge that is 0 at both ends.
      // Halfway, DRAGON gives 1.85 - 0.415 + 0.22 = 1.655. TOAD's mouth at 0.88 lies below the
      // chest, so its line climbs and reaches 1.31 halfway.
      height: ({ along }) => body.mouth + (CHEST - body.mouth) * along + body.arc * Math.sin(Math.PI * along),
      aside: around(0, body.width),
      ahead: body.speed,
      drift: 0.8,
      // Steers motes toward the target's chest, also when the target stands higher or lower. With
      // toY equal to y, DRAGON gives 0.6 * (1.02 - 1.85) = -0.5, plus or minus 0.3, so the stream
      // sinks.
      vy: (mote) => 0.6 * (mote.toY + CHEST - mote.y - body.mouth) + mote.between(-0.3, 0.3),
      drag: 2.2,
      ...stream,
    },
    {
      count: [7, body.splashCount],
      jitter: 0.3,
      colorA,
      colorB,
      opacity: 0.96,
      addMix: 0.32,
      life: [0.42, 0.56],
      size: body.splashSize,
      sizeEnd: 0.05,
      along: 1,
      radius: 0.28,
      height: around(CHEST, 0.32),
      out: [body.splashSpeed, body.splashSpeed + 2],
      vy: [1.4, 2.8],
      gravity: -4.2,
      drag: 1.6,
      ...splash,
      but: [...(splash.but ?? []), [every(4, 3), puff]],
    },
  );
}

/**
 * Its only field is but, so it combines freely with looks that have none. Spread after a look with
 * a but list of its own, it would replace that list.
 */
const DUST: Layer = {
  but: [
    [
      every(4, 3),
      { form: MIST, opacity: 0.4, addMix: 0.12, life: 0.48, size: 0.64, sizeEnd: 1.06, vy: 0.45, gravity: 0 },
    ],
  ],
};

const CLAWS = { form: spark(0.8, 0.34) };
const FIRE = { form: flame(0.66) };
const ROCKS = { form: shard(), addMix: 0.22, spin: 7.5 };

/**
 * The pair holds the upper count and the mote size, which make big monsters hit visibly harder
 * than small ones. The look is spread last: ROCKS, for example, lowers addMix from 0.34 to 0.22.
 */
function strike([colorA, colorB]: Colors, [base, size]: [count: number, size: number], look: Layer): Recipe {
  return recipe({
    count: [4, base],
    jitter: 0.35,
    colorA,
    colorB,
    opacity: 0.95,
    addMix: 0.34,
    life: [0.34, 0.48],
    size,
    sizeEnd: 0.04,
    along: 1,
    radius: 0.24,
    height: around(0.96, 0.3),
    forward: -0.2,
    out: [1.9, 3.9],
    ahead: 1.1,
    vy: [1.2, 2.5],
    gravity: -4.4,
    drag: 1.8,
    ...look,
  });
}

const BLUE: Colors = [0x0284c7, 0x7dd3fc];
const RED: Colors = [0xdc1e00, 0xffbe0b];
const WOLF: Colors = [0x4f46e5, 0x93c5fd];
const BIRD: Colors = [0xc2410c, 0xfde047];
const GOLEM: Colors = [0x92400e, 0xfcd34d];
/**
 * Shared by the gromp and the ocean dragon, which is possible because breath spreads these objects
 * and does not change them.
 */
const DROPS = { stream: { form: DROPLET }, splash: { form: DROPLET } };

const PLAIN_STRIKE = strike([0xea580c, 0xfde047], [8, 0.4], CLAWS);

/**
 * Each row is a type, a recipe and, for the plain dragons, an element; type and element together
 * become the numeric key. If two rows gave the same key, the later one would silently win. The
 * cast makes TypeScript read the rows as tuples with an optional third item.
 */
const ATTACKS = new Map(
  (
    [
      ['blue_main', strike(BLUE, [12, 0.46], { form: star(), ...DUST })],
      ['blue_small', strike(BLUE, [6, 0.32], { form: ORB })],
      ['red_main', strike(RED, [13, 0.52], { ...FIRE, ...DUST })],
      ['red_small', strike(RED, [6, 0.36], FIRE)],
      ['wolf_big', strike(WOLF, [10, 0.42], CLAWS)],
      ['wolf_small', strike(WOLF, [6, 0.3], CLAWS)],
      ['bird_big', strike(BIRD, [9, 0.38], CLAWS)],
      ['bird_small', strike(BIRD, [5, 0.28], CLAWS)],
      ['golem_big', strike(GOLEM, [11, 0.46], { ...ROCKS, ...DUST })],
      ['golem_small', strike(GOLEM, [6, 0.32], ROCKS)],
      ['pioneer', strike([0x7e22ce, 0xf0abfc], [15, 0.52], { ...ROCKS, ...DUST })],
      ['gromp', breath(TOAD, [0x4d7c0f, 0xbef264], DROPS)],
      [
        'dragon',
        breath(DRAGON, [0xdc1e00, 0xffb703], { stream: { form: flame(0.68) }, splash: FIRE }),
        'fire',
      ],
      [
        'dragon',
        breath(DRAGON, [0xb45309, 0xfde047], {
          stream: { form: shard(6.5) },
          splash: { form: shard(), spin: 8 },
        }),
        'mountain',
      ],
      ['dragon', breath(DRAGON, [0x0369a1, 0x5df2f5], DROPS), 'ocean'],
      [
        'dragon',
        breath(DRAGON, [0x0284c7, 0x99f6e4], {
          stream: { form: spark(0.96, 0.34) },
          splash: { form: spark(0.78, 0.34) },
        }),
        'cloud',
      ],
      [
        'dragon',
        breath(DRAGON, [0x6d28d9, 0x67e8f9], { stream: BOLTS, splash: { form: lightning(1) } }),
        'thunder',
      ],
      [
        'elder_dragon',
        breath(ELDER, [0xd97706, 0xe9d5ff], {
          stream: { form: flame(0.68), but: [[ODD, { ...BOLTS, colorA: 0x7e22ce, colorB: 0xf5d0fe }]] },
          splash: { form: star() },
        }),
      ],
      [
        'baron',
        breath(BARON, [0x7e22ce, 0x4ade80], {
          stream: { form: spark(0.76, 0.34), but: [[EVEN, ACID]] },
          splash: { form: DROPLET, but: [[EVEN, ACID]] },
        }),
      ],
    ] as [type: string, attack: Recipe, element?: string][]
  ).map(([type, attack, element]) => [monsterTemplateWireId(type, element), attack]),
);
