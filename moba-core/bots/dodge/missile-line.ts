import type { Vec2 } from '#core/model/basics';
import type { Missile } from '#core/model/skills';

/** Where a point lies as a flying missile sees it. */

/** How far ahead; negative once the missile has passed. */
export function aheadOfMissile({ x, y, dirX, dirY }: Missile, point: Vec2): number {
  return (point.x - x) * dirX + (point.y - y) * dirY;
}

/** How far to the left of its line; negative to the right. */
export function leftOfMissile({ x, y, dirX, dirY }: Missile, point: Vec2): number {
  return (point.y - y) * dirX - (point.x - x) * dirY;
}

/** Whether the missile ends before it gets there. A boomerang on its way back flies until it is home. */
export function isBeyondRange({ returning, maxDist, traveled }: Missile, ahead: number): boolean {
  return !returning && ahead > maxDist - traveled;
}
