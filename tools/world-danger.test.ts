import { expect, test } from 'vitest';
import { fightMob } from './world-journey/danger';

/* The whole table is played by the tool of this name. */

test.each(['pk_jianxian', 'lyra', 'vespera'])(
  '%s beats the first boss by dodging only, and flees from stronger mobs',
  (hero) => {
    const wins = [
      fightMob(hero, { mobId: 'ty_treant_1', level: 5, manner: 'stands' }),
      fightMob(hero, { mobId: 'ty_treant_1', level: 4, manner: 'dodges' }),
      fightMob(hero, { mobId: 'yj_automaton_1', level: 1, manner: 'dodges' }),
    ].map(({ hasWon }) => hasWon);
    expect(wins).toEqual([false, true, false]);
  },
);
