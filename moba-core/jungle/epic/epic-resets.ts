/*
 * Starts and ends the resets of epic monsters on top of the common enter functions, adding logs,
 * counts and the fields special to these monsters. finishEpicMonsterReset undoes what a fight has
 * changed: phase, roar, eye, facing lock and attack speed.
 */
import { logMonster } from '#core/jungle/monster/monster-log';
import {
  countReset,
  enterFullReset,
  enterHardReset,
  enterSoftReset,
} from '#core/jungle/monster/monster-resets';
import { setMonsterBaseAttackSpeed } from '#core/jungle/monster/monster-stats';
import type { MonsterData } from '#core/model/monsters';
import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

export const BARON_ATTACK_SPEED = { calm: 0.625, frenzied: 0.8125 };
export const ELDER_ATTACK_SPEED = { calm: 0.5, enraged: 0.6 };

/** Pits open towards the middle of the map. */
const DRAGON_FACING = 0.25 * Math.PI;
const BARON_FACING = -0.75 * Math.PI;

/** Fields that epic monsters store in their `customState`. */
export interface EpicScratch {
  _baronLastSeq?: number;
  _dragonBaseAs?: number;
  _pioneerFacingLockUntil?: number;
}

export function beginEpicSoftReset(
  monster: Unit,
  data: MonsterData,
  now: number,
  telemetry?: TelemetrySink,
): void {
  enterSoftReset(monster, data, now);
  // The soft reset is logged only if countReset returns true; the hard one below is logged either
  // way.
  if (countReset(monster, telemetry))
    logMonster(telemetry, now, monster, 'soft reset (6s, 6% maxHP/s)', { monsterType: data.monsterType });
}

export function beginEpicHardReset(
  monster: Unit,
  data: MonsterData,
  now: number,
  telemetry?: TelemetrySink,
): void {
  enterHardReset(monster, data, now);
  countReset(monster, telemetry);
  logMonster(telemetry, now, monster, 'hard patience reset', { monsterType: data.monsterType });
}

export function finishEpicMonsterReset(monster: Unit, data: MonsterData): void {
  enterFullReset(monster, data);
  data.phase = 1;
  data.wakeRoarDone = false;
  // Lies before any match time, so the eye is shut; with the cooldown at 0 it can open as soon as
  // the next fight begins.
  data.eyeOpenUntil = -999;
  data.eyeCooldownUntil = 0;
  const scratch: EpicScratch = monster.customState;
  scratch._pioneerFacingLockUntil = 0;
  switch (data.monsterType) {
    case 'baron':
      setMonsterBaseAttackSpeed(monster, BARON_ATTACK_SPEED.calm);
      // Attacks made before the reset count as handled, so they cannot mark a target in the next
      // fight.
      scratch._baronLastSeq = monster.autoAttack.attackSeq;
      break;
    case 'elder_dragon':
      setMonsterBaseAttackSpeed(monster, ELDER_ATTACK_SPEED.calm);
      break;
    case 'dragon':
      // Unset if the dragon has not roared yet; its speed is then left alone.
      if (scratch._dragonBaseAs !== undefined) setMonsterBaseAttackSpeed(monster, scratch._dragonBaseAs);
      break;
  }
  // A monster with its own spawn facing is not turned here. The pioneer shares the baron's
  // direction.
  if (data.spawnFacing !== undefined) return;
  const isDragon = data.monsterType === 'dragon' || data.monsterType === 'elder_dragon';
  monster.facing = isDragon ? DRAGON_FACING : BARON_FACING;
}
