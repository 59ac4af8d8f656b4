import type { FogMemory } from '#core/bots/awareness/fog-memory';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Whether a recall that starts now would come to its end, and what is in the way. */
export interface RecallSafety {
  /** None of the flags below is set. */
  safe: boolean;
  combatBlocked: boolean;
  turretBlocked: boolean;
  enemyTooClose: boolean;
  minionTooClose: boolean;
  exposedInEnemyHalf: boolean;
  /** The first flag that is set. */
  reason: 'combat' | 'turret' | 'enemy' | 'minion' | 'exposed' | 'ok';
}

export interface RecallSafetyOptions {
  /** Seconds without damage; 4.5 when absent. */
  minOutOfDamageSec?: number;
  /** The enemy half counts as safe without a bush. */
  allowOwnHalfOpen?: boolean;
}

export function assessRecallSafety(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  _enemies: readonly Unit[],
  _fogMemory?: FogMemory,
  _options?: RecallSafetyOptions,
): RecallSafety {
  return {
    safe: false,
    combatBlocked: true,
    turretBlocked: false,
    enemyTooClose: false,
    minionTooClose: false,
    exposedInEnemyHalf: false,
    reason: 'combat',
  };
}

/** Whether something burns the hero, or a missile is on its way to it. */
export function hasIncomingDamageOverTime(_world: World, _hero: Unit, _nowSec: number): boolean {
  return false;
}
