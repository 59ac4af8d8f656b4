import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import { mayAttack, shadowOfPlayer } from '#adventure/world/state/fight/player-fights';

/** Attacks the selected player where fights between players are allowed, otherwise a mob. */
export function strike(open: OpenWorld): void {
  open.controls.attack(findRival(open));
}

export function dodge({ controls }: OpenWorld): void {
  controls.order({ dodge: true });
  controls.rememberPress({ kind: 'dodge' }, performance.now());
}

/** Advances the world by one step, in which the selected rival can be attacked like a mob. */
export function stepWithRival(open: OpenWorld, nowMs: number): void {
  const { world, controls } = open;
  const rival = findRival(open);
  const shadow = rival && shadowOfPlayer(world.player.region, rival);
  if (shadow) world.mobs.push(shadow);
  controls.step(nowMs);
  if (!shadow) return;
  world.mobs = world.mobs.filter((mob) => mob !== shadow);
  world.aoi.remove(shadow.id);
  // The server tells how much damage was done.
  world.combatEvents = world.combatEvents.filter(
    ({ kind, targetId }) => targetId !== shadow.id || (kind !== 'damage' && kind !== 'crit'),
  );
}

/** The selected player, if a fight is allowed. The opponent in a duel is always a mob. */
function findRival({ world: { player }, socket, ring }: OpenWorld): WorldPeer | undefined {
  const peer = socket.getVisiblePeers().find(({ id }) => id === player.activeTargetId);
  const canFight = peer?.isRealPeer && peer.hp > 0 && peer.id !== ring.duel?.peerId;
  return canFight && mayAttack(player.region, player, peer) ? peer : undefined;
}
