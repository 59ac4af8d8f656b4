import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { dist } from '#core/kernel/geometry';

/** After this time without a hit a hero asks itself whether it will ever catch up. */
const PATIENCE_SEC = 2.2;
/** A prey this weak is worth a longer run. */
const WEAK_HEALTH = 0.15;
const WEAK_PATIENCE_SEC = 4.5;
const OUT_OF_REACH = 120;
const LEAST_SPEED = 120;
const GAIN = 1.08;

/** Whether the target runs away and the hero cannot catch up. */
export function isFutileChase({ world, hero, target }: BotCombatContext): boolean {
  const patienceSec = healthRatio(target) < WEAK_HEALTH ? WEAK_PATIENCE_SEC : PATIENCE_SEC;
  if (world.timeSec - hero.lastHeroDamageDealtAt < patienceSec) return false;
  if (isInAttackRange(hero, target, OUT_OF_REACH)) return false;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  const { x, y, vx, vy } = target;
  const awaySpeed = (vx * (x - hero.x) + vy * (y - hero.y)) / distance;
  return awaySpeed > LEAST_SPEED && hero.stats.ms < awaySpeed * GAIN;
}
