import { groundDistance } from '#adventure/common/ground-geometry';
import { MOB_RANKS } from '#adventure/world/state/fight/mob-ranks';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';

/**
 * Called when a visit begins. A hero who had left beside a world boss would be struck before his player sees it, but
 * nothing on the ground reaches him while he flies.
 */
export function returnSafely({ player, mobs }: WorldPlayerState): void {
  const boss = mobs.find(({ isWorldBoss }) => isWorldBoss);
  if (boss && player.alive && groundDistance(boss, player) < MOB_RANKS.boss.aggroRadius) player.flying = true;
}
