/*
 * Decides each tick whether a monster returns home, idles or fights, and keeps the patience that
 * drives this choice. `stepMonster` gives a reset precedence over a target, so aggro alone does
 * not interrupt a return. In a fight the order matters: attacks are noted, a target is chosen,
 * patience is adjusted, and only then does the monster reset or act. Movement is delegated:
 * `walkMonsterHome` brings it back and reports a stall, while `closeIn` chases and can take
 * patience as well. These helpers share the monster's `customState` with the timers used here.
 */
import {
  canWalk,
  closeIn,
  isCampWalledOff,
  isOutOfReachBehindWall,
} from '#core/jungle/monster/monster-chase';
import { forgetWalkHome, walkMonsterHome } from '#core/jungle/monster/monster-motion';
import { isInHardReset, placeAtHome, type ResetScratch } from '#core/jungle/monster/monster-resets';
import type { MonsterRules } from '#core/jungle/monster/monster-rules';
import { chooseTarget } from '#core/jungle/monster/monster-targets';
import { distanceToCamp, edgeDistance, type MonsterTick } from '#core/jungle/monster/monster-tick';
import { dist } from '#core/kernel/geometry';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

/*
 * One tick of any monster: it idles at home, fights, or returns in a soft or hard reset. Its patience
 * decides: it drops while the monster is pulled away, cannot reach its target or is left alone, and
 * recovers while it fights at its camp.
 */

export const FULL_PATIENCE = 100;

/** Distance beyond the leash at which a monster resets at once. */
const HARD_RESET_SLACK = 260;

/**
 * Mainly matters where patience does not drain, such as outside the leash with an unblocked target
 * inside it. A quiet fight within the leash runs out of patience first, after at most about 6 +
 * 100 / 34 = 9 s.
 */
const NO_COMBAT_RESET_SEC = 12;
const QUIET_SEC = 6;
/** How long walls must separate a monster from its target before it loses patience. */
const WALLED_OFF_SEC = 1.2;
/** How long the fight must stay at the camp before patience recovers. */
const HELD_IN_CAMP_SEC = 1.8;

/** Patience lost per second in each situation. */
const DRAIN = {
  noTarget: 44,
  outOfSight: 28,
  dragged: 24,
  draggedMost: 62,
  walledOff: 32,
  quiet: 34,
};
/** Added to `dragged` for each 100 units beyond the leash. */
const DRAIN_PER_100 = 14;
/**
 * Added per second. Fighting at the camp brings patience from 40 back to 100 in 2.5 s.
 */
const RECOVERY = { fighting: 24, idle: 20 };

const IDLE = { homeRadius: 45, walkSpeed: 320, stallSec: 3.5, healPerSec: 0.15, healAfterSec: 3 };
const SOFT_RESET = { homeRadius: 38, walkSpeed: 260, stallSec: 3.5, healPerSec: 0.06 };
/**
 * The fastest walk and the fastest healing of the three: half of maximum health per second.
 */
const HARD_RESET = { homeRadius: 35, walkSpeed: 550, stallSec: 2.5, healPerSec: 0.5 };

/**
 * Describes the same `customState` object that the chase and the walk home use, so field names
 * must not clash with theirs.
 */
export interface FightScratch extends ResetScratch {
  _monsterLastAtkSeq?: number;
}

/** Runs every tick for every monster; allocates only for the rare path around a wall. */
export function stepMonster(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  // Patience must be a number before a branch runs, since arithmetic on undefined would give NaN.
  data.patience ??= FULL_PATIENCE;
  if (isInHardReset(data)) stepHardReset(monster, data, tick, rules);
  else if (data.resetPhase === 'soft') stepSoftReset(monster, data, tick, rules);
  else if (data.aggroTargetId === null) stepIdle(monster, data, tick, rules);
  else stepFight(monster, data, tick, rules);
}

// ---------------------------------------------------------------- going home

function stepHardReset(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now, dt, navGrid } = tick;
  data.resetting = true;
  data.resetPhase = 'hard';
  regain(monster, HARD_RESET.healPerSec * dt);
  // Once within 35 units the monster is placed at home and waits there, healing, until it is
  // healthy or its untargetable time has passed.
  if (distanceHome(monster, data) <= HARD_RESET.homeRadius) {
    placeAtHome(monster, data);
    if (isHealthy(monster) || now >= data.resetUntargetableUntil) rules.finishReset(monster, data);
    return;
  }
  const { walkSpeed, stallSec } = HARD_RESET;
  // The final `true` allows it to pass straight through walls when following a path fails. The
  // walk reports a stall after 2.5 s without getting more than 24 units closer than its best
  // distance, and the reset ends then too.
  if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, true)) {
    rules.finishReset(monster, data);
  }
}

function stepSoftReset(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now, dt, navGrid } = tick;
  const isOver = now >= (data.softResetUntil ?? 0);
  // Checked first, so a monster pushed far out does not go on with the slow walk.
  if (distanceToCamp(data, monster) > data.leashRadius + HARD_RESET_SLACK) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  if (distanceHome(monster, data) <= SOFT_RESET.homeRadius) {
    placeAtHome(monster, data);
    regain(monster, rules.softResetHealAtHome * dt);
    if (isHealthy(monster) || isOver) rules.finishReset(monster, data);
    return;
  }
  regain(monster, SOFT_RESET.healPerSec * dt);
  // Time ran out away from home, so the faster hard reset takes over.
  if (isOver) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  // Time and healing go on while crowd control, a dash or a displacement keeps the monster from
  // walking.
  if (!canWalk(monster)) return;
  const { walkSpeed, stallSec } = SOFT_RESET;
  // The final `false` forbids passing through walls: a blocked monster needs a path, or it stalls
  // after 3.5 s.
  if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, false)) {
    rules.finishReset(monster, data);
  }
}

/** Heals while waiting for attackers. Most monsters are idle most of the time, so this must be cheap. */
function stepIdle(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const isHome = monster.x === data.spawnX && monster.y === data.spawnY;
  // Leaves early only when the rest would change nothing: no distance to walk, no patience to
  // refill and no health to restore. The position must match exactly; a monster 1 unit off goes
  // through the full step.
  if (isHome && data.patience >= FULL_PATIENCE && monster.hp >= monster.stats.maxHp) return;
  const { now, dt, navGrid } = tick;
  const fromHome = distanceHome(monster, data);
  if (fromHome > IDLE.homeRadius) {
    const { walkSpeed, stallSec } = IDLE;
    if (walkMonsterHome(monster, data, walkSpeed, now, dt, navGrid, stallSec, false)) {
      rules.finishReset(monster, data);
      return;
    }
  } else if (fromHome >= 2) {
    monster.vx = 0;
    monster.vy = 0;
    // Without this, old progress would end the next walk at once. With a best distance of 30 left
    // over, a new walk from 200 units is no improvement, and the old timestamp already lies more
    // than `stallSec` back.
    forgetWalkHome(monster);
  }
  data.patience = Math.min(FULL_PATIENCE, data.patience + RECOVERY.idle * dt);
  if (monster.hp < monster.stats.maxHp && now - data.lastDamagedByHeroAt >= IDLE.healAfterSec) {
    regain(monster, IDLE.healPerSec * dt);
  }
}

function regain(monster: Unit, share: number): void {
  const { maxHp } = monster.stats;
  // Capped at the maximum, so a long tick cannot overheal.
  monster.hp = Math.min(maxHp, monster.hp + maxHp * share);
}

function isHealthy(monster: Unit): boolean {
  // The margin of 1 keeps a tiny remainder from delaying the end of a reset.
  return monster.hp >= monster.stats.maxHp - 1;
}

function distanceHome(monster: Unit, data: MonsterData): number {
  return dist(monster.x, monster.y, data.spawnX, data.spawnY);
}

// ---------------------------------------------------------------- fighting

function stepFight(monster: Unit, data: MonsterData, tick: MonsterTick, rules: MonsterRules): void {
  const { now } = tick;
  noteAttacks(monster, data, now);
  const target = chooseTarget(monster, data, tick, rules);
  // The later of the two times counts, so either side's attacks keep the fight alive.
  const lastCombatAt = Math.max(data.lastDamagedByHeroAt, data.lastAttackDealtAt ?? Number.NEGATIVE_INFINITY);

  if (distanceToCamp(data, monster) > data.leashRadius + HARD_RESET_SLACK) {
    rules.beginHardReset(monster, data, tick, true);
    return;
  }
  const leader = rules.findLeader(monster, data, tick);
  // With a leader, neither the missing-target drain nor `weighSituation` applies; patience comes
  // from the leader alone.
  if (leader?.monsterData) {
    if (followLeader(monster, data, leader.monsterData, tick, rules)) return;
  } else if (!target) {
    data.inCampSince = undefined;
    losePatience(data, DRAIN.noTarget * tick.dt);
  } else {
    weighSituation(monster, data, target, lastCombatAt, tick);
  }

  if (now - lastCombatAt >= NO_COMBAT_RESET_SEC) {
    rules.beginHardReset(monster, data, tick, true);
  } else if (data.patience <= 0) {
    // Patience is clamped at 0, so this is met exactly when it is used up.
    rules.beginSoftReset(monster, data, tick, true);
  } else if (target) {
    monster.autoAttack.targetId = target.id;
    // The monster approaches only if `act` returns true; `closeIn` then checks range, windup and
    // leash itself.
    if (rules.act(monster, data, target, tick)) {
      closeIn(monster, data, target, rules.flankDistance(data), tick);
    }
  }
}

/** An attack counts as soon as its windup starts. */
function noteAttacks(monster: Unit, data: MonsterData, now: number): void {
  const scratch: FightScratch = monster.customState;
  const { attackSeq } = monster.autoAttack;
  // A monster that has not attacked is compared with 0, so a sequence number of 0 does not count
  // as combat.
  if (attackSeq <= (scratch._monsterLastAtkSeq ?? 0)) return;
  scratch._monsterLastAtkSeq = attackSeq;
  data.lastAttackDealtAt = now;
}

/** Returns whether the monster joined its leader's reset. */
function followLeader(
  monster: Unit,
  data: MonsterData,
  leader: MonsterData,
  tick: MonsterTick,
  rules: MonsterRules,
): boolean {
  data.patience = leader.patience ?? FULL_PATIENCE;
  if (isInHardReset(leader)) {
    rules.beginHardReset(monster, data, tick, false);
    return true;
  }
  // A leader in neither reset leaves the follower fighting with the copied patience.
  if (leader.resetPhase !== 'soft') return false;
  rules.beginSoftReset(monster, data, tick, false);
  return true;
}

/** Updates patience by the positions of the monster and its target, and by walls between them. */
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
  const isWalledOff = isBlocked && isCampWalledOff(data, target, navGrid);
  // A walled-off target counts as outside even if it stands within the leash radius.
  const isTargetInside = !isWalledOff && distanceToCamp(data, target) <= leashRadius;
  const fromCamp = distanceToCamp(data, monster);
  const isPatient = now < (data.patienceGraceUntil ?? 0);

  if (fromCamp > leashRadius) {
    if (isTargetInside && !isBlocked) return;
    // Leaving the camp restarts the 1.8 s needed for recovery, even during the grace period.
    data.inCampSince = undefined;
    if (isPatient) return;
    const dragged = Math.min(
      DRAIN.draggedMost,
      DRAIN.dragged + (DRAIN_PER_100 * (fromCamp - leashRadius)) / 100,
    );
    // If the target is inside here, a wall must be blocking it, which costs a flat 28 per second.
    // Otherwise the cost rises with distance: 150 units beyond the leash give 24 + 21 = 45.
    losePatience(data, (isTargetInside ? DRAIN.outOfSight : dragged) * dt);
    return;
  }
  if (isWalledOff) {
    scratch._backWallSince ??= now;
    // Short breaks in reach are forgiven: until 1.2 s have passed, patience neither drains nor
    // recovers.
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
  // A target outside the leash still allows recovery if it is within attack range plus 80.
  if (fromCamp > 0.96 * leashRadius || (!isTargetInside && distance > range + 80)) return;
  data.inCampSince ??= now;
  if (now - data.inCampSince < HELD_IN_CAMP_SEC) return;
  data.patience = Math.min(FULL_PATIENCE, data.patience + RECOVERY.fighting * dt);
}

function losePatience(data: MonsterData, amount: number): void {
  // Stops at 0, so that recovery starts from there and not from a debt.
  data.patience = Math.max(0, data.patience - amount);
}
