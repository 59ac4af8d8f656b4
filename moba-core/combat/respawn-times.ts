import { ECONOMY_CONFIG } from '#core/model/economy-config';

/**
 * Until this time only the hero's level counts; between here and the later time the factor grows to its
 * full value.
 */
const LATE_GAME_FROM_SEC = 900;
const LATE_GAME_FULL_SEC = 2400;

/**
 * Seconds that a hero stays dead: by its level, growing evenly to `maxMult` times as much in the late
 * game, never above `maxSec`. Both limits come from the mode rules.
 */
export function respawnDelaySec(
  level: number,
  timeSec: number,
  maxSec = ECONOMY_CONFIG.respawn.maxSec,
  maxMult = 1.6,
): number {
  const { byLevel } = ECONOMY_CONFIG.respawn;
  const base = byLevel[Math.max(1, Math.min(level, byLevel.length)) - 1] ?? 0;
  const late = (timeSec - LATE_GAME_FROM_SEC) / (LATE_GAME_FULL_SEC - LATE_GAME_FROM_SEC);
  const mult = 1 + (maxMult - 1) * Math.max(0, Math.min(1, late));
  return Math.min(maxSec, base * mult);
}
