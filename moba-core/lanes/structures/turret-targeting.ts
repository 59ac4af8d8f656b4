/*
 * Decides which unit each turret attacks and keeps that choice in the turret's data. Once per tick
 * the selection drops outdated offenders, keeps the current target if it is still valid, then
 * tries the queued offenders and finally searches by priority and distance. Between ticks, damage
 * to a hero can write a new target straight into the same data, which is how an offender
 * interrupts an attack on a minion. Target changes go through lockOn, whose timestamp makes
 * stepTurret wait before it fires.
 */
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { isInTurretReach, isValidTurretTarget, turretAttackRange } from '#core/lanes/structures/turret-reach';
import { isTargetable } from '#core/model/crowd-control';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { DiveAggroEntry, TurretData, Unit } from '#core/model/unit';
import { isSiegePioneer } from '#core/model/unit-kinds';

/*
 * Which unit a turret attacks. It keeps its target while that is valid. Next come heroes who harmed an
 * allied hero in its range, then the nearest unit of the highest priority.
 */

const DIVE_AGGRO_SEC = 3;
/**
 * A unit's own radius counts towards its reach, so its centre may lie outside the attack range
 * while it can be hit. The margin widens the search to include such units.
 */
const SEARCH_MARGIN = 160;
/** Reused by every search; the next one overwrites it. */
const candidates: Unit[] = [];

/** The default choice, ignoring earlier events. */
export function pickTurretDefaultTarget(
  turret: Unit,
  units: readonly Unit[],
  isVisible: TeamVisibilityTest,
  spatialHash?: SpatialHashGrid,
): Unit | null {
  let list = units;
  let count = units.length;
  if (spatialHash) {
    const radius = turretAttackRange(turret) + SEARCH_MARGIN;
    // Only the first count entries belong to this search, so the loop below goes by the count and
    // not by the array's length.
    count = spatialHash.queryRadius(turret.x, turret.y, radius, candidates);
    list = candidates;
  }
  let best: Unit | null = null;
  let bestPriority = Infinity;
  let bestSq = Infinity;
  for (let i = 0; i < count; i++) {
    const unit = list[i]!;
    if (unit.team === turret.team || !isValidTurretTarget(turret, unit, isVisible)) continue;
    const priority = turretPriority(unit);
    if (priority > bestPriority) continue;
    const dx = unit.x - turret.x;
    const dy = unit.y - turret.y;
    const distanceSq = dx * dx + dy * dy;
    // Distance matters only between equal priorities, and on an exact tie the earlier unit in the
    // list stays. A melee minion at 600 is chosen over a ranged one at 200, because 2 beats 3.
    if (priority === bestPriority && distanceSq >= bestSq) continue;
    best = unit;
    bestPriority = priority;
    bestSq = distanceSq;
  }
  return best;
}

/** Lower numbers are attacked first. */
function turretPriority(unit: Unit): number {
  switch (unit.kind) {
    case 'summon':
      return isSiegePioneer(unit) ? 0.5 : 1;
    case 'minion':
      switch (unit.minionData?.minionType) {
        case 'cannon':
        case 'warlord':
        case 'super':
        case 'super_ranged':
          return 1.5;
        case 'vanguard':
          return 1.75;
        case 'melee':
          return 2;
        default:
          // Ranged, mage and healer minions end up here, as does a minion without minion data.
          return 3;
      }
    case 'hero':
      return 5;
    default:
      // Still below the initial Infinity, so a valid unit of another kind is attacked when there
      // is nothing else.
      return 99;
  }
}

/** Chooses and stores the turret's target for this tick. */
export function selectTurretTarget(
  turret: Unit,
  units: readonly Unit[],
  timeSec: number,
  isVisible: TeamVisibilityTest,
  getUnit: UnitLookup,
  telemetry?: TelemetrySink,
  spatialHash?: SpatialHashGrid,
): Unit | null {
  const data = turret.turretData;
  if (!data) return null;
  if (data.diveAggroQueue && data.diveAggroQueue.length > 0) pruneQueue(data, timeSec, getUnit);
  const staleId = data.currentTargetId;
  const current = staleId === null ? undefined : getUnit(staleId);
  // No priorities are compared here: a valid target is kept even if a better one arrives, and a
  // hero stays the target after their queue entry has expired.
  if (current && isValidTurretTarget(turret, current, isVisible)) return current;

  const queue = data.diveAggroQueue;
  const next = queue?.length ? nextOffender(turret, queue, staleId, isVisible, getUnit) : null;
  if (next) {
    lockOn(data, next, timeSec);
    // A handoff is reported only if the lost target can still be looked up and was a hero, not
    // when the turret turns from a minion to an offender.
    if (current?.kind === 'hero' && next.id !== staleId)
      reportHandoff(turret, staleId, next, timeSec, telemetry);
    return next;
  }
  const pick = pickTurretDefaultTarget(turret, units, isVisible, spatialHash);
  if (pick) lockOn(data, pick, timeSec);
  else if (staleId !== null) releaseTurretTarget(data);
  return pick;
}

export function releaseTurretTarget(data: TurretData): void {
  // With the id cleared, even the same unit counts as a new target when it returns, and the turret
  // has to aim again.
  data.currentTargetId = null;
  data.targetLockedAt = undefined;
}

function lockOn(data: TurretData, target: Unit, timeSec: number): void {
  // Locking on to the same unit again keeps the old time; otherwise repeated calls would keep
  // restarting the aiming delay and hold back the shot.
  if (data.currentTargetId !== target.id) data.targetLockedAt = timeSec;
  data.currentTargetId = target.id;
}

// ---------------------------------------------------------------- dives

/**
 * Called when a hero has harmed an enemy hero: turrets with both in range attack the offender now or
 * remember it for later.
 */
export function registerTurretDiveAggro(
  units: readonly Unit[],
  attacker: Unit,
  victim: Unit,
  isVisible: TeamVisibilityTest,
  timeSec = 0,
  getUnit?: UnitLookup,
  telemetry?: TelemetrySink,
): void {
  if (attacker.team === victim.team || !isTargetable(attacker)) return;
  for (let i = 0; i < units.length; i++) {
    const turret = units[i]!;
    const data = turret.turretData;
    if (!data || !turret.alive || turret.team !== victim.team) continue;
    if (!isInTurretReach(turret, attacker) || !isInTurretReach(turret, victim)) continue;
    if (!isVisible(turret.team, attacker)) continue;
    // Queued before the lock is checked, so that a turret busy with another hero still remembers
    // this attacker for later.
    const isNew = enqueue(data, attacker, timeSec);
    if (isLockedOnHero(turret, data, isVisible, getUnit)) {
      // The attacker was already the target, perhaps by default choice, and now counts as a dive
      // lock. Further hits while the entry lasts are not counted again.
      if (isNew && data.currentTargetId === attacker.id) telemetry?.incEnv('turretP1Locks');
      continue;
    }
    lockOn(data, attacker, timeSec);
    telemetry?.incEnv('turretP1Locks');
    if (telemetry?.enabled) {
      telemetry.log(timeSec, 'turret', 'P1 dive aggro locked onto enemy hero', {
        team: turret.team,
        unitId: turret.id,
        data: { attackerId: attacker.id, victimId: victim.id, queueLen: data.diveAggroQueue?.length ?? 0 },
      });
    }
  }
}

/**
 * When a summoned unit harms an enemy hero, the turret attacks its owner if in range, otherwise the
 * summoned unit.
 */
export function applyTurretAggroForSummonDamage(
  units: readonly Unit[],
  summon: Unit,
  owner: Unit | undefined,
  victim: Unit,
  isVisible: TeamVisibilityTest,
  timeSec = 0,
  getUnit?: UnitLookup,
  telemetry?: TelemetrySink,
): void {
  if (summon.team === victim.team || summon.team === 'neutral') return;
  // The owner goes first: a turret that locks on to them is then skipped by the loop below, which
  // leaves turrets attacking a hero alone. That check needs getUnit.
  if (owner?.alive && owner.kind === 'hero') {
    registerTurretDiveAggro(units, owner, victim, isVisible, timeSec, getUnit, telemetry);
  }
  if (!isTargetable(summon)) return;
  for (let i = 0; i < units.length; i++) {
    const turret = units[i]!;
    const data = turret.turretData;
    if (!data || !turret.alive || turret.team !== victim.team) continue;
    if (!isInTurretReach(turret, victim) || !isInTurretReach(turret, summon)) continue;
    if (!isVisible(turret.team, summon) || isLockedOnHero(turret, data, isVisible, getUnit)) continue;
    // The summoned unit is not queued, so it is forgotten once it stops being the target.
    lockOn(data, summon, timeSec);
  }
}

function isLockedOnHero(
  turret: Unit,
  data: TurretData,
  isVisible: TeamVisibilityTest,
  getUnit: UnitLookup | undefined,
): boolean {
  // Without getUnit the target cannot be looked up, so the turret counts as free and its target
  // may be replaced.
  const target = data.currentTargetId === null ? undefined : getUnit?.(data.currentTargetId);
  return target?.kind === 'hero' && isValidTurretTarget(turret, target, isVisible);
}

/** Returns false when the attacker was already queued. */
function enqueue(data: TurretData, attacker: Unit, timeSec: number): boolean {
  data.diveAggroQueue ??= [];
  const queue = data.diveAggroQueue;
  const expiresAt = timeSec + DIVE_AGGRO_SEC;
  let kept = 0;
  let isNew = true;
  for (let i = 0; i < queue.length; i++) {
    const entry = queue[i]!;
    if (entry.expiresAt <= timeSec) continue;
    if (entry.unitId === attacker.id) {
      // A repeated offence extends the entry but keeps its place in the queue. Harm at 10 s
      // expires at 13 s; more harm at 12 s moves that to 15 s. After expiry the attacker joins
      // again at the end.
      entry.expiresAt = Math.max(entry.expiresAt, expiresAt);
      isNew = false;
    }
    queue[kept++] = entry;
  }
  queue.length = kept;
  if (isNew) queue.push({ unitId: attacker.id, expiresAt });
  return isNew;
}

function pruneQueue(data: TurretData, timeSec: number, getUnit: UnitLookup): void {
  const queue = data.diveAggroQueue!;
  let kept = 0;
  for (let i = 0; i < queue.length; i++) {
    const entry = queue[i]!;
    // Compacts the array in place: kept never passes i, so no unread entry is overwritten, and the
    // order of offenders is preserved.
    if (entry.expiresAt > timeSec && getUnit(entry.unitId)?.alive) queue[kept++] = entry;
  }
  queue.length = kept;
}

/** The hero queued longest that can be attacked now. The lost target is removed from the queue. */
function nextOffender(
  turret: Unit,
  queue: DiveAggroEntry[],
  staleId: number | null,
  isVisible: TeamVisibilityTest,
  getUnit: UnitLookup,
): Unit | null {
  const stale = queue.findIndex((entry) => entry.unitId === staleId);
  // This edits the turret's own queue, so a lost hero must offend again to regain priority. Other
  // offenders who cannot be attacked at the moment keep their entries until they expire or die.
  if (stale >= 0) queue.splice(stale, 1);
  for (const entry of queue) {
    const hero = getUnit(entry.unitId);
    if (hero?.kind === 'hero' && isValidTurretTarget(turret, hero, isVisible)) return hero;
  }
  return null;
}

function reportHandoff(
  turret: Unit,
  fromId: number | null,
  to: Unit,
  timeSec: number,
  telemetry: TelemetrySink | undefined,
): void {
  // The counter rises whenever a sink exists, while the log entry also requires it to be enabled.
  telemetry?.incEnv('turretDiveHandoffs');
  if (!telemetry?.enabled) return;
  telemetry.log(timeSec, 'turret', 'Dive aggro handed off to next queued hero', {
    team: turret.team,
    unitId: turret.id,
    data: { fromHeroId: fromId ?? 0, toHeroId: to.id },
  });
}
