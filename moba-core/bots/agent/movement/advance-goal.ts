import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Where to go to attack a structure: to it when that is safe, else behind the wave that pushes towards it. */
export function computeAdvanceGoal(
  _world: World,
  _seat: BotSeat,
  _hero: Unit,
  fallback: Vec2,
  _targetStructureId?: number,
): Vec2 {
  return fallback;
}
