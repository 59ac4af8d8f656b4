import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** Lies in wait in a bush ahead of enemies, keeps their vision out of it, and springs on whoever comes close. */
export function tryBushAmbush(_context: BotActionContext): boolean {
  return false;
}
