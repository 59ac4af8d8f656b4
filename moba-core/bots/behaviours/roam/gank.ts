import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Whether the hero could start or go on with a gank now; changes nothing. */
export function isGankWindowOpen(
  _world: World,
  _hero: Unit,
  _role: SeatRole,
  _lane: LaneId,
  _tactical: TacticalMap,
  _profile: BotDifficultyProfile,
  _allies: readonly Unit[],
): boolean {
  return false;
}

/** Goes on with the hero's own gank, or calls for one against the best target. */
export function tryStartGank(_context: BotActionContext): boolean {
  return false;
}

/** Joins the gank that an ally has called on the hero's lane. */
export function tryJoinGank(_context: BotActionContext): boolean {
  return false;
}
