import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Flashes towards a nearly dead enemy just out of reach, and attacks it; true when the hero flashed. */
export function tryOffensiveKillFlash(
  _world: World,
  _seat: BotSeat,
  _hero: Unit,
  _tier: BotDifficultyProfile,
  _takeover: boolean,
  _target: Unit,
  _allies: readonly Unit[],
  _visibleEnemies: readonly Unit[],
): boolean {
  return false;
}
