import { expect, test } from 'vitest';
import { wayToQuest } from '#adventure/visit/quest-way';
import { worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test('the way to a quest leads to its place, and from there past the dead to the next living beast', () => {
  const world = new WorldPlayerState({ now: () => 0 });
  const quest = worldQuests.get('q_taoyuan_foxes')!;
  const place = { x: quest.waypointX, z: quest.waypointZ };
  expect(wayToQuest(world, quest)).toEqual(place);
  world.teleportTo('taoyuan', place.x, place.z);
  const isAlive = () => world.mobs.map(({ x, z, alive }) => ({ x, z, alive }));
  for (let kills = 0; kills < quest.targetKills; kills++) {
    const goal = wayToQuest(world, quest);
    expect(isAlive()).toContainEqual({ ...goal, alive: true });
    world.mobs.find(({ x, z }) => x === goal.x && z === goal.z)!.alive = false;
  }
});
