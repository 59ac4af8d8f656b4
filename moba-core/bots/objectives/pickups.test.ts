/*
 * Checks that of two supports at the same spot with the same order, just one walks to a spirit
 * crystal.
 */
import { expect, it } from 'vitest';
import { botScenario } from '#core/testing/bot-scenario';

it('sends only the support that can collect a spirit crystal', () => {
  const match = botScenario({ map: 'real', atSec: 200 });
  const { x, y } = match.world.map.lanes.bot[2]!;
  const supports = ['kazim', 'orik'].map((heroId) => match.bot('blue', { heroId, role: 'support', x, y }));
  for (const support of supports) match.assign(support, { order: 'LANING' });
  // The offsets put it 1500 units from both supports (1200 and 900 at right angles), so distance
  // cannot explain different results.
  const crystal = match.world.spawnSpiritCrystal(x - 1200, y + 900);
  match.run(1);
  const wentThere = supports.map((support) =>
    match.ordersOf(support, 'Move').some((goal) => goal.x === crystal.x && goal.y === crystal.y),
  );
  expect(wentThere).toEqual([true, false]);
});
