/*
 * Checks steering on the real region maps by walking a simulated hero to each goal, and checks one
 * arena pillar by comparing directions.
 */
import { expect, test } from 'vitest';
import { directionTo, groundDistance } from '#adventure/common/ground-geometry';
import { endOfWalk, steerAround, steerTowards } from '#adventure/visit/path-steering';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test.each(worldRegionList)('in $id, walkers find their way to everybody and everything', (region) => {
  const { id, spawns, gatherNodes, npcs, teleports, spawnPoint } = region;
  const missed = [...spawns, ...gatherNodes, ...npcs, ...teleports].filter((goal) => {
    const world = new WorldPlayerState({ now: () => 0 });
    world.enterRegion(id, spawnPoint.x, spawnPoint.z);
    // Without mobs, nothing can fight or hold up the walker.
    world.mobs = [];
    // At most 2700 steps; arriving within 2 of the goal ends the walk sooner.
    for (let step = 0; step < 30 * 90 && groundDistance(world.player, goal) > 2; step++) {
      const { x: moveX, z: moveZ } = steerTowards(world.player, goal);
      world.step({ moveX, moveZ });
    }
    return groundDistance(world.player, goal) > 2;
  });
  // Comparing ids makes a failure list every goal that was missed.
  expect(missed.map(({ id }) => id)).toEqual([]);
});

test('the way to the near side of a pillar leads straight there', () => {
  const from = { x: 10, z: 7 };
  // endOfWalk first moves a goal that lies in an obstacle to its rim.
  const goal = endOfWalk('arena_jade', { x: 12.5, z: 12 });
  expect(steerAround('arena_jade', from, goal)).toEqual(directionTo(from, goal));
});
