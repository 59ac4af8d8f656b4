/*
 * Checks routes through the regions by walking a real world state step by step and by sampling
 * planned ways for liquid. The first and last tests share explore, which sets up a region without
 * mobs, and walk, which reports arrival and dryness separately. The test over all regions moves
 * nobody and examines only the corners of the route.
 */
import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/ground-geometry';
import { dryCorners } from '#adventure/session/dry-routes';
import { steerTowards } from '#adventure/session/path-steering';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { isInLiquid } from '#adventure/world/terrain/liquids';
import { lerp } from '#core/kernel/geometry';
import type { ScenePoint } from '#core/sessions/arena-scene';

function explore(regionId: RegionId, at: ScenePoint) {
  const world = new WorldPlayerState({ now: () => 0 });
  world.enterRegion(regionId, at.x, at.z);
  // Without mobs, a loss of health in the lava test can't come from a fight.
  world.mobs = [];
  return world;
}

/** Returns whether the player got there, and with dry feet. */
function walk(world: WorldPlayerState, goal: ScenePoint, steer = steerTowards): [boolean, boolean] {
  const { player } = world;
  let isDry = true;
  // At most 2700 steps, so a walker who is stuck ends the loop and is reported as not arrived.
  for (let step = 0; step < 30 * 90 && groundDistance(player, goal) > 2; step++) {
    const { x: moveX, z: moveZ } = steer(player, goal);
    world.step({ moveX, moveZ });
    // Once false it stays false: a single wet step counts even if the walker ends on dry ground.
    isDry &&= !isInLiquid(player.region, player.x, player.z);
  }
  return [groundDistance(player, goal) <= 2, isDry];
}

test.each([
  ['taoyuan', [40, -20], [40, -56]],
  ['taoyuan', [0, -74], [-40, 10]],
  ['yujing', [60, 30], [0, 14]],
  ['yaoyu', [46, 16], [-34, -77]],
] as const)('in %s, the way from %j to %j leads over the bridges', (regionId, [x, z], [goalX, goalZ]) => {
  expect(walk(explore(regionId, { x, z }), { x: goalX, z: goalZ })).toEqual([true, true]);
});

test.each(worldRegionList)('in $id, a dry way leads to everybody and everything', (region) => {
  const { id, spawnPoint, spawns, gatherNodes, npcs, teleports } = region;
  const isDryUntil = (goal: ScenePoint) => {
    const way = [spawnPoint, ...dryCorners(id, spawnPoint, goal), goal];
    // The slice drops the start, so index leg of the shortened list matches the point before it in
    // way.
    return way.slice(1).every((to, leg) => {
      const from = way[leg]!;
      // Samples five points of the leg. From x 0 to x 40 these are 8, 16, 24, 32 and 40; the start
      // is left out because the previous leg ended there.
      return [0.2, 0.4, 0.6, 0.8, 1].every(
        (share) => !isInLiquid(id, lerp(from.x, to.x, share), lerp(from.z, to.z, share)),
      );
    });
  };
  const cutOff = [...spawns, ...gatherNodes, ...npcs, ...teleports].filter((place) => !isDryUntil(place));
  // Comparing ids instead of a count makes a failure name the places that were cut off.
  expect(cutOff.map(({ id }) => id)).toEqual([]);
});

test('water stops walkers and rolls, and lava burns', () => {
  // Ignores position and goal, so nothing steers round the liquid.
  const north = () => ({ x: 0, z: -1 });
  expect(walk(explore('taoyuan', { x: 40, z: -24 }), { x: 40, z: -56 }, north)).toEqual([false, true]);
  const world = explore('yaoyu', { x: 40, z: -12 });
  walk(world, { x: 40, z: -25 }, north);
  expect(world.player.hp).toBeLessThan(world.player.maxHp * 0.95);
});
