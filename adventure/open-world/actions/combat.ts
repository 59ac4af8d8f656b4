import { facingTo } from '#adventure/ground-geometry';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import { worldRegions } from '#adventure/world/catalog/regions';
import { enterCombat, stopGathering } from '#adventure/world/state/bodies';

/**
 * Attacks the selected player where fights between players are allowed (handled by the server), otherwise a
 * mob.
 */
export function strike(open: OpenWorld): void {
  const rival = findRival(open);
  if (!rival) {
    open.controls.attack();
    return;
  }
  const { player: figure } = open.scene;
  const { player } = open.world;
  // As by an attack on a mob.
  enterCombat(open.world);
  stopGathering(player);
  player.facing = facingTo(player, rival);
  figure.playState('attack', !figure.isActing);
  open.socket.sendAttack(rival.id, rival.x, rival.z);
}

export function dodge({ controls }: OpenWorld): void {
  controls.order({ dodge: true });
  controls.rememberPress({ kind: 'dodge' }, performance.now());
}

export function findRival({ world: { player }, socket }: OpenWorld): WorldPeer | undefined {
  if (player.pkMode === 'peace' || worldRegions[player.region].pvpRule === 'safe') return undefined;
  return socket.getVisiblePeers().find(({ id, isRealPeer }) => isRealPeer && id === player.activeTargetId);
}
