import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { endOfWalk } from '#adventure/visit/path-steering';
import { sideOf, standApart, stepAside } from '#adventure/visit/stand-apart';
import { worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test('friends who arrive at the same point stand apart, but nobody is moved in a fight', () => {
  const [first, second, third, fighter] = [0, 1, 2, 3].map(() => new WorldPlayerState({ now: () => 0 }));
  const [one, two, three] = [first!.player, second!.player, third!.player];
  standApart(second!, [one], 0);
  standApart(third!, [one, two], 2);
  expect(Math.min(groundDistance(one, two), groundDistance(two, three))).toBeGreaterThan(3);
  fighter!.player.lastCombatAtSec = 0;
  standApart(fighter!, [one], 3);
  expect(groundDistance(one, fighter!.player)).toBe(0);
  // At the same moment, they don't see each other yet.
  stepAside(first!, 1);
  stepAside(fighter!, 3);
  expect(groundDistance(one, fighter!.player)).toBeGreaterThan(3);
});

test.each([...worldQuests.values()].filter(({ kind }) => kind === 'gather'))(
  'friends who go to $id stop apart, and can gather there what it asks for',
  ({ id, region, targetKills, waypointX: x, waypointZ: z }) => {
    const ends = [0, 1, 2, 3, 4].map((turn) => endOfWalk(region, sideOf({ x, z }, turn)));
    const gaps = ends.flatMap((end, turn) => ends.slice(0, turn).map((other) => groundDistance(end, other)));
    expect(Math.min(...gaps)).toBeGreaterThan(1);
    for (const end of ends) {
      const world = new WorldPlayerState({ now: () => 0 });
      world.enterRegion(region, end.x, end.z);
      world.mobs = [];
      world.acceptQuest(id);
      for (let left = targetKills; left > 0 && world.startGathering(); left--)
        for (let step = 0; step < 60; step++) world.step({ moveX: 0, moveZ: 0 });
      expect(world.quests[id]).toMatchObject({ kills: targetKills });
    }
  },
);
