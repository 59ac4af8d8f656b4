import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** Takes part in the team's raid on an enemy buff or a river crab. */
export function runBuffRaid(_context: BotActionContext): boolean {
  return false;
}
