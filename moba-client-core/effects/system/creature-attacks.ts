/*
 * Turns an attack between two map points into bursts, ripples, beams and slashes on the stage.
 * Monster attacks choose their extras by template index, while minion attacks look up a table
 * entry by minion type and pass it to one shared helper. That helper also decides whether the spot
 * is close enough to be drawn, and its answer stops the slash of a super minion or the rest of a
 * heal. Missiles take their launch and impact from the same shot entry, so both ends match.
 */
import { DROPLET, ODD, recipe, star } from '#client/effects/particles/burst-recipe';
import type { MinionVfxKind } from '#client/effects/particles/bursts/minion-bursts';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import { spawnHealCross } from '#client/effects/system/heal-crosses';
import { spawnGroundRipple } from '#client/effects/system/pooled-shapes';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import { getMinionSkinPalette, minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { dist } from '#core/kernel/geometry';
import type { Team } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';

/** The attacks of monsters and minions, between points on the map. */

const THUNDER_DRAGON = { templateIndex: 17, beamsFrom: 180 };
/** By template: the five dragons, the elder dragon, the siege pioneer and the baron. */
const EPIC_COLORS: ReadonlyMap<number, number> = new Map([
  [13, 0xe62200],
  [14, 0xb45309],
  [15, 0x0369a1],
  [16, 0x0284c7],
  [17, 0x6d28d9],
  [18, 0xd97706],
  [19, 0x7e22ce],
  [20, 0x7e22ce],
]);

export function spawnMonsterAttackVfx(
  stage: EffectStage,
  templateIndex: number,
  fromCoreX: number,
  fromCoreY: number,
  toCoreX: number,
  toCoreY: number,
): void {
  const from = groundPoint(fromCoreX, fromCoreY);
  const { x, y, z } = groundPoint(toCoreX, toCoreY);
  // The attacker's surroundings are tried first, then the target's, so an attack still shows when
  // only one end has particles. With neither, the beam and the ripple are skipped as well.
  const particles = stage.particlesNear(from.x, from.z) ?? stage.particlesNear(x, z);
  if (!particles) return;
  // Measured in map units, before any conversion to the scene. A distance of exactly 180 already
  // counts as far.
  const isFar = dist(fromCoreX, fromCoreY, toCoreX, toCoreY) >= THUNDER_DRAGON.beamsFrom;
  if (templateIndex === THUNDER_DRAGON.templateIndex && isFar) {
    spawnEnergyBeam(stage, fromCoreX, fromCoreY, 1.85, toCoreX, toCoreY, 1.05, 0x7c3aed, 0.16);
  }
  const colorHex = EPIC_COLORS.get(templateIndex);
  // Templates that are not in the map give undefined and get no ripple. Note the argument order:
  // the ground height y comes after x and z.
  if (colorHex) spawnGroundRipple(stage, x, z, y, colorHex, 0.25, 1.35, 0.24, 0.42);
  particles.emitMonsterAttackVfx(templateIndex, from.x, from.y, from.z, x, y, z);
}

/** A burst at some height above the ground. Strong attacks also have a ripple below it. */
interface Moment {
  burst: MinionVfxKind;
  heightM: number;
  /**
   * Spread as the last four arguments of spawnGroundRipple, so the order of the tuple must match
   * that function's parameters.
   */
  ripple?: readonly [startScale: number, endScale: number, lifeSec: number, opacity: number];
}

/**
 * A type without an entry here makes spawnMinionAttackVfx return before anything is drawn.
 */
const MELEE_HITS: Partial<Record<MinionType, Moment>> = {
  melee: { burst: 'melee_hit', heightM: 0.72 },
  vanguard: { burst: 'melee_hit', heightM: 0.72 },
  warlord: { burst: 'warlord_hit', heightM: 0.84 },
  super: { burst: 'super_hit', heightM: 0.88, ripple: [0.16, 0.68, 0.18, 0.28] },
};

export interface MinionShot {
  launch: Moment;
  trail: MinionVfxKind;
  impact: Moment;
  /** Radius of the missile's head, in metres. */
  radiusM: number;
  /**
   * Names one of three prop keys rather than holding a model, so this table stays free of scene
   * objects.
   */
  prop: 'rangedPropKey' | 'cannonPropKey' | 'casterPropKey';
}

const ARROW: MinionShot = {
  launch: { burst: 'ranged_launch', heightM: 0.92 },
  trail: 'ranged_trail',
  impact: { burst: 'ranged_impact', heightM: 0.8 },
  radiusM: 0.11,
  prop: 'rangedPropKey',
};

const SHOTS: Partial<Record<MinionType, MinionShot>> = {
  cannon: {
    launch: { burst: 'cannon_launch', heightM: 1.08 },
    trail: 'cannon_trail',
    impact: { burst: 'cannon_impact', heightM: 0.82, ripple: [0.16, 0.72, 0.18, 0.3] },
    radiusM: 0.2,
    prop: 'cannonPropKey',
  },
  super_ranged: {
    launch: { burst: 'super_ranged_launch', heightM: 1.22 },
    trail: 'super_ranged_trail',
    impact: { burst: 'super_ranged_impact', heightM: 0.88, ripple: [0.14, 0.62, 0.16, 0.26] },
    radiusM: 0.17,
    prop: 'rangedPropKey',
  },
  mage: {
    launch: { burst: 'mage_launch', heightM: 0.98 },
    trail: 'mage_trail',
    impact: { burst: 'mage_impact', heightM: 0.82 },
    radiusM: 0.15,
    prop: 'casterPropKey',
  },
  healer: {
    launch: { burst: 'healer_launch', heightM: 0.94 },
    trail: 'healer_trail',
    impact: { burst: 'healer_heal', heightM: 0.72 },
    radiusM: 0.13,
    prop: 'casterPropKey',
  },
};

/** By minion subtype, or only by whether it is a cannon minion. */
export function minionShotOf(shooter: number | boolean): MinionShot {
  // Compared strictly with false, because subtype 0 is a number and must go through the lookup
  // below instead of becoming an arrow.
  if (shooter === false) return ARROW;
  // True means the cannon shot without any lookup. A number is translated to its type first, and
  // types without their own shot fall back to the arrow.
  return SHOTS[shooter === true ? 'cannon' : minionTypeFromSubtype(shooter)] ?? ARROW;
}

/** Draws nothing for ranged minions, whose missiles are drawn separately. */
export function spawnMinionAttackVfx(
  stage: EffectStage,
  subType: number,
  fromCoreX: number,
  fromCoreY: number,
  toCoreX: number,
  toCoreY: number,
  team: Team,
): void {
  const type = minionTypeFromSubtype(subType);
  const hit = MELEE_HITS[type];
  // The direction from attacker to target in the plane of the map: a target straight along
  // positive x gives 0, one along positive y gives a quarter turn.
  const angle = Math.atan2(toCoreY - fromCoreY, toCoreX - fromCoreX);
  // The order of these tests matters, since play draws the hit as a side effect. An unknown type
  // stops before it, an unseen hit stops after it, and only a visible super minion goes on to the
  // slash, which starts at the attacker and not at the target.
  if (!hit || !play(stage, hit, { coreX: toCoreX, coreY: toCoreY, angle, team }) || type !== 'super') return;
  const { x, y, z } = groundPoint(fromCoreX, fromCoreY, 1.02);
  const { primaryHex } = getMinionSkinPalette(stage.localMinionSkinId, team);
  spawnSlashRibbon(stage, x, y, z, angle, 0.86, 0.09, primaryHex, 0.12, 0.22);
}

export function spawnMinionMissileLaunch(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  angle: number,
  shooter: number | boolean,
  team: Team,
): void {
  play(stage, minionShotOf(shooter).launch, { coreX, coreY, angle, team });
}

export function spawnMinionMissileImpact(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  shooter: number | boolean,
  team: Team,
): void {
  // An impact has no direction of its own here, so the angle is fixed at 0.
  play(stage, minionShotOf(shooter).impact, { coreX, coreY, angle: 0, team });
}

export function spawnMinionHealVfx(
  stage: EffectStage,
  fromCoreX: number,
  fromCoreY: number,
  toCoreX: number,
  toCoreY: number,
  team: Team,
): void {
  const angle = Math.atan2(toCoreY - fromCoreY, toCoreX - fromCoreX);
  // Only the target's position is tested for range. If it is too far away, the beams, droplets and
  // crosses are skipped too, even when the healer is near.
  if (!play(stage, HEALED, { coreX: toCoreX, coreY: toCoreY, angle, team })) return;
  const colorHex =
    team === 'red' ? getMinionSkinPalette(stage.localMinionSkinId, team).secondaryHex : 0x10b981;
  spawnEnergyBeam(stage, fromCoreX, fromCoreY, 0.92, toCoreX, toCoreY, 0.84, colorHex, 0.28, 0.26);
  // Repeats the same path in a pale tint with smaller closing values, on top of the team-coloured
  // beam.
  spawnEnergyBeam(stage, fromCoreX, fromCoreY, 0.92, toCoreX, toCoreY, 0.84, 0xd8ffe8, 0.18, 0.12);
  const from = groundPoint(fromCoreX, fromCoreY);
  const { x, y, z } = groundPoint(toCoreX, toCoreY);
  // Uses scene points, so the length is in metres. It becomes the scale of the burst, which lets
  // one recipe serve any distance between healer and target.
  const wayM = dist(from.x, from.z, x, z);
  stage.billboards
    .at(from.x, from.y, from.z)
    .to(x, y, z)
    .headed(angle)
    .scaled(wayM)
    .colored(colorHex)
    .play(HEALING_ARCH);
  // Two crosses half a turn apart. The first has radius 0.34 and height 0.55, the second 0.46 and
  // 0.77. Their starting angle follows the stage clock, so heals at different times do not all
  // begin at the same angle.
  for (const k of [0, 1]) {
    const orbit = {
      orbitR: 0.34 + 0.12 * k,
      orbitAngle: 2.4 * stage.elapsedSec + k * Math.PI,
      orbitSpeed: 0.6,
    };
    spawnHealCross(stage, {
      x,
      y: y + 0.55 + 0.22 * k,
      z,
      ...orbit,
      vy: 1.05,
      life: 0.52,
      sizeStart: 0.2,
      sizeEnd: 0.26,
    });
  }
}

/**
 * Declared below its user, which works because it is read only when a heal is drawn, after the
 * module has loaded.
 */
const HEALED: Moment = { burst: 'healer_heal', heightM: 0.62 };
const HEALING_ARCH = recipe({
  count: 6,
  form: DROPLET,
  colorB: 0xe6fff5,
  opacity: 0.92,
  addMix: 0.42,
  life: 0.34,
  size: 0.18,
  sizeEnd: 0.02,
  // Spreads the droplets over the way without touching either end: with six of them, the first
  // sits at 0.3 / 6 = 0.05 and the last at 5.3 / 6, about 0.88.
  along: ({ i, n }) => (i + 0.3) / n,
  // A shallow arch: 0.92 near the ends and 0.92 + 0.24 = 1.16 halfway, where the sine reaches 1.
  height: ({ along }) => 0.92 + 0.24 * Math.sin(along * Math.PI),
  // Multiplied by the scale, which is the length of the way, so the forward motion grows with the
  // distance.
  ahead: ({ scale }) => 1.4 * scale,
  vy: 0.45,
  drag: 1.6,
  but: [[ODD, { form: star(), size: 0.13 }]],
});

/** Returns false if nobody would see it. */
function play(
  stage: EffectStage,
  { burst, heightM, ripple }: Moment,
  { coreX, coreY, angle, team }: { coreX: number; coreY: number; angle: number; team: Team },
): boolean {
  const { x, y, z } = groundPoint(coreX, coreY);
  // Tested before anything is drawn, so a false result means that neither the ripple nor the burst
  // exists.
  if (!stage.isWithinBillboardRange(x, z)) return false;
  const skinId = stage.localMinionSkinId;
  // The ripple lies at ground height, while the burst below is lifted by heightM. Its colour comes
  // from the palette of the local player's minion skin for the attacking team.
  if (ripple) spawnGroundRipple(stage, x, z, y, getMinionSkinPalette(skinId, team).primaryHex, ...ripple);
  stage.billboards.emitMinionAttackVfx(burst, x, y + heightM, z, angle, team === 'red', skinId);
  return true;
}
