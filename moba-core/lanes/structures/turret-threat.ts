/*
 * Answers two questions about a turret: what it would do to a hero now, and whether minions draw
 * its fire. estimateTurretThreat combines the turret's own data with a unit lookup and a list of
 * units into a snapshot, which isTurretPokeWindow then reads. The cover functions ignore that
 * snapshot and query the spatial hash around the turret, so the hash must be up to date when they
 * are called.
 */
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { isInTurretReach, turretAttackRange } from '#core/lanes/structures/turret-reach';
import {
  computeTurretDamageToMinion,
  HEAT_WINDOW_SEC,
  turretMitigationFactor,
} from '#core/lanes/structures/turret-shots';
import { turretHeatMultiplier } from '#core/lanes/structures/turret-stats';
import { LOCK_ON_SEC } from '#core/lanes/structures/turret-step';
import type { Team } from '#core/model/basics';
import type { UnitLookup } from '#core/model/systems';
import type { TurretData, Unit } from '#core/model/unit';

/** What bots need to know about a turret before they enter its range. */

export interface TurretThreatEstimate {
  turretId: number;
  currentTargetId: number | null;
  isTargetingHero: boolean;
  targetedHeroId: number | null;
  /** Shots until its current target dies. */
  currentTargetShotsLeft: number;
  alliedMinionsInRange: number;
  /** Total number of shots that nearby allied minions can absorb. */
  alliedMinionTankShots: number;
  timeToNextShot: number;
  /** Before armor. */
  nextHeroShotDmg: number;
  backdoorActive: boolean;
  rampHits: number;
}

const DEFAULT_INTERVAL_SEC = 1.2;
const MOST_SHOTS = 50;

export function estimateTurretThreat(
  turret: Unit,
  units: readonly Unit[],
  team: Team,
  timeSec: number,
  getUnit: UnitLookup,
): TurretThreatEstimate {
  const data = turret.turretData;
  const targetId = data?.currentTargetId ?? null;
  const found = targetId === null ? undefined : getUnit(targetId);
  // A target that has died or can't be found counts as no target, so that all target fields of the
  // estimate agree with each other.
  const target = found?.alive ? found : undefined;
  const hero = target?.kind === 'hero' ? target : undefined;
  // If the turret isn't aiming at a hero, this is the heat that a newly arriving hero would face.
  const step = data ? nextHeatStep(data, hero, timeSec) : 0;

  let alliedMinionsInRange = 0;
  let alliedMinionTankShots = 0;
  for (const unit of units) {
    // The team is the one that asks, so "allied" means allied with the bot and not with the
    // turret.
    if (unit.kind !== 'minion' || !unit.alive || !unit.selectable || unit.team !== team) continue;
    if (!isInTurretReach(turret, unit)) continue;
    alliedMinionsInRange++;
    alliedMinionTankShots += shotsAtMinion(turret, unit);
  }
  return {
    turretId: turret.id,
    currentTargetId: target?.id ?? null,
    isTargetingHero: hero !== undefined,
    targetedHeroId: hero?.id ?? null,
    currentTargetShotsLeft: target ? shotsLeft(turret, target, step) : 0,
    alliedMinionsInRange,
    alliedMinionTankShots,
    timeToNextShot: data ? timeToNextShot(turret, data, timeSec) : 0,
    nextHeroShotDmg: turret.stats.ad * turretHeatMultiplier(step),
    backdoorActive: data?.backdoorActive ?? false,
    rampHits: data && isHeatOpen(data, timeSec) ? data.consecutiveHeroHits : 0,
  };
}

function isHeatOpen({ heatDecayAt, lastAttackTime }: TurretData, timeSec: number): boolean {
  // An explicit decay time takes precedence. Without one, the window runs from the last attack,
  // whatever that attack hit.
  return heatDecayAt === undefined ? timeSec - lastAttackTime < HEAT_WINDOW_SEC : timeSec < heatDecayAt;
}

/** Heat that the next shot at a hero would have. */
function nextHeatStep(data: TurretData, target: Unit | undefined, timeSec: number): number {
  // The result counts from 0. One earlier hit on the same hero gives step 1, while a different
  // hero inherits at most step 2, so a heat level of 3 drops to 2.
  if (!isHeatOpen(data, timeSec)) return 0;
  if (target && data.consecutiveHeroId === target.id) return data.consecutiveHeroHits;
  return data.heatDecayAt === undefined ? 0 : Math.min(2, data.heatLevel ?? 0);
}

function shotsLeft(turret: Unit, target: Unit, step: number): number {
  if (target.kind === 'minion') return shotsAtMinion(turret, target);
  const damage = turret.stats.ad * turretMitigationFactor(turret, target);
  if (target.kind !== 'hero') return Math.ceil(target.hp / Math.max(1, damage));
  let left = target.hp;
  let shots = 0;
  // Heat grows during the count, because each pass uses the next step. With 100 damage, step 1 and
  // 500 health, the hits are 140, 180 and 220, so the answer is 3. The minimum of 1 damage and the
  // cap on shots keep the loop short.
  while (left > 0 && shots < MOST_SHOTS) left -= Math.max(1, damage * turretHeatMultiplier(step + shots++));
  return shots;
}

function shotsAtMinion(turret: Unit, minion: Unit): number {
  // Rounded up, because a partly needed shot is still a whole shot: 250 health against 100 damage
  // takes 3.
  return Math.ceil(minion.hp / Math.max(1, computeTurretDamageToMinion(turret, minion)));
}

export function timeToNextShot(turret: Unit, data: TurretData, timeSec: number): number {
  const { as } = turret.stats;
  const reloaded = data.lastAttackTime + (as > 0 ? 1 / as : DEFAULT_INTERVAL_SEC) - timeSec;
  const lockedOn = data.targetLockedAt === undefined ? 0 : data.targetLockedAt + LOCK_ON_SEC - timeSec;
  // Both the reload and the lock-on must be over, so the later one decides. With an attack at
  // second 10 and 0.5 attacks per second, one second of reload is left at second 11.
  return Math.max(0, reloaded, lockedOn);
}

/**
 * Whether a ranged hero can attack from outside the turret's range because the turret has other targets.
 */
export function isTurretPokeWindow(threat: TurretThreatEstimate): boolean {
  return !threat.isTargetingHero;
}

// ---------------------------------------------------------------- cover

/** Shots that a minion must survive to count as cover; melee heroes use the stricter number. */
export const COVER_SHOTS = 1.15;
/**
 * If a shot deals 100, a minion needs more than 215 health here, but only more than 115 with the
 * normal number.
 */
const STRICT_COVER_SHOTS = 2.15;
export const COVER_MINIONS = 2;
/**
 * Reused by every query to avoid a new array per call. Only the first `count` entries belong to
 * the current query, so don't keep a reference to it.
 */
const nearby: Unit[] = [];

/** Whether a team's minions or siege pioneer will keep the turret busy for a while. */
export function hasMinionCoverAtTurret(
  spatialHash: SpatialHashGrid,
  team: Team,
  turret: Unit,
  strict = false,
): boolean {
  const count = spatialHash.queryRadius(turret.x, turret.y, turretAttackRange(turret), nearby);
  const shots = strict ? STRICT_COVER_SHOTS : COVER_SHOTS;
  let minions = 0;
  let isDurable = false;
  for (let i = 0; i < count; i++) {
    const unit = nearby[i]!;
    if (unit.team !== team || !unit.alive || !isInTurretReach(turret, unit)) continue;
    // A siege pioneer is enough by itself, whatever its health.
    if (unit.kind === 'summon' && unit.summonData?.siegePioneer) return true;
    if (unit.kind !== 'minion') continue;
    minions++;
    if (unit.hp > computeTurretDamageToMinion(turret, unit) * shots) isDurable = true;
  }
  // The strict number affects only the durability test: two minions are cover even if both are
  // nearly dead.
  return minions >= COVER_MINIONS || isDurable;
}

/** Whether a point is in range (plus a margin) of an enemy turret that has no other target. */
export function isPointThreatenedByEnemyTurret(
  structures: readonly Unit[],
  spatialHash: SpatialHashGrid,
  team: Team,
  x: number,
  y: number,
  margin = 0,
): boolean {
  for (const turret of structures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const dx = turret.x - x;
    const dy = turret.y - y;
    const reach = turretAttackRange(turret) + margin;
    // Compares squares to avoid a square root. A point exactly on the edge is in range.
    if (dx * dx + dy * dy > reach * reach) continue;
    // A covered turret doesn't end the search, since another one may still threaten the same
    // point.
    if (!hasMinionCoverAtTurret(spatialHash, team, turret)) return true;
  }
  return false;
}
