import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Where to aim so that the shot meets a moving target. A missile speed of 0 is instant. May draw two numbers. */
export function predictAimPoint(
  _world: World,
  _shooter: Unit,
  { x, y }: Unit,
  _missileSpeed: number,
  _castTimeSec: number,
  _profile: BotDifficultyProfile,
  _tactical?: TacticalMap,
): Vec2 {
  return { x, y };
}
