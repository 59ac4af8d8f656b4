import { expect, test } from 'vitest';
import { returnSafely } from '#adventure/visit/safe-return';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test.each(worldRegionList)('nobody is struck who comes back to $id beside its boss', ({ id, spawns }) => {
  const { x, z } = spawns.find(({ isWorldBoss }) => isWorldBoss)!;
  const save = { heroId: 'lyra', roster: { lyra: { region: id, x, z: z + 4 } } };
  const world = new WorldPlayerState({ save, now: () => 0 });
  returnSafely(world);
  for (let step = 0; step < 300; step++) world.step({ moveX: 0, moveZ: 0 });
  expect(world.player.hp).toBe(world.player.maxHp);
});
