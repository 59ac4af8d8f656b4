import type { Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Damage that a minion will take within a short time, the bot's own left out. */
export interface IncomingDamagePrediction {
  /** All of it. */
  exactDmg: number;
  /** Missiles of minions that fly already. */
  inFlightDmg: number;
  towerDmg: number;
}

/** The higher the skill, from 0 to 1, the more sources count. */
export function predictIncomingDamage(
  _world: World,
  _unit: Unit,
  _attackingTeam: Team,
  _turret: Unit | undefined,
  _horizonSec: number,
  _units: readonly Unit[],
  _predictionSkill: number,
): IncomingDamagePrediction {
  return { exactDmg: 0, inFlightDmg: 0, towerDmg: 0 };
}
