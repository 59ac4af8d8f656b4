import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Looks into an unseen place with a skill that reveals it, or shoots through it. */
export function castScoutingSkill(
  _world: World,
  _hero: Unit,
  _x: number,
  _y: number,
  _profile: BotDifficultyProfile,
  _telemetry?: AiTelemetry,
): boolean {
  return false;
}
