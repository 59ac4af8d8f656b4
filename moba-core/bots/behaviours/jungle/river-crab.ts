import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { Unit } from '#core/model/unit';

/** Attacks a river crab, or runs to where it will be; always acts. */
export function chaseScuttleCrab({ attackUnit }: BotActionContext, crab: Unit): void {
  attackUnit(crab.id);
}
