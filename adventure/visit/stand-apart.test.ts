import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { standApart } from '#adventure/visit/stand-apart';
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
