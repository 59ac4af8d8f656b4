import { facingTo } from '#adventure/ground-geometry';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import { enterCombat, stopGathering } from '#adventure/world/state/bodies';
import { mayAttack } from '#adventure/world/state/progress/duels';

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

/** The selected player, if a fight is allowed. The opponent in a duel is a mob instead. */
export function findRival({ world: { player }, socket, ring }: OpenWorld): WorldPeer | undefined {
  const peer = socket.getVisiblePeers().find(({ id }) => id === player.activeTargetId);
  const isRival = peer?.isRealPeer && peer.id !== ring.duel?.peerId && mayAttack(player.region, player, peer);
  return isRival ? peer : undefined;
}
