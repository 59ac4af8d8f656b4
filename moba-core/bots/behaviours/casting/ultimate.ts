import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';

/** Whether the target is worth the ultimate. */
export function shouldCastUltimate(
  _context: BotCombatContext,
  _inCombo = false,
  _meleeCaster = false,
): boolean {
  return false;
}

/** The same as part of a combo, with the conditions of single heroes. */
export function canUltExecute(_context: BotCombatContext, _distance: number): boolean {
  return false;
}
