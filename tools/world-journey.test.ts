/*
 * Sends one scripted traveller through the quests and activities on a clock that stays at 0, then
 * checks the returned legs and the final serialized state.
 */
import { expect, test } from 'vitest';
import { worldActivities } from '#adventure/world/catalog/activities';
import { worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { travelTheWorld } from './world-journey/journey';
import { Traveller } from './world-journey/traveller';

test('a player finishes every quest and each kind of activity, saving and loading between them', () => {
  const traveller = new Traveller(new WorldPlayerState({ now: () => 0 }));
  const legs = travelTheWorld(traveller);
  const { activityHighScores, unlockedTitles } = traveller.world.serialize();
  expect(legs.filter(({ outcome }) => outcome === 'claimed')).toHaveLength(worldQuests.size);
  // Arrays compare in order, so the scores must also stand in the catalogue's order, the one in
  // which the journey plays.
  expect(Object.keys(activityHighScores)).toEqual(worldActivities.map(({ id }) => id));
  expect(Object.values(activityHighScores)).not.toContain(0);
  expect(unlockedTitles).toEqual(expect.arrayContaining(['title_perfect_dodge', 'title_treasure_hunter']));
});
