/*
 * Checks the line-ups that `buildNativeBotRoster` makes and the seats that `attachOfflineBots`
 * gives them in a world. Tests about roles spawn the seats first, because bots are attached to
 * heroes that the world already knows. The last test repeats the checks of ground, spells and
 * lanes for each native mode.
 */
import { expect, test } from 'vitest';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { nativeBattleModeIds } from '#battle/native-launch';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { MatchWorld } from '#core/world/match-world';
import { attachOfflineBots, buildNativeBotRoster } from '#native/rosters';
import { readStartConfig } from '#native/start-config';
import { teamLanesOn } from '#shared/lanes/lane-defaults';

const PLAYER = { heroId: 'vespera', playerId: 'player' };
const rosterOf = (modeId: string, heroId = PLAYER.heroId) =>
  buildNativeBotRoster({ ...PLAYER, heroId, modeId });

test('ten heroes play five-a-side, and each team has all its lanes covered', () => {
  const seats = rosterOf('classic_5v5');
  // The blue anchor (400, 420) plus the first offset of 180 on both axes gives (580, 600).
  expect(seats[0]).toMatchObject({ playerId: 'player', team: 'blue', x: 580, y: 600, heroId: 'vespera' });
  // Index 5 follows the player and four allies. The red side subtracts the same offset: 14450 -
  // 180 = 14270 and 14470 - 180 = 14290.
  expect(seats[5]).toMatchObject({ playerId: 'bot_enemy_1', team: 'red', x: 14270, y: 14290 });
  expect(new Set(seats.map(({ heroId }) => heroId)).size).toBe(10);

  const world = new MatchWorld({ skipSpawners: true });
  for (const seat of seats) world.spawnHero(seat);
  attachOfflineBots(world, seats, 'player', 'hard');
  for (const { role, unitId } of world.ai.seatList) {
    const spells = world.getUnit(unitId)!.spells!.map(({ spellId }) => spellId);
    if (role === 'jungle') expect(spells).toContain('s_smite');
  }
  for (const team of ['blue', 'red']) {
    const roles = [...world.ai.seats.values()].filter((seat) => seat.team === team).map(({ role }) => role);
    // Five different roles among a team's seats mean that no lane is taken twice.
    expect(new Set(roles).size).toBe(5);
  }
  // No lane was chosen here, so the player gets the primary role of the hero.
  expect(world.ai.seats.get('player')).toMatchObject({ controller: 'HUMAN', role: 'mid' });
});

test('a lane chosen without spells brings its own', () => {
  const [player] = buildNativeBotRoster({ ...PLAYER, modeId: 'classic_5v5', localRole: 'jungle' });
  expect(player).toMatchObject({ lane: 'jungle', spells: ['s_smite', 's_flash'] });
});

test('a match that the page has prepared is played by its heroes, with the spells and runes of the player', () => {
  const launch: BattleLaunchConfig = {
    kind: 'local',
    modeId: 'classic_3v3',
    localLane: 'jungle',
    spells: ['s_smite', 's_ghost'],
    runePage: DEFAULT_RUNE_PAGE,
    allyHeroes: ['lyra', 'kazar'],
    allyLanes: ['bot', 'top'],
    enemyHeroes: ['libai', 'agis', 'vagner'],
    enemyLanes: ['bot', 'jungle', 'top'],
  };
  // The launch passes through JSON, as text from outside would, and comes back split into the mode
  // and the player's choices.
  const { chosen, modeId } = readStartConfig(JSON.stringify(launch));
  const seats = buildNativeBotRoster({ ...chosen, modeId, heroId: 'vespera', playerId: 'player' });
  expect(seats[0]).toMatchObject({ spells: launch.spells, runePage: launch.runePage });
  // The order is the player, the allies and then the enemies, each group as the launch lists it.
  // `attachOfflineBots` relies on no position, but the roster pairs plans with seats by index.
  expect(seats.map(({ heroId, lane }) => `${heroId} ${lane}`)).toEqual([
    'vespera jungle',
    'lyra bot',
    'kazar top',
    'libai bot',
    'agis jungle',
    'vagner top',
  ]);
});

test.each(nativeBattleModeIds)(
  'in %s everybody stands on free ground, with spells that work there, and bots play the lanes that it has',
  (modeId) => {
    const seats = rosterOf(modeId);
    const world = new MatchWorld({ modeId, skipSpawners: true });
    const { navGrid, mode } = world;
    // Training has the player alone; otherwise both teams are full, so a team size of five gives
    // ten seats.
    expect(seats).toHaveLength(mode.isTrainingMode ? 1 : 2 * mode.teamSize);
    for (const { x, y, team, spells } of seats) {
      // The coordinates are compared along with the result so that a failure shows which place is
      // blocked.
      expect([x, y, navGrid.isWalkable(x!, y!, team)]).toEqual([x, y, true]);
      expect(spells!.filter((spellId) => mode.bannedSpells.includes(spellId))).toEqual([]);
    }
    for (const seat of seats) world.spawnHero(seat);
    attachOfflineBots(world, seats, 'player', 'hard');
    const bots = world.ai.seatList.filter(({ playerId }) => playerId !== 'player');
    for (const { role } of bots) expect(teamLanesOn(mode.mapVariant)).toContain(role);
    expect(world.ai.seats.get('player')?.externalTakeoverManagement).toBe(mode.isTrainingMode);
  },
);
