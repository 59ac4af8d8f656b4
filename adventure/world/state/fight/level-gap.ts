import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

/** Mobs this many levels above the player are still fought on equal terms. */
const EQUAL_WITHIN = 2;
/** One level further up is hardly noticed, three are deadly. */
const OUTMATCHED = { damage: 1, resistance: 50 };

/*
 * Players must run away from mobs far above their level, however well they fight: these hit much harder and hardly
 * feel anything. In activities, the mobs' strength already follows the player's.
 */

export function damageMultOf(state: WorldState, mob: WorldMob): number {
  return 1 + OUTMATCHED.damage * menaceOf(state, mob);
}

export function extraResistanceOf(state: WorldState, mob: WorldMob): number {
  return OUTMATCHED.resistance * menaceOf(state, mob);
}

function menaceOf({ player }: WorldState, { level, activityTag, isHero }: WorldMob): number {
  const levels = level - player.level - EQUAL_WITHIN;
  return levels <= 0 || activityTag || isHero ? 0 : levels * levels;
}
