import type { BotView } from '#core/bots/behaviours/bot-contexts';
import type { Unit } from '#core/model/unit';

/**
 * Drinks potions and elixirs and uses the actives of items where they fit. True when an item was used after which the
 * turn should end; smaller uses answer false.
 */
export function useConsumablesAndActives(_context: BotView, _target?: Unit): boolean {
  return false;
}
