import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A place from which a bot watches a way. */
export interface VisionSpot extends Vec2 {
  /** 0 for none. */
  bushId: number;
}

/** Where the hero should stand to hold vision: as the commander says, or a support ahead of its carry. */
export function computeHoldVisionSpot(
  _world: World,
  _seat: BotSeat,
  _hero: Unit,
  _archetype: BotArchetype,
  _profile: BotDifficultyProfile,
  _assignment: MemberAssignment | undefined,
  _allies: readonly Unit[],
  _tactical: TacticalMap,
  _order: MacroOrder,
): VisionSpot | undefined {
  return undefined;
}
