import { parseArgs } from 'node:util';
import { MODE_IDS } from '#core/map/mode-rules';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { known, orFail, wholeNumber } from './cli-options';
import { bundleSimulation } from './engines/bundle-simulation';
import { nodeEngine, openBrowserWorker, openEmbeddedEngine } from './engines/script-engine';

/*
 * Plays a staged battle and a match of bots in every script engine at hand, and says where they part:
 *
 *   npx tsx tools/engines.ts --ticks 3000 --minutes 5 --mode classic_5v5 --seed 7
 */

const { ticks, minutes, mode, seed } = orFail(
  () =>
    parseArgs({
      options: {
        ticks: { type: 'string', default: '3000' },
        minutes: { type: 'string', default: '5' },
        mode: { type: 'string', default: 'classic_5v5' },
        seed: { type: 'string', default: '7' },
      },
    }).values,
);
const EVERY = 30;
const stagedTicks = wholeNumber('ticks', ticks);
const match = {
  modeId: known('mode', mode, MODE_IDS),
  seed: wholeNumber('seed', seed),
  ticks: wholeNumber('minutes', minutes) * 60 * TICKS_PER_SECOND,
  every: EVERY,
};

const script = await bundleSimulation();
const engines = [nodeEngine, await openBrowserWorker(script), await openEmbeddedEngine(script)];
const expected: string[][] = [];
for (const engine of engines) {
  const plays = [
    () => engine.play('playStagedBattle', stagedTicks, EVERY),
    () => engine.play('playBotMatch', match),
  ];
  for (const [index, play] of plays.entries()) {
    const startedAt = performance.now();
    const fingerprints = await play();
    const seconds = ((performance.now() - startedAt) / 1000).toFixed(1);
    expected[index] ??= fingerprints;
    const parting = fingerprints.findIndex((fingerprint, at) => fingerprint !== expected[index]![at]);
    const verdict = parting < 0 ? 'equal' : `OTHERWISE from tick ${(parting + 1) * EVERY} at the latest`;
    const what = index === 0 ? `staged battle, ${stagedTicks} ticks` : `${mode}, ${minutes} minutes`;
    console.log(`${engine.name}: ${what}: ${fingerprints.at(-1)} ${verdict} (${seconds} s)`);
    if (parting >= 0) process.exitCode = 1;
  }
  await engine.close();
}
