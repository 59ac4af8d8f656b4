import type { LabTargetSpawnOptions, Unit, UnitCreateOptions } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitInternal } from '#core/world/spawning/create-unit';

/** Creates a simple target for experiments with exactly the given state. */
export function spawnLabTarget(world: MatchWorld, options: LabTargetSpawnOptions): Unit {
  const { kind, level, turretData, minionData, monsterData } = options;
  const body: UnitCreateOptions = {
    kind,
    team: options.team,
    name: options.name,
    x: options.x,
    y: options.y,
    baseStats: options.baseStats,
    mass: kind === 'turret' ? Infinity : kind === 'minion' ? 1 : 4,
  };
  const target = createUnitInternal(world, body);
  if (level !== undefined) target.level = level;
  if (turretData) target.turretData = { ...turretData } as Unit['turretData'];
  if (minionData) target.minionData = { ...minionData } as Unit['minionData'];
  if (monsterData) target.monsterData = { ...monsterData } as Unit['monsterData'];
  world.recalcUnitStats(target);
  target.hp = target.stats.maxHp;
  if (kind === 'turret') world.allStructures.push(target);
  return target;
}

/**
 * Resets to tick 0 without units. The systems and their timers, vision, bots, random streams and the
 * fountain barrier are not reset.
 */
export function resetForLab(world: MatchWorld): void {
  world.tick = 0;
  world.timeSec = 0;
  world.winner = null;
  world.winReason = null;
  world.firstBloodTeam = null;
  world.firstBloodTaken = false;

  // Ids restart at 1, so an obstacle left behind would be assigned to another unit.
  for (const structure of world.allStructures) world.navGrid.removeStructureObstacle(structure.id);
  world.units.length = 0;
  world.heroes.length = 0;
  world.allStructures.length = 0;
  world.unitById.clear();
  world.heroByPlayerId.clear();
  world.nextUnitId = 1;
  world.activeCastByCaster.clear();
  world.pingCounters.clear();

  const { missiles, areas, barriers, terrainWalls } = world.primitives;
  missiles.length = 0;
  areas.length = 0;
  barriers.length = 0;
  for (const wall of terrainWalls) world.navGrid.removeDynamicObstacle(wall.navObstacleId);
  terrainWalls.length = 0;

  world.events.drain();
  world.objectiveContest.reset();
  world.spatialHash.clear();
  for (const counts of Object.values(world.jungle.teamDragonCounts)) {
    for (const element of Object.keys(counts) as (keyof typeof counts)[]) counts[element] = 0;
  }
}
