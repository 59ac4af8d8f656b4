import { Object3D } from 'three';

/** The height in metres for models that define none. */
export const DEFAULT_MODEL_HEIGHT = 1.85;

/**
 * Adds the named empty nodes to which weapons, effects and markers are attached, unless the model already has
 * them.
 */
export function ensureStandardSockets(root: Object3D, height = DEFAULT_MODEL_HEIGHT): void {
  const sockets = [
    ['socket_feet', 0, 0.02, 0],
    ['socket_chest', 0, 0.56 * height, 0],
    ['socket_head', 0, 0.88 * height, 0],
    ['socket_overhead', 0, height + 0.35, 0],
    ['socket_weapon_r', 0.42, 0.52 * height, 0.2],
    ['socket_weapon_l', -0.42, 0.52 * height, 0.2],
  ] as const;
  for (const [name, x, y, z] of sockets) {
    if (root.getObjectByName(name)) continue;
    const socket = new Object3D();
    socket.name = name;
    socket.position.set(x, y, z);
    root.add(socket);
  }
}
