import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { leaveTurretReach } from '#core/bots/agent/brain/opening-steps';
import { clumsinessOf } from '#core/bots/difficulty/difficulty-profile';

const CYCLE_SEC = 6;
const MOST_LAPSE_SHARE = 0.5;
/** The golden section spreads the lapses of any number of heroes evenly over the cycle. */
const PHASE_PER_HERO = 0.618;
const HEAT_SEC = 2;

/**
 * In the heat of a fight people lose their heads for a moment: they go on hitting or running, and neither cast nor
 * dodge nor think again. Only a turret still wakes them.
 */
export function haveTunnelVision(turn: BrainTurn): boolean {
  const { context, now } = turn;
  const { hero, tier } = context;
  if (now - Math.max(hero.lastHeroDamageTakenAt, hero.lastHeroDamageDealtAt) > HEAT_SEC) return false;
  const phase = (now / CYCLE_SEC + hero.id * PHASE_PER_HERO) % 1;
  if (phase >= MOST_LAPSE_SHARE * clumsinessOf(tier) || !isHittingOrRunning(turn)) return false;
  leaveTurretReach(turn);
  return true;
}

function isHittingOrRunning({ seat, context: { world, hero } }: BrainTurn): boolean {
  const { targetId } = hero.autoAttack;
  if (targetId !== null) return world.getUnit(targetId)?.kind === 'hero';
  return seat.retreating && hero.moveWaypoints.length > 0;
}
