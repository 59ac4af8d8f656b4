import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface WardingResult {
  /** For the seat's `lastWardAt`. */
  newLastWardAt: number;
  /** The hero is busy with an enemy ward or trap; placing a ward does not end its turn. */
  actionTaken: boolean;
  /** A place worth walking to. */
  moveToWardPos?: Vec2;
  wardPriority?: number;
  isSweepPatrol?: boolean;
}

/** Clears enemy wards, sweeps, and places wards where the team wants them. */
export function runWarding(
  _world: World,
  _hero: Unit,
  _role: SeatRole,
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  lastWardAt: number,
  _telemetry?: AiTelemetry,
  _allowMove = true,
  _order: MacroOrder = 'LANING',
): WardingResult {
  return { newLastWardAt: lastWardAt, actionTaken: false };
}
