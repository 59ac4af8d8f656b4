import { expect, test } from 'vitest';
import { BotMatch } from '../tools/engines/bot-match.ts';
import { bundleSimulation } from '../tools/engines/bundle-simulation.ts';
import { nodeEngine, openEmbeddedEngine } from '../tools/engines/script-engine.ts';

test('an engine that only interprets plays the same battle, event for event', async () => {
  const embedded = await openEmbeddedEngine(await bundleSimulation());
  const fingerprints = await embedded.play('playStagedBattle', 300, 30);
  expect(fingerprints).toHaveLength(10);
  expect(fingerprints).toEqual(await nodeEngine.play('playStagedBattle', 300, 30));
  await embedded.close();
});

test('matches that run side by side leave each other alone', () => {
  const seeds = [5, 6];
  const alone = seeds.map((seed) => play([seed])[0]);
  expect(alone[0]).not.toBe(alone[1]);
  expect(play(seeds)).toEqual(alone);
});

/** Steps the matches in turn, until heroes and minions have fought for a while. */
function play(seeds: readonly number[]): string[] {
  const matches = seeds.map((seed) => new BotMatch({ modeId: 'aram', seed }));
  for (let tick = 0; tick < 2700; tick++) for (const match of matches) match.step();
  return matches.map((match) => match.read());
}
