import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { countHeld, findBuffByKey } from '#core/combat/unit-loadout';
import type { Unit } from '#core/model/unit';

const LEAST_WAVE_SKILL = 0.5;
const WORN = 0.45;
/** With gold for an item, less is reason enough. */
const RICH = { gold: 800, health: 0.58 };

/**
 * Whether an early laner should push its wave away and go home behind it. That costs it a few creeps; being driven home
 * in the middle of a wave costs more than a whole one.
 */
export function isHomesick({ world, hero, role, tier }: BotActionContext): boolean {
  if (role === 'jungle' || role === 'support' || tier.waveControlSkill < LEAST_WAVE_SKILL) return false;
  if (world.timeSec >= LANING_UNTIL_SEC || !world.mode.allowRecall) return false;
  if (healthRatio(hero) >= (hero.gold >= RICH.gold ? RICH.health : WORN)) return false;
  return !hasPotion(hero);
}

/** In the bag, or at work. */
function hasPotion(hero: Unit): boolean {
  return countHeld(hero, 'c_hp') > 0 || Boolean(findBuffByKey(hero, 'consumable_hp_pot'));
}
