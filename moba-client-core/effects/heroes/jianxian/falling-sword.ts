/*
 * Draws a brief seal on the ground, and a sword that drops onto a point amid light, ribbons and a
 * crater. The drop builds all its meshes up front, and a single callback then drives them from the
 * progress p. Until FALL it lowers the sword and sheds streaks; after that it spreads the crown
 * and ring and sheds embers, with one large burst between the two phases.
 */
import { Mesh, type Vector3 } from 'three';
import { createJianxianGiantSword } from '#client/effects/heroes/jianxian/giant-sword';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import {
  every,
  flameCrown,
  type JianxianStage,
  runeDisc,
} from '#client/effects/heroes/jianxian/jianxian-pieces';
import { between, HeroParticleStyle } from '#client/effects/heroes/point-particle';
import { createHeroStreakMaterial, setOpacityUniform } from '#client/effects/heroes/streak-material';
import { age, easeOut, groupAt, put } from '#client/effects/heroes/timed-effects';
import { createFlaredColumnGeometry } from '#client/effects/toolkit/body-geometries';
import { createScorchCraterMaterial, createThinRingMaterial } from '#client/effects/toolkit/disc-materials';
import { createSpiralRibbonGeometry } from '#client/effects/toolkit/strip-geometries';
import { createLightShaftMaterial } from '#client/effects/toolkit/volume-materials';
import { TURN } from '#core/kernel/geometry';

/** The ultimate: a seal on the ground, and the sword that falls onto it. */

const { PI, min, max } = Math;
const { coreHex, brightGoldHex, goldHex, crimsonHex, scarletHex, deepHex } = JianxianPalette;
const { Ember, Spark, Shard, Star, Cloud, Crescent, RuneRing } = HeroParticleStyle;

/**
 * At this length the fall takes about 0.33 s, and some 1.42 s remain for the impact and the
 * fading.
 */
const LIFE_SEC = 1.75;
/** Share of the effect's duration during which the sword falls. */
const FALL = 0.19;

export function drawSeal(vfx: JianxianStage, centre: Vector3): void {
  const root = groupAt(centre);
  const disc = runeDisc(vfx, root, {
    edge: 3.8,
    y: 0.07,
    opacity: 0.82,
    crackStrength: 0.3,
    runeStrength: 0.96,
    ringWidth: 0.14,
  });
  const count = vfx.count(24);
  for (let k = 0; k < count; k += 1) {
    vfx.pool.emitAround(centre, {
      bearing: (TURN * k) / count,
      radius: between(1.65, 2.3),
      height: between(0.2, 1.4),
      outward: -2.6,
      vy: between(1.6, 3),
      life: 0.34,
      sizeStart: 0.28,
      sizeEnd: 0.04,
      colorStart: k % 3 ? crimsonHex : brightGoldHex,
      colorEnd: goldHex,
      style: k % 3 ? Crescent : RuneRing,
      spin: 5,
    });
  }
  vfx.addEffect(root, 0.36, (p) => {
    disc.scale.setScalar(1.18 - 0.32 * p);
    disc.rotation.y = 3.2 * p;
    age(disc, 0.55 * p);
  });
}

/**
 * The rates have opposite signs, so the ribbons turn against each other. The measures are spread
 * into createSpiralRibbonGeometry by position and must keep its parameter order; the const
 * assertion keeps them tuples, which the spread needs.
 */
const RIBBONS = [
  {
    measures: [1.65, 0.72, 6.2, 1.8, 0.22, 44, 0],
    colors: [crimsonHex, brightGoldHex],
    opacity: 0.8,
    rate: 4.8,
  },
  { measures: [1.42, 0.58, 5.6, -1.5, 0.18, 44, PI], colors: [goldHex, coreHex], opacity: 0.74, rate: -4.2 },
] as const;

export function dropSword(vfx: JianxianStage, position: Vector3, yaw: number): void {
  const root = groupAt(position);
  // This is the root's own vector and not a copy, so particles shed later start wherever the root
  // then stands.
  const centre = root.position;
  const sword = createJianxianGiantSword();
  sword.group.rotation.y = yaw;
  root.add(sword.group);
  const crater = vfx.lay(root, createScorchCraterMaterial(crimsonHex, goldHex), {
    edge: 4.8,
    y: 0.05,
    order: 25,
  });
  const disc = runeDisc(vfx, root, {
    edge: 5.2,
    y: 0.07,
    opacity: 0.86,
    crackStrength: 0.95,
    runeStrength: 0.95,
    ringWidth: 0.16,
  });
  const light = {
    primaryHex: crimsonHex,
    coreHex: brightGoldHex,
    deepHex,
    opacity: 0.68,
    scrollY: -3.6,
    twist: 2,
  };
  const shaft = vfx.shape(createFlaredColumnGeometry, 1.08, 0.68, 8.6, 28, 12);
  const column = put(root, new Mesh(shaft, createLightShaftMaterial(light)), { order: 30 });
  const ribbons = RIBBONS.map(({ measures, colors, opacity, rate }) => {
    const spiral = vfx.shape(createSpiralRibbonGeometry, ...measures);
    const mesh = new Mesh(spiral, createHeroStreakMaterial(colors[0], colors[1], opacity));
    return { mesh: put(root, mesh, { order: 31, y: 0.12 }), opacity, rate };
  });
  const crown = put(root, flameCrown(vfx, [0.85, 2.72, 1.65, 36], 0.88), { order: 32, y: 0.1 });
  const ring = vfx.lay(root, createThinRingMaterial(brightGoldHex, crimsonHex), {
    edge: 5.6,
    y: 0.08,
    order: 27,
  });
  // Hidden until the impact; the crown's visibility also records whether the burst has happened.
  crown.visible = ring.visible = false;
  // At 60 frames per second a frame lasts about 0.017 s, so streaks come every second frame and
  // embers every third.
  const streaksAreDue = every(0.02);
  const embersAreDue = every(0.045);

  vfx.addEffect(root, LIFE_SEC, (p, dt) => {
    const fallen = easeOut(p / FALL, 3);
    // Stays 1 until p = 0.7 and then falls evenly to 0, whereas lightLeft reaches 0 at about p =
    // 0.69. The column and ribbons have thus faded when the sword begins to.
    const left = min(1, (1 - p) / 0.3);
    const lightLeft = max(0, 1 - 1.45 * p);
    // The tip ends 0.15 m below the root, so that the sword looks sunk into the ground.
    sword.group.position.y = 8.8 * (1 - fallen) - 0.15 * fallen;
    for (const material of sword.mats) setOpacityUniform(material, 0.96 * left);
    age(disc, p, 0.86 * left);
    age(crater, p, 0.86 * left);
    age(column, p, 0.68 * lightLeft);
    for (const { mesh, opacity, rate } of ribbons) {
      mesh.rotation.y += rate * dt;
      age(mesh, p, opacity * lightLeft);
    }
    if (p < FALL) {
      if (streaksAreDue(dt)) shedStreaks(vfx, centre, sword.group.position.y);
      return;
    }
    // Testing the flag instead of an exact moment means that a long frame which jumps past FALL
    // still sets off the burst, and later frames do not repeat it. The test must come before the
    // next line, which sets the flag.
    if (!crown.visible) burst(vfx, centre);
    crown.visible = ring.visible = true;
    // Runs from 0 at the impact to 1 at p = 0.67. Meanwhile the crown widens from 0.72 to 1.9 and
    // sinks from 1.15 to 0.8, and the ring grows from 0.35 to 1.4 as it fades out.
    const spread = min(1, (p - FALL) / 0.48);
    crown.scale.set(0.72 + 1.18 * spread, 1.15 - 0.35 * spread, 0.72 + 1.18 * spread);
    ring.scale.setScalar(0.35 + 1.05 * spread);
    age(crown, spread);
    age(ring, spread, 0.88 * (1 - spread));
    if (p < 0.86 && embersAreDue(dt)) shedEmbers(vfx, centre);
  });
}

/**
 * The height is counted from the falling tip, 1.2 to 3.7 m above it, so the streaks appear beside
 * the blade and follow it down.
 */
function shedStreaks({ pool }: JianxianStage, centre: Vector3, tipM: number): void {
  for (let k = 0; k < 4; k += 1) {
    pool.emitAround(centre, {
      radius: between(0.35, 1.1),
      height: tipM + between(1.2, 3.7),
      outward: 1.4,
      vy: between(-10.5, -6.5),
      life: 0.28,
      sizeStart: 0.32,
      sizeEnd: 0.04,
      colorStart: k % 2 ? scarletHex : brightGoldHex,
      colorEnd: crimsonHex,
      style: k % 2 ? Spark : Crescent,
    });
  }
}

/**
 * Base values that most of the other kinds spread and then override. The two casts widen literal
 * types, so that entries with another style or end colour fit typeof BLADE.
 */
const BLADE = {
  every: 1,
  style: Spark as HeroParticleStyle,
  pace: 1,
  up: [2.8, 8],
  gravity: -7.4,
  turbulence: 0.4,
  life: [0.52, 0.94],
  sizeStart: 0.28,
  sizeEnd: 0.04,
  alpha: 0.95,
  colorEnd: crimsonHex as number,
};
/** The kinds of particles are used in turn. */
const SPLINTERS: readonly (typeof BLADE)[] = [
  {
    every: 7,
    style: Cloud,
    pace: 0.5,
    up: [1.2, 2.8],
    gravity: 0.6,
    turbulence: 2,
    life: [0.72, 0.72],
    sizeStart: 0.56,
    sizeEnd: 0.16,
    alpha: 0.5,
    colorEnd: deepHex,
  },
  { ...BLADE, every: 6, style: RuneRing, up: [2.4, 4.4], gravity: 0.5, sizeStart: 0.38 },
  { ...BLADE, every: 5, style: Star, sizeStart: 0.38 },
  { ...BLADE, every: 3, style: Shard, sizeStart: 0.3 },
  { ...BLADE, every: 2, style: Crescent },
  BLADE,
];

function burst(vfx: JianxianStage, centre: Vector3): void {
  const count = vfx.count(92);
  for (let k = 0; k < count; k += 1) {
    // The first divisor that fits wins, so the order from 7 down to 1 matters: k = 30 gives a rune
    // ring although 5, 3 and 2 divide it too. BLADE has 1 as its divisor, so a match is certain.
    const kind = SPLINTERS.find((splinter) => k % splinter.every === 0)!;
    // The kind is spread first, so that the single number drawn for life replaces the kind's
    // range.
    vfx.pool.emitAround(centre, {
      ...kind,
      bearing: (TURN * k) / count + between(0, 0.25),
      radius: between(0, 0.95),
      height: between(0.25, 1.2),
      outward: kind.pace * between(2.6, 9),
      vy: between(kind.up[0]!, kind.up[1]!),
      life: between(kind.life[0]!, kind.life[1]!),
      colorStart: [brightGoldHex, scarletHex, goldHex][k % 3]!,
      drag: 1.35,
      spin: between(-4.25, 4.25),
    });
  }
}

function shedEmbers({ pool }: JianxianStage, centre: Vector3): void {
  for (const style of [Crescent, Star, Ember]) {
    pool.emitAround(centre, {
      radius: between(0.45, 2.3),
      height: between(0.16, 0.71),
      outward: between(-0.3, 0.3),
      sideways: between(-0.3, 0.3),
      vy: between(1.6, 3.8),
      gravity: 1.4,
      turbulence: 1.8,
      life: 0.54,
      spin: 4.5,
      style,
      sizeStart: style === Crescent ? 0.28 : 0.22,
      sizeEnd: 0.03,
      colorStart: style === Star ? scarletHex : brightGoldHex,
      colorEnd: crimsonHex,
    });
  }
}
