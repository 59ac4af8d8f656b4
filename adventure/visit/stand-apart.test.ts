import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { besideFriend, standApart } from '#adventure/visit/stand-apart';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test('friends who arrive at the same point stand apart, but nobody is moved in a fight', () => {
  const [first, second, third, fighter] = [0, 1, 2, 3].map(() => new WorldPlayerState({ now: () => 0 }));
  const [one, two, three] = [first!.player, second!.player, third!.player];
  standApart(second!, [one]);
  standApart(third!, [one, two]);
  expect(Math.min(groundDistance(one, two), groundDistance(two, three))).toBeGreaterThan(3);
  fighter!.player.lastCombatAtSec = 0;
  standApart(fighter!, [one]);
  expect(groundDistance(one, fighter!.player)).toBe(0);
});

test('friends who walk to the same place end apart, whether they set off together or one after the other', () => {
  const place = { x: 40, z: 0 };
  const [one, other] = [
    { x: 0, z: 0 },
    { x: 0, z: 3 },
  ];
  const goal = besideFriend(place, one, [other]);
  expect(groundDistance(goal, besideFriend(place, other, [one]))).toBeGreaterThan(3);
  expect(groundDistance(goal, besideFriend(place, other, [goal]))).toBeGreaterThan(3);
  expect(besideFriend(place, one, [{ x: 20, z: 0 }])).toBe(place);
});
