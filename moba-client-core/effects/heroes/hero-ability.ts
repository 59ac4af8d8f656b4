import type { Vector3 } from 'three';
import type { MuzzleFinder } from '#client/effects/system/basic-attacks';
import type { Team, Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

/** One cast of a skill. Positions are in map units, angles in the plane of the map. */
export interface HeroAbilityVfxSpec {
  heroId: string;
  skinId?: string;
  /** Set in a running match, where missiles and areas are drawn as the match reports them. */
  casterEntityId?: number;
  team: Team;
  /** The point at which the skill was aimed. */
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
  /** Only the missile has been released; the skill has not hit yet. */
  isProjectileLaunch?: boolean;
}

export function isUltimateCast({ isUltimate, slot }: HeroAbilityVfxSpec): boolean {
  return !!isUltimate || slot === ULTIMATE_SLOT;
}

export function casterOf({
  coreX,
  coreY,
  casterCoreX = coreX,
  casterCoreY = coreY,
}: HeroAbilityVfxSpec): Vec2 {
  return { x: casterCoreX, y: casterCoreY };
}
