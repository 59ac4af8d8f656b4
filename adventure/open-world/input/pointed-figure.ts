import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import type { RegionNpc } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldMob } from '#adventure/world/state/world-records';

/** Whose figure the last click or `aimAtPointer` pointed at. Players who stand before a beast don't hide it. */
export function findPointed(open: OpenWorld): RegionNpc | WorldMob | WorldPeer | undefined {
  const { scene, socket, view, world } = open;
  const figureOf = ({ id }: { id: string }) =>
    (scene.mobs.get(id) ?? scene.npcs.get(id) ?? scene.peers.get(id))?.actor;
  const living = world.mobs.filter(({ alive }) => alive);
  return (
    view.orbit.findPointed([...worldRegions[world.player.region].npcs, ...living], figureOf) ??
    view.orbit.findPointed(socket.getVisiblePeers(), figureOf)
  );
}
