/*
 * Decides for one bot by hand while the match clock stands still, then checks its fight context,
 * assignment and context overrides on the same two units, so later steps build on earlier ones.
 */
import { expect, it } from 'vitest';
import { botScenario } from '#core/testing/bot-scenario';

it('runs one turn of a bot and tells what it did', () => {
  const match = botScenario();
  const bot = match.bot('blue', { x: 1000, y: 1000, profile: { kitingSkill: 0.7 } });
  const foe = match.hero('red', { x: 1400, y: 1000 });
  expect(match.turn(bot)).toContainEqual({ type: 'LevelUp', slot: 0 });
  expect(match.intent(bot)).toBe('WAVE_CONTROL');
  expect(match.world.tick).toBe(0);

  const fight = match.fight(bot, foe, { takeover: true });
  expect(fight).toMatchObject({ target: foe, takeover: true, visibleEnemies: [foe], allies: [bot] });
  expect(fight.tier.kitingSkill).toBe(0.7);
  match.assign(bot, { lane: 'mid', anchor: { x: 2000, y: 2000 } });
  // Puts the foe about 5657 units away, leaving the walk to the anchor as the bot's one order.
  match.world.setUnitPosition(foe.id, 5000, 5000);
  expect(match.turn(bot)).toEqual([{ type: 'Move', x: 2000, y: 2000 }]);
  expect(match.context(bot, { lane: 'top' }).lane).toBe('top');
});
