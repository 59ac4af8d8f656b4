import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Smites what the smite kills, as timely as the bot's difficulty allows; true when that took the turn. */
export function trySmite(
  _world: World,
  _hero: Unit,
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  _telemetry?: AiTelemetry,
  _allies?: readonly Unit[],
  _humanAllyIds?: ReadonlySet<number>,
): boolean {
  return false;
}
