/*
 * Each stroke pairs short-lived meshes with a burst of particles. The meshes hang on a group from
 * `groupAt`, which goes to `vfx.addEffect` with a life in seconds and a callback that poses them
 * from the progress `p`, 0 to 1. The particles are emitted at once into the shared `vfx.pool` and
 * then run on their own `life`, so nothing here updates or ends them. `vfx.count` scales their
 * number to the quality. The functions return nothing and keep no state between calls.
 */
import { Mesh, type Object3D, type Vector3 } from 'three';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import {
  flameCrown,
  type JianxianStage,
  runeDisc,
  slashArc,
} from '#client/effects/heroes/jianxian/jianxian-pieces';
import { bearingOfYaw, between, HeroParticleStyle } from '#client/effects/heroes/point-particle';
import {
  age,
  ahead,
  createUprightGeometry,
  easeOut,
  groupAt,
  put,
} from '#client/effects/heroes/timed-effects';
import {
  createImpactStarburstMaterial,
  createThinRingMaterial,
} from '#client/effects/toolkit/disc-materials';
import { TURN } from '#core/kernel/geometry';

/** Windups, the three slashes of the combo, and the burst of the first skill. */

const { PI, min, max } = Math;
const { coreHex, brightGoldHex, goldHex, crimsonHex, scarletHex, deepHex, cyanAccentHex } = JianxianPalette;
const { Spark, Shard, Star, Crescent, RuneRing } = HeroParticleStyle;

/**
 * Emits particles only, without a mesh. The headings put the sine on x and the cosine on z, so a
 * yaw of 0 points toward +z.
 */
export function raiseSword(vfx: JianxianStage, position: Vector3, yaw: number): void {
  const hand = ahead(position, yaw, 0.45, 1.05);
  // Draws a new offset at each call, so x, y and z scatter independently, within a cube 0.35 wide
  // around the hand.
  const near = (value: number) => value + between(-0.175, 0.175);
  // With multipliers of 1, 0.8 and 0.55 this gives 8, 6 and 4 particles. The floor of 4 keeps the
  // windup visible if the multiplier falls further.
  for (let k = max(4, vfx.count(8)) - 1; k >= 0; k -= 1) {
    const heading = yaw + between(-0.6, 0.6);
    vfx.pool.emit({
      x: near(hand.x),
      y: near(hand.y),
      z: near(hand.z),
      vx: 1.8 * Math.sin(heading),
      vy: between(0.7, 1.5),
      vz: 1.8 * Math.cos(heading),
      life: 0.22,
      sizeStart: 0.2,
      sizeEnd: 0.03,
      colorStart: brightGoldHex,
      colorEnd: crimsonHex,
      style: k % 2 ? Spark : Crescent,
    });
  }
}

/**
 * The keys also define which skills `gatherQi` accepts. `spawnWindupVfx` deals with AA and R
 * first, so a new kind of cast needs an entry here or a branch there.
 */
const GATHERINGS = {
  Q: { main: brightGoldHex, accent: cyanAccentHex, styles: [Crescent, Spark] },
  W: { main: goldHex, accent: crimsonHex, styles: [RuneRing, Shard] },
  E: { main: crimsonHex, accent: crimsonHex, styles: [Crescent, Spark] },
};

/**
 * The negative `outward` pulls the particles toward the hero while `sideways` makes them circle.
 * At a speed of 2 they come about 0.56 closer in their 0.28 s, from a radius of 1.1 to 1.5.
 */
export function gatherQi(vfx: JianxianStage, position: Vector3, skill: keyof typeof GATHERINGS): void {
  const { main, accent, styles } = GATHERINGS[skill];
  const root = groupAt(position);
  const ring = vfx.lay(root, createThinRingMaterial(main, accent, 0.78), { edge: 2.6, y: 0.06 });
  const count = vfx.count(18);
  for (let k = 0; k < count; k += 1) {
    vfx.pool.emitAround(position, {
      bearing: (TURN * k) / count,
      radius: between(1.1, 1.5),
      height: between(0.35, 1.25),
      outward: -2,
      sideways: 1.4,
      vy: between(1.5, 2.7),
      life: 0.28,
      sizeStart: 0.24,
      sizeEnd: 0.03,
      colorStart: k % 3 ? main : accent,
      colorEnd: crimsonHex,
      style: styles[k % 2],
      spin: 5.5,
    });
  }
  // The ring lives as long as the particles, 0.28 s, so both end together. It shrinks from 1.08 to
  // 0.73 of its size while it fades out.
  vfx.addEffect(root, 0.28, (p) => {
    ring.scale.setScalar(1.08 - 0.35 * p);
    age(ring, p, 0.78 * (1 - p));
  });
}

/**
 * Angles are in radians, and `start` and `sweep` are relative to the hero's yaw: this slash turns
 * from -0.62 to 0.86. The first of the `rolls` is for the main blade and the second for the arc
 * beneath it.
 */
const FOREHAND = {
  isFinisher: false,
  side: 1,
  reach: 1.98,
  arc: 0.94 * PI,
  tilt: 0.18,
  rolls: [-0.14, -0.24],
  start: -0.62,
  sweep: 1.48,
  colors: [crimsonHex, goldHex],
  flashM: 1.35,
  sparks: 18,
  life: 0.38,
};
/**
 * Mirrors the swing, from 0.58 to -0.84. `side` has to change sign together with `sweep`, because
 * it sets which way the sparks fly.
 */
const BACKHAND = { ...FOREHAND, side: -1, rolls: [-0.22, -0.12], start: 0.58, sweep: -1.42 };
/**
 * Keeps the forehand's direction, start and sweep, and gains its weight from a longer reach, a
 * wider arc and more sparks.
 */
const FINISHER = {
  ...FOREHAND,
  isFinisher: true,
  reach: 2.22,
  arc: 1.12 * PI,
  tilt: 0.24,
  colors: [brightGoldHex, crimsonHex],
  flashM: 1.8,
  sparks: 28,
  life: 0.46,
};

/**
 * Steps below 2, zero included, fall through to the forehand. The swing and the impact are
 * separate effects because the flash ends after 0.24 s, while the blade goes on for 0.38 s or 0.46
 * s.
 */
export function strike(vfx: JianxianStage, position: Vector3, yaw: number, comboStep: number): void {
  const stroke = comboStep >= 3 ? FINISHER : comboStep === 2 ? BACKHAND : FOREHAND;
  const { reach, arc, rolls, side } = stroke;
  // The table's type is a plain `number[]`, so the compiler does not check the length: each stroke
  // must list exactly two colors, blade first.
  const [primaryHex, underHex] = stroke.colors as [number, number];
  const swing = groupAt(ahead(position, yaw, 0, 1.15), yaw);
  const blade = slashArc(vfx, [0.38 * reach, reach, arc, 44, 0.24], { primaryHex, opacity: 0.94 });
  const under = slashArc(vfx, [0.3 * reach, 0.84 * reach, 0.88 * arc, 36, 0.18], {
    primaryHex: underHex,
    opacity: 0.82,
  });
  put(swing, blade, { order: 33, turn: [stroke.tilt, 0, rolls[0]!] });
  put(swing, under, { order: 32, y: -0.06, turn: [0.26, 0, rolls[1]!] });
  // Replaces the yaw set by `groupAt` on every frame, so the sweep has to include it. The lower
  // arc ages 1.15 times as fast and is done at a progress of about 0.87; `min` holds it at 1 from
  // there.
  vfx.addEffect(swing, stroke.life, (p) => {
    swing.rotation.y = yaw + stroke.start + stroke.sweep * easeOut(p, 2.3);
    age(blade, p);
    age(under, min(1, 1.15 * p));
  });

  const impact = groupAt(ahead(position, yaw, 1.55, 1.12));
  const starburst = createImpactStarburstMaterial({
    primaryHex,
    coreHex,
    deepHex,
    isCrit: stroke.isFinisher,
  });
  const flash = new Mesh(vfx.shape(createUprightGeometry, stroke.flashM), starburst);
  put(impact, flash, { order: 34, turn: [-0.3 * PI, 0, 0] });
  vfx.addEffect(impact, 0.24, (p) => {
    flash.scale.setScalar(0.55 + 0.85 * p);
    age(flash, p, 0.78 * (1 - p));
  });

  // `max(1, count - 1)` avoids a division by zero when a single spark is left.
  const count = vfx.count(stroke.sparks);
  for (let k = 0; k < count; k += 1) {
    const speed = between(2.6, 6.8);
    // The order of the tests matters, since 0 and 15 are divisible by both 5 and 3 and become
    // stars. Of 18 sparks, 4 are stars, 4 crescents and 10 plain sparks.
    const style = k % 5 === 0 ? Star : k % 3 === 0 ? Crescent : Spark;
    // Spreads the sparks evenly over 92 % of the blade's arc, centered on the yaw. For the
    // forehand that is about 156 degrees, or 78 to each side.
    vfx.pool.emitAround(position, {
      bearing: bearingOfYaw(yaw + (k / max(1, count - 1) - 0.5) * 0.92 * arc),
      radius: reach * between(0.64, 0.94),
      height: 0.95 + between(-0.168, 0.252),
      outward: 0.58 * speed,
      sideways: -0.82 * side * speed,
      vy: between(1, 3),
      gravity: -6,
      drag: 1.3,
      life: between(0.32, 0.52),
      style,
      sizeStart: style === Crescent ? 0.32 : 0.25,
      sizeEnd: 0.03,
      colorStart: k % 3 ? scarletHex : brightGoldHex,
      colorEnd: crimsonHex,
      spin: between(-3.5, 3.5),
    });
  }
}

/**
 * `followObject` is handed only to the effect of the meshes. The particles start around `position`
 * and are not tied to it, so a moving hero leaves them behind.
 */
export function burstQi(vfx: JianxianStage, position: Vector3, yaw: number, followObject?: Object3D): void {
  const root = groupAt(position, yaw);
  const disc = runeDisc(vfx, root, {
    edge: 3.5,
    y: 0.06,
    opacity: 0.82,
    crackStrength: 0.3,
    runeStrength: 0.92,
    ringWidth: 0.15,
  });
  const crown = put(root, flameCrown(vfx, [0.62, 1.82, 1.05, 32], 0.82), { order: 30, y: 0.08 });
  const slash = slashArc(vfx, [0.65, 2.52, 1.05 * PI, 44, 0.18], {
    primaryHex: crimsonHex,
    coreHex: brightGoldHex,
    opacity: 0.94,
  });
  // The quarter turn about z stands the flat arc on its edge, so that the change of `rotation.x`
  // in `pose` reads as a chop from above.
  put(root, slash, { order: 34, y: 1.42, turn: [0, 0, PI / 2] });
  const count = vfx.count(32);
  for (let k = 0; k < count; k += 1) {
    const style = k % 4 === 0 ? Crescent : k % 3 === 0 ? Star : Spark;
    vfx.pool.emitAround(position, {
      bearing: (TURN * k) / count + between(0, 0.2),
      radius: 0.55,
      height: between(0.65, 1.6),
      outward: between(2.6, 7),
      sideways: 1.2,
      vy: between(1.6, 4),
      gravity: -5.8,
      drag: 1.4,
      life: between(0.44, 0.68),
      style,
      sizeStart: style === Crescent ? 0.34 : 0.26,
      sizeEnd: 0.03,
      colorStart: k % 2 ? scarletHex : brightGoldHex,
      colorEnd: crimsonHex,
      spin: between(-3.5, 3.5),
    });
  }
  // The parts share one life of 0.92 s but run at different speeds. The slash is finished at a
  // progress of 1 / 2.2, about 0.45, and the crown at 0.67. The disc keeps its opacity of 0.82
  // until 0.72 and then fades linearly, so at 0.86 it is at 0.41.
  const pose = (p: number): void => {
    const risen = min(1, 2.2 * p);
    age(disc, p, 0.82 * min(1, (1 - p) / 0.28));
    disc.scale.setScalar(0.65 + 0.85 * p);
    age(crown, min(1, 1.5 * p));
    crown.scale.set(0.75 + 0.75 * p, 1.1 - 0.35 * p, 0.75 + 0.75 * p);
    slash.rotation.x = -0.78 + 1.38 * easeOut(risen, 2.6);
    age(slash, risen);
  };
  vfx.addEffect(root, 0.92, pose, followObject);
}
