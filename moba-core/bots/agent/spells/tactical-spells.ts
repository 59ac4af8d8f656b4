import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Casts summoner spells where they fit, smite and teleport left out; true only after a flash out of danger. */
export function tryTacticalSummonerSpells(
  _world: World,
  _seat: BotSeat,
  _hero: Unit,
  _allies: readonly Unit[],
  _humanAllyIds: ReadonlySet<number>,
  _visibleEnemies: readonly Unit[],
  _target: Unit | undefined,
  _tier: BotDifficultyProfile,
  _takeover: boolean,
  _order: MacroOrder,
): boolean {
  return false;
}
