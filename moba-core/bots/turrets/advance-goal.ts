/*
 * Turns a structure to attack into a point to walk to. The target is looked up first, then tested
 * for a direct approach, and only then is a wave searched for. Whenever a step finds nothing
 * usable, the caller's `fallback` is returned unchanged.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { laneOfStructure } from '#core/bots/command/lane-anchors';
import { isStructureSafeToHit } from '#core/bots/turrets/turret-cover';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Measured from the structure, not from the hero.
 */
const WAVE_RADIUS = 2600;
const LEAST_LEAD = 180;
const BEHIND_WAVE = 160;

/**
 * Where to go in order to attack a structure: directly to it if safe, otherwise behind the wave that pushes
 * towards it.
 */
export function computeAdvanceGoal(
  world: BotWorld,
  { team }: BotSeat,
  hero: Unit,
  fallback: Vec2,
  targetStructureId?: number,
): Vec2 {
  const target = targetStructureId === undefined ? undefined : world.getUnit(targetStructureId);
  if (!target?.alive) return fallback;
  if (isStructureSafeToHit(world, hero, target)) return { x: target.x, y: target.y };
  const leader = findLeadingMinion(world, team, target);
  if (!leader) return fallback;
  // The minion must be clearly closer to the structure than the hero. With the minion at 500, a
  // hero at 600 gets the fallback, one at 700 follows the wave.
  const isAhead =
    dist(leader.x, leader.y, target.x, target.y) + LEAST_LEAD < dist(hero.x, hero.y, target.x, target.y);
  if (!isAhead) return fallback;
  const home = world.map.fountain[team];
  // Points from the structure to the own fountain, so the goal lies on the home side of the minion
  // wherever the hero stands.
  const back = normalize(home.x - target.x, home.y - target.y);
  return { x: leader.x + BEHIND_WAVE * back.x, y: leader.y + BEHIND_WAVE * back.y };
}

/** The allied minion nearest to the structure, limited to its lane if it has one. */
function findLeadingMinion({ units }: World, team: PlayTeam, target: Unit): Unit | undefined {
  const lane = laneOfStructure(target);
  // For a nexus or a structure without a lane, minions of every lane count.
  const isOnLane = lane !== undefined && lane !== 'nexus';
  let nearest: Unit | undefined;
  // Starting at the limit lets one comparison check both the radius and the nearest so far.
  let nearestSq = WAVE_RADIUS * WAVE_RADIUS;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'minion' || !unit.alive || unit.team !== team) continue;
    if (isOnLane && unit.minionData?.lane !== lane) continue;
    const distanceSq = distSq(unit.x, unit.y, target.x, target.y);
    if (distanceSq >= nearestSq) continue;
    nearest = unit;
    nearestSq = distanceSq;
  }
  return nearest;
}
