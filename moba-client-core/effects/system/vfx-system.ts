/*
 * Gives the game one object through which it starts and feeds the effects of a scene. The
 * constructor builds a single `EffectStage` and hands it to the parts for heroes, attacks,
 * missiles, areas, debris, lines and ranges, so they share its state, such as the quality and the
 * viewer's team. An event goes through a spawn function either to one of these parts or, by way of
 * `staged`, to a free function that receives the stage. Lasting things arrive through the
 * functions fed every frame, and `update` then moves time forward. Particles live in a billboard
 * system that may be borrowed, which changes what `update`, `setQuality` and `dispose` do with it.
 */
import type { Object3D, Scene, Texture } from 'three';
import {
  spawnHouyiAbilityVfx,
  spawnHouyiFlurryTracers,
} from '#client/effects/heroes/guest-heroes/guest-casts';
import type { HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import { HeroEffects } from '#client/effects/heroes/hero-effects';
import { disposeBodies } from '#client/effects/heroes/style/bodies';
import type { ShownUnits } from '#client/effects/heroes/tracked-casts';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import {
  type AttackSlashSpec,
  BasicAttacks,
  type DryRangedShotSpec,
  spawnMuzzleFlash,
} from '#client/effects/system/basic-attacks';
import { CampLeashes, type CampLeashIndicator } from '#client/effects/system/camp-leashes';
import * as orders from '#client/effects/system/command-feedback';
import * as creatures from '#client/effects/system/creature-attacks';
import type { LibraryEffectOptions } from '#client/effects/system/effect-keys';
import { dispatchLibraryEffect, type LibraryEffectKey } from '#client/effects/system/effect-library';
import { EffectStage } from '#client/effects/system/effect-stage';
import { getEffectTextures } from '#client/effects/system/effect-textures';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import * as heals from '#client/effects/system/heal-crosses';
import { spawnHitImpact } from '#client/effects/system/hit-impact';
import { spawnProjectileImpactBurst } from '#client/effects/system/impact-burst';
import * as moments from '#client/effects/system/life-moments';
import { spawnSkyLightningStrike } from '#client/effects/system/lightning-strike';
import { LiveAreas } from '#client/effects/system/live-areas';
import { CANNON_SHELL, LiveMissiles } from '#client/effects/system/live-missiles';
import * as bursts from '#client/effects/system/one-shot-effects';
import * as signals from '#client/effects/system/pings-and-wards';
import * as waves from '#client/effects/system/pooled-shapes';
import { createShaderSamples, createSkillSamples } from '#client/effects/system/shader-samples';
import { SHAPES } from '#client/effects/system/shared-shapes';
import * as silk from '#client/effects/system/silk-ribbons';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import * as spells from '#client/effects/system/spell-effects';
import { StructureDebris, type StructureKind } from '#client/effects/system/structure-debris';
import * as structures from '#client/effects/system/structure-effects';
import { TurretLockLines } from '#client/effects/system/turret-lock-lines';
import { type TurretRangeIndicator, TurretRanges } from '#client/effects/system/turret-ranges';
import { ShaderKeeper } from '#client/effects/toolkit/shader-keeper';
import type { QualityName } from '#client/render/quality-presets';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { ClientProjectile, WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * The effects of one 3D view. The owner starts effects for events, updates the lasting ones in every frame,
 * and then calls `update`. Functions that start an effect return nothing and never fail; they are
 * documented where they are implemented.
 */
export class VfxSystem {
  /**
   * The parts below hold the same stage, so a value written to it, as in `setViewerTeam`, is
   * visible to them without a further call.
   */
  readonly stage: EffectStage;
  readonly heroes: HeroEffects;
  /**
   * Gets no call from `update`, `clear` or `dispose`; this class only asks it to start attacks.
   */
  private readonly attacks: BasicAttacks;
  private readonly missiles: LiveMissiles;
  private readonly areas: LiveAreas;
  private readonly debris: StructureDebris;
  private readonly lockLines: TurretLockLines;
  private readonly turretRanges: TurretRanges;
  private readonly leashes: CampLeashes;
  /**
   * True when the constructor made the particle system itself. `update`, `setQuality` and
   * `dispose` depend on it, but `clear` does not.
   */
  private readonly ownsBillboards: boolean;
  /**
   * Undefined until one of the two prewarm methods runs. They share it, and whichever is called
   * first decides which general samples it holds.
   */
  private prewarmKeeper: ShaderKeeper | undefined;
  /**
   * Ids of heroes whose samples are already in the keeper. Nothing removes an id, so returning to
   * an earlier hero does not build its samples a second time.
   */
  private readonly prewarmedSkills = new Set<string>();

  /** If a particle system is passed, its owner continues to update and dispose it. */
  constructor(
    scene: Scene,
    quality: QualityName = 'high',
    envMap: Texture | null = null,
    billboards?: BuffParticleSystem,
  ) {
    // The stage comes first because the parts take it as an argument. A passed particle system is
    // used as it is; only without one is a new system created, with the same scene and quality.
    const stage = new EffectStage(scene, quality, billboards ?? new BuffParticleSystem(scene, quality));
    this.stage = stage;
    this.ownsBillboards = !billboards;
    // Must exist before the attacks, missiles and areas, which take it as their second argument.
    this.heroes = new HeroEffects(stage);
    this.attacks = new BasicAttacks(stage, this.heroes);
    this.missiles = new LiveMissiles(stage, this.heroes);
    this.areas = new LiveAreas(stage, this.heroes);
    // The environment map goes to the debris alone, which gets null if the view has none.
    this.debris = new StructureDebris(stage, envMap);
    this.lockLines = new TurretLockLines(stage);
    this.turretRanges = new TurretRanges(stage);
    this.leashes = new CampLeashes(stage);
  }

  update(dtSec: number): void {
    const { stage } = this;
    // Missiles, areas, lock lines, ranges and leashes get no call in this method. Their input
    // comes through the functions fed every frame, further down.
    stage.update(dtSec);
    this.debris.update(dtSec);
    this.heroes.update(dtSec);
    // Comes last so that particles emitted during the calls above are still handled in this frame.
    // A borrowed system must not be advanced here: its owner does so too, and the particles would
    // age twice per frame. For that case only the new particles are flushed.
    if (this.ownsBillboards) stage.billboards.update(dtSec);
    else stage.billboards.flushNewlyEmitted();
  }

  /** Called when the time jumps; removes all effects. */
  clear(): void {
    const { heroes, missiles, areas, debris, lockLines, turretRanges, leashes, stage } = this;
    // The stage is last in the list, so the parts are cleared while the stage they were built on
    // is still intact.
    for (const part of [heroes, missiles, areas, debris, lockLines, turretRanges, leashes, stage])
      part.clear();
    // This also happens to a borrowed system, so particles that were emitted into it from outside
    // this view disappear as well.
    stage.billboards.clear();
  }

  dispose(): void {
    // There is no keeper if the view was never prewarmed.
    this.prewarmKeeper?.dispose();
    // The parts are disposed before the stage they were built on. The resources shared between
    // views follow after both.
    this.heroes.dispose();
    this.missiles.comets.dispose();
    this.debris.dispose();
    this.stage.dispose();
    // Another view that is still open uploads them again.
    for (const resource of Object.values({ ...SHAPES, ...getEffectTextures() })) resource.dispose();
    disposeBodies();
    if (this.ownsBillboards) this.stage.billboards.dispose();
  }

  // ---------------------------------------------------------------- setting up

  /** Draws the ranges of turrets in colours that colour-blind players can distinguish. */
  setColorblindMode(isOn: boolean): void {
    this.turretRanges.isColorblind = isOn;
  }

  setQuality(quality: QualityName): void {
    // The stage keeps the quality as a plain field, while the spheres and the heroes are told by a
    // call. A borrowed particle system keeps the quality that its owner chose.
    this.stage.quality = quality;
    this.stage.spheres.setQuality(quality);
    this.heroes.setQuality(quality);
    if (this.ownsBillboards) this.stage.billboards.setQuality(quality);
  }

  setViewerTeam(team: PlayTeam): void {
    this.stage.viewerTeam = team;
  }

  setMatchHeroes(heroIds: readonly string[]): void {
    this.heroes.setMatchHeroes(heroIds);
  }

  setMapGeometry(map: MapLayout): void {
    this.leashes.riftMap = map;
  }

  setLocalMinionSkinId(skinId: string): void {
    this.stage.localMinionSkinId = skinId;
  }

  setCannonShellTemplate(model: Object3D): void {
    // A cannon shell is an ordinary prop with a fixed key. Passing the same key to
    // `setMinionPropTemplates` therefore addresses the same template.
    this.setMinionPropTemplates({ [CANNON_SHELL]: model });
  }

  setMinionPropTemplates(models: Readonly<Record<string, Object3D>>): void {
    // Handles only the keys in the record, so templates can be delivered over several calls, for
    // example as their models finish loading. An empty record does nothing.
    for (const [key, model] of Object.entries(models)) this.missiles.addProp(key, model);
  }

  /**
   * Must be called after `setMatchHeroes` and before the renderer prepares its shaders, so that all of them
   * are included.
   */
  prewarmLazyMaterials(): void {
    // The samples are built only if there is no keeper yet. Calling this again after the heroes
    // have changed adds nothing for the new ones.
    this.prewarmKeeper ??= new ShaderKeeper([...createShaderSamples(), ...this.heroes.createShaderSamples()]);
    // The renderer finds materials by walking the scene, so the samples have to be part of it. In
    // three.js, adding a group that is already a child does not duplicate it.
    this.stage.scene.add(this.prewarmKeeper.group);
  }

  /** The same for views that show the skills of one hero at a time and few other effects. */
  prewarmSkills(heroId: string): void {
    if (this.prewarmedSkills.has(heroId)) return;
    this.prewarmedSkills.add(heroId);
    // Must come before `createShaderSamples` below, which takes no argument and so depends on the
    // heroes set here.
    this.setMatchHeroes([heroId]);
    // If heroes A and B are shown in turn, A creates the keeper with the general skill samples,
    // and B only adds its own samples to the same group.
    this.prewarmKeeper ??= new ShaderKeeper([], createSkillSamples());
    // Some heroes have no effects of their own, and `add` refuses an empty list.
    for (const sample of this.heroes.createShaderSamples()) this.prewarmKeeper.group.add(sample);
    this.stage.scene.add(this.prewarmKeeper.group);
  }

  // ---------------------------------------------------------------- fed every frame

  /** In scene metres. Beyond the radius no particles are emitted. */
  readonly setCameraFocus = (x: number, z: number, radiusM: number) =>
    this.stage.setCameraFocus(x, z, radiusM);
  /**
   * Like its neighbours this is an arrow property, so it can be passed on as a callback and still
   * reach this view. The body looks up the part when it is called, which is necessary because
   * properties are initialised before the constructor has assigned the parts.
   */
  readonly syncCasters = (units: readonly InterpolatedUnit[], shown: ShownUnits) =>
    this.heroes.syncCasters(units, shown);
  readonly syncProjectiles = (all: readonly ClientProjectile[]) => this.missiles.syncProjectiles(all);
  readonly syncZones = (all: readonly ZoneRecord[], dtSec: number) => this.areas.syncZones(all, dtSec);
  readonly syncWalls = (all: readonly WallRecord[]) => this.areas.syncWalls(all);
  /**
   * Stores one value for each turret, and a later call replaces it. `void` drops the map that
   * `set` returns.
   */
  readonly setTurretHeat = (turretId: number, heat: number) =>
    void this.missiles.turretHeatById.set(turretId, heat);
  /**
   * The type is taken from the part, so the parameters here follow any change of its signature.
   */
  readonly setTurretLockLine: TurretLockLines['setTurretLockLine'] = (...line) =>
    this.lockLines.setTurretLockLine(...line);
  /**
   * Lock lines are handled one turret at a time, so ending a single one takes its turret's id. The
   * indicator functions below take rows instead.
   */
  readonly clearTurretLockLine = (turretId: number) => this.lockLines.clearTurretLockLine(turretId);
  readonly syncTurretRangeIndicators = (rows: readonly TurretRangeIndicator[]) =>
    this.turretRanges.syncTurretRangeIndicators(rows);
  readonly syncCampLeashIndicators = (rows: readonly CampLeashIndicator[], dtSec: number) =>
    this.leashes.syncCampLeashIndicators(rows, dtSec);

  // ---------------------------------------------------------------- spawns

  playLibraryEffect(key: LibraryEffectKey, options: LibraryEffectOptions = {}): void {
    // Passes the view and not just the stage, so the library can reach everything public here,
    // including effects that need the heroes or missiles. Without options it receives an empty
    // object instead of undefined.
    dispatchLibraryEffect(this, key, options);
  }

  readonly spawnHeroAbilityVfx = (spec: HeroAbilityVfxSpec) => this.heroes.spawnHeroAbilityVfx(spec);
  readonly spawnHouyiAbilityVfx = this.staged(spawnHouyiAbilityVfx);
  readonly spawnHouyiFlurryTracers = this.staged(spawnHouyiFlurryTracers);
  /**
   * Attacks go through their own part and not through `staged`, because that part also holds the
   * hero effects.
   */
  readonly spawnAttackSlash = (spec: AttackSlashSpec) => this.attacks.spawnAttackSlash(spec);
  readonly spawnDryRangedShot = (spec: DryRangedShotSpec) => this.attacks.spawnDryRangedShot(spec);
  /**
   * Takes the whole projectile, whereas `spawnMissileImpact` gets only an id and a place. Whatever
   * else an impact needs to know about its missile must already be stored in the missiles part.
   */
  readonly noteMissile = (projectile: ClientProjectile) => void this.missiles.noteMissile(projectile);
  readonly spawnMissileImpact = (missileId: number, at: Vec2) =>
    this.missiles.spawnMissileImpact(missileId, at);
  readonly spawnMuzzleFlash = this.staged(spawnMuzzleFlash);
  readonly spawnHitImpact = this.staged(spawnHitImpact);
  readonly spawnProjectileImpactBurst = this.staged(spawnProjectileImpactBurst);

  /**
   * `staged` infers the parameters, so each function made with it has the signature of its
   * implementation without the leading stage. A changed implementation shows up as a type error at
   * the callers.
   */
  readonly spawnMoveOrderPing = this.staged(orders.spawnMoveOrderPing);
  readonly spawnAttackTargetPulse = this.staged(orders.spawnAttackTargetPulse);
  readonly spawnWorldPing = this.staged(signals.spawnWorldPing);
  readonly spawnWardPlaceEffect = this.staged(signals.spawnWardPlaceEffect);
  readonly spawnWardDestroyEffect = this.staged(signals.spawnWardDestroyEffect);
  readonly spawnScannerDetectPulse = this.staged(signals.spawnScannerDetectPulse);

  readonly spawnSummonerSpellVfx = this.staged(spells.spawnSummonerSpellVfx);
  readonly spawnItemActiveVfx = this.staged(spells.spawnItemActiveVfx);
  readonly spawnHealEffect = this.staged(heals.spawnHealEffect);
  readonly spawnHealRegenPulse = this.staged(heals.spawnHealRegenPulse);
  readonly spawnHealCross = this.staged(heals.spawnHealCross);
  readonly spawnKnockupVfx = this.staged(moments.spawnKnockupVfx);
  readonly spawnLevelUpPillar = this.staged(moments.spawnLevelUpPillar);
  readonly spawnDeathBurst = this.staged(moments.spawnDeathBurst);
  readonly spawnBuffAcquireBurst = this.staged(moments.spawnBuffAcquireBurst);
  readonly spawnStatusAmbientPulse = this.staged(moments.spawnStatusAmbientPulse);
  readonly spawnDashTrail = this.staged(moments.spawnDashTrail);
  readonly spawnElderExecuteVfx = this.staged(moments.spawnElderExecuteVfx);

  /**
   * These need nothing but the stage. Another effect of this sort takes a function with the stage
   * as its first parameter and one line here.
   */
  readonly spawnManaRestoreBurst = this.staged(bursts.spawnManaRestoreBurst);
  readonly spawnVampSiphonBurst = this.staged(bursts.spawnVampSiphonBurst);
  readonly spawnShieldGainBurst = this.staged(bursts.spawnShieldGainBurst);
  readonly spawnShieldHitSpark = this.staged(bursts.spawnShieldHitSpark);
  readonly spawnShieldBreakBurst = this.staged(bursts.spawnShieldBreakBurst);
  readonly spawnSpellBlockBurst = this.staged(bursts.spawnSpellBlockBurst);
  readonly spawnInvulnClang = this.staged(bursts.spawnInvulnClang);
  readonly spawnCcOnsetBurst = this.staged(bursts.spawnCcOnsetBurst);
  readonly spawnRootBurst = this.staged(bursts.spawnRootBurst);
  readonly spawnSlowBurst = this.staged(bursts.spawnSlowBurst);
  readonly spawnFreezeBurst = this.staged(bursts.spawnFreezeBurst);
  readonly spawnIceShatterBurst = this.staged(bursts.spawnIceShatterBurst);
  readonly spawnWeakenBurst = this.staged(bursts.spawnWeakenBurst);
  readonly spawnBurnTickSparks = this.staged(bursts.spawnBurnTickSparks);
  readonly spawnPoisonTickSparks = this.staged(bursts.spawnPoisonTickSparks);
  readonly spawnMinionHitImpact = this.staged(bursts.spawnMinionHitImpact);

  readonly spawnMonsterAttackVfx = this.staged(creatures.spawnMonsterAttackVfx);
  readonly spawnMinionAttackVfx = this.staged(creatures.spawnMinionAttackVfx);
  readonly spawnMinionMissileLaunch = this.staged(creatures.spawnMinionMissileLaunch);
  readonly spawnMinionMissileImpact = this.staged(creatures.spawnMinionMissileImpact);
  readonly spawnMinionHealVfx = this.staged(creatures.spawnMinionHealVfx);

  readonly spawnTurretCastBurst = this.staged(structures.spawnTurretCastBurst);
  readonly spawnTurretImpactBurst = this.staged(structures.spawnTurretImpactBurst);
  readonly spawnTurretDamageWisp = this.staged(structures.spawnTurretDamageWisp);
  readonly spawnFountainLaserVfx = this.staged(structures.spawnFountainLaserVfx);
  /** Tasks for details that are not needed in the first minute of a match. */
  get debrisSurfaceJobs() {
    // A getter, because a property initialiser would run before the constructor has created the
    // debris.
    return this.debris.surfaceJobs;
  }

  readonly spawnTurretHitDebris: StructureDebris['spawnTurretHitDebris'] = (...hit) =>
    this.debris.spawnTurretHitDebris(...hit);
  /**
   * Starts two things for one event: the effects drawn on the stage, and debris through the same
   * function as an ordinary hit, but with the kind 'collapse'. A caller that also requested the
   * debris itself would get it twice.
   */
  readonly spawnTowerCollapseVfx = (coreX: number, coreY: number, team: Team, structure: StructureKind) => {
    structures.spawnTowerCollapseVfx(this.stage, coreX, coreY, team, structure);
    this.spawnTurretHitDebris(coreX, coreY, team, 'collapse', structure);
  };

  readonly spawnGroundRipple = this.staged(waves.spawnGroundRipple);
  readonly spawnShockwaveDome = this.staged(waves.spawnShockwaveDome);
  readonly spawnSkyPillar = this.staged(waves.spawnSkyPillar);
  readonly spawnGroundDecal = this.staged(waves.spawnGroundDecal);
  readonly spawnSoftPulseRing = this.staged(waves.spawnSoftPulseRing);
  readonly spawnSoftFootGlow = this.staged(waves.spawnSoftFootGlow);
  readonly spawnVuzSpiralRibbons = this.staged(silk.spawnVuzSpiralRibbons);
  readonly spawnCurvedWaveBands = this.staged(silk.spawnCurvedWaveBands);
  readonly spawnSlashRibbon = this.staged(spawnSlashRibbon);
  readonly spawnEnergyBeam = this.staged(spawnEnergyBeam);
  readonly spawnSkyLightningStrike = this.staged(spawnSkyLightningStrike);

  /** Returns the function with this view's stage as its first argument. */
  private staged<Args extends unknown[]>(spawn: (stage: EffectStage, ...args: Args) => void) {
    // The stage is read at the time of the call, not when the function is made. This matters
    // because the properties above call `staged` before the constructor body has set `this.stage`;
    // a copy taken then would stay undefined. A call `spawnHitImpact(a)` on the view becomes
    // `spawnHitImpact(stage, a)`.
    return (...args: Args): void => spawn(this.stage, ...args);
  }
}
