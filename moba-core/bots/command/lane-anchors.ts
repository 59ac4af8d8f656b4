/*
 * Works out where a laner should stand and ranks the structures of a lane. The anchor starts from
 * the wave's front or, without a usable wave, from the middle of the lane. It then moves a little
 * towards the own fountain and is finally checked against enemy turrets. Nothing is stored, so the
 * result follows the wave and the turrets on each call.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { dist, distSq, pointTowards } from '#core/kernel/geometry';
import { turretAttackRange, turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Distance from the front towards the own fountain.
 */
const BEHIND_FRONT = 220;
/** Extra distance that keeps any hero outside a turret's range. */
const CLEAR_RADIUS = 75;
const CLEAR_MARGIN = 95;

/** The lane of a structure; undefined for a nexus. */
export function laneOfStructure({ turretData, inhibitorData }: Unit): LaneId | 'nexus' | undefined {
  return turretData?.lane ?? inhibitorData?.lane;
}

/** The innermost of the given structures on a lane; the first one in a tie. */
export function pickLaneStructure(structures: readonly Unit[], lane: LaneId): Unit | undefined {
  // Ranks are at least 10, so any structure on the lane beats the starting rank of 0. Structures
  // without a lane, or marked 'nexus', never match a LaneId.
  let best: Unit | undefined;
  let bestRank = 0;
  for (const structure of structures) {
    if (laneOfStructure(structure) !== lane) continue;
    const rank = rankOf(structure);
    if (rank <= bestRank) continue;
    best = structure;
    bestRank = rank;
  }
  return best;
}

/**
 * Higher means closer to the nexus: inhibitor 40, T3 30, T2 20, and 10 for anything else.
 */
function rankOf({ kind, turretData }: Unit): number {
  if (kind === 'inhibitor') return 40;
  if (turretData?.tier === 'T3') return 30;
  return turretData?.tier === 'T2' ? 20 : 10;
}

/**
 * Where a laner stands: slightly behind the front of its wave and outside the range of turrets without
 * other targets.
 */
export function getLaneAnchor(
  world: World,
  team: PlayTeam,
  lane: LaneId,
  tacticalMap: TacticalMap | undefined,
): Vec2 {
  const { map } = world;
  const points = map.lanes[lane];
  const middle = points[Math.floor(points.length * 0.5)];
  if (!middle) return { x: map.width * 0.5, y: map.height * 0.5 };

  const home = map.fountain[team];
  const wave = tacticalMap?.getWave(lane);
  // Enemy minions alone are enough for a front. With allied minions only, the wave must not be
  // pushed back beyond -0.08, or the middle of the lane is used.
  const hasFront = wave && (wave.enemyMinions > 0 || (wave.allyMinions > 0 && wave.pushDepth >= -0.08));
  const front = hasFront ? { x: wave.frontlineX, y: wave.frontlineY } : middle;
  return keepOutOfTurretReach(world, team, pointTowards(front, home, BEHIND_FRONT));
}

function keepOutOfTurretReach(world: World, team: PlayTeam, anchor: Vec2): Vec2 {
  for (const turret of world.allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const reach = turretReachWithMargin(turret, CLEAR_RADIUS, CLEAR_MARGIN);
    if (dist(turret.x, turret.y, anchor.x, anchor.y) >= reach) continue;
    // An allied minion in range gives the turret another target, so the laner may stay near its
    // wave.
    if (hasMinionAtTurret(world, team, turret)) return anchor;
    // Moves the anchor onto the line from the turret to the own fountain, exactly at the edge of
    // the reach, and then onto walkable ground. The first turret that covers the anchor decides
    // the result.
    const outside = pointTowards(turret, world.map.fountain[team], reach);
    return world.navGrid.clampToWalkable(outside.x, outside.y, team);
  }
  return anchor;
}

function hasMinionAtTurret(world: World, team: PlayTeam, turret: Unit): boolean {
  const range = turretAttackRange(turret);
  return world.units.some(
    (unit) =>
      unit.kind === 'minion' &&
      unit.alive &&
      unit.team === team &&
      distSq(unit.x, unit.y, turret.x, turret.y) <= range * range,
  );
}
