import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The ally to whom the jungler should leave the buff of a monster. */
export function planBuffHandoff(
  _world: World,
  _jungler: Unit,
  _monster: Unit,
  _allies: readonly Unit[],
  _humanAllyIds?: ReadonlySet<number>,
  _tactical?: TacticalMap,
): Unit | null {
  return null;
}

/** Walks to a buff that the jungler leaves to this hero, and takes it. */
export function takeBuffHandoff(_context: BotActionContext): boolean {
  return false;
}
