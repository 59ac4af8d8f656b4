import type { Object3D, Vector3 } from 'three';
import type { HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import type { HeroEffectQuality } from '#client/effects/heroes/timed-effects';
import type { CastOptions, ShownUnits } from '#client/effects/heroes/tracked-casts';
import type { LibraryCue } from '#client/effects/system/effect-keys';
import type { VfxSystem } from '#client/effects/system/vfx-system';
import type { Team, Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Positions are on the ground, in scene coordinates. */
export interface HeroAction extends CastOptions {
  heroId: string;
  from: Vector3;
  to: Vector3;
  yaw: number;
}

/** The match as the current frame shows it. */
export interface MatchView extends ShownUnits {
  units: readonly InterpolatedUnit[];
  dtSec: number;
  find(unitId: number | undefined): InterpolatedUnit | undefined;
  /** An object that follows the hero's position and rotation while it is visible. */
  bodyOf(unitId: number): Object3D;
  isHostile(team: InterpolatedUnit['team']): boolean;
  /** Whether the team's skills reach farther, as those of the red side do in the doom mode. */
  isDoomRedSide(team: InterpolatedUnit['team']): boolean;
}

export interface HeroController {
  setQuality(quality: HeroEffectQuality): void;
  getActiveParticleCount(): number;
  update(dtSec: number): void;
  clear(): void;
  dispose(): void;
}

/** The effects of one hero's controller. If a function returns false, the default effect is shown. */
export interface HeroLook {
  controller: HeroController;
  /** Set if the controller marks the areas of its skills itself. */
  marksGround?: true;
  attack(action: HeroAction): void;
  cast(spec: HeroAbilityVfxSpec, action: HeroAction): void;
  /**
   * Outside a match there is no data about shields and slows, so they are shown together with the skill.
   */
  showSkill(slot: number, action: HeroAction, library: { vfx: VfxSystem; cue: LibraryCue }): void;
  /** Only for heroes with ranged attacks. */
  queueLaunch?(delaySec: number, release: () => void): void;
  /** Shows an effect that normally only appears in a match, so that its shader is compiled in advance. */
  rehearseWarning?(at: Vector3): void;
  /** `aim` is the point of a ground skill in its windup, once the frames have reported it. */
  syncCaster?(unit: InterpolatedUnit, aim?: Vec2): void;
  syncProjectile?(projectile: ClientProjectile): boolean;
  /**
   * Shows the hero's own buffs for as long as they last. Called every frame, in a match by `syncCaster`.
   * Outside a match the hero has no `unitId`.
   */
  wearBuffs?(
    unitId: number | undefined,
    team: Team,
    body: Object3D,
    buffs: readonly { key?: string }[] | undefined,
  ): void;
  spawnMissileImpact?(projectile: ClientProjectile, at: Vec2): boolean;
  syncZone?(zone: ZoneRecord, remainSec: number): void;
}

export type HeroLookMaker = (parent: Object3D, quality: HeroEffectQuality, match: MatchView) => HeroLook;

/** Distance in map units between the caster and the place where a skill from the library hits. */
export const LIBRARY_REACH = 260;
