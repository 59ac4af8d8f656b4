/*
 * Answers each request for a strategic teleport with false and leaves its arguments untouched, so
 * the result tells a caller that no channel has begun.
 */
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Teleports to a far defence, fight or lane; true when the channel began. */
export function tryStrategicTeleport(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  _order: MacroOrder,
  _assignment: MemberAssignment,
  _lane: LaneId,
  _tier: BotDifficultyProfile,
  _tactical: TacticalMap,
  _visibleEnemies: readonly Unit[],
  _takeover = false,
): boolean {
  // The hero has been given no order here, so its turn is still free for another action.
  return false;
}
