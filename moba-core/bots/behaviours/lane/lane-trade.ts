import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** Pokes an enemy laner, trades attacks with it, or steps back in between. */
export function tryLaneTrade(_context: BotActionContext, _laneMinionCount: number): boolean {
  return false;
}
