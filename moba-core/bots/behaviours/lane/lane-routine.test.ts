/*
 * Runs two mirrored mid laners of one tier against each other and compares the creeps they take
 * between tiers.
 */
import { expect, it } from 'vitest';
import { botScenario } from '#core/testing/bot-scenario';

it('farms its lane, and better the better it is', () => {
  const farm = (tier: string) => {
    const match = botScenario({ map: 'real', structures: true, spawners: true });
    const laners = (['blue', 'red'] as const).map((team) => {
      const { x, y } = match.world.map.fountain[team];
      return match.bot(team, { heroId: 'vespera', role: 'mid', tier, profile: { reactionMs: 200 }, x, y });
    });
    match.run(300);
    // Both laners' creeps are summed, so the thresholds below apply to the pair.
    return laners.reduce((creeps, laner) => creeps + laner.cs, 0);
  };
  const best = farm('doom');
  expect(best).toBeGreaterThan(45);
  expect(best).toBeGreaterThan(1.3 * farm('novice'));
});
