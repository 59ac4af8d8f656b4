import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { Vec2 } from '#core/model/basics';

/** Whether an unseen bush stands in the way of a walk. */
export interface FacecheckVerdict {
  /** With a `safeGoal`: walk there instead. Without: the bot has just looked into the bush and waits for this turn. */
  blocked: boolean;
  safeGoal?: Vec2;
}

/** Asked before a hero walks to a point while enemies are missing. */
export function checkAntiFacecheck(
  _context: BotActionContext,
  _goal: Vec2,
  _allowDetour = true,
): FacecheckVerdict {
  return { blocked: false };
}
