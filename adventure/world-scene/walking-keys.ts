import type { ScenePoint } from '#core/sessions/arena-scene';

const STEPS: readonly (readonly [arrow: string, letter: string, x: number, z: number])[] = [
  ['ArrowLeft', 'KeyA', -1, 0],
  ['ArrowRight', 'KeyD', 1, 0],
  ['ArrowUp', 'KeyW', 0, -1],
  ['ArrowDown', 'KeyS', 0, 1],
];

/** Adds where the held keys point on the screen, whose up is -z. The letters count only where they cast nothing. */
export function addWalkingKeys(stick: ScenePoint, held: ReadonlySet<string>, lettersWalk: boolean): void {
  for (const [arrow, letter, x, z] of STEPS) {
    if (!held.has(arrow) && !(lettersWalk && held.has(letter))) continue;
    stick.x += x;
    stick.z += z;
  }
}
