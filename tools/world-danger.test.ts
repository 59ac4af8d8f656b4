import { expect, test } from 'vitest';
import { fightGroup, groupsOf, type Manner } from './world-journey/danger';

/* The whole table is played by the tool of this name. */

test.each(['agis', 'lyra', 'vespera'])('%s beats the first boss, and dodging spares health', (hero) => {
  const group = groupsOf('taoyuan').find(([mob]) => mob!.isWorldBoss)!;
  const fight = (manner: Manner) => fightGroup(hero, { regionId: 'taoyuan', group, level: 5, manner });
  const dodged = fight('dodges');
  expect(dodged.hasWon).toBe(true);
  expect(dodged.health).toBeGreaterThan(fight('stands').health);
});
