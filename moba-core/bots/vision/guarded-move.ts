import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { checkAntiFacecheck } from '#core/bots/vision/facecheck';

/** Walks to a point, but not blindly past an unseen bush. */
export function moveWithAntiFacecheck(
  context: BotActionContext,
  x: number,
  y: number,
  urgent: boolean,
  allowWard = true,
): void {
  const { blocked, safeGoal } = checkAntiFacecheck(context, { x, y }, allowWard);
  if (!blocked) context.moveTo(x, y, urgent);
  else if (safeGoal) context.moveTo(safeGoal.x, safeGoal.y);
}
