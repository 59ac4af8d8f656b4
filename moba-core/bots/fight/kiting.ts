import { findNearest } from '#core/bots/awareness/heroes-around';
import type { CombatPositioningAdvice, CombatPositioningInput } from '#core/bots/fight/fight-positioning';
import { dist, normalize, rotated } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Weaker bots stand and shoot. */
const LEAST_SKILL = 0.25;
/** An attack that is due sooner is worth waiting for. */
const SHORT_WAIT_SEC = 0.2;
/** A step must be worth the order. */
const LEAST_STEP = 45;
const STEP = 260;
/** Turns off the straight way back, where a wall or the edge of the map is in it. */
const TURNS = [0, 0.7, -0.7, 1.3, -1.3];

/** A ranged hero steps back from whoever presses it while its next attack is not ready, without losing its target. */
export function planKiteStep(
  { world, hero, tier }: CombatPositioningInput,
  target: Unit,
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  const { kitingSkill } = tier;
  if (kitingSkill < LEAST_SKILL || hero.autoAttack.cooldownRemaining < SHORT_WAIT_SEC) return undefined;
  const presser = findNearest(visibleEnemies, hero) ?? target;
  const reach = hero.stats.range + hero.radius + target.radius;
  // Good players use nearly all of their range, others let the enemy come closer.
  const distance = reach * (0.55 + 0.35 * kitingSkill);
  const gap = distance - dist(hero.x, hero.y, presser.x, presser.y);
  if (gap < LEAST_STEP) return undefined;
  const point = findStepBack(world, hero, presser, Math.min(gap, STEP));
  if (!point || dist(point.x, point.y, target.x, target.y) > reach) return undefined;
  return { action: 'kite', x: point.x, y: point.y };
}

/** Rather homewards, where friends and turrets are, than into a corner. */
const HOMEWARD = 0.4;

function findStepBack(world: World, hero: Unit, from: Unit, length: number): Vec2 | undefined {
  const { map, navGrid } = world;
  const home = map.fountain[hero.team as PlayTeam];
  const straight = normalize(hero.x - from.x, hero.y - from.y);
  const homeward = normalize(home.x - hero.x, home.y - hero.y);
  const away = normalize(straight.x + HOMEWARD * homeward.x, straight.y + HOMEWARD * homeward.y);
  for (const turn of TURNS) {
    const way = rotated(away, turn);
    const x = hero.x + length * way.x;
    const y = hero.y + length * way.y;
    if (navGrid.isWalkable(x, y, hero.team)) return { x, y };
  }
  return undefined;
}
