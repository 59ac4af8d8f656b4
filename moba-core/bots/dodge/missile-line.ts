import type { Vec2 } from '#core/model/basics';
import type { Missile } from '#core/model/skills';

/** Positions relative to a missile's path. */

/** Distance ahead of the missile; negative once it has passed. */
export function aheadOfMissile({ x, y, dirX, dirY }: Missile, point: Vec2): number {
  return (point.x - x) * dirX + (point.y - y) * dirY;
}

/** Distance to the left of its path; negative to the right. */
export function leftOfMissile({ x, y, dirX, dirY }: Missile, point: Vec2): number {
  return (point.y - y) * dirX - (point.x - x) * dirY;
}

/**
 * Whether the missile ends before it reaches this distance. A returning boomerang flies all the way back to
 * its owner.
 */
export function isBeyondRange({ returning, maxDist, traveled }: Missile, ahead: number): boolean {
  return !returning && ahead > maxDist - traveled;
}
