import type { Object3D, Vector3 } from 'three';
import type { HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import type { HeroEffectQuality } from '#client/effects/heroes/timed-effects';
import type { CastOptions, ShownUnits } from '#client/effects/heroes/tracked-casts';
import type { LibraryCue } from '#client/effects/system/effect-keys';
import type { VfxSystem } from '#client/effects/system/vfx-system';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** From and to are on the ground, in the scene. */
export interface HeroAction extends CastOptions {
  heroId: string;
  from: Vector3;
  to: Vector3;
  yaw: number;
}

/** The match as this frame shows it. */
export interface MatchView extends ShownUnits {
  units: readonly InterpolatedUnit[];
  dtSec: number;
  find(unitId: number | undefined): InterpolatedUnit | undefined;
  /** Stands where the hero does and turns with it, for as long as it is in sight. */
  bodyOf(unitId: number): Object3D;
  isHostile(team: InterpolatedUnit['team']): boolean;
}

export interface HeroController {
  setQuality(quality: HeroEffectQuality): void;
  getActiveParticleCount(): number;
  update(dtSec: number): void;
  clear(): void;
  dispose(): void;
}

/** Which of a controller's effects answers what happens. Those that answer false leave it to the plain look. */
export interface HeroLook {
  controller: HeroController;
  /** It shows the ground that its skills endanger by itself. */
  marksGround?: true;
  attack(action: HeroAction): void;
  cast(spec: HeroAbilityVfxSpec, action: HeroAction): void;
  /** Outside a match nothing tells of shields and slows, so they are shown along with the skill. */
  showSkill(slot: number, action: HeroAction, library: { vfx: VfxSystem; cue: LibraryCue }): void;
  /** Of those who shoot. */
  queueLaunch?(delaySec: number, release: () => void): void;
  /** Shows what only a match would, for its shader's sake. */
  rehearseWarning?(at: Vector3): void;
  syncCaster?(unit: InterpolatedUnit): void;
  syncProjectile?(projectile: ClientProjectile): boolean;
  spawnMissileImpact?(projectile: ClientProjectile, at: Vec2): boolean;
  syncZone?(zone: ZoneRecord, remainSec: number): void;
}

export type HeroLookMaker = (parent: Object3D, quality: HeroEffectQuality, match: MatchView) => HeroLook;

/** How far ahead of its caster a skill of the library strikes, in map units. */
export const LIBRARY_REACH = 260;
