/*
 * Checks that a battle depends on nothing but its seed: neither on the script engine that runs it
 * nor on other battles in the same process. Battles are compared by fingerprints taken along the
 * way.
 */
import { expect, test } from 'vitest';
import { bundleSimulation } from '../tools/engines/bundle-simulation.ts';
import { playInTurn } from '../tools/engines/match-digest.ts';
import { nodeEngine, openEmbeddedEngine } from '../tools/engines/script-engine.ts';
import { StagedBattle } from '../tools/engines/staged-battle.ts';

test('an engine that only interprets plays the same battle, event for event', async () => {
  const embedded = await openEmbeddedEngine(await bundleSimulation());
  const fingerprints = await embedded.play('playStagedBattle', 300, 30);
  // 300 steps with a fingerprint after every 30 make ten.
  expect(fingerprints).toHaveLength(10);
  expect(fingerprints).toEqual(await nodeEngine.play('playStagedBattle', 300, 30));
  await embedded.close();
});

test('matches that run side by side do not influence each other', () => {
  const play = (...seeds: number[]) =>
    playInTurn(
      seeds.map((seed) => new StagedBattle(seed)),
      300,
      30,
    );
  const [first, second] = play(5, 6);
  expect(first).not.toEqual(second);
  // Seeds 5 and 6 played alone must match the pair played in turn.
  expect([play(5)[0], play(6)[0]]).toEqual([first, second]);
});
