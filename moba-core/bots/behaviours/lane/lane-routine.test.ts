import { expect, it } from 'vitest';
import { hasHarassedEnough, watchHarassment } from '#core/bots/behaviours/lane/harassment';
import { botScenario } from '#core/testing/bot-scenario';

it('farms its lane, and better the better it is', () => {
  const farm = (tier: string) => {
    const match = botScenario({ map: 'real', structures: true, spawners: true });
    const laners = (['blue', 'red'] as const).map((team) => {
      const { x, y } = match.world.map.fountain[team];
      return match.bot(team, { heroId: 'vespera', role: 'mid', tier, profile: { reactionMs: 200 }, x, y });
    });
    match.run(300);
    return laners.reduce((creeps, laner) => creeps + laner.cs, 0);
  };
  const best = farm('doom');
  expect(best).toBeGreaterThan(45);
  expect(best).toBeGreaterThan(1.3 * farm('novice'));
});

it.each([
  { tier: 'hard', byHero: true, isEnough: true },
  { tier: 'hard', byHero: false, isEnough: false },
  { tier: 'doom', byHero: true, isEnough: false },
])('at $tier, most of a bar by 2:30 (in trades: $byHero) is harassment enough: $isEnough', (row) => {
  const match = botScenario({ map: 'real' });
  const { world } = match;
  world.tick = 30 * 150;
  match.ticks(1);
  const bot = match.bot('blue', { tier: row.tier, x: 7200, y: 7200 });
  const foe = match.hero('red', { x: 7600, y: 7600 });
  watchHarassment(match.context(bot));
  foe.hp *= 0.2;
  if (row.byHero) foe.lastHeroDamageTakenAt = world.timeSec;
  watchHarassment(match.context(bot));
  expect(hasHarassedEnough(match.context(bot))).toBe(row.isEnough);
});
