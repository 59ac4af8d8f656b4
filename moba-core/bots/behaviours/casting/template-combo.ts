import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';

/** The combo of heroes of the template kit: line shot, self buff, cone and ground zone. */
export function runTemplateHeroCombo(_context: BotCombatContext, _distance: number): boolean {
  return false;
}
