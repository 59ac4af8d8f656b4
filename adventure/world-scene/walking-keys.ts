import type { ScenePoint } from '#core/sessions/arena-scene';

const STEPS: readonly (readonly [arrow: string, letter: string, x: number, z: number])[] = [
  ['ArrowLeft', 'KeyA', -1, 0],
  ['ArrowRight', 'KeyD', 1, 0],
  ['ArrowUp', 'KeyW', 0, -1],
  ['ArrowDown', 'KeyS', 0, 1],
];

/**
 * Adds the direction of the pressed keys, where up is -z. Letters only count if they are not used for skills.
 */
export function addWalkingKeys(stick: ScenePoint, held: ReadonlySet<string>, lettersWalk: boolean): void {
  for (const [arrow, letter, x, z] of STEPS) {
    if (!held.has(arrow) && !(lettersWalk && held.has(letter))) continue;
    stick.x += x;
    stick.z += z;
  }
}
