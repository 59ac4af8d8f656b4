/*
 * Keeps one flight record per missile id and draws it, as a comet for turrets and minions or as an
 * arrow or styled shot otherwise. Each frame syncProjectiles refreshes the records, offers each
 * missile to the hero's controller first, and moves the bodies that no controller has claimed. A
 * record outlives its body for a short while, so that spawnMissileImpact can still find the owner
 * and style of a missile that is already gone. Bodies and ground marks are taken from the stage
 * with an infinite life, so this code has to end them itself.
 */
import { Group, Mesh, type Object3D, type Vector3 } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { HeroEffects } from '#client/effects/heroes/hero-effects';
import { shotOf } from '#client/effects/heroes/roster/hero-effect-styles';
import { dressMark, GROUND_MARK, type GroundMark, layMark } from '#client/effects/heroes/style/ground-mark';
import { dressShot, PLAIN_SHOT, SHOT, type Shot, stretchTrail } from '#client/effects/heroes/style/shots';
import { isFresh, wayLeftOf } from '#client/effects/heroes/tracked-casts';
import { createSpear, spawnMuzzleFlash } from '#client/effects/system/basic-attacks';
import { CometMaterials } from '#client/effects/system/comet-trails';
import { minionShotOf, spawnMinionMissileImpact } from '#client/effects/system/creature-attacks';
import { type EffectKind, type Lifetime, ordered, shared } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnProjectileImpactBurst } from '#client/effects/system/impact-burst';
import { SHAPES } from '#client/effects/system/shared-shapes';
import { CHEST_M, spawnTurretImpactBurst, TURRET_MUZZLE_M } from '#client/effects/system/structure-effects';
import { createFresnelShellMaterial } from '#client/effects/toolkit/volume-materials';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { getMinionSkinPalette, minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { clamp, dist, lerp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile } from '#shared/view/battle-objects';

/** The prop that is used for cannon shots without a model of their own. */
export const CANNON_SHELL = 'cannon_shell';

/**
 * Height of a missile above the ground in metres, except for minion shots, which have their own.
 * The method plunge subtracts it again, so both must use the same value.
 */
const FLIGHT_M = 1.15;
/**
 * Least time between two puffs of one missile's trail, so there are at most 25 in a second
 * whatever the frame rate.
 */
const TRAIL_SEC = 0.04;
/** The report of a hit may arrive slightly after the displayed missile has reached its target. */
const REMEMBERED_SEC = 0.5;
const ULTIMATE_STYLE = 1;

interface Flight {
  /**
   * The latest record received. It stays after the missile has left the frames, because an impact
   * reads its key, team and radius from here.
   */
  projectile: ClientProjectile;
  /** The hero who shot it, if any. */
  heroId: string | undefined;
  /** Undefined while a hero's controller draws the missile, and after it has ended. */
  body: ({ root: Object3D } & Lifetime) | undefined;
  /** The missile of a hero: its shape in the hero's style, and the mark below it in the team's colour. */
  shot: (Shot & Lifetime) | undefined;
  mark: (GroundMark & Lifetime) | undefined;
  /**
   * Stage time of the last frame or launch that mentioned the missile; the record is forgotten
   * once this is too long ago.
   */
  seenAtSec: number;
  /**
   * True only while syncProjectiles runs: its first loop sets it for missiles in the frame, and
   * its second loop resets it for the next frame.
   */
  isListed: boolean;
  /**
   * Stage time from which the next puff of the trail may be emitted.
   */
  trailAtSec: number;
}

/** Shows everything that flies: shots of turrets and minions, arrows and skill shots. */
export class LiveMissiles {
  /**
   * Filled from outside by turret id. A turret without an entry counts as 0, and heatOf limits the
   * values to between 0 and 3.
   */
  readonly turretHeatById = new Map<number, number>();
  /** The loaded models of minion shots by their key. */
  private readonly props = new Map<string, Object3D>();
  /**
   * Comet tails use materials shared between missiles, so their time is set once a frame here and
   * not for each missile.
   */
  readonly comets = new CometMaterials();
  private readonly flights = new Map<number, Flight>();

  constructor(
    private readonly stage: EffectStage,
    private readonly heroes: HeroEffects,
  ) {}

  /** The model still belongs to the code that loaded it. */
  addProp(key: string, model: Object3D): void {
    // Clones of a model use the same geometries and materials as the original, so these are marked
    // as shared. A mesh may have a list of materials, hence the flattening.
    model.traverse((part) => {
      if (part instanceof Mesh)
        for (const resource of [part.geometry, part.material].flat()) shared(resource);
    });
    this.props.set(key, model);
  }

  /** Called every frame with all missiles in flight. */
  syncProjectiles(projectiles: readonly ClientProjectile[]): void {
    const { elapsedSec } = this.stage;
    this.comets.setTime(elapsedSec);
    for (const projectile of projectiles) {
      const flight = this.noteMissile(projectile);
      flight.isListed = true;
      // A controller that returns true draws the missile itself, so no body is created here.
      if (!this.heroes.syncProjectile(flight.heroId, projectile)) this.fly(flight);
    }
    // A missile last listed at 10.0 s loses its body in the next frame without it, but its record
    // stays until more than 0.5 s have passed. Deleting entries of a Map while iterating over it
    // is allowed.
    for (const flight of this.flights.values()) {
      if (!flight.isListed) endBody(flight);
      if (elapsedSec - flight.seenAtSec > REMEMBERED_SEC) this.flights.delete(flight.projectile.id);
      flight.isListed = false;
    }
  }

  /**
   * Also called when it is launched, because at short range a shot may hit before it appears in any frame.
   */
  noteMissile(projectile: ClientProjectile): Flight {
    // A record made at launch is not marked as listed. It therefore has no body until a frame
    // contains the missile, and expires like the others if none does.
    const flight = this.flights.get(projectile.id) ?? this.begin(projectile);
    flight.projectile = projectile;
    flight.seenAtSec = this.stage.elapsedSec;
    return flight;
  }

  /** Called when the missile has hit, pierced or been blocked. Basic attacks have their own hit effect. */
  spawnMissileImpact(missileId: number, at: Vec2): void {
    const { stage } = this;
    const flight = this.flights.get(missileId);
    // An id that is unknown or already forgotten shows nothing. The hero's controller has
    // precedence, and the general bursts below are used only if it declines.
    if (!flight || this.heroes.spawnMissileImpact(flight.heroId, flight.projectile, at)) return;
    const { vfxKey, team, ownerId, ownerSubType, radius, style } = flight.projectile;
    if (vfxKey === 'turret') spawnTurretImpactBurst(stage, at.x, at.y, team, this.heatOf(ownerId));
    else if (vfxKey === 'minion') spawnMinionMissileImpact(stage, at.x, at.y, ownerSubType, team);
    else if (flight.heroId && !isBasicAttack(vfxKey)) {
      spawnProjectileImpactBurst(stage, at.x, at.y, flight.heroId, team, radius, style === ULTIMATE_STYLE);
    }
  }

  clear(): void {
    // Loaded models and turret heat are kept; only the flights end.
    for (const flight of this.flights.values()) endBody(flight);
    this.flights.clear();
  }

  private begin(projectile: ClientProjectile): Flight {
    // The hero's id is the part of the key after the first colon. Keys without a colon, such as
    // 'turret' and 'minion', give undefined, which marks the missile as not shot by a hero.
    const heroId = projectile.vfxKey.split(':')[1];
    const flight = {
      projectile,
      heroId,
      body: undefined,
      shot: undefined,
      mark: undefined,
      seenAtSec: 0,
      isListed: false,
      trailAtSec: 0,
    };
    this.flights.set(projectile.id, flight);
    return flight;
  }

  private fly(flight: Flight): void {
    const { stage } = this;
    const { x, y, angle, vfxKey, ownerSubType } = flight.projectile;
    // Created on the first frame that draws the missile and kept until endBody, so later frames
    // only move it.
    flight.body ??= this.createBody(flight);
    const { position, rotation } = flight.body.root;
    groundPoint(x, y, vfxKey === 'minion' ? minionShotOf(ownerSubType).launch.heightM : FLIGHT_M, position);
    // With the order YXZ the pitch is applied around the axis already turned by the yaw. Setting
    // all three angles also clears the pitch of the last frame before plunge sets a new one.
    rotation.set(0, coreFacingToSceneYaw(angle), 0, 'YXZ');
    if (vfxKey === 'turret') this.plunge(flight.body.root, flight.projectile);
    if (flight.shot) stretchTrail(flight.shot, flight.projectile.traveled / 100);
    if (flight.mark) layMark(flight.mark, position.x, position.z, rotation.y);
    // Out of range the time is not advanced, so the trail starts at once when the missile comes
    // into range.
    if (stage.elapsedSec < flight.trailAtSec || !stage.isWithinBillboardRange(position.x, position.z)) return;
    flight.trailAtSec = stage.elapsedSec + TRAIL_SEC;
    this.shedTrail(flight, position);
  }

  /** A turret's shot flies from its top straight to the target. */
  private plunge({ position, rotation }: Object3D, { targetId, traveled }: ClientProjectile): void {
    const target = this.stage.billboards.getUnitAnchor(targetId ?? 0);
    const leftM = target ? dist(position.x, position.z, target.x, target.z) : 0;
    // The whole way is what is left plus what has been flown, converted from map units to metres.
    // With 6 m left and 200 units flown it is 8 m, so the shot is at three quarters of the height
    // between chest and muzzle. The minimum prevents a division by zero, and without a known
    // target the shot is at chest height.
    const wayM = Math.max(0.1, leftM + traveled / 100);
    // The position already includes FLIGHT_M above the ground, which is replaced here by the
    // height on the slope.
    position.y += lerp(CHEST_M, TURRET_MUZZLE_M, leftM / wayM) - FLIGHT_M;
    rotation.x = Math.atan2(TURRET_MUZZLE_M - CHEST_M, wayM);
  }

  private shedTrail({ projectile, heroId }: Flight, { x, y, z }: Vector3): void {
    const { billboards, localMinionSkinId } = this.stage;
    const { vfxKey, angle, team, ownerId, ownerSubType } = projectile;
    if (vfxKey === 'turret')
      billboards.emitTurretVfx('trail', x, y, z, angle, team === 'red', this.heatOf(ownerId));
    else if (vfxKey === 'minion') {
      billboards.emitMinionAttackVfx(
        minionShotOf(ownerSubType).trail,
        x,
        y,
        z,
        angle,
        team === 'red',
        localMinionSkinId,
      );
    } else {
      const { morphology, color, secondaryColor } = heroId ? getHeroVfxProfile(heroId) : DEFAULT_LOOK;
      const scale = isBasicAttack(vfxKey) ? 0.82 : 1.25;
      billboards.emitHeroActionSparks('proj_trail', morphology, x, y, z, angle, color, secondaryColor, scale);
    }
  }

  private createBody(flight: Flight): NonNullable<Flight['body']> {
    const { projectile, heroId } = flight;
    const { vfxKey, x, y } = projectile;
    if (vfxKey === 'turret' || vfxKey === 'minion') return this.createComet(projectile);
    const { color, secondaryColor } = heroId ? getHeroVfxProfile(heroId) : DEFAULT_LOOK;
    // The flash belongs to the moment of firing, so a missile that first comes into view in
    // mid-flight gets none.
    if (heroId && isFresh(projectile, wayLeftOf(projectile, undefined)))
      spawnMuzzleFlash(this.stage, x, y, FLIGHT_M, color);
    const plan = shotOf(heroId, projectile);
    // An arrow is not stored as the flight's shot, so fly does not stretch a trail for it.
    if (isBasicAttack(vfxKey) && !plan) {
      const arrow = this.stage.take(ARROW, Infinity);
      arrow.shaft.material.color.setHex(color);
      return arrow;
    }
    const shot = this.stage.take(SHOT, Infinity);
    dressShot(shot, plan ?? PLAIN_SHOT, color, secondaryColor);
    flight.shot = shot;
    if (!isBasicAttack(vfxKey)) flight.mark = this.markPath(flight.projectile, color, secondaryColor);
    return shot;
  }

  /** Missiles that can be dodged show their width on the ground, in the colour of their team. */
  private markPath(
    { team, radius }: ClientProjectile,
    colorHex: number,
    accentHex: number,
  ): GroundMark & Lifetime {
    const mark = this.stage.take(GROUND_MARK, Infinity);
    // A radius of 60 units gives a width of 0.6 m; anything below 40 units is shown as 0.4 m, so
    // that the mark stays visible.
    const shape = { ...BODY_SHAPE, wide: Math.max(0.4, radius / 100) };
    dressMark(mark, shape, { sideHex: this.stage.rimColorOf(team), colorHex, accentHex, figure: 'sun' });
    mark.root.material.uniforms.uProgress.value = 1;
    return mark;
  }

  private createComet({ vfxKey, team, ownerId, ownerSubType }: ClientProjectile): Comet & Lifetime {
    const { comets, props } = this;
    const skinId = this.stage.localMinionSkinId;
    const comet = this.stage.take(COMET, Infinity);
    const { head, tail, holder } = comet;
    let prop: Object3D | undefined;
    // Grows with the turret's heat from 0.3 m at 0 to 0.42 m at 3. Minion shots replace it below
    // with a radius of their own.
    let radiusM = 0.3 + 0.04 * this.heatOf(ownerId);
    if (vfxKey === 'turret') tail.material = comets.getSharedTurretCometMat(team === 'red');
    else {
      const type = minionTypeFromSubtype(ownerSubType);
      const shot = minionShotOf(ownerSubType);
      // Prefers the model of the minion's skin. Only cannons fall back to the common shell; other
      // shots without a model show the glowing head instead.
      prop =
        props.get(getMinionSkinPalette(skinId, team)[shot.prop]) ??
        (type === 'cannon' ? props.get(CANNON_SHELL) : undefined);
      radiusM = shot.radiusM;
      tail.material = comets.getSharedMinionCometMat(skinId, team === 'red', type);
    }
    // Comets are reused, so the model of the previous missile must go first. The new one is cloned
    // because an object can have only one parent in the scene.
    holder.clear();
    if (prop) holder.add(prop.clone());
    head.visible = !prop;
    head.scale.setScalar(1.3 * radiusM);
    // Copies the value, since the head has its own material while the tail's is shared. The tail's
    // material must therefore be chosen before this line.
    head.material.uniforms.uPrimary.value.copy(tail.material.uniforms.uMidColor.value);
    // For a radius of 0.3 m the tail is scaled by about 2.3 across and 1.08 along.
    tail.scale.set(radiusM / 0.13, radiusM / 0.13, 3.6 * radiusM);
    return comet;
  }

  private heatOf(turretId: number): number {
    return clamp(this.turretHeatById.get(turretId) ?? 0, 0, 3);
  }
}

/** The look of missiles that were not shot by a hero, or whose owner is unknown. */
const DEFAULT_LOOK = { morphology: 'frost', color: 0x38bdf8, secondaryColor: 0xe0f2fe };
/**
 * Settings common to the ground marks of all missiles; markPath adds the width.
 */
const BODY_SHAPE = { kind: 'field', longM: 0, isAimed: false, windupSec: 0, delaySec: 0, speed: 0 } as const;

function isBasicAttack(vfxKey: string): boolean {
  return vfxKey.startsWith('hero_aa');
}

function endBody(flight: Flight): void {
  if (flight.body) flight.body.life = 0;
  if (flight.mark) flight.mark.life = 0;
  // The references are dropped because the stage may reuse the shapes for another effect. If the
  // missile is listed again, fly creates a new body.
  flight.body = flight.shot = flight.mark = undefined;
}

type Comet = ReturnType<typeof createComet>;

function createComet() {
  const head = ordered(new Mesh(SHAPES.projHaloGeo, createFresnelShellMaterial(0xffffff)), 23);
  // The material is only a starting value: the class assigns a shared one each time it takes a
  // comet.
  const tail = ordered(
    new Mesh(SHAPES.turretCometTailGeo, new CometMaterials().getSharedTurretCometMat(false)),
    22,
  );
  const holder = new Group();
  return { root: new Group().add(head, tail, holder), head, tail, holder };
}

const COMET: EffectKind<Comet> = { spares: 32, create: createComet };
const ARROW: EffectKind<ReturnType<typeof createSpear>> = { spares: 12, create: createSpear };

export const MISSILE_KINDS = [COMET, ARROW];
