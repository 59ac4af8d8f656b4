import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';

/*
 * New players must be able to beat a beginner. So it fights in short bouts, stands still in between, and does
 * not chase anybody.
 */

const BEGINNERS_MISTAKES = 0.35;
const BOUT_SEC = 1.6;
/** Pause between two bouts, for a mistake rate of 1. */
const PAUSE_SEC = 14;

export function isBeginner({ tier }: Pick<BotCombatContext, 'tier'>): boolean {
  return tier.mistakeRate >= BEGINNERS_MISTAKES;
}

export function hesitates(fight: BotCombatContext): boolean {
  if (!isBeginner(fight)) return false;
  const memory = botMemory(fight.hero);
  const { timeSec: now } = fight.world;
  if (now - memory._boutBeganAt > BOUT_SEC + PAUSE_SEC * fight.tier.mistakeRate) memory._boutBeganAt = now;
  return now - memory._boutBeganAt > BOUT_SEC;
}
