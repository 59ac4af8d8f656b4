import type { CombatPositioningAdvice, CombatPositioningInput } from '#core/bots/fight/fight-positioning';
import { dist, distSq, normalize, pointSegmentDistSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const LEAST_SKILL = 0.5;
/** Closer than this an assassin strikes; from farther away it does not matter yet where it comes from. */
const FROM = 480;
const TO = 1300;
const GUARD_RADIUS_SQ = 230 * 230;
const ASIDE = 520;

/** An assassin goes round the enemies who stand between it and its target. */
export function planFlank(
  { world, hero, tier, heroProfile }: CombatPositioningInput,
  target: Unit,
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (heroProfile.archetype !== 'assassin' || tier.teamfightSkill < LEAST_SKILL) return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (distance < FROM || distance > TO) return undefined;
  const guard = visibleEnemies.find(
    (enemy) => enemy !== target && enemy.alive && isInTheWay(hero, target, enemy),
  );
  if (!guard) return undefined;
  const way = normalize(target.x - hero.x, target.y - hero.y);
  // Past the guard on the side that is open.
  const guardSide = (guard.y - hero.y) * way.x - (guard.x - hero.x) * way.y;
  const side = guardSide > 0 ? -1 : 1;
  const x = guard.x - way.y * side * ASIDE;
  const y = guard.y + way.x * side * ASIDE;
  return world.navGrid.isWalkable(x, y, hero.team) ? { action: 'flank', x, y } : undefined;
}

function isInTheWay(hero: Unit, target: Unit, { x, y }: Unit): boolean {
  if (distSq(hero.x, hero.y, x, y) >= distSq(hero.x, hero.y, target.x, target.y)) return false;
  return pointSegmentDistSq(x, y, hero.x, hero.y, target.x, target.y) <= GUARD_RADIUS_SQ;
}
