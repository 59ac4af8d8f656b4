import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { Vec2 } from '#core/model/basics';

/** The last resort against a threat that cannot be walked away from: a shield, stasis or a flash. */
export function tryDefensiveEmergency(
  _context: BotActionContext,
  _safePoint: Vec2,
  _severe: boolean,
  _threat?: Vec2,
): boolean {
  return false;
}
