import type { Object3D, Vector3 } from 'three';
import type { ShieldType } from '#core/model/damage';

/** The position on the map, in the scene, or both. The other options only matter for some effects. */
export interface LibraryEffectOptions {
  coreX?: number;
  coreY?: number;
  x?: number;
  y?: number;
  z?: number;
  /** The rotation in the scene. */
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
  /** Selects a variant of the effect: a team, a structure, a monster, or a kind of ping or ward. */
  cycleIndex?: number;
}

/** The options, completed with their position and direction. */
export interface LibraryCue extends LibraryEffectOptions {
  coreX: number;
  coreY: number;
  point: Vector3;
  yaw: number;
  /** The same direction as an angle in the plane of the map. */
  angle: number;
  shieldType: ShieldType;
  heroId: string;
  cycleIndex: number;
}

/** The map position at this distance in front of the cue, or behind it if negative. */
export function aheadOf({ coreX, coreY, angle }: LibraryCue, distance: number): [x: number, y: number] {
  return [coreX + distance * Math.cos(angle), coreY + distance * Math.sin(angle)];
}
