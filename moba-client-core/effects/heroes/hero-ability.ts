import type { Vector3 } from 'three';
import type { MuzzleFinder } from '#client/effects/system/basic-attacks';
import type { Team, Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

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
