/*
 * Puts turrets, inhibitors and nexuses on the map. Each is created by spawnStructure, receives the
 * data of its kind and then passes through enterStructure, which computes its stats, lists it and
 * blocks its ground. A structure that comes back later uses restoreStructureObstacle instead,
 * which must also deal with units standing there by then.
 */
import { ensureWalkable } from '#core/combat/unit-motions';
import { atan2 } from '#core/kernel/deterministic-math';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { buildInhibitorBaseStats, buildNexusBaseStats } from '#core/lanes/structures/structure-base-stats';
import { platesAtStart } from '#core/lanes/structures/turret-plates';
import { buildTurretBaseStats } from '#core/lanes/structures/turret-stats';
import type { PlayTeam } from '#core/model/basics';
import type { MapInhibitorSite, MapTurretSite } from '#core/model/map-layout';
import type { TurretData, Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { buildPrimCtx } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitInternal, finishNewUnit } from '#core/world/spawning/create-unit';

/**
 * Turrets and inhibitors in map order, then the blue and red nexus. This order determines their unit ids.
 */
export function spawnMapStructures(world: MatchWorld): void {
  // Ids count up with each creation, so one more turret site would raise the ids of all inhibitors
  // and both nexuses by one.
  for (const site of world.map.turrets) spawnTurret(world, site);
  for (const site of world.map.inhibitors) spawnInhibitor(world, site);
  spawnNexus(world, 'blue');
  spawnNexus(world, 'red');
}

/** Makes a structure block movement. */
export function registerStructureObstacle(world: MatchWorld, unit: Unit): void {
  // The obstacle is filed under the unit id. Its size is the terrain radius, or the body radius if
  // none is given.
  world.navGrid.addStructureObstacle(unit.id, unit.x, unit.y, unit.baseStats.terrainRadius ?? unit.radius);
}

/** Makes a restored structure block movement again, and moves everybody off its ground. */
export function restoreStructureObstacle(world: MatchWorld, structure: Unit): void {
  // The ground has to be blocked before units are moved, or their places would still count as
  // walkable.
  registerStructureObstacle(world, structure);
  const primCtx = buildPrimCtx(world);
  // This list is shared scratch space. Only the first count entries belong to this query; anything
  // behind them may be left over from an earlier one.
  const found = world.trapQueryScratch;
  // A structure of radius 80 looks for units within 160 of its centre.
  const count = world.spatialHash.queryRadius(structure.x, structure.y, 2 * structure.radius, found);
  for (let i = 0; i < count; i++) {
    const unit = found[i]!;
    // Infinite mass marks what cannot be moved, which leaves out the structure itself and its
    // neighbours.
    if (unit.alive && unit.mass < Infinity) ensureWalkable(primCtx, unit);
  }
}

function spawnTurret(world: MatchWorld, site: MapTurretSite): void {
  const baseStats = buildTurretBaseStats(site.tier, world.mode.turretHpMult);
  const turret = spawnStructure(world, 'turret', site.team, site.id, site.pos, baseStats);
  if (site.tier === 'nexus') {
    const nexus = world.map.nexus[site.team];
    // The angle runs from the nexus to the turret, so the turret looks outwards. One standing
    // straight along positive x from its nexus faces 0.
    turret.facing = atan2(site.pos.y - nexus.y, site.pos.x - nexus.x);
  }
  // Armour, magic resistance and attack damage are kept as they were at the start, apart from the
  // unit's current stats.
  const data: TurretData = {
    mapId: site.id,
    lane: site.lane,
    tier: site.tier,
    baseArmor: baseStats.armor,
    baseMr: baseStats.mr,
    baseAd: baseStats.ad,
    currentTargetId: null,
    consecutiveHeroId: null,
    consecutiveHeroHits: 0,
    lastAttackTime: -99,
    backdoorActive: true,
    fortified: world.mode.turretFortifyDurationSec > 0,
    platesRemaining: platesAtStart(site, world.mode),
    platesFallen: false,
    heatLevel: undefined,
    heatDecayAt: undefined,
    targetLockedAt: undefined,
    tempBulwarkStacks: undefined,
    diveAggroQueue: undefined,
  };
  // Set before enterStructure, so the record is in place when the stats are computed.
  turret.turretData = fixRecordLayout(data, ['consecutiveHeroHits', 'platesRemaining']);
  enterStructure(world, turret);
}

function spawnInhibitor(world: MatchWorld, site: MapInhibitorSite): void {
  const inhibitor = spawnStructure(
    world,
    'inhibitor',
    site.team,
    site.id,
    site.pos,
    buildInhibitorBaseStats(),
  );
  inhibitor.inhibitorData = { mapId: site.id, lane: site.lane, respawnAt: 0 };
  enterStructure(world, inhibitor);
}

function spawnNexus(world: MatchWorld, team: PlayTeam): void {
  const pos = world.map.nexus[team];
  enterStructure(world, spawnStructure(world, 'nexus', team, `nexus_${team}`, pos, buildNexusBaseStats()));
}

/**
 * The result has no computed stats and does not block the ground yet, so the caller must hand it
 * to enterStructure.
 */
function spawnStructure(
  world: MatchWorld,
  kind: 'turret' | 'inhibitor' | 'nexus',
  team: PlayTeam,
  name: string,
  pos: { x: number; y: number },
  baseStats: UnitBaseStats,
): Unit {
  return createUnitInternal(world, { kind, team, name, x: pos.x, y: pos.y, baseStats, mass: Infinity });
}

function enterStructure(world: MatchWorld, structure: Unit): void {
  finishNewUnit(world, structure);
  world.allStructures.push(structure);
  registerStructureObstacle(world, structure);
}
