import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** What a jungler does between fights: camps and crabs by its route, ganks, help for lanes. True when it acted. */
export function runJungleRoutine(_context: BotActionContext): boolean {
  return false;
}
