/*
 * Plays through each kill quest by asking for the way, killing the beast found there and moving
 * the hero to its place.
 */
import { expect, test } from 'vitest';
import { wayToQuest } from '#adventure/visit/quest-way';
import { worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test.each([...worldQuests.values()].filter(({ kind }) => kind === 'kill'))(
  'the way to $id leads to a living beast, and from there past the dead to the next',
  (quest) => {
    const world = new WorldPlayerState({ now: () => 0 });
    world.enterRegion(quest.region);
    for (let kills = 0; kills < quest.targetKills; kills++) {
      const { x, z } = wayToQuest(world, quest);
      // Exact equality works because wayToQuest returns a beast's coordinates unchanged.
      const beast = world.mobs.find((mob) => mob.alive && mob.x === x && mob.z === z);
      expect(beast).toBeDefined();
      // The world is never stepped here, so the beast stays dead.
      beast!.alive = false;
      world.teleportTo(quest.region, x, z);
    }
  },
);
