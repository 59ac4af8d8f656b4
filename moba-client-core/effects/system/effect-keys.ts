import type { Object3D, Vector3 } from 'three';
import type { ShieldType } from '#core/model/damage';

/** A place of the map, or of the scene, or both; the rest matters to some keys only. */
export interface LibraryEffectOptions {
  coreX?: number;
  coreY?: number;
  x?: number;
  y?: number;
  z?: number;
  /** In the scene. */
  yaw?: number;
  radiusScale?: number;
  anchorUnitId?: number;
  subtle?: boolean;
  wide?: boolean;
  shieldType?: ShieldType;
  colorHex?: number;
  secondaryColorHex?: number;
  isTrueDamage?: boolean;
  isMagic?: boolean;
  sourceCoreX?: number;
  sourceCoreY?: number;
  heroId?: string;
  /** The hero's model. */
  heroAnchor?: Object3D;
  skinId?: string;
  /** Picks among a key's variants: teams, structures, monsters, pings, wards. */
  cycleIndex?: number;
}

/** The options with their place and facing calculated. */
export interface LibraryCue extends LibraryEffectOptions {
  coreX: number;
  coreY: number;
  point: Vector3;
  yaw: number;
  /** The same facing in the map's plane. */
  angle: number;
  shieldType: ShieldType;
  heroId: string;
  cycleIndex: number;
}

/** The place of the map so far ahead of the cue; behind it, when negative. */
export function aheadOf({ coreX, coreY, angle }: LibraryCue, distance: number): [x: number, y: number] {
  return [coreX + distance * Math.cos(angle), coreY + distance * Math.sin(angle)];
}
