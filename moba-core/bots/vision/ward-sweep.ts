/*
 * Decides when a bot spends its red trinket, and then leads it through the swept area. A
 * successful sweep stores up to two waypoints, an index and an end time in the hero's bot memory,
 * and later rounds read the next waypoint from there until the time runs out. That memory is the
 * only link between the two halves, and a new sweep cannot start before the stored time has
 * passed.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { getObjectivePitCenter, isInRiverBand, isNearMapEdge } from '#core/bots/awareness/places/map-queries';
import { hasReadyTrinket, sweep } from '#core/bots/vision/ward-items';
import type { WardRound } from '#core/bots/vision/ward-round';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const SURE_AWARENESS = 0.5;
const PATROL_SEC = 3.6;

/**
 * Uses the sweeping trinket where enemy wards matter most, and plans a short route through the revealed
 * area.
 */
export function startSweep(round: WardRound): void {
  const { world, hero, profile, isForObjective } = round;
  const { sweepWardAwareness } = profile;
  const memory = botMemory(hero);
  if (sweepWardAwareness <= 0 || !hasReadyTrinket(world, hero, 't_red')) return;
  if (world.timeSec < memory._sweepPatrolUntil) return;
  const pits = findPitsNear(round);
  if (pits.length === 0 && !isAtRiverBush(round)) return;
  const isSure = isForObjective || sweepWardAwareness >= SURE_AWARENESS;
  // The random number is drawn only for a bot that is not sure: an awareness of 0.3 passes when
  // the draw is below 0.3, while 0.5 or more passes without a draw.
  if (!isSure && world.rng.ai.next() >= sweepWardAwareness) return;
  if (!sweep(world, hero)) return;
  // Written only once the trinket has really been used, so a failed sweep leaves the former patrol
  // as it was.
  memory._sweepPatrolWaypoints = planPatrol(round, pits);
  memory._sweepPatrolIdx = 0;
  memory._sweepPatrolUntil = world.timeSec + PATROL_SEC;
}

const PIT_RADIUS = 850;
const RIVER_BUSH_RADIUS = 520;

function findPitsNear({ world, hero }: WardRound): Vec2[] {
  const pits: Vec2[] = [];
  for (const pit of ['dragon', 'baron'] as const) {
    const center = getObjectivePitCenter(world, pit);
    if (center && dist(hero.x, hero.y, center.x, center.y) <= PIT_RADIUS) pits.push(center);
  }
  return pits;
}

function isAtRiverBush({ world, hero }: WardRound): boolean {
  return world.map.bushes.some(
    ({ center: { x, y } }) => dist(hero.x, hero.y, x, y) <= RIVER_BUSH_RADIUS && isInRiverBand(world, x, y),
  );
}

const PATROL = { from: 160, to: 1050, danger: 1.8, points: 2 };

/** The nearest pits and bushes. */
function planPatrol({ world, hero, tactical }: WardRound, pits: readonly Vec2[]): Vec2[] {
  // Pits skip the distance, edge and danger tests that bushes must pass, but share the sorting: a
  // bush at 300 comes before a pit at 700.
  const places = [...pits];
  for (const { center } of world.map.bushes) {
    const { x, y } = center;
    const distance = dist(hero.x, hero.y, x, y);
    if (distance < PATROL.from || distance > PATROL.to || isNearMapEdge(world, x, y)) continue;
    if (tactical.sampleDanger(x, y) < PATROL.danger) places.push(center);
  }
  return places
    .sort((a, b) => dist(hero.x, hero.y, a.x, a.y) - dist(hero.x, hero.y, b.x, b.y))
    .slice(0, PATROL.points);
}

const AT_WAYPOINT = 210;

/** The next point of the route. */
export function followSweepPatrol({ world, hero }: WardRound): Vec2 | undefined {
  const memory = botMemory(hero);
  const waypoints = memory._sweepPatrolWaypoints;
  if (!waypoints || world.timeSec >= memory._sweepPatrolUntil) return undefined;
  // The index lives in memory and only moves forward, so a point once reached stays done even if
  // the hero drifts away from it.
  for (; memory._sweepPatrolIdx < waypoints.length; memory._sweepPatrolIdx++) {
    const { x, y } = waypoints[memory._sweepPatrolIdx]!;
    if (dist(hero.x, hero.y, x, y) > AT_WAYPOINT) return { x, y };
  }
  return undefined;
}
