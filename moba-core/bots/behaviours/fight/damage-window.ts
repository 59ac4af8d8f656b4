import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Damage that one unit can put on another in the next two seconds. Runs several times for each judged fight. */
export function estimateAttackDamageWindow(
  _world: World,
  _attacker: Unit,
  _target: Unit,
  _attackerAllies: readonly Unit[],
  _attackerEnemies: readonly Unit[],
  _profile: BotDifficultyProfile,
  _tactical?: TacticalMap,
): number {
  return 0;
}
