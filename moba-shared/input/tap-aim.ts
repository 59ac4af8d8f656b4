import { distanceBetween, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The hero and the direction of a joystick that is pushed. */
export interface Steered<Hero extends Vec2 = InterpolatedUnit> {
  hero: Hero;
  stick: Vec2 | undefined;
}

/** The direction of the joystick or, while that is at rest, of the hero's view. */
export function directionAhead({ hero, stick }: Steered): number {
  return stick ? Math.atan2(stick.y, stick.x) : hero.facing;
}

/** Whoever steers away from an enemy doesn't mean to dash at him. Whoever steers past him may. */
export function fleesFrom({ hero, stick }: Steered<Vec2>, enemy: Vec2): boolean {
  const bearing = Math.atan2(enemy.y - hero.y, enemy.x - hero.x);
  return !!stick && Math.cos(Math.atan2(stick.y, stick.x) - bearing) < -Math.SQRT1_2;
}

export interface TappedSkill {
  castRange: number;
  isMobility?: boolean;
  isEscapeMobility?: boolean;
}

const LEAST_SEARCH = 350;

/**
 * The enemy whom a tapped skill means that needs no unit. Escape skills mean none, and dashes none from whom the player
 * steers away.
 */
export function findTapTarget<Enemy extends Vec2>(
  steered: Steered<Vec2>,
  { castRange, isMobility, isEscapeMobility }: TappedSkill,
  findEnemy: (range: number) => Enemy | null,
): Enemy | null {
  const enemy = isEscapeMobility ? null : findEnemy(Math.max(castRange, LEAST_SEARCH));
  return enemy && isMobility && fleesFrom(steered, enemy) ? null : enemy;
}

const DASH_SEARCH = 720;
const DASH_AHEAD = 300;

/** Where a tapped item takes the hero. The enemy may stand beyond its range, where the match would refuse the order. */
export function endOfDash(
  steered: Steered,
  range: number,
  findEnemy: (range: number) => InterpolatedUnit | null,
): Vec2 {
  const { hero } = steered;
  const enemy = findEnemy(Math.max(range, DASH_SEARCH));
  return enemy && !fleesFrom(steered, enemy)
    ? pointTowards(hero, enemy, Math.min(range, distanceBetween(hero, enemy)))
    : pointAhead(hero, directionAhead(steered), Math.min(DASH_AHEAD, range));
}

const LIGHT_LEAD_SEC = 1.25;

/**
 * Where light is called for an ally. It comes 2.5 s later, so it falls halfway to where one who runs will be then: he is
 * in it whether he runs on or stops.
 */
export function lightFor({ x, y, vx, vy }: InterpolatedUnit): Vec2 {
  return pointAhead({ x, y }, Math.atan2(vy, vx), Math.hypot(vx, vy) * LIGHT_LEAD_SEC);
}

/** The point at this distance from the hero, which may lie outside the map. */
export function pointAhead({ x, y }: Vec2, angle: number, distance: number): Vec2 {
  return { x: x + Math.cos(angle) * distance, y: y + Math.sin(angle) * distance };
}
