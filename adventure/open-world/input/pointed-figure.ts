import type { OpenWorld } from '#adventure/open-world/open-world';

/** Whether the last click or `aimAtPointer` pointed at this figure. The ground there may lie far behind it. */
export function isPointedAt({ scene, view }: OpenWorld, { id }: { id: string }): boolean {
  const figure = scene.mobs.get(id) ?? scene.npcs.get(id) ?? scene.peers.get(id);
  return figure !== undefined && view.orbit.isPointedAt(figure.actor);
}
