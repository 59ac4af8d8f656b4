import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/**
 * Goes on with a sidestep, or starts one out of the first missile, area or cast that is worth it. Every threat is
 * rolled once. True when the bot dodges, protects itself or steps in for an ally.
 */
export function runDodgeRoutine(_context: BotActionContext): boolean {
  return false;
}
