/*
 * Draws the opening burst and the standing aura of two skills from the pieces that createBastion
 * and createStorm assemble. Each cast function builds a group and hands it to vfx.addEffect with a
 * pose callback, which turns the progress p and the frame time into scale, rotation, age and
 * opacity. The aura state is built once per call and has no end of its own: its show method must
 * be called to move it and to switch its halves on or off. Both paths shed particles through
 * timers made by every, and each timer belongs to one effect or aura.
 */
import type { Object3D, Vector3 } from 'three';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import {
  createBastion,
  createStorm,
  every,
  type JianxianStage,
  STORM_BLADES,
} from '#client/effects/heroes/jianxian/jianxian-pieces';
import { between, HeroParticleStyle } from '#client/effects/heroes/point-particle';
import { setOpacityUniform } from '#client/effects/heroes/streak-material';
import { age, clocksOf } from '#client/effects/heroes/timed-effects';
import { TURN } from '#core/kernel/geometry';

/**
 * The effects of the second and third skill: short ones for the cast, and auras that last as long as the
 * buff.
 */

const { min, max, sin } = Math;
const { brightGoldHex, goldHex, crimsonHex, scarletHex, deepHex } = JianxianPalette;
const { Spark, Shard, Star, Cloud, Crescent, RuneRing } = HeroParticleStyle;

/**
 * Default reach, and also the size at which the aura's storm is built. The show method scales that
 * storm by the wanted radius over this one, so 6.5 m would give a scale of 2.
 */
const STORM_RADIUS_M = 3.25;

export interface Lasting {
  durationSec?: number;
  followObject?: Object3D;
}

export function raiseBastion(
  vfx: JianxianStage,
  position: Vector3,
  { durationSec = 2.6, followObject }: Lasting,
): void {
  const { group, plates, plateMat, bands, disc, turn } = createBastion(vfx, 'cast');
  group.position.copy(position);
  const count = vfx.count(32);
  for (let k = 0; k < count; k += 1) {
    // The first match wins: among twelve particles 0, 4 and 8 are rune rings, 3, 6 and 9 shards, 2
    // and 10 stars, and the other four sparks.
    const style = k % 4 === 0 ? RuneRing : k % 3 === 0 ? Shard : k % 2 === 0 ? Star : Spark;
    vfx.pool.emitAround(position, {
      bearing: (TURN * k) / count,
      radius: 1.15,
      height: between(0.55, 1.5),
      outward: between(2, 4.8),
      vy: between(1.2, 3),
      style,
      gravity: style === RuneRing ? 0.5 : -5,
      drag: 1.6,
      life: between(0.48, 0.72),
      sizeStart: style === RuneRing ? 0.3 : 0.24,
      sizeEnd: 0.03,
      colorStart: k % 3 ? brightGoldHex : crimsonHex,
      colorEnd: goldHex,
      spin: between(-3.25, 3.25),
    });
  }
  const isDue = every(0.05);
  const pose = (p: number, dt: number): void => {
    // Fades in over the first 12% and out over the last 18%; at the default 2.6 s that is about
    // 0.31 s and 0.47 s.
    const strength = min(1, p / 0.12, (1 - p) / 0.18);
    turn();
    // The ring opens from 0.72 to full size by p = 1/7, and on top of that breathes by 2.5% as
    // long as it stands.
    plates.scale.setScalar((0.72 + 0.28 * min(1, 7 * p)) * (1 + 0.025 * sin(5.2 * vfx.elapsedSec)));
    setOpacityUniform(plateMat, 0.88 * strength);
    for (const band of bands) {
      band.rotation.y += (band === bands[0] ? 2.8 : -2.4) * dt;
      age(band, 0.72 * p, 0.76 * strength);
    }
    age(disc, 0.65 * p, 0.72 * strength);
    // The timer is asked first so that it keeps gathering time while the effect is faint. The
    // motes start from the group's present position, not from the argument.
    if (isDue(dt) && strength > 0.2) shedMotes(vfx, group.position);
  };
  vfx.addEffect(group, durationSec, pose, followObject);
}

export function unleashStorm(
  vfx: JianxianStage,
  position: Vector3,
  options: Lasting & { radiusM?: number },
): void {
  const { durationSec = 3, radiusM = STORM_RADIUS_M, followObject } = options;
  const { group, blades, disc, turn } = createStorm(vfx, radiusM, false);
  group.position.copy(position);
  const isDue = every(0.026);
  const pose = (p: number, dt: number): void => {
    const strength = min(1, p / 0.06, (1 - p) / 0.12);
    turn(dt);
    // The second value swings between 0.15 and 0.33, shifted by 2.1 radians per blade so that they
    // do not pulse in step. The index ties a blade to its STORM_BLADES entry, so both must keep
    // the same order.
    for (let k = 0; k < blades.length; k += 1)
      age(blades[k]!, 0.24 + 0.09 * sin(9.5 * vfx.elapsedSec + 2.1 * k), STORM_BLADES[k]!.opacity * strength);
    age(disc, 0.18 + 0.55 * p, 0.58 * strength);
    if (isDue(dt) && strength > 0.18) shedBlades(vfx, group.position, radiusM);
  };
  vfx.addEffect(group, durationSec, pose, followObject);
}

export interface JianxianAuraInput {
  spinning: boolean;
  courageActive: boolean;
  dtSec: number;
  stormRadiusM: number;
}

export type JianxianUnitAuraState = ReturnType<typeof createUnitAuraState>;

/**
 * Builds both auras in advance, so that showing one needs no new meshes. Their colours follow
 * vfx.isEnemy at this moment, and show does not change them afterwards.
 */
export function createUnitAuraState(vfx: JianxianStage) {
  const storm = createStorm(vfx, STORM_RADIUS_M, true);
  const bastion = createBastion(vfx, 'lasting');
  const groups = [storm.group, bastion.group];
  const clocks = groups.flatMap(clocksOf);
  const isDue = every(0.035);
  vfx.root.add(...groups);
  age(storm.disc, 0.22);
  age(bastion.disc, 0.28);
  for (const band of bastion.bands) age(band, 0.35);

  function show(position: Vector3, input: JianxianAuraInput, dt: number): void {
    const { spinning, courageActive, stormRadiusM } = input;
    storm.group.visible = spinning;
    storm.group.scale.setScalar(stormRadiusM / STORM_RADIUS_M);
    bastion.group.visible = courageActive;
    for (const group of groups) group.position.copy(position);
    for (const clock of clocks) clock.value = vfx.elapsedSec;
    bastion.turn();
    // The storm's angles rest while it is hidden, because they add up frame time. The bastion's
    // are set from the clock, so they are turned before this return.
    if (!spinning) return;
    storm.turn(dt);
    for (let k = 0; k < storm.blades.length; k += 1)
      age(storm.blades[k]!, 0.25 + 0.08 * sin(9.5 * vfx.elapsedSec + 2 * k));
    if (isDue(dt)) shedSparks(vfx, position);
  }
  return { groups, show, lastSeenSec: 0 };
}

function shedMotes({ pool }: JianxianStage, centre: Vector3): void {
  for (const isRune of [true, false]) {
    pool.emitAround(centre, {
      radius: between(1.05, 1.4),
      height: between(0.35, 1.3),
      sideways: 1.1,
      vy: between(1.15, 2.05),
      gravity: 0.5,
      life: 0.48,
      spin: 4.5,
      sizeStart: isRune ? 0.24 : 0.2,
      sizeEnd: 0.03,
      colorStart: isRune ? brightGoldHex : crimsonHex,
      colorEnd: goldHex,
      style: isRune ? RuneRing : Shard,
    });
  }
}

const STORM_STYLES = [Crescent, Spark, Shard, Cloud];

function shedBlades(vfx: JianxianStage, centre: Vector3, radiusM: number): void {
  // At least two per call, so a low particle count still gives a crescent and a spark; the cloud
  // puff comes last and is dropped first.
  for (let k = 0; k < max(2, vfx.count(4)); k += 1) {
    const style = STORM_STYLES[k];
    const isPuff = style === Cloud;
    vfx.pool.emitAround(centre, {
      radius: radiusM * between(0.58, 0.96),
      height: isPuff ? between(0.22, 0.57) : between(0.52, 1.17),
      outward: 0.85,
      sideways: isPuff ? 2.2 : between(5, 7.6),
      vy: isPuff ? between(0.85, 1.5) : between(0.9, 2.3),
      gravity: isPuff ? 0.5 : -4.6,
      drag: 1.5,
      life: isPuff ? 0.42 : between(0.32, 0.46),
      style,
      sizeStart: isPuff ? 0.38 : style === Crescent ? 0.32 : 0.24,
      sizeEnd: isPuff ? 0.12 : 0.03,
      alpha: isPuff ? 0.44 : 0.94,
      colorStart: k % 2 ? scarletHex : brightGoldHex,
      colorEnd: isPuff ? deepHex : crimsonHex,
      spin: between(-4, 4),
    });
  }
}

function shedSparks({ pool }: JianxianStage, centre: Vector3): void {
  for (const isBlade of [true, false]) {
    pool.emitAround(centre, {
      radius: between(1.9, 3.15),
      height: 0.85 + between(-0.22, 0.33),
      outward: 0.7,
      sideways: 5,
      vy: between(0.9, 2.1),
      gravity: -4.4,
      drag: 1.4,
      life: 0.34,
      sizeStart: isBlade ? 0.3 : 0.22,
      sizeEnd: 0.03,
      colorStart: isBlade ? brightGoldHex : scarletHex,
      colorEnd: crimsonHex,
      style: isBlade ? Crescent : Spark,
    });
  }
}
