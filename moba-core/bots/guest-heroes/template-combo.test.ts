/*
 * Runs the combo in a small scenario and checks that its first cast is a Flash of the right
 * length.
 */
import { expect, it } from 'vitest';
import { runTemplateHeroCombo } from '#core/bots/guest-heroes/template-combo';
import { alwaysHappens } from '#core/bots/turn/bot-contexts';
import { botScenario } from '#core/testing/bot-scenario';

it('a template hero flashes into reach of a prey that cannot get away', () => {
  const match = botScenario();
  const bot = match.bot('blue', { tier: 'nightmare', x: 3000, y: 3000, spells: ['s_flash', 's_ignite'] });
  bot.skills!.Q.rank = 1;
  // The target is 900 away and the reach is 695, so the Flash covers 900 - 695 + 80 = 285 units.
  const foe = match.hero('red', { x: 3900, y: 3000, set: { hp: 300 } });
  // The chance roll always succeeds here, which keeps the outcome fixed.
  const fight = match.fight(bot, foe, { rollChance: alwaysHappens });
  runTemplateHeroCombo(fight, 900);
  // Q has a range of 620 + 75; after the flash, the target is 80 closer than that.
  expect(match.ordersOf(bot, 'Cast')[0]).toEqual({
    type: 'Cast',
    slot: 4,
    targetKind: 'point',
    x: 3285,
    y: 3000,
  });
});
