import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';
import { hasChanceToCast, tryCombo } from '#core/bots/behaviours/casting/combo';
import { clumsinessOf } from '#core/bots/difficulty/difficulty-profile';

const LONGEST_AIM_SEC = 0.8;
/** A chance that was gone for longer has to be seen anew. */
const CHANCE_GAP_SEC = 0.35;

/** In the rush of a fight it takes a moment from the chance for a skill to its cast; weaker bots need longer. */
export function castAfterAiming(fight: BotCombatContext): boolean {
  const { world, hero, tier } = fight;
  const aimSec = LONGEST_AIM_SEC * clumsinessOf(tier);
  if (aimSec > 0) {
    if (!hasChanceToCast(fight)) return false;
    const now = world.timeSec;
    const memory = botMemory(hero);
    if (now - memory._castChanceLastAt > CHANCE_GAP_SEC) memory._castChanceSince = now;
    memory._castChanceLastAt = now;
    if (now - memory._castChanceSince < aimSec) return false;
  }
  return tryCombo(fight);
}
