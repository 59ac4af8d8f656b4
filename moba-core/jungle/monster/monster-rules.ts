import type { MonsterTick } from '#core/jungle/monster/monster-tick';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

/**
 * The rules that differ between camp monsters and epic monsters. Everything else about a fight is shared.
 */
export interface MonsterRules {
  /** Share of maximum health restored per second while waiting at home in a soft reset. */
  readonly softResetHealAtHome: number;
  /** Units it may choose as a target by itself. */
  isPrey(unit: Unit): boolean;
  isValidTarget(monster: Unit, data: MonsterData, candidate: Unit, tick: MonsterTick): boolean;
  /** How far beyond the leash it still reacts to attackers. */
  reachBeyondLeash(monster: Unit): number;
  onTargetSwitch(monster: Unit, data: MonsterData, tick: MonsterTick): void;
  /** The monster whose patience and resets it shares, or nothing. */
  findLeader(monster: Unit, data: MonsterData, tick: MonsterTick): Unit | null;
  /** `withCamp` also resets the rest of its camp. */
  beginSoftReset(monster: Unit, data: MonsterData, tick: MonsterTick, withCamp: boolean): void;
  beginHardReset(monster: Unit, data: MonsterData, tick: MonsterTick, withCamp: boolean): void;
  finishReset(monster: Unit, data: MonsterData): void;
  /**
   * Performs special attacks before it moves towards its target. Returns whether it may still move in this
   * tick.
   */
  act(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): boolean;
  /** Sideways offset from its target, so that several monsters surround it. */
  flankDistance(data: MonsterData): number;
}
