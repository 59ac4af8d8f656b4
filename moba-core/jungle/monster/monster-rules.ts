import type { MonsterTick } from '#core/jungle/monster/monster-tick';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

/** What camp and epic monsters do differently; everything else about a fight is the same for all. */
export interface MonsterRules {
  /** Share of its maximum health that a monster waiting at home in a soft reset regains in a second. */
  readonly softResetHealAtHome: number;
  /** Whom it may turn on by itself. */
  isPrey(unit: Unit): boolean;
  isValidTarget(monster: Unit, data: MonsterData, candidate: Unit, tick: MonsterTick): boolean;
  /** How far beyond the leash it still minds somebody who hurt it. */
  reachBeyondLeash(monster: Unit): number;
  onTargetSwitch(monster: Unit, data: MonsterData, tick: MonsterTick): void;
  /** The monster whose patience and resets it shares, if any. */
  findLeader(monster: Unit, data: MonsterData, tick: MonsterTick): Unit | null;
  /** With `withCamp` it takes its camp along. */
  beginSoftReset(monster: Unit, data: MonsterData, tick: MonsterTick, withCamp: boolean): void;
  beginHardReset(monster: Unit, data: MonsterData, tick: MonsterTick, withCamp: boolean): void;
  finishReset(monster: Unit, data: MonsterData): void;
  /** Its special attacks, before it closes in. Answers whether it may walk in this tick. */
  act(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): boolean;
  /** How far beside its target it aims when it closes in. */
  flankDistance(data: MonsterData): number;
}
