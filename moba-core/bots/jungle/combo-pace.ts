import { alwaysHappens, type BotActionContext, type RollChance } from '#core/bots/turn/bot-contexts';

/**
 * How a bot decides whether to use skills on monsters: strong bots always do, weak ones less often.
 * Undefined if it uses none this turn.
 */
export function pacedRolls(
  { world, tier }: BotActionContext,
  fluentRate: number,
  leastPace: number,
): RollChance | undefined {
  if (tier.comboBasicRate >= fluentRate) return alwaysHappens;
  const pace = Math.max(leastPace, tier.comboBasicRate);
  const { ai } = world.rng;
  if (ai.next() >= pace) return undefined;
  return (probability) => ai.next() < Math.min(probability, pace);
}
