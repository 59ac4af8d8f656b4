/*
 * Runs the same bot match in a browser worker and in Node.js and compares the fingerprints of
 * both.
 */
import { expect, test } from 'vitest';
import { bundleSimulation } from '../../tools/engines/bundle-simulation.ts';
import { nodeEngine, openBrowserWorker } from '../../tools/engines/script-engine.ts';

test("the browser's worker plays the same match as Node.js", async () => {
  const worker = await openBrowserWorker(await bundleSimulation());
  const match = { modeId: 'classic_5v5', seed: 7, ticks: 5400, every: 300 };
  const fingerprints = await worker.play('playBotMatch', match);
  // 5400 ticks with one fingerprint every 300 make 18. The count also rules out that two empty
  // lists pass as equal.
  expect(fingerprints).toHaveLength(18);
  expect(fingerprints).toEqual(await nodeEngine.play('playBotMatch', match));
  await worker.close();
});
