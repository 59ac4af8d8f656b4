/*
 * Shows a unit's statuses as continuous particle streams. In each call it walks a list sorted by
 * importance, takes the first few streams whose condition holds, and plays as many motes as are
 * due for each. The list is built once at load from shared layers, and a stream's position in it
 * is also part of its counting key. What lasts between frames is the count kept in the burst's
 * pool.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import type { Burst } from '#client/effects/particles/burst';
import {
  around,
  DROPLET,
  every,
  flame,
  form,
  type Layer,
  lightning,
  ODD,
  type Recipe,
  recipe,
  SECONDARY,
  scaled,
  shard,
  spark,
  star,
  WHITE,
} from '#client/effects/particles/burst-recipe';
import { unitStreamKey } from '#client/effects/particles/stream-keys';
import type { BuffParticleUnitState } from '#client/effects/particles/unit-particle-state';

type Unit = Readonly<BuffParticleUnitState>;

/** More effects than this would hide the hero. */
const MOST_STREAMS = 3;

/**
 * Emits the particles of a unit's most important statuses. Called in every frame for each visible unit that
 * has any.
 */
export function streamAmbience(burst: Burst, unit: Unit, dtSec: number): void {
  // k serves as the stream number, so the list must stay shorter than FIRST_SOUL_STREAM (48),
  // where the dragon souls' numbers begin. The loop ends early once enough streams are shown.
  for (let k = 0, shown = 0; k < STREAMS.length && shown < MOST_STREAMS; k += 1) {
    const { when, perSecond, motes, onMinions } = STREAMS[k]!;
    // Streams skipped here use no place. A minion that is slowed and burning shows only the
    // flames, since the slow is not marked for minions.
    if ((unit.kind === 'minion' && !onMinions) || !when(unit)) continue;
    // Counted before the due motes are known. At 9 per second most frames emit nothing; if such a
    // stream gave up its place, a less important one would slip in during those frames.
    shown += 1;
    const due = burst.pool.consumeRate(unitStreamKey(unit.unitId, k), perSecond, dtSec);
    if (due === 0) continue;
    // The recipes read these colors only where they set none: the crowd control stars leave colorA
    // open and take the first, and the haste sparks ask for the second through SECONDARY.
    burst.anchored(unit.unitId).scaled(unit.radiusM).colored(unit.ccCrownColorHex, unit.hasteColorHex);
    // z is negated to turn the velocity into a heading: vx = 1, vz = 0 gives 0, and vx = 0, vz = 1
    // gives a quarter turn the negative way. A unit at rest gets 0. The haste sparks depend on
    // this, because their negative ahead makes them trail behind; their condition asks for a speed
    // above 0.5.
    burst.headed(Math.atan2(-unit.vzM, unit.vxM)).play(motes, due);
  }
}

interface Stream {
  /**
   * Checked for each unit in every frame until the places are full, so it should stay a cheap test
   * of the state.
   */
  when(unit: Unit): boolean;
  perSecond: number;
  motes: Recipe;
  /**
   * Left out means that minions do not show the stream.
   */
  onMinions?: boolean;
}

/** This angle between consecutive particles keeps each one far away from the last ones. */
const GOLDEN_ANGLE = 2.4;

/** Positions are multiples of the unit's radius. Its head is at about 2.7. */
function stream(when: Stream['when'], perSecond: number, look: Layer): Stream {
  // The look is spread last, so each entry states only what differs from these defaults, and a
  // range it gives replaces the default range whole.
  const motes = recipe({
    takesTurns: true,
    // Consecutive motes get 0, 2.4, 4.8 and then 7.2, which is 0.92 past a full turn, so the
    // fourth lands between the first and the second.
    angle: ({ i }) => i * GOLDEN_ANGLE,
    jitter: 0.8,
    opacity: 0.94,
    addMix: 0.36,
    life: [0.6, 0.85],
    size: [0.38, 0.48],
    sizeEnd: 0.14,
    radius: scaled(0.75, 1.05),
    height: scaled(0.25, 1.2),
    vy: [0.7, 1.2],
    follow: 0.8,
    ...look,
  });
  // onMinions is not set here; entries that need it spread this result and add the flag.
  return { when, perSecond, motes };
}

const UPRIGHT = around(0, 0.4);
/**
 * Has no colors, which the two burning streams add. Their conditions exclude each other through
 * isTrueBurning, so fire takes one place at most.
 */
const FLAMES: Layer = {
  form: flame(0.72),
  life: [0.6, 0.8],
  size: [0.75, 0.95],
  sizeEnd: 0.3,
  rot: UPRIGHT,
  radius: scaled(0.8, 1.05),
  height: scaled(0.5, 1.5),
  vy: [0.9, 1.4],
  follow: 0.9,
};
/**
 * The Sunfire stream is off while hasBami is set, so these embers do not fill two places. The two
 * streams differ only in rate and radius.
 */
const EMBERS: Layer = {
  form: spark(0.4, 0.5),
  colorA: 0xea580c,
  colorB: 0xfde047,
  size: [0.3, 0.38],
  height: 0.12,
  vy: [1, 1.7],
};
/**
 * Used for frozen and slowed units, and the slow is hidden while the unit is frozen. Both entries
 * add a negative vy so that the flakes fall; the default would make them rise.
 */
const SNOW: Layer = {
  form: form(BuffParticleShape.SNOWFLAKE, { spin: [-2, 2] }),
  colorA: 0x0284c7,
  colorB: 0xf0f9ff,
  sizeEnd: 0.16,
  wobble: [0.2, 3.8],
};
/**
 * One form for two opposite meanings: exhaustion turns it by half a circle and moves it down,
 * while unstoppable leaves it at 0 and moves it up.
 */
const CHEVRON = form(BuffParticleShape.CHEVRON);
/**
 * Colors come from the three channel entries. They compare channelMode with different values, so
 * no more than one of them runs at a time.
 */
const CHANNEL: Layer = {
  form: spark(0.6, 0.34),
  radius: scaled(1.25, 1.45),
  height: 0.1,
  vy: [2.2, 3.2],
  orbit: 1.4,
  but: [[every(3), { form: star(2.4) }]],
};
/**
 * Shared by the hero's buff and the minion aura. The aura entry shrinks the flames from 0.5 to
 * 0.62 down to 0.34 to 0.42 and is marked for minions.
 */
const BARON: Layer = {
  form: flame(0.7),
  colorA: 0x7e22ce,
  colorB: 0xf0abfc,
  size: [0.5, 0.62],
  rot: UPRIGHT,
};

/** In order of importance: harmful effects first, long-lasting buffs last. */
const STREAMS: readonly Stream[] = [
  stream((unit) => unit.ccCrownKind !== 'none' && !unit.isFrozen, 9, {
    form: star(3),
    colorB: WHITE,
    radius: scaled(0.7),
    height: scaled(2.55, 2.7),
    vy: 0.1,
    orbit: 4.2,
    follow: 1,
  }),
  stream((unit) => unit.isFrozen, 9, {
    ...SNOW,
    radius: scaled(1, 1.3),
    height: scaled(1.2, 2.8),
    vy: [-0.7, -0.4],
    but: [[ODD, { form: star(1.5), colorA: 0x38bdf8 }]],
  }),
  stream((unit) => unit.isRooted && !unit.isFrozen, 9, {
    form: shard(2),
    colorA: 0x6d28d9,
    colorB: 0xe9d5ff,
    radius: scaled(1.05, 1.25),
    height: 0.15,
    vy: [0.3, 0.6],
    orbit: -2.2,
  }),
  {
    ...stream((unit) => unit.isBurning && !unit.isTrueBurning, 13, {
      ...FLAMES,
      colorA: 0xea580c,
      colorB: 0xfde047,
    }),
    onMinions: true,
  },
  {
    ...stream((unit) => unit.isBurning && unit.isTrueBurning, 14, {
      ...FLAMES,
      colorA: 0xdc2626,
      colorB: 0xfef08a,
    }),
    onMinions: true,
  },
  stream((unit) => unit.isPoisoned, 10, {
    form: DROPLET,
    colorA: 0x4d9a06,
    colorB: 0xd9f99d,
    life: [0.9, 1.1],
    size: [0.36, 0.44],
    sizeEnd: 0.65,
    radius: scaled(0.7, 1),
    height: scaled(0.9, 2.1),
    wobble: [0.25, 4.8],
  }),
  stream((unit) => unit.isExhausted, 7, {
    form: CHEVRON,
    colorA: 0x92400e,
    colorB: 0xf59e0b,
    life: [0.9, 1.1],
    size: 0.9,
    sizeEnd: 0.65,
    rot: Math.PI,
    height: scaled(2, 2.6),
    vy: [-1.3, -1],
  }),
  stream((unit) => unit.isSlowed && !unit.isFrozen, 7, {
    ...SNOW,
    colorB: 0x7dd3fc,
    life: [1.1, 1.3],
    size: [0.42, 0.5],
    sizeEnd: 0.3,
    radius: scaled(1, 1.25),
    height: scaled(0.5, 1.1),
    vy: [-0.4, -0.25],
    follow: 0.6,
  }),
  stream((unit) => unit.channelMode === 'recall', 14, { ...CHANNEL, colorA: 0x0284c7, colorB: 0xe0f2fe }),
  stream((unit) => unit.channelMode === 'recall_empowered', 14, {
    ...CHANNEL,
    colorA: 0xd946ef,
    colorB: 0xe0f2fe,
  }),
  stream((unit) => unit.channelMode === 'teleport', 14, { ...CHANNEL, colorA: 0x9333ea, colorB: 0xf5d0fe }),
  stream((unit) => unit.hasUnstoppable, 8, {
    form: CHEVRON,
    colorA: 0xf59e0b,
    colorB: 0xfffbeb,
    size: 0.6,
    sizeEnd: 0.42,
    rot: 0,
    vy: [1.6, 2.2],
  }),
  stream((unit) => unit.hasHaste && unit.vxM ** 2 + unit.vzM ** 2 > 0.25, 14, {
    form: spark(0.7, 0.4),
    colorA: SECONDARY,
    colorB: WHITE,
    life: [0.3, 0.42],
    size: 0.32,
    radius: scaled(0.3, 0.7),
    height: scaled(0.3, 1.7),
    ahead: [-3, -2],
    vy: 0.1,
    follow: 0.4,
  }),
  stream((unit) => unit.hasElderBuff, 9, {
    form: lightning(0.5),
    colorA: 0x0891b2,
    colorB: WHITE,
    life: [0.3, 0.42],
    size: [0.55, 0.7],
    sizeEnd: 0.35,
    rot: around(0, 1.2),
    height: scaled(0.6, 2),
    but: [[ODD, { form: flame(0.7), colorA: 0x5eead4, size: 0.42 }]],
  }),
  stream((unit) => unit.hasBaronBuff, 8, { ...BARON, orbit: 1.2 }),
  { ...stream((unit) => unit.hasBaronMinionAura, 6, { ...BARON, size: [0.34, 0.42] }), onMinions: true },
  stream((unit) => unit.hasRedBuff, 7, {
    form: flame(0.7),
    colorA: 0xdc1e00,
    colorB: 0xffb703,
    life: [0.9, 1.1],
    size: [0.65, 0.8],
    rot: UPRIGHT,
    radius: scaled(1.1, 1.25),
    vy: [0.3, 0.5],
    height: scaled(0.2, 0.6),
    orbit: 2.2,
  }),
  stream((unit) => unit.hasBlueBuff, 7, {
    form: shard(1.5),
    colorA: 0x1d6fe0,
    colorB: 0xbae6fd,
    life: [0.9, 1.1],
    size: [0.5, 0.6],
    radius: scaled(1.1, 1.25),
    vy: [0.3, 0.5],
    height: scaled(0.2, 0.6),
    orbit: -2.2,
  }),
  stream((unit) => unit.hasSunfire && !unit.hasBami, 10, { ...EMBERS, radius: scaled(1.2, 1.9) }),
  stream((unit) => unit.hasBami, 6, { ...EMBERS, radius: scaled(1, 1.4) }),
  stream((unit) => unit.hasReviveBuff, 6, {
    form: star(1.2),
    colorA: 0xf59e0b,
    colorB: 0xfffbeb,
    size: [0.3, 0.38],
    height: scaled(1.2, 2.2),
    vy: [0.3, 0.5],
    orbit: 0.9,
  }),
];
