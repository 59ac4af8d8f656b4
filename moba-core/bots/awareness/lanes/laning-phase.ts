import { CLASSIC_RULES } from '#core/map/mode-rules';
import type { World } from '#core/model/world-api';

const LANING_SEC = 600;

/**
 * How far the match is: the time at which a classic match has come as far. Modes whose baron comes earlier
 * leave less time for everything.
 */
export function matchStageSec({ timeSec, mode }: Pick<World, 'timeSec' | 'mode'>): number {
  return (timeSec * CLASSIC_RULES.baronFirstSpawnSec) / mode.baronFirstSpawnSec;
}

/** Whether laners stay in their lane. */
export function isLaningPhase(world: Pick<World, 'timeSec' | 'mode'>): boolean {
  return matchStageSec(world) < LANING_SEC;
}
