import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import { worldRegions } from '#adventure/world/catalog/regions';
import { mayAttack, shadowOfPlayer } from '#adventure/world/state/fight/player-fights';
import type { PkMode, WorldMob } from '#adventure/world/state/world-records';
import type { TextPair } from '#shared/text/text-pair';

/** Why the selected player cannot be attacked in a region where others may attack. */
const PK_LIMITS: Partial<Record<PkMode, TextPair>> = {
  peace: [
    '和平模式不可攻击他人，可在菜单中更换',
    "You can't fight players in Peace mode. Change it in the menu",
  ],
  karma: ['善恶模式只可攻击红名之人', 'In Karma mode you can only fight players with red names'],
};

/** Attacks the selected player where fights between players are allowed, otherwise a mob. */
export function strike(open: OpenWorld): void {
  const { player } = open.world;
  const rival = findRival(open);
  const limit = PK_LIMITS[player.pkMode];
  if (!rival && limit && worldRegions[player.region].pvpRule !== 'safe' && findSelectedPlayer(open))
    open.notice(...limit);
  open.controls.attack(rival);
}

export function dodge({ controls }: OpenWorld): void {
  controls.order({ dodge: true });
  controls.rememberPress({ kind: 'dodge' }, performance.now());
}

/** Whoever clicks an icon points at nobody. */
export function castUnaimed(open: OpenWorld, slot: number): void {
  const { controls } = open;
  const at = withRival(open, () => controls.endOfDash(slot));
  controls.cast(slot, at);
}

/** Advances the world by one step, in which the selected rival can be attacked like a mob. */
export function stepWithRival(open: OpenWorld, nowMs: number): void {
  const { world, controls } = open;
  const rival = withRival(open, (shadow) => {
    controls.step(nowMs);
    return shadow;
  });
  if (!rival) return;
  world.aoi.remove(rival.id);
  // The server tells how much damage was done.
  world.combatEvents = world.combatEvents.filter(
    ({ kind, targetId }) => targetId !== rival.id || (kind !== 'damage' && kind !== 'crit'),
  );
}

/** The selected rival is only among the mobs while this runs. */
export function withRival<Result>(open: OpenWorld, run: (shadow: WorldMob | undefined) => Result): Result {
  const { world } = open;
  const rival = findRival(open);
  const shadow = rival && shadowOfPlayer(world.player.region, rival);
  if (shadow) world.mobs.push(shadow);
  const result = run(shadow);
  if (shadow) world.mobs = world.mobs.filter((mob) => mob !== shadow);
  return result;
}

/** The selected player, if a fight is allowed. */
function findRival(open: OpenWorld): WorldPeer | undefined {
  const { player } = open.world;
  const peer = player.pkMode === 'peace' ? undefined : findSelectedPlayer(open);
  return peer && mayAttack(player.region, player, peer) ? peer : undefined;
}

/** The opponent in a duel is always a mob. */
function findSelectedPlayer({ world: { player }, socket, ring }: OpenWorld): WorldPeer | undefined {
  const peer = socket.getVisiblePeers().find(({ id }) => id === player.activeTargetId);
  return peer?.isRealPeer && peer.hp > 0 && peer.id !== ring.duel?.peerId ? peer : undefined;
}
