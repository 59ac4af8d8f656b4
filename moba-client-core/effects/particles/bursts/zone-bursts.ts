/*
 * Describes the particles of ground areas as a table from numeric template id to a look. One
 * builder turns a short layer into three recipes, for appearing, lasting and hitting, plus an
 * emission rate. All entries are built at load, and several areas share the same look object.
 */
import {
  ANY_ANGLE,
  DROPLET,
  flame,
  type Layer,
  lightning,
  ODD,
  type Recipe,
  recipe,
  scaled,
  shard,
  spark,
  star,
} from '#client/effects/particles/burst-recipe';
import { RELIC_PULSE_KEY } from '#core/model/skills';
import { zoneVfxWireId } from '#shared/wire/template-ids';

/** Areas emit "tick" particles in every frame, and a burst when they appear and when they hit. */
export type ZonePhase = 'spawn' | 'tick' | 'detonate';

/**
 * Holds one recipe for each phase; perSecond is the rate meant for the tick recipe.
 */
export interface ZoneLook extends Record<ZonePhase, Recipe> {
  perSecond: number;
}

/** The burst must be scaled to the radius of the area. */
function zone(look: Layer, rateBase: number, swirl = 1): ZoneLook {
  // The look is spread last and replaces these defaults: FLAMES, for instance, sets gravity to 0
  // so that fire does not drop at -3.2.
  const common: Layer = {
    opacity: 0.92,
    addMix: 0.22,
    life: [0.4, 0.56],
    size: 0.28,
    sizeEnd: 0.04,
    height: [0.16, 0.58],
    vy: [1.5, 2.8],
    gravity: -3.2,
    drag: 1.6,
    ...look,
  };
  // Jitter, radius, out and swirl come after the spread, so a look cannot change them; only the
  // swirl factor reaches them.
  const blast: Layer = {
    ...common,
    jitter: 0.35,
    radius: scaled(0.2, 0.84),
    // Larger areas throw motes faster, up to a limit. Scale 1 gives 0.72 to 1.82, scale 3 gives
    // 2.16 to 3.26, and at scale 5 the value is 3.4 for all.
    out: (mote) => Math.min(3.4, 0.72 * mote.scale + mote.between(0, 1.1)),
    swirl: 2.2 * swirl,
  };
  // The rate is about a third of rateBase and at least 6: 40 gives 14, 16 gives 6. A negative
  // swirl, such as -2.2 for dragon_ocean, turns the motes the other way in each phase.
  return {
    perSecond: Math.max(6, Math.round(0.36 * rateBase)),
    tick: recipe({
      ...common,
      angle: ANY_ANGLE,
      radius: scaled(0.25, 0.97),
      out: 0.45,
      swirl: 1.8 * swirl,
    }),
    spawn: recipe({ ...blast, count: [7, 11] }),
    detonate: recipe({ ...blast, count: [7, 14] }),
  };
}

const STARS = { form: star(5) };
const SHARDS = { form: shard(5) };
const DROPS = { form: DROPLET };
const SPARKS = { form: spark(0.78, 0.32) };
const FLAMES = { form: flame(0.64), size: 0.38, gravity: 0 };
const BOLTS: Layer = {
  form: lightning(0.42),
  addMix: 0.32,
  life: [0.24, 0.34],
  size: 0.48,
  height: [0.16, 1.11],
  vy: 0.55,
  gravity: 0,
};

const WIND = { ...SPARKS, colorA: 0x0284c7, colorB: 0x99f6e4 };
const VOID = { colorA: 0x7e22ce, colorB: 0xf0abfc };
/**
 * One object serves red_buff_slam, dragon_fire and dragon_soul_fire_blast, so a change here shows
 * in all three.
 */
const FIRE = zone({ ...FLAMES, colorA: 0xdc1e00, colorB: 0xffb703 }, 40);
const ROCK = zone({ ...SHARDS, colorA: 0xb45309, colorB: 0xfde047 }, 32);
const GALE = zone(WIND, 38, 2.8);
const THUNDER = zone({ ...BOLTS, colorA: 0x6d28d9, colorB: 0x67e8f9 }, 38);
const SWEEP = zone({ ...SPARKS, ...VOID }, 36);

/** By the area's template id in the network format. Other areas emit no particles. */
export const ZONE_LOOKS: ReadonlyMap<number, ZoneLook> = new Map(
  Object.entries({
    tangseng_e: zone({ ...STARS, colorA: 0xd97706, colorB: 0xfef08a }, 16),
    tieshan_q: zone({ ...WIND, colorA: 0x059669 }, 38, 2.8),
    zhenyuan_r: zone({ ...DROPS, colorA: 0x059669, colorB: 0x86efac }, 24),
    yangjian_e: zone({ ...STARS, colorA: 0xd97706, colorB: 0x7dd3fc }, 18),
    [RELIC_PULSE_KEY]: zone({ ...DROPS, colorA: 0x059669, colorB: 0x86efac }, 24),
    yufu_q_puddle: zone({ ...DROPS, colorA: 0x1fb7ce, colorB: 0x62d48a }, 24, 0.65),
    crab: zone(WIND, 16, 2.8),
    red_buff_slam: FIRE,
    blue_buff_pulse: zone({ ...STARS, colorA: 0x0284c7, colorB: 0x7dd3fc }, 28),
    golem_boulder_slam: ROCK,
    pioneer_swipe: SWEEP,
    dragon_fire: FIRE,
    dragon_mountain: ROCK,
    dragon_ocean: zone({ ...DROPS, colorA: 0x0369a1, colorB: 0x5df2f5 }, 38, -2.2),
    dragon_cloud: GALE,
    dragon_thunder: THUNDER,
    dragon_wake_roar: zone({ ...SPARKS, colorA: 0xd97706, colorB: 0xfff5b0 }, 28),
    elder_dragon: zone(
      { ...FLAMES, colorA: 0xd97706, colorB: 0xd8b4fe, but: [[ODD, { colorA: 0x7e22ce }]] },
      44,
    ),
    baron_rift_spikes: zone({ ...SHARDS, ...VOID }, 36),
    baron_acid_pool: zone({ ...DROPS, colorA: 0x15803d, colorB: 0x86efac }, 36),
    baron_tail_sweep: SWEEP,
    dragon_soul_fire_blast: FIRE,
    dragon_soul_thunder_burst: THUNDER,
    dragon_soul_cloud_burst: GALE,
  }).map(([key, look]) => [zoneVfxWireId(key), look]),
);
