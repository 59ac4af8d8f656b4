import { expect, test } from 'vitest';
import { fightMob } from './world-journey/danger';

/* The whole table is played by the tool of this name. */

test.each(['agis', 'lyra', 'vespera'])('%s beats the first boss, and dodging spares health', (hero) => {
  const fight = (manner: 'stands' | 'dodges') => fightMob(hero, { mobId: 'ty_treant_1', level: 5, manner });
  const dodged = fight('dodges');
  expect(dodged.hasWon).toBe(true);
  expect(dodged.health).toBeGreaterThan(fight('stands').health);
});
