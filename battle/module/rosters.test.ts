/*
 * Builds rosters for native battles and checks them against the hero profiles and a real match
 * world. The tests rely on seat order: the player first, then the allies, then the enemies.
 */
import { expect, test } from 'vitest';
import { buildNativeBotRoster } from '#battle/module/rosters';
import { nativeBattleModeIds } from '#battle/native-launch';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { MatchWorld } from '#core/world/match-world';

const rosterOf = (modeId: string, heroId = 'vespera') =>
  buildNativeBotRoster({ heroId, playerId: 'player', modeId });

test('the allies take the lanes that the player leaves free, the enemies all', () => {
  const seats = rosterOf('classic_5v5');
  expect(seats[0]).toMatchObject({ playerId: 'player', team: 'blue', x: 580, y: 600, heroId: 'vespera' });
  expect(seats[5]).toMatchObject({ playerId: 'bot_enemy_1', team: 'red', x: 14270, y: 14290 });
  const roles = seats.map(({ heroId }) => getBotHeroProfile(heroId!).primaryRole);
  // A set drops duplicates, so five entries mean that no two seats of the blue team share a
  // primary role.
  expect(new Set(roles.slice(0, 5)).size).toBe(5);
  expect(new Set(seats.map(({ heroId }) => heroId)).size).toBe(10);
});

test.each(nativeBattleModeIds)(
  'in %s everybody stands on free ground, with spells that work there',
  (modeId) => {
    const seats = rosterOf(modeId);
    const { navGrid, mode } = new MatchWorld({ modeId, skipSpawners: true });
    // In training the player stands alone; otherwise both teams are full.
    expect(seats).toHaveLength(mode.isTrainingMode ? 1 : 2 * mode.teamSize);
    for (const { x, y, team, spells } of seats) {
      // The coordinates are compared along with the result, so that a failure shows which spot is
      // blocked.
      expect([x, y, navGrid.isWalkable(x!, y!, team)]).toEqual([x, y, true]);
      expect(spells!.filter((spellId) => mode.bannedSpells.includes(spellId))).toEqual([]);
    }
  },
);
