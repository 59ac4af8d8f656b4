/*
 * Plays matches from botScenario and checks the bot agent from outside: the roles and order of
 * seats, the rhythm of decisions and team updates, the averages of a team, and how a bot starts a
 * match. Most expected numbers follow from the slots and periods of the agent's tick.
 */
import { expect, it, test } from 'vitest';
import { BotTierProfiles } from '#core/bots/difficulty/tier-profiles';
import type { SeatRole } from '#core/model/systems';
import { botScenario } from '#core/testing/bot-scenario';

it('gives every seat a free role, and a player one seat', () => {
  const match = botScenario();
  const { ai } = match.world;
  const [first, second, ...others] = Array.from({ length: 6 }, () =>
    match.hero('blue', { heroId: 'vagner' }),
  );
  const roles = [first!, second!, ...others].map((hero) => ai.attachBot(hero).role);
  // All six bots use the same hero, so each one after the first has to take another role. With
  // five roles taken, the sixth gets mid again.
  const expected: SeatRole[] = ['mid', 'top', 'jungle', 'bot', 'support', 'mid'];
  expect(roles).toEqual(expected);

  // The new seat replaces the player's old one and goes to the end of the list. Its index is the
  // next number, 6, although there are still only six seats.
  const again = ai.attachBot(first!, { role: 'top', tier: 'gold' });
  expect(again).toMatchObject({ tier: 'hard', rankRealm: 'jindan', seatIndex: 6, difficultySource: 'realm' });
  expect(ai.seatList.map(({ playerId }) => playerId)).toEqual(
    [second!, ...others, first!].map((hero) => hero.playerId),
  );
  expect(ai.trackHumanPlayer(match.hero('red')).controller).toBe('HUMAN');
  // The human player's seat is registered too, but is left out of the summaries.
  expect(ai.getAllSeatDifficultySummaries()).toHaveLength(6);
});

test.each([
  ['novice', 3.33],
  ['normal', 5],
  ['hard', 6.67],
  ['nightmare', 8.33],
  ['doom', 10],
])('lets a bot of tier %s decide %s times a second', (tier, perSecond) => {
  const match = botScenario();
  const bot = match.bot('blue', { tier });
  match.run(6);
  const { intentTicks } = match.world.ai.telemetry.getHeroMetrics(bot.id)!;
  const turns = [...intentTicks.values()].reduce((sum, count) => sum + count, 0);
  // Six seconds have 60 slots, so a novice gets 20 turns and a nightmare bot 50. A single turn
  // more or less would change the rate by 0.17 and fail.
  expect(turns / 6).toBeCloseTo(perSecond, 1);
});

it('refreshes the teams on different ticks, and both on the first', () => {
  const match = botScenario();
  match.bot('blue');
  match.bot('red');
  const refreshed: [string, number][] = [];
  for (const team of ['blue', 'red'] as const) {
    const commander = match.world.ai.commanders[team];
    const update = commander.update.bind(commander);
    // The real update must still run. Otherwise the plan would stay without a time, and the team
    // would be refreshed on every tick.
    commander.update = (...args) => {
      refreshed.push([team, match.world.tick]);
      return update(...args);
    };
  }
  match.ticks(31);
  expect(refreshed).toEqual([
    ['blue', 1],
    ['red', 1],
    ['red', 7],
    ['blue', 15],
    ['red', 22],
    ['blue', 30],
  ]);
});

it("uses the average level of a team's bots", () => {
  const { ai } = botScenario().world;
  // A team without bots gets the normal profile.
  expect(ai.computeTeamAverageTier('blue')).toBe(BotTierProfiles.normal);
  const match = botScenario();
  match.bot('blue', { tier: 'novice' });
  match.bot('blue', { tier: 'hard' });
  const average = match.world.ai.computeTeamAverageTier('blue');
  // Only the numbers are averaged, here to 0.325 for teamSkillElo. The id is that of one existing
  // tier.
  expect(average.id).toBe('novice');
  expect(average.teamSkillElo).toBeCloseTo((0.1 + 0.55) / 2);
  expect(average.gankSkill).toBeCloseTo(
    (BotTierProfiles.novice.gankSkill + BotTierProfiles.hard.gankSkill) / 2,
  );
});

it('learns, shops and walks to its lane, and fights what it meets there', () => {
  const match = botScenario({ map: 'real', structures: true, spawners: true, fog: true });
  // The bot starts at its own fountain, so it has to walk to reach the lane.
  const { x, y } = match.world.map.fountain.blue;
  const bot = match.bot('blue', { heroId: 'vagner', x, y });
  match.run(40);
  expect(bot.skillPoints).toBe(0);
  expect(bot.inventory[0]?.itemId).toBe('i_doran_ring');
  expect(
    match.world.ai.tacticalMaps.blue.computeLaneProgress(match.world, 'mid', bot.x, bot.y),
  ).toBeGreaterThan(-0.4);
  match.runUntil(() => match.ordersOf(bot, 'AttackUnit').length > 0, 90);
});
