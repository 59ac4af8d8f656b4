import { countWithin, findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isWithin } from '#core/kernel/geometry';
import { LAST_STAND_PHASE_INDEX, pullTowardsCentre, ringRadiusIn } from '#core/map/royale-ring';
import type { Vec2 } from '#core/model/basics';
import type { RoyaleZone } from '#core/model/map-layout';

/**
 * Where a hero of the shrinking-ring mode goes instead of the ring's centre, for which both teams fight.
 * Undefined if it goes there, and in all other modes.
 */
export function findRingGoal(context: BotActionContext): Vec2 | undefined {
  const ring = context.world.royaleZone;
  if (!ring) return undefined;
  return ring.phaseIndex < LAST_STAND_PHASE_INDEX ? findGathering(context, ring) : findPrey(context);
}

const COMPANY_RADIUS = 1800;
/** Health of the heroes together, for each living enemy, with which they go back to the centre. */
const LEAST_HEALTH = 0.5;
const GATHERING = { distance: 3200, fromEdge: 300, aheadSec: 10 };
/** In a smaller ring the enemies see and reach every place. */
const LEAST_ROOM = 1900;

/**
 * After a lost fight, heroes recover on their side of the ring until enough of them are there, because those
 * who return one by one die one by one.
 */
function findGathering({ world, hero, team, allies }: BotActionContext, ring: RoyaleZone): Vec2 | undefined {
  const room = ringRadiusIn(ring, GATHERING.aheadSec) - GATHERING.fromEdge;
  if (room < LEAST_ROOM) return undefined;
  let health = 0;
  for (const ally of allies) {
    if (ally.alive && isWithin(ally, hero, COMPANY_RADIUS)) health += healthRatio(ally);
  }
  let enemies = 0;
  for (const other of world.heroes) if (other.alive && other.team !== team) enemies++;
  if (health >= LEAST_HEALTH * enemies) return undefined;
  const place = { ...world.map.fountain[team] };
  pullTowardsCentre(ring, place, Math.min(room, GATHERING.distance));
  return place;
}

const PREY_RADIUS = 1550;
const HUNTERS_RADIUS = 1250;

/**
 * When the dead stay dead, nobody gains by waiting at the centre, so a group goes for visible enemies that
 * it outnumbers.
 */
function findPrey({ world, hero, allies, visibleEnemies }: BotActionContext): Vec2 | undefined {
  const prey = findNearest(visibleEnemies, hero);
  if (!prey || !staysInRing(world, prey.x, prey.y)) return undefined;
  const isOutnumbered =
    countWithin(allies, hero, HUNTERS_RADIUS) > countWithin(visibleEnemies, prey, PREY_RADIUS);
  return isOutnumbered ? { x: prey.x, y: prey.y } : undefined;
}
