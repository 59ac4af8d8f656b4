import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';

/** Casts at most one skill at the target, at the pace of the bot's difficulty; true when one was cast. */
export function tryCombo(_context: BotCombatContext): boolean {
  return false;
}

export function runPkJianxianCombo(_context: BotCombatContext, _distance: number): boolean {
  return false;
}

/** Works through the casts that `planSkillCasts` draws up. */
export function runGenericCombo(_context: BotCombatContext): boolean {
  return false;
}
