import { type Object3D, Vector3 } from 'three';
import { CAST_FLOURISHES } from '#client/effects/heroes/guest-heroes/guest-casts';
import { guestLookMakerOf } from '#client/effects/heroes/guest-heroes/palette-look';
import { casterOf, type HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import type { HeroAction, HeroLook, HeroLookMaker } from '#client/effects/heroes/hero-look';
import { createJianxianLook } from '#client/effects/heroes/jianxian/jianxian-look';
import { createLyraLook } from '#client/effects/heroes/lyra/lyra-look';
import { LYRA_ZONES } from '#client/effects/heroes/lyra/lyra-vfx';
import { spawnProfileCast } from '#client/effects/heroes/profile-casts';
import { rehearse } from '#client/effects/heroes/rehearsal';
import { ShownMatch } from '#client/effects/heroes/shown-match';
import type { Bearer } from '#client/effects/heroes/style/hero-effect-style';
import { LiveCasts } from '#client/effects/heroes/style/live-casts';
import { ahead } from '#client/effects/heroes/timed-effects';
import type { ShownUnits } from '#client/effects/heroes/tracked-casts';
import { createVagnerLook } from '#client/effects/heroes/vagner/vagner-look';
import { VAGNER_ZONES } from '#client/effects/heroes/vagner/vagner-vfx';
import type { AttackSlashSpec, DryRangedShotSpec } from '#client/effects/system/basic-attacks';
import type { LibraryCue } from '#client/effects/system/effect-keys';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import type { VfxSystem } from '#client/effects/system/vfx-system';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import type { QualityName } from '#client/render/quality-presets';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CAST_ZONE_SUBTYPE } from '#shared/wire/template-ids';

const OWN_LOOKS: ReadonlyMap<string, HeroLookMaker> = new Map([
  ['lyra', createLyraLook],
  ['vagner', createVagnerLook],
  ['pk_jianxian', createJianxianLook],
]);

/** How far a shot without a target flies, in map units. */
const BLIND_SHOT = 525;

/**
 * Connects the effect system with the heroes' own effect controllers, each created on first use. If a
 * function returns true, the controller has drawn the effect and the default one is omitted.
 */
export class HeroEffects {
  private readonly looks = new Map<HeroLookMaker, HeroLook>();
  private readonly match: ShownMatch;
  private readonly casts: LiveCasts;
  /** By default a view may show any hero. */
  private matchHeroIds: readonly string[] = [...OWN_LOOKS.keys()];

  constructor(private readonly stage: EffectStage) {
    this.match = new ShownMatch(stage);
    this.casts = new LiveCasts(stage, this.match);
  }

  /** In a running match, the effects follow the caster; outside one, they follow `body`. */
  spawnHeroAbilityVfx(spec: HeroAbilityVfxSpec, body?: Object3D): void {
    const { heroId, casterEntityId, radiusCore, angle = 0 } = spec;
    const look = this.lookOf(heroId);
    const caster = this.match.find(casterEntityId);
    if (look) {
      const { x, y } = casterOf(spec);
      look.cast(spec, {
        heroId,
        from: groundPoint(x, y),
        to: groundPoint(spec.coreX, spec.coreY),
        yaw: coreFacingToSceneYaw(angle),
        muzzle: spec.muzzlePos,
        hero: caster ? this.match.bodyOf(caster.id) : body,
        radiusM: radiusCore ? radiusCore / 100 : undefined,
      });
    }
    const isOfRoster = HERO_DATA_TABLE.has(heroId);
    if (caster && isOfRoster && !look?.marksGround) this.casts.release(spec, !!look);
    else if (!look) {
      spawnProfileCast(this.stage, spec);
      CAST_FLOURISHES.get(heroId)?.(this.stage, spec);
    }
  }

  /**
   * The effect of a skill outside a running match. The caller draws missiles, and also the area on the ground
   * unless this returns true. Shields follow `bearer`.
   */
  showHit(spec: HeroAbilityVfxSpec, radiusM: number, bearer?: Bearer): boolean {
    const look = this.lookOf(spec.heroId);
    if (look) this.spawnHeroAbilityVfx({ ...spec, radiusCore: 100 * radiusM }, bearer?.body);
    return !look?.marksGround && this.casts.showHit(spec, radiusM, bearer, !!look);
  }

  /** Called every frame outside a running match, with the player's hero. */
  showBuffs(heroId: string, body: Object3D, buffs: readonly { key: string }[]): void {
    this.lookOf(heroId)?.wearBuffs?.(undefined, 'blue', body, buffs);
  }

  spawnAttackSlash(spec: AttackSlashSpec): boolean {
    const { heroId, coreX, coreY, angle, isCrit } = spec;
    const {
      targetCoreX = coreX + BLIND_SHOT * Math.cos(angle),
      targetCoreY = coreY + BLIND_SHOT * Math.sin(angle),
    } = spec;
    const look = this.lookOf(heroId);
    look?.attack({
      heroId,
      from: groundPoint(coreX, coreY),
      to: groundPoint(targetCoreX, targetCoreY),
      yaw: coreFacingToSceneYaw(angle),
      muzzle: spec.getMuzzlePos?.() ?? spec.muzzlePos,
      isCrit,
    });
    return !!look;
  }

  spawnDryRangedShot(
    { heroId, coreX, coreY, angle, getMuzzlePos, releaseDelay = 0 }: DryRangedShotSpec,
    flightM: number,
  ): boolean {
    const look = this.lookOf(heroId);
    const from = groundPoint(coreX, coreY);
    const yaw = coreFacingToSceneYaw(angle);
    look?.queueLaunch?.(releaseDelay, () => {
      const muzzle = getMuzzlePos?.();
      // If the hero has no muzzle position any more, the hero has died or is out of sight.
      if (muzzle || !getMuzzlePos) look.attack({ heroId, from, to: ahead(from, yaw, flightM), yaw, muzzle });
    });
    return !!look?.queueLaunch;
  }

  /** For the library's keys "hero_aa" and "hero_crit". */
  playLibraryAttack(cue: LibraryCue, isCrit: boolean): boolean {
    const look = this.lookOf(cue.heroId);
    look?.attack({ ...heroActionOf(cue, 3), isCrit });
    return !!look;
  }

  /** For the library's keys "hero_q" to "hero_r". */
  playLibrarySkill(vfx: VfxSystem, cue: LibraryCue, slot: number): boolean {
    const look = this.lookOf(cue.heroId);
    look?.showSkill(slot, heroActionOf(cue, 3.2), { vfx, cue });
    return !!look;
  }

  /** Called every frame with all units, before missiles and areas are updated. */
  syncCasters(units: readonly InterpolatedUnit[], shown: ShownUnits): void {
    this.match.follow(units, shown);
    for (const unit of units) {
      if (unit.kind !== 'hero') continue;
      const look = this.lookOf(unit.heroId);
      look?.syncCaster?.(unit, this.casts.windups.aimOf(unit.id));
      if (!look?.marksGround) this.casts.windups.follow(unit);
    }
    this.casts.windups.dropUnknown();
  }

  /** Called every frame for each missile in flight. `heroId` is the hero who shot it. */
  syncProjectile(heroId: string | undefined, projectile: ClientProjectile): boolean {
    return !!this.lookOf(heroId)?.syncProjectile?.(projectile);
  }

  /** Called when a missile has hit, pierced or been blocked, but not when it reached its maximum range. */
  spawnMissileImpact(heroId: string | undefined, projectile: ClientProjectile, at: Vec2): boolean {
    const look = this.lookOf(heroId);
    if (look) return !!look.spawnMissileImpact?.(projectile, at);
    return heroId !== undefined && this.casts.hit(heroId, projectile, at);
  }

  /**
   * Called every frame for each area. `remainSec` changes smoothly, while the record's own time is rounded to
   * tenths.
   */
  syncZone(zone: ZoneRecord, remainSec: number): boolean {
    if (zone.subType === CAST_ZONE_SUBTYPE) return this.casts.windups.aim(zone);
    if (this.casts.covers(zone)) return true;
    const heroId = LYRA_ZONES.has(zone.subType)
      ? 'lyra'
      : VAGNER_ZONES.includes(zone.subType)
        ? 'vagner'
        : undefined;
    this.lookOf(heroId)?.syncZone?.(zone, remainSec);
    return !!heroId;
  }

  setMatchHeroes(heroIds: readonly string[]): void {
    this.matchHeroIds = heroIds;
  }

  /** One mesh for each shader that the match's heroes may need, so that all are compiled in advance. */
  createShaderSamples(): Object3D[] {
    const makers = new Set(this.matchHeroIds.flatMap((heroId) => makerOf(heroId) ?? []));
    return rehearse([...makers], this.match);
  }

  getActiveParticleCount(): number {
    let count = 0;
    for (const { controller } of this.looks.values()) count += controller.getActiveParticleCount();
    return count;
  }

  setQuality(quality: QualityName): void {
    for (const { controller } of this.looks.values()) controller.setQuality(quality);
  }

  update(dtSec: number): void {
    this.match.dtSec = dtSec;
    for (const { controller } of this.looks.values()) controller.update(dtSec);
  }

  /** Called when the time jumps, so that effects do not continue. */
  clear(): void {
    this.casts.clear();
    for (const { controller } of this.looks.values()) controller.clear();
  }

  dispose(): void {
    for (const { controller } of this.looks.values()) controller.dispose();
    this.looks.clear();
  }

  private lookOf(heroId: string | undefined): HeroLook | undefined {
    const make = heroId === undefined ? undefined : makerOf(heroId);
    if (make && !this.looks.has(make))
      this.looks.set(make, make(this.stage.root, this.stage.quality, this.match));
    return make && this.looks.get(make);
  }
}

function makerOf(heroId: string): HeroLookMaker | undefined {
  return OWN_LOOKS.get(heroId) ?? guestLookMakerOf(heroId);
}

function heroActionOf({ heroId, point, yaw, heroAnchor }: LibraryCue, reachM: number): HeroAction {
  const muzzle = heroAnchor?.getObjectByName('socket_weapon_r')?.getWorldPosition(new Vector3());
  return { heroId, from: point, to: ahead(point, yaw, reachM), yaw, muzzle, hero: heroAnchor };
}
