import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** Steps into a skillshot that would hit a hurt carry; true when the bot set out. */
export function tryBodyBlockSkillshot(_context: BotActionContext): boolean {
  return false;
}
