import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Runs out of the reach of a turret that shoots at the hero, or is about to; true when the hero set out. */
export function tryEscapeTurretAggro(
  _world: World,
  _seat: BotSeat,
  _hero: Unit,
  _tactical: TacticalMap,
): boolean {
  return false;
}
