/*
 * Advances a monster by one tick as a small state machine whose state lives in `MonsterData`.
 * `stepMonster` picks one branch: hard reset, soft reset, idle or fight, in that order, so a
 * running reset takes precedence over a target. The fight branch first updates combat time and
 * target, then adjusts `patience`, and only after that chooses between a reset and acting through
 * `rules`, with a step towards the target if the action allows it. The reset branches heal, move
 * the monster to its spawn point and finish through `rules.finishReset`. Timers that outlast a
 * tick are kept in `data` and in the monster's `customState`.
 */
import {
  forgetWalkHome,
  hasWallBetweenPoints,
  stepToward,
  turnTo,
  walkMonsterHome,
} from '#core/jungle/monster-motion';
import { isInHardReset, placeAtHome, type ResetScratch } from '#core/jungle/monster-resets';
import type { MonsterRules } from '#core/jungle/monster-rules';
import { chooseTarget } from '#core/jungle/monster-targets';
import { distanceToCamp, edgeDistance, type MonsterTick } from '#core/jungle/monster-tick';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { canMove } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

/*
 * One tick of any monster: it waits at home, fights, or goes home softly or for good. Patience decides: it wears
 * down while the monster is dragged off, kept from its target or left alone, and recovers in a fight at the camp.
 */

export const FULL_PATIENCE = 100;

/** Distances beyond the leash. */
const HARD_RESET_SLACK = 260;
/**
 * Smaller than `HARD_RESET_SLACK`, so direct chase steps stop before they would trigger the hard
 * reset. With a leash of 500, steps outward end at 700, while the reset starts beyond 760.
 */
const CHASE_SLACK = 200;

/**
 * Counted from the last hero damage or the monster's own last attack, whichever is later. Inside
 * the leash, patience can end the fight sooner: it drains at 34 per second after 6 s of quiet, so
 * a full 100 is gone after about 9 s.
 */
const NO_COMBAT_RESET_SEC = 12;
const QUIET_SEC = 6;
/** A target must be out of reach behind walls for this long before it costs patience. */
const WALLED_OFF_SEC = 1.2;
/** The fight must have been held at the camp for this long before patience recovers. */
const HELD_IN_CAMP_SEC = 1.8;

/** Patience per second. */
const DRAIN = {
  noTarget: 44,
  outOfSight: 28,
  dragged: 24,
  draggedMost: 62,
  walledOff: 32,
  quiet: 34,
  stuck: 26,
};
/** Added to `dragged` for every 100 units beyond the leash. */
const DRAIN_PER_100 = 14;
/**
 * Also per second: an idle monster goes from 0 to 100 in 5 s.
 */
const RECOVERY = { fighting: 24, idle: 20 };

/**
 * `healPerSec` is a share of maximum health here and in the two resets below: 0.15 fills an empty
 * bar in about 6.7 s, 0.5 in 2 s.
 */
const IDLE = { homeRadius: 45, walkSpeed: 320, stallSec: 3.5, healPerSec: 0.15, healAfterSec: 3 };
const SOFT_RESET = { homeRadius: 38, walkSpeed: 260, stallSec: 3.5, healPerSec: 0.06 };
const HARD_RESET = { homeRadius: 35, walkSpeed: 550, stallSec: 2.5, healPerSec: 0.5 };

/**
 * Path searches are the costly part of a chase, so their result is reused for this long.
 */
const CHASE_PATH_EVERY_SEC = 0.45;
const CHASE_WAYPOINT_REACHED = 20;
/** Within this distance a flanking monster picks its side of the target. */
const FLANK_WITHIN = 260;

/**
 * These fields live in the monster's `customState` and may be undefined on first read, so readers
 * need a default.
 */
interface FightScratch extends ResetScratch {
  _monsterLastAtkSeq?: number;
  /**
   * Time of the last path search; while undefined, the next blocked step searches at once.
   */
  _wallPathAt?: number | undefined;
  _wallNextWp?: Vec2 | undefined;
}

/** Runs every tick for every monster; allocates nothing but the rare path round a wall. */
export function stepMonster(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  data.patience ??= FULL_PATIENCE;
  data.patience ??= FULL_PATIENCE;
  if (isInHardReset(data)) stepHardReset(monster, data, tick, rules);
  else if (data.resetPhase === 'soft') stepSoftReset(monster, data, tick, rules);
  else if (data.aggroTargetId === null) stepIdle(monster, data, tick, rules);
  else stepFight(monster, data, tick, rules);
}

// ---------------------------------------------------------------- going home

function stepHardReset(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now, dt, navGrid } = tick;
  // Both fields are written on each tick of the reset, so that they agree.
  data.resetting = true;
  data.resetPhase = 'hard';
  // Runs before the distance check, so the monster heals on the way as well as at home.
  regain(monster, HARD_RESET.healPerSec * dt);
  if (distanceHome(monster, data) <= HARD_RESET.homeRadius) {
    placeAtHome(monster, data);
    // At home the reset lasts until health is full or the untargetable time is over, whichever
    // comes first.
    if (isHealthy(monster) || now >= data.resetUntargetableUntil) rules.finishReset(monster, data);
    return;
  }
  const { walkSpeed, stallSec } = HARD_RESET;
  if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, true)) {
    rules.finishReset(monster, data);
  }
}

function stepSoftReset(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now, dt, navGrid } = tick;
  // A missing end time counts as 0, which means that the time is already over.
  const isOver = now >= (data.softResetUntil ?? 0);
  // Being moved too far from the camp turns the soft reset into a hard one, whatever time is left.
  if (distanceToCamp(data, monster) > data.leashRadius + HARD_RESET_SLACK) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  // Must come before the check for elapsed time below: a monster that is already home when time
  // runs out finishes normally instead of starting a hard reset.
  if (distanceHome(monster, data) <= SOFT_RESET.homeRadius) {
    placeAtHome(monster, data);
    regain(monster, rules.softResetHealAtHome * dt);
    if (isHealthy(monster) || isOver) rules.finishReset(monster, data);
    return;
  }
  regain(monster, SOFT_RESET.healPerSec * dt);
  if (isOver) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  // Tested only after the time check, so a monster that cannot walk still heals and its soft reset
  // still runs out.
  if (!canWalk(monster)) return;
  const { walkSpeed, stallSec } = SOFT_RESET;
  if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, false)) {
    rules.finishReset(monster, data);
  }
}

/** Waits for whoever hits it, and heals. */
function stepIdle(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now, dt, navGrid } = tick;
  const fromHome = distanceHome(monster, data);
  // Small offsets are tolerated: within 45 units the monster does not walk back.
  if (fromHome > IDLE.homeRadius) {
    const { walkSpeed, stallSec } = IDLE;
    if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, false)) {
      rules.finishReset(monster, data);
      return;
    }
  } else if (fromHome >= 2) {
    // Stops leftover motion and drops the state of the earlier walk, so that the next walk home
    // starts afresh.
    monster.vx = 0;
    monster.vy = 0;
    forgetWalkHome(monster);
  }
  data.patience = Math.min(FULL_PATIENCE, data.patience + RECOVERY.idle * dt);
  // Each hit by a hero restarts the 3 s wait. Healing does not depend on having reached home.
  if (monster.hp < monster.stats.maxHp && now - data.lastDamagedByHeroAt >= IDLE.healAfterSec) {
    regain(monster, IDLE.healPerSec * dt);
  }
}

/**
 * `share` is a fraction of maximum health, not of missing health. With 2000 maximum, 0.5 per
 * second and a `dt` of 0.1, a tick restores 100, capped at the maximum.
 */
function regain(monster: Unit, share: number): void {
  const { maxHp } = monster.stats;
  monster.hp = Math.min(maxHp, monster.hp + maxHp * share);
}

function isHealthy(monster: Unit): boolean {
  // Allows 1 point of slack, so 1999 of 2000 counts as full.
  return monster.hp >= monster.stats.maxHp - 1;
}

/**
 * Measured to the spawn point, whereas the leash checks use `distanceToCamp`.
 */
function distanceHome(monster: Unit, data: MonsterData): number {
  return dist(monster.x, monster.y, data.spawnX, data.spawnY);
}

function canWalk(monster: Unit): boolean {
  // A dash or displacement in progress blocks walking too, so that the two movements do not add
  // up.
  return canMove(monster) && !monster.activeDash && !monster.activeDisplace;
}

// ---------------------------------------------------------------- fighting

function stepFight(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now } = tick;
  // Must run before `lastCombatAt` is computed, so that an attack begun since the last tick
  // already counts.
  noteAttacks(monster, data, now);
  const target = chooseTarget(monster, data, tick, rules);
  // Negative infinity stands for "has not attacked yet", which leaves hero damage as the only
  // measure.
  const lastCombatAt = Math.max(data.lastDamagedByHeroAt, data.lastAttackDealtAt ?? Number.NEGATIVE_INFINITY);

  if (distanceToCamp(data, monster) > data.leashRadius + HARD_RESET_SLACK) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  const leader = rules.findLeader(monster, data, tick);
  // A follower copies its leader's patience and does not weigh its own situation. If the leader is
  // not resetting, the follower still goes through the checks below with its own combat time.
  if (leader?.monsterData) {
    if (followLeader(monster, data, leader.monsterData, tick, rules)) return;
  } else if (!target) {
    data.inCampSince = undefined;
    losePatience(data, DRAIN.noTarget * tick.dt);
  } else {
    weighSituation(monster, data, target, lastCombatAt, tick);
  }

  // Comes before the patience check, so a long lull leads to the hard reset even if patience is
  // also used up.
  if (now - lastCombatAt >= NO_COMBAT_RESET_SEC) {
    rules.beginHardReset(monster, data, tick, true);
  } else if (data.patience <= 0) {
    rules.beginSoftReset(monster, data, tick, true);
  } else if (target) {
    monster.autoAttack.targetId = target.id;
    if (rules.act(monster, data, target, tick)) closeIn(monster, data, target, tick, rules);
  }
}

/** An attack counts from its windup on. */
function noteAttacks(monster: Unit, data: MonsterData, now: number): void {
  const scratch: FightScratch = monster.customState;
  const { attackSeq } = monster.autoAttack;
  // Only a rise in the sequence number counts. Going from 4 to 5 stamps the time once; later ticks
  // with 5 leave it alone.
  if (attackSeq <= (scratch._monsterLastAtkSeq ?? 0)) return;
  scratch._monsterLastAtkSeq = attackSeq;
  data.lastAttackDealtAt = now;
}

/** Answers whether the monster went into the reset that its leader is in. */
function followLeader(
  monster: Unit,
  data: MonsterData,
  leader: MonsterData,
  tick: MonsterTick,
  rules: MonsterRules,
): boolean {
  data.patience = leader.patience ?? FULL_PATIENCE;
  if (isInHardReset(leader)) {
    // The last argument is false when the reset is copied from a leader and true when the monster
    // starts it itself.
    rules.beginHardReset(monster, data, tick, false);
    return true;
  }
  if (leader.resetPhase !== 'soft') return false;
  rules.beginSoftReset(monster, data, tick, false);
  return true;
}

/** Patience by where the monster and its target stand, and by what lies between them. */
function weighSituation(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  lastCombatAt: number,
  tick: MonsterTick,
): void {
  const { now, dt, navGrid } = tick;
  const { leashRadius } = data;
  const scratch: FightScratch = monster.customState;
  const { range } = monster.stats;
  const distance = edgeDistance(monster, target);
  const isBlocked = isOutOfReachBehindWall(monster, target, navGrid);
  // Walled off needs both: a wall between monster and target, and one between camp and target. If
  // only the monster's line is blocked, the target can still count as inside.
  const isWalledOff = isBlocked && isCampWalledOff(data, target, navGrid);
  const isTargetInside = !isWalledOff && distanceToCamp(data, target) <= leashRadius;
  const fromCamp = distanceToCamp(data, monster);
  // The grace period suspends the drain for being dragged or walled off, but not the one for a
  // quiet fight.
  const isPatient = now < (data.patienceGraceUntil ?? 0);

  if (fromCamp > leashRadius) {
    // Outside the leash, but the target is inside and not blocked: patience stays as it is and the
    // time held in camp is kept.
    if (isTargetInside && !isBlocked) return;
    data.inCampSince = undefined;
    if (isPatient) return;
    // Grows with distance: 200 units beyond the leash cost 24 + 28 = 52 per second, so full
    // patience lasts about 1.9 s.
    const dragged = Math.min(
      DRAIN.draggedMost,
      DRAIN.dragged + (DRAIN_PER_100 * (fromCamp - leashRadius)) / 100,
    );
    losePatience(data, (isTargetInside ? DRAIN.outOfSight : dragged) * dt);
    return;
  }
  if (isWalledOff) {
    // `??=` keeps the moment the wall first got in the way; a plain assignment would restart the
    // 1.2 s on each tick.
    scratch._backWallSince ??= now;
    if (now - scratch._backWallSince < WALLED_OFF_SEC) return;
    data.inCampSince = undefined;
    if (!isPatient) losePatience(data, DRAIN.walledOff * dt);
    return;
  }
  scratch._backWallSince = undefined;
  if (now - lastCombatAt >= QUIET_SEC) {
    data.inCampSince = undefined;
    losePatience(data, DRAIN.quiet * dt);
    return;
  }
  // The outer 4% of the leash is a neutral zone. With a leash of 500, a monster between 480 and
  // 500 neither loses nor regains patience here, and `inCampSince` is not cleared.
  if (fromCamp > 0.96 * leashRadius || (!isTargetInside && distance > range + 80)) return;
  data.inCampSince ??= now;
  if (now - data.inCampSince < HELD_IN_CAMP_SEC) return;
  data.patience = Math.min(FULL_PATIENCE, data.patience + RECOVERY.fighting * dt);
}

function isOutOfReachBehindWall(monster: Unit, target: Unit, navGrid: MonsterTick['navGrid']): boolean {
  // A target within attack range is never treated as blocked, even with a wall in between.
  if (!navGrid || edgeDistance(monster, target) <= monster.stats.range) return false;
  return hasWallBetweenPoints(navGrid, monster.x, monster.y, target.x, target.y);
}

function isCampWalledOff(data: MonsterData, target: Unit, navGrid: MonsterTick['navGrid']): boolean {
  // The camp point falls back to the spawn point if it is not set.
  const { campX = data.spawnX, campY = data.spawnY } = data;
  return navGrid !== undefined && hasWallBetweenPoints(navGrid, campX, campY, target.x, target.y);
}

function losePatience(data: MonsterData, amount: number): void {
  data.patience = Math.max(0, data.patience - amount);
}

// ---------------------------------------------------------------- closing in

/** Walks into attack range, but not off the leash; a monster that stands looks at its target. */
function closeIn(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  tick: MonsterTick,
  rules: MonsterRules,
): void {
  if (!canWalk(monster) || monster.autoAttack.phase === 'windup') return;
  const { range, ms } = monster.stats;
  const distance = edgeDistance(monster, target);
  // Already in range, so there is nothing to close.
  if (distance <= range) return;
  // The soft floor of movement speed gives even the baron some; its base value says that it stays.
  const length = monster.baseStats.ms > 0 ? Math.min(distance - range + 2, ms * tick.dt) : 0;
  let { x: aimX, y: aimY } = target;
  const dx = aimX - monster.x;
  const dy = aimY - monster.y;
  const away = Math.sqrt(dx * dx + dy * dy);
  // Shifts the aim at a right angle to the line to the target, by the parity of the id. With the
  // target due east and a flank of 60, even ids aim 60 higher in y and odd ids 60 lower, so a
  // group spreads out.
  const flank = distance < FLANK_WITHIN ? rules.flankDistance(data) : 0;
  if (flank > 0 && away > 0) {
    const side = monster.id % 2 === 0 ? flank : -flank;
    aimX -= (dy / away) * side;
    aimY += (dx / away) * side;
  }
  // Covers both a monster that never moves and a step that would go too far from the camp.
  if (length <= 0 || leavesLeash(monster, data, aimX, aimY, length)) {
    turnTo(monster, target);
    return;
  }
  if (stepToward(monster, aimX, aimY, length, tick.dt, tick.navGrid)) return;
  if (tick.navGrid) stepRoundWall(monster, data, target, length, tick, tick.navGrid);
}

function leavesLeash(monster: Unit, data: MonsterData, x: number, y: number, length: number): boolean {
  const { campX = data.spawnX, campY = data.spawnY } = data;
  const away = dist(monster.x, monster.y, x, y);
  // Avoids a division by zero when the monster already stands on the aim point.
  if (away <= 0) return false;
  const nextX = monster.x + ((x - monster.x) / away) * length;
  const nextY = monster.y + ((y - monster.y) / away) * length;
  const after = dist(campX, campY, nextX, nextY);
  // The second condition lets a monster beyond the limit come back. With a limit of 700, a step
  // from 710 to 705 is allowed, one to 715 is not.
  return after > data.leashRadius + CHASE_SLACK && after > distanceToCamp(data, monster);
}

function stepRoundWall(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  length: number,
  tick: MonsterTick,
  navGrid: NonNullable<MonsterTick['navGrid']>,
): void {
  const scratch: FightScratch = monster.customState;
  const { now, dt } = tick;
  const { x, y } = monster;
  // Searches at most once per 0.45 s and keeps only the first waypoint, which is undefined when
  // the path is empty.
  if (scratch._wallPathAt === undefined || now - scratch._wallPathAt >= CHASE_PATH_EVERY_SEC) {
    scratch._wallNextWp = navGrid.findPath(x, y, target.x, target.y, 'neutral', true)[0];
    scratch._wallPathAt = now;
  }
  const next = scratch._wallNextWp;
  if (next && dist(x, y, next.x, next.y) > CHASE_WAYPOINT_REACHED) {
    if (stepToward(monster, next.x, next.y, length, dt, navGrid)) return;
  }
  // Reached when there is no waypoint, it is within 20 units or the step failed.
  turnTo(monster, target);
  const isKeptOff =
    distanceToCamp(data, monster) > data.leashRadius ||
    (isOutOfReachBehindWall(monster, target, navGrid) && isCampWalledOff(data, target, navGrid));
  // Adds to what `weighSituation` took in the same tick, for example 26 + 32 = 58 per second when
  // walled off. `stepFight` has already tested patience by now, so this loss counts from the next
  // tick.
  if (isKeptOff) losePatience(data, DRAIN.stuck * dt);
}
