/*
 * Moves the river crab, one step per call of stepRiverCrab. Armor is set first, then a crab that
 * is able to move either patrols or, for 5 s after a hero's hit, flees. Both ways of moving share
 * data.crabPatrolDir, which is 1 or -1 along the river, so a flight stopped by a wall also decides
 * where the patrol goes on. Short-lived memories such as the turn back at the tether are kept in
 * customState as times until which they hold.
 */
import { logMonster } from '#core/jungle/monster/monster-log';
import { followPathHome, moveUnitStep, stepToward } from '#core/jungle/monster/monster-motion';
import { dist } from '#core/kernel/geometry';
import { CC_FLAGS, canMove, hasCc } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';

// The river crab never fights: it walks up and down the river and flees from attackers.

/** Direction of the river, from the top-left corner of the map to the bottom-right one. */
const RIVER_X = Math.sqrt(0.5);
/**
 * Together with RIVER_X this has length 1, so a dot product with it gives a distance along the
 * river directly.
 */
const RIVER_Y = -Math.sqrt(0.5);

const PATROL = { halfLength: 550, halfWidth: 60, speed: 220, arrived: 15 };
const FLIGHT = { sec: 5, speed: 275, slowedSpeed: 190, startSec: 0.55, startMult: 1.15, reportEverySec: 4.5 };
/** It runs back for a moment; turning at every step, it would tremble on the spot. */
const TETHER = { length: 1400, turnsBackAt: 1320, backSec: 0.6 };
const ARMOR = { calm: 40, fleeing: 60, held: 20 };
/**
 * Longer than the 5 s of flight, so a crab that has just calmed down walks for another second
 * before it heals.
 */
const REGENERATION = { afterSec: 6, perSec: 0.12 };

const HOLDING =
  CC_FLAGS.stun |
  CC_FLAGS.root |
  CC_FLAGS.airborne |
  CC_FLAGS.freeze |
  CC_FLAGS.charm |
  CC_FLAGS.fear |
  CC_FLAGS.taunt |
  CC_FLAGS.polymorph;

const NO_DIRECTION = 0.0001;

/** What a crab remembers in its `customState`. */
export interface CrabScratch {
  /**
   * When the last flight was reported; used only to space out the reports.
   */
  _crabLastEvadeAt?: number;
  /**
   * Until when a flight that leads away from home is bent back.
   */
  _crabBackUntil?: number;
  /** Until when it runs along the river, because a wall stopped its flight. */
  _crabAtWallUntil?: number;
}

export function stepRiverCrab(
  crab: Unit,
  data: MonsterData,
  now: number,
  dt: number,
  getUnit: UnitLookup,
  navGrid: NavGrid | undefined,
  telemetry: TelemetrySink | undefined,
): void {
  crab.autoAttack.targetId = null;
  const isFleeing = now - data.lastDamagedByHeroAt < FLIGHT.sec;
  harden(crab, isFleeing);
  // Also replaces 0, which would put the patrol's goal on the spawn point itself.
  data.crabPatrolDir ||= 1;
  // Comes after harden, because a held crab must lose its armor even though it does not move. It
  // also does not regenerate meanwhile, as that happens in patrol.
  if (!canMove(crab) || crab.activeDash || crab.activeDisplace) return;
  if (!isFleeing) {
    patrol(crab, data, now, dt, navGrid);
    return;
  }
  reportFlight(crab, data, now, telemetry);
  flee(crab, data, now, dt, getUnit, navGrid);
}

/** Crowd control removes its extra resistances, which is the best moment to attack it. */
function harden(crab: Unit, isFleeing: boolean): void {
  const calmArmor = isFleeing ? ARMOR.fleeing : ARMOR.calm;
  const armor = (crab.ccMask & HOLDING) !== 0 ? ARMOR.held : calmArmor;
  // Stats are marked for recalculation only when the value really changes, not on every step.
  if (crab.baseStats.armor === armor) return;
  crab.baseStats.armor = armor;
  crab.dirtyStats = true;
}

function patrol(crab: Unit, data: MonsterData, now: number, dt: number, navGrid: NavGrid | undefined): void {
  const { maxHp } = crab.stats;
  if (crab.hp < maxHp && now - data.lastDamagedByHeroAt >= REGENERATION.afterSec) {
    // 12% of maximum health per second: with 5256 health and a step of 0.1 s, about 63.
    crab.hp = Math.min(maxHp, crab.hp + maxHp * REGENERATION.perSec * dt);
  }
  const step = PATROL.speed * dt;
  const dx = crab.x - data.spawnX;
  const dy = crab.y - data.spawnY;
  // A crab that has fled from the river may have a wall between itself and its route.
  const isOffRoute = Math.abs(dx * RIVER_Y - dy * RIVER_X) > PATROL.halfWidth;
  if (isOffRoute && navGrid && followPathHome(crab, data, step, now, dt, navGrid)) return;
  // A fleeing crab may have run far beyond either end of its route.
  const along = dx * RIVER_X + dy * RIVER_Y;
  const turnsAt = PATROL.halfLength - PATROL.arrived;
  // The direction is set, not flipped. A crab 900 units out would otherwise turn round at every
  // step, since it stays beyond the turning point of 550 - 15 = 535 for a while.
  if (along >= turnsAt) data.crabPatrolDir = -1;
  else if (along <= -turnsAt) data.crabPatrolDir = 1;
  const reach = PATROL.halfLength * (data.crabPatrolDir ?? 1);
  const goalX = data.spawnX + RIVER_X * reach;
  const goalY = data.spawnY + RIVER_Y * reach;
  if (!stepToward(crab, goalX, goalY, step, dt, navGrid)) turnRound(data);
}

function flee(
  crab: Unit,
  data: MonsterData,
  now: number,
  dt: number,
  getUnit: UnitLookup,
  navGrid: NavGrid | undefined,
): void {
  const { x: fromX, y: fromY } = crab;
  const patrolDir = data.crabPatrolDir ?? 1;
  // Flees from the attacker, but turned towards the closer direction along the river.
  let awayX = RIVER_X * patrolDir;
  let awayY = RIVER_Y * patrolDir;
  const scratch: CrabScratch = crab.customState;
  const isAtWall = now < (scratch._crabAtWallUntil ?? 0);
  // After hitting a wall the attacker is ignored for a moment. The flight then follows
  // crabPatrolDir, which was reversed at the wall, instead of running into the same wall again.
  const attacker = isAtWall || data.lastAttackerId == null ? undefined : getUnit(data.lastAttackerId);
  if (attacker?.alive) {
    const distance = dist(attacker.x, attacker.y, fromX, fromY);
    // An attacker on the same spot gives no direction and would mean dividing by 0, so the river's
    // direction stays in use.
    if (distance > NO_DIRECTION) {
      awayX = (fromX - attacker.x) / distance;
      awayY = (fromY - attacker.y) / distance;
    }
  }
  // The way along the river that leads away from the attacker; if he stands exactly across from
  // it, this is 1.
  const side = awayX * RIVER_X + awayY * RIVER_Y >= 0 ? 1 : -1;
  const riverX = RIVER_X * side;
  const riverY = RIVER_Y * side;
  let dirX = 0.6 * awayX + 0.4 * riverX;
  let dirY = 0.6 * awayY + 0.4 * riverY;

  const homeX = data.spawnX - fromX;
  const homeY = data.spawnY - fromY;
  const fromHome = Math.sqrt(homeX * homeX + homeY * homeY);
  // A negative dot product means that the flight leads away from home. On the spawn point itself
  // it is 0, so the divisions by fromHome below are not reached with 0.
  const isOutward = dirX * homeX + dirY * homeY < 0;
  if (isOutward && fromHome >= TETHER.turnsBackAt) scratch._crabBackUntil = now + TETHER.backSec;
  if (isOutward && now < (scratch._crabBackUntil ?? 0)) {
    // Mostly homewards, with a part against the former river direction, so that the crab clearly
    // reverses.
    dirX = (0.65 * homeX) / fromHome - 0.35 * riverX;
    dirY = (0.65 * homeY) / fromHome - 0.35 * riverY;
  }
  const length = Math.sqrt(dirX * dirX + dirY * dirY);
  dirX = length > NO_DIRECTION ? dirX / length : riverX;
  dirY = length > NO_DIRECTION ? dirY / length : riverY;

  const start = now - data.lastDamagedByHeroAt < FLIGHT.startSec ? FLIGHT.startMult : 1;
  // In the first 0.55 s after a hit it covers 275 × 1.15 = 316.25 units per second, or 190 × 1.15
  // = 218.5 when slowed. Every further hit by a hero renews the burst.
  const step = (hasCc(crab, 'slow') ? FLIGHT.slowedSpeed : FLIGHT.speed) * start * dt;
  if (!moveUnitStep(crab, dirX, dirY, step, dt, 'neutral', navGrid, false)) {
    data.crabPatrolDir = -side;
    scratch._crabAtWallUntil = now + TETHER.backSec;
    // Tries the opposite way along the river within the same step, so the crab does not lose it
    // standing at the wall.
    moveUnitStep(crab, -riverX, -riverY, step, dt, 'neutral', navGrid, false);
  }
  holdOnTether(crab, data, fromX, fromY, navGrid);
}

function holdOnTether(
  crab: Unit,
  { spawnX, spawnY }: MonsterData,
  fromX: number,
  fromY: number,
  navGrid: NavGrid | undefined,
): void {
  const fromHome = dist(crab.x, crab.y, spawnX, spawnY);
  if (fromHome <= TETHER.length) return;
  // Pulls the crab back on the line to its spawn point: from 1600 units away the share is 0.875,
  // which puts it at 1400.
  const share = TETHER.length / fromHome;
  const x = spawnX + (crab.x - spawnX) * share;
  const y = spawnY + (crab.y - spawnY) * share;
  const isFree = !navGrid || navGrid.isWalkable(x, y, 'neutral', true);
  // If that point is not walkable, the crab returns to where it stood before this step.
  crab.x = isFree ? x : fromX;
  crab.y = isFree ? y : fromY;
}

function turnRound(data: MonsterData): void {
  data.crabPatrolDir = -(data.crabPatrolDir ?? 1);
}

function reportFlight(
  crab: Unit,
  data: MonsterData,
  now: number,
  telemetry: TelemetrySink | undefined,
): void {
  const scratch: CrabScratch = crab.customState;
  // Without an earlier report the difference is infinite, so the first flight is reported at once.
  if (now - (scratch._crabLastEvadeAt ?? Number.NEGATIVE_INFINITY) < FLIGHT.reportEverySec) return;
  scratch._crabLastEvadeAt = now;
  telemetry?.incEnv('crabEvades');
  logMonster(telemetry, now, crab, `flees from hero#${data.lastAttackerId ?? 0}`);
}
