import type { World } from '#core/model/world-api';

const LONGEST_SEC = 600;
const SHARE_OF_WAY_TO_BARON = 0.5;

/** Whether laners stay in their lane. Modes in which everything comes earlier leave less time for it. */
export function isLaningPhase({ timeSec, mode }: Pick<World, 'timeSec' | 'mode'>): boolean {
  return timeSec < Math.min(LONGEST_SEC, SHARE_OF_WAY_TO_BARON * mode.baronFirstSpawnSec);
}
