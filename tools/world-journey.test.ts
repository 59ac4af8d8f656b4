import { expect, test } from 'vitest';
import { worldActivities } from '#adventure/world/catalog/activities';
import { worldQuests } from '#adventure/world/catalog/quests';
import { travelTheWorld } from './world-journey/journey';
import { Traveller } from './world-journey/traveller';

test('a player finishes every quest and each kind of activity, saving and loading between them', () => {
  const traveller = new Traveller('pk_jianxian');
  const legs = travelTheWorld(traveller);
  const { activityHighScores, unlockedTitles } = traveller.world.serialize();
  expect(legs.filter(({ outcome }) => outcome === 'claimed')).toHaveLength(worldQuests.size);
  expect(Object.keys(activityHighScores)).toEqual(worldActivities.map(({ id }) => id));
  expect(unlockedTitles).toEqual(expect.arrayContaining(['title_perfect_dodge', 'title_treasure_hunter']));
});
