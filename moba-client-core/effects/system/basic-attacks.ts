/*
 * Draws melee swings and shots without a target for heroes that do not draw their own. Each
 * request goes to `HeroEffects` first, and a truthy answer ends the work here. Otherwise the
 * hero's profile supplies the colours, and the stage receives ribbons, solids, sparks or a pooled
 * arrow. A swing is complete once spawned, whereas an arrow is moved by the `pose` of its kind
 * until its time is up. The muzzle flash and the arrow's meshes are exported for use elsewhere.
 */
import { type BufferGeometry, Group, Mesh, type MeshBasicMaterial, Vector3 } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { HeroEffects } from '#client/effects/heroes/hero-effects';
import { HERO_EFFECT_STYLES } from '#client/effects/heroes/roster/hero-effect-styles';
import { showSolid } from '#client/effects/heroes/style/solids';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { createGlowMaterial, createPaintMaterial, SHAPES } from '#client/effects/system/shared-shapes';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { clamp } from '#core/kernel/geometry';

/** Returns the current position of a weapon's tip in the scene. */
export type MuzzleFinder = () => Vector3 | null | undefined;

/** Positions are in map units, angles in the plane of the map. */
export interface AttackSlashSpec {
  unitId: number;
  heroId: string;
  coreX: number;
  coreY: number;
  angle: number;
  radiusM?: number;
  isCrit: boolean;
  /**
   * The target and muzzle fields are not read by `BasicAttacks`; they reach the hero controllers
   * with the whole spec.
   */
  targetCoreX?: number;
  targetCoreY?: number;
  getMuzzlePos?: MuzzleFinder;
  muzzlePos?: Vector3;
}

/** A shot without a target, which is not part of the match. */
export interface DryRangedShotSpec {
  heroId: string;
  coreX: number;
  coreY: number;
  angle: number;
  /**
   * In map units, 100 to the metre. The flight is held between 3.2 and 8.5 m.
   */
  rangeCore: number;
  getMuzzlePos?: MuzzleFinder;
  /** Seconds from the start of the attack until the shot. */
  releaseDelay?: number;
}

const SPARKS_ONLY_HERO = 'sushuang';
/**
 * `shrinksFrom` is the share of the flight after which the arrow shrinks, and `trailSec` the
 * shortest time between two puffs of its trail.
 */
const SHOT = { speed: 17.5, heightM: 1.22, aheadM: 0.45, shrinksFrom: 0.7, trailSec: 0.03 };

/**
 * Melee attacks, and shots without a target. Heroes with their own controller draw these themselves; all
 * others use the colours of their profile.
 */
export class BasicAttacks {
  /**
   * Whether the last swing of a unit was a forehand. A unit without an entry starts with one.
   */
  private readonly slashToggleByUnit = new Map<number, boolean>();

  constructor(
    private readonly stage: EffectStage,
    private readonly heroes: HeroEffects,
  ) {}

  spawnAttackSlash(spec: AttackSlashSpec): void {
    const { stage } = this;
    const { unitId, heroId, angle, isCrit, radiusM = 1.85 } = spec;
    const isForehand = !this.slashToggleByUnit.get(unitId);
    // Stored before the hero controller is asked, so the sides keep alternating whoever draws the
    // swing.
    this.slashToggleByUnit.set(unitId, isForehand);
    if (this.heroes.spawnAttackSlash(spec)) return;

    const { x, y, z } = groundPoint(spec.coreX, spec.coreY);
    const particles = stage.particlesNear(x, z);
    if (heroId === SPARKS_ONLY_HERO) {
      particles?.emitHeroActionSparks(
        'slash',
        'gold',
        x,
        y + 1.24,
        z,
        angle,
        0xf59e0b,
        0xfde047,
        isCrit ? 1.15 : 0.72,
      );
      return;
    }
    const { color, secondaryColor, morphology, ribbonWidth } = getHeroVfxProfile(heroId);
    const blow = isCrit ? CRITICAL_HIT : PLAIN_HIT;
    // A critical hit with the default radius reaches 1.85 * 1.24 = 2.29 m and tilts by 0.34 * 1.15
    // = 0.39. The sign of the tilt separates forehand from backhand.
    const reach = radiusM * blow.reach;
    const tilt = (isForehand ? 0.34 : -0.34) * blow.tilt;
    spawnSlashRibbon(stage, x, y + 1.12, z, angle, reach, ribbonWidth * blow.width, color, 0.24, tilt);
    // A narrower, paler edge just above the coloured ribbon. It lasts 0.18 s instead of 0.24 s, so
    // the colour outlives the flash.
    spawnSlashRibbon(
      stage,
      x,
      y + 1.14,
      z,
      angle,
      0.96 * reach,
      0.45 * ribbonWidth,
      blow.edgeHex,
      0.18,
      tilt,
    );
    const { swing: body, swingHex = color } = HERO_EFFECT_STYLES.get(heroId) ?? {};
    if (body) {
      const place = { x, y: y + 1.1, z, yaw: coreFacingToSceneYaw(angle), size: reach };
      // The accent has to differ from the body: a style with its own swing colour takes the
      // profile's main colour as accent, any other the secondary colour.
      const colors = { colorHex: swingHex, accentHex: swingHex === color ? secondaryColor : color };
      showSolid(stage, { body, motion: 'swing', ...place, ...colors, life: 0.24 });
    }
    particles?.emitHeroActionSparks(
      'slash',
      morphology,
      x,
      y + 1.05,
      z,
      angle,
      color,
      secondaryColor,
      blow.sparks,
    );
  }

  spawnDryRangedShot(spec: DryRangedShotSpec): void {
    const { stage } = this;
    const { coreX, coreY, angle } = spec;
    const flightM = clamp(spec.rangeCore / 100, 3.2, 8.5);
    if (this.heroes.spawnDryRangedShot(spec, flightM)) return;

    const { color } = getHeroVfxProfile(spec.heroId);
    // Distance over speed gives the duration: a range of 550 becomes 5.5 m and 5.5 / 17.5 = 0.31
    // s.
    const shot = stage.take(DRY_SHOT, flightM / SHOT.speed);
    // Pooled arrows are used again, so everything that `pose` reads is set anew, including the
    // trail timer.
    Object.assign(shot, { stage, angle, color, trailTimer: 0 });
    shot.shaft.material.color.setHex(color);
    shot.root.rotation.y = coreFacingToSceneYaw(angle);
    groundPoint(coreX, coreY, SHOT.heightM, shot.root.position);
    // Has to follow the rotation and the position: `translateZ` moves along the arrow's own axis,
    // and `groundPoint` writes the starting point.
    shot.root.translateZ(SHOT.aheadM);
    spawnMuzzleFlash(stage, coreX, coreY, SHOT.heightM, color);
  }
}

const PLAIN_HIT = { reach: 1, tilt: 1, width: 1.15, edgeHex: 0xffffff, sparks: 0.96 };
const CRITICAL_HIT = { reach: 1.24, tilt: 1.15, width: 1.45, edgeHex: 0xfff4b0, sparks: 1.24 };
const MUZZLE_BEADS = 4;

export function spawnMuzzleFlash(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  heightM: number,
  colorHex: number,
): void {
  const { x, y, z } = groundPoint(coreX, coreY, heightM);
  stage.particlesNear(x, z)?.emitHeroActionSparks('muzzle', '', x, y, z, 0, colorHex, 0xffffff);
  for (let bead = 0; bead < MUZZLE_BEADS; bead += 1) {
    const { x: vx, y: vy, z: vz } = new Vector3().randomDirection().multiplyScalar(2.4);
    stage.spheres.spawnParticle({ x, y, z, vx, vy, vz, life: 0.18, sizeStart: 0.7, color: colorHex });
  }
}

/** An arrow of light that points along +z. The material of the shaft has the arrow's colour. */
export function createSpear(): { root: Group; shaft: Mesh<BufferGeometry, MeshBasicMaterial> } {
  const shaft = ordered(new Mesh(SHAPES.spearGeo, createPaintMaterial(0xffffff, 0.92)), 22);
  const core = ordered(new Mesh(SHAPES.spearGeo, createGlowMaterial(0xffffff, 0.98)), 23);
  // Shares the shaft's material, so one change of colour tints both while the core stays white.
  const halo = ordered(new Mesh(SHAPES.projHaloGeo, shaft.material), 22);
  shaft.scale.set(0.85, 0.85, 1.3);
  core.scale.set(0.42, 0.42, 1.1);
  halo.scale.setScalar(0.7 * 0.16);
  halo.position.z = -0.3;
  return { root: new Group().add(shaft, core, halo), shaft };
}

interface DryShot extends ReturnType<typeof createSpear> {
  /**
   * Missing until the first shot, because `create` has no access to the stage.
   */
  stage?: EffectStage;
  angle: number;
  color: number;
  trailTimer: number;
}

const DRY_SHOT: EffectKind<DryShot> = {
  spares: 2,
  create: () => ({ ...createSpear(), angle: 0, color: 0, trailTimer: 0 }),
  pose(shot, t, dtSec) {
    const { root, stage, angle, color } = shot;
    root.translateZ(SHOT.speed * dtSec);
    // Full size up to t = 0.7, half at 0.85, and never below 0.05, so the scale does not reach
    // zero.
    root.scale.setScalar(clamp((1 - t) / (1 - SHOT.shrinksFrom), 0.05, 1));
    shot.trailTimer += dtSec;
    if (shot.trailTimer < SHOT.trailSec) return;
    // The remainder is dropped, so a frame emits at most one puff. At 60 frames per second that is
    // every second frame.
    shot.trailTimer = 0;
    const { x, y, z } = root.position;
    stage
      ?.particlesNear(x, z)
      ?.emitHeroActionSparks('proj_trail', 'gold', x, y, z, angle, color, 0xffffff, 0.82);
  },
};
