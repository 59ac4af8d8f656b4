/*
 * Checks that the simulation yields the same fingerprints wherever it runs. The options are
 * validated first, then the bundled script is opened in a browser worker and an embedded
 * interpreter, beside this process. Each engine plays both matches in the same order, and the
 * results of the first become the reference for the rest. A last run interleaves the bot match
 * with two others in this process. A difference sets the exit code but does not stop the run.
 */
import { parseArgs } from 'node:util';
import { MODE_IDS } from '#core/map/mode-rules';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { BotMatch } from './engines/bot-match';
import { bundleSimulation } from './engines/bundle-simulation';
import { playInTurn } from './engines/match-digest';
import {
  nodeEngine,
  openBrowserWorker,
  openEmbeddedEngine,
  type ScriptEngine,
} from './engines/script-engine';
import { known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Plays a staged battle and a match of bots in every available script engine, then the same match again while
 * alternating with others, and reports the first difference:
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
const plays = [
  {
    what: `staged battle, ${stagedTicks} ticks`,
    play: (engine: ScriptEngine) => engine.play('playStagedBattle', stagedTicks, EVERY),
  },
  {
    what: `${mode}, ${minutes} minutes`,
    play: (engine: ScriptEngine) => engine.play('playBotMatch', match),
  },
];
const expected: string[][] = [];
for (const engine of engines) {
  for (const [index, { what, play }] of plays.entries()) {
    const fingerprints = await compare(`${engine.name}: ${what}`, expected[index], () => play(engine));
    // Only the first engine finds this empty. Later results never replace the reference, which is
    // at index 0 for the staged battle and 1 for the bots.
    expected[index] ??= fingerprints;
  }
  await engine.close();
}
await compare('Node.js, in turn with other matches', expected[1], async () => {
  // With seed 7 these two get seeds 8 and 9. State shared between worlds could then alter the
  // fingerprints of the last match, the only one compared.
  const others = ['aram', mode].map(
    (modeId, index) => new BotMatch({ modeId, seed: match.seed + 1 + index }),
  );
  return playInTurn([...others, new BotMatch(match)], match.ticks, EVERY).at(-1)!;
});

async function compare(
  what: string,
  wanted: readonly string[] | undefined,
  play: () => Promise<string[]>,
): Promise<string[]> {
  const startedAt = performance.now();
  const fingerprints = await play();
  const seconds = ((performance.now() - startedAt) / 1000).toFixed(1);
  const parting = wanted ? fingerprints.findIndex((fingerprint, at) => fingerprint !== wanted[at]) : -1;
  const sound = wanted ? 'equal' : 'to compare with';
  // Index 3 is the fingerprint of tick 120, as (3 + 1) * 30. The one at tick 90 still agreed.
  const verdict = parting < 0 ? sound : `OTHERWISE from tick ${(parting + 1) * EVERY} at the latest`;
  console.log(`${what}: ${fingerprints.at(-1)} ${verdict} (${seconds} s)`);
  if (parting >= 0) process.exitCode = 1;
  return fingerprints;
}
