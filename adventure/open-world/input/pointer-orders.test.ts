import { expect, test } from 'vitest';
import { clickWorldAt } from '#adventure/open-world/input/pointer-orders';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';

test('a click within reach of a beast attacks it, and one beside it leads there', () => {
  const world = new WorldPlayerState({ now: () => 0 });
  const { player } = world;
  const beast = Object.assign(world.mobs[0]!, { x: player.x + 30, z: player.z - 5, radius: 2 });
  world.mobs = [beast];
  const controls = new WorldControls(world, new WorldOrbitCamera());
  const isAttackedAt = (asideM: number) => {
    const open = {
      world,
      controls,
      scene: {},
      socket: { getVisiblePeers: () => [] },
      groundUnder: () => ({ x: beast.x + asideM, z: beast.z }),
    } as unknown as OpenWorld;
    controls.select(null);
    clickWorldAt(open, { clientX: 0, clientY: 0 });
    return player.activeTargetId === beast.id;
  };
  expect([isAttackedAt(3.1), isAttackedAt(3.3)]).toEqual([true, false]);
});
