import type { Object3D, Vector3 } from 'three';
import type { AttackSlashSpec, DryRangedShotSpec, MuzzleFinder } from '#client/effects/system/basic-attacks';
import type { LibraryCue } from '#client/effects/system/effect-keys';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { spawnProjectileImpactBurst } from '#client/effects/system/impact-burst';
import type { QualityName } from '#client/render/quality-presets';
import type { Team, Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** One cast of a skill. Map units, and angles in the map's plane. */
export interface HeroAbilityVfxSpec {
  heroId: string;
  skinId?: string;
  /** Given in a running match, whose missiles and areas are drawn as they come. */
  casterEntityId?: number;
  team: Team;
  /** Where it was aimed. */
  coreX: number;
  coreY: number;
  casterCoreX?: number;
  casterCoreY?: number;
  angle?: number;
  slot: number;
  isUltimate?: boolean;
  radiusCore?: number;
  muzzlePos?: Vector3;
  getMuzzlePos?: MuzzleFinder;
  /** A missile leaves the caster; the skill has not arrived yet. */
  isProjectileLaunch?: boolean;
}

/** The units as they are drawn. */
export interface ShownUnits {
  getUnitMuzzleWorldPosition(unitId: number): Vector3 | null;
}

/**
 * All that the effect system asks of the heroes' own controllers. Where it answers true, a controller has drawn the
 * thing, and the system's plain look for it is left out.
 */
export class HeroEffects {
  constructor(private readonly stage: EffectStage) {}

  spawnHeroAbilityVfx({
    coreX,
    coreY,
    heroId,
    team,
    radiusCore,
    slot,
    isProjectileLaunch,
  }: HeroAbilityVfxSpec): void {
    if (!isProjectileLaunch)
      spawnProjectileImpactBurst(this.stage, coreX, coreY, heroId, team, radiusCore, slot === 3);
  }

  spawnAttackSlash(_spec: AttackSlashSpec): boolean {
    return false;
  }

  spawnDryRangedShot(_spec: DryRangedShotSpec, _flightM: number): boolean {
    return false;
  }

  /** The library's "hero_aa" and "hero_crit". */
  playLibraryAttack(_cue: LibraryCue, _isCrit: boolean): boolean {
    return false;
  }

  /** The library's "hero_q" to "hero_r". */
  playLibrarySkill(_cue: LibraryCue, _slot: number): boolean {
    return false;
  }

  /** Every frame, before the missiles and areas, with all units of the frame. */
  syncCasters(_units: readonly InterpolatedUnit[], _shown: ShownUnits): void {}

  /** Every frame for each missile in flight. */
  syncProjectile(_projectile: ClientProjectile): boolean {
    return false;
  }

  /** A missile has struck, pierced or been blocked there; one that only ran out is not told. */
  spawnMissileImpact(_projectile: ClientProjectile, _at: Vec2): boolean {
    return false;
  }

  /** Every frame for each area. `remainSec` runs evenly, where the record's own comes in tenths. */
  syncZone(_zone: ZoneRecord, _remainSec: number): boolean {
    return false;
  }

  setMatchHeroes(_heroIds: readonly string[]): void {}

  /** A mesh for each shader that the match's heroes may need; the shader keeper holds and frees them. */
  createShaderSamples(): Object3D[] {
    return [];
  }

  setQuality(_quality: QualityName): void {}

  update(_dtSec: number): void {}

  /** The next frame does not follow from the last. */
  clear(): void {}

  dispose(): void {}
}
