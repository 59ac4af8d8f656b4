import { parseArgs } from 'node:util';
import type { Worker } from 'node:worker_threads';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { orFail, wholeNumber } from './cli-options';
import type { SteadyReport, SteadyRequest } from './steady/watched-match';
import type { SteadyMessage } from './steady/worker';
import { startTsWorker } from './ts-worker';

/*
 * Plays many matches side by side and prints a line for whatever goes wrong in one:
 *
 *   npx tsx tools/steady.ts --count 40 --minutes 30 [--from 0] [--threads 4] [--sight]
 *
 * A match's mode, heroes and players follow from its seed. "--from 17 --count 1" plays the match of seed 17 again, up to
 * the same fault. With --sight, nobody may be told what his team does not see: the frames of both teams are read, too.
 */

/** A minute of a match takes seconds. */
const PATIENCE_MS = 180_000;

const options = orFail(
  () =>
    parseArgs({
      options: {
        count: { type: 'string', default: '20' },
        minutes: { type: 'string', default: '20' },
        from: { type: 'string', default: '0' },
        threads: { type: 'string', default: '4' },
        sight: { type: 'boolean', default: false },
      },
    }).values,
);
const minutes = wholeNumber('minutes', options.minutes);
const from = wholeNumber('from', options.from);
const seeds = Array.from({ length: wholeNumber('count', options.count) }, (_, index) => from + index);
const totals = { matches: 0, minutes: 0, finished: 0, faults: 0, units: 0, heapMb: 0 };

await Promise.all(Array.from({ length: wholeNumber('threads', options.threads) }, playOn));
console.log(
  `${totals.matches} matches, ${Math.round(totals.minutes)} minutes, ${totals.finished} won; ` +
    `at most ${totals.units} units and ${totals.heapMb} MB of heap; faults: ${totals.faults}`,
);
process.exit(totals.faults > 0 ? 1 : 0);

/** One thread's work: match after match. */
async function playOn(): Promise<void> {
  let worker: Worker | undefined;
  for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
    worker ??= startTsWorker(new URL('./steady/worker.ts', import.meta.url));
    const report = await playOne(worker, seed);
    if (report) count(report);
    else {
      await worker.terminate();
      worker = undefined;
    }
  }
  await worker?.terminate();
}

/** Nothing when the match got stuck or took its thread down. */
function playOne(worker: Worker, seed: number): Promise<SteadyReport | undefined> {
  return new Promise((resolve) => {
    let lastTick = 0;
    const giveUp = (text: string) => {
      printFault(`seed ${seed}, after tick ${lastTick}`, text);
      finish();
    };
    const onError = (error: Error) => giveUp(`the thread ended: ${error.message}`);
    let alarm = setTimeout(giveUp, PATIENCE_MS, 'a tick does not end');
    const onMessage = (message: SteadyMessage) => {
      if ('report' in message) finish(message.report);
      else {
        lastTick = message.tick;
        clearTimeout(alarm);
        alarm = setTimeout(giveUp, PATIENCE_MS, 'a tick does not end');
      }
    };
    const finish = (report?: SteadyReport) => {
      clearTimeout(alarm);
      worker.off('message', onMessage).off('error', onError);
      resolve(report);
    };
    worker.on('message', onMessage).on('error', onError);
    worker.postMessage({ seed, minutes, sight: options.sight } satisfies SteadyRequest);
  });
}

function count({ plan, ticks, winner, faults, units, heapMb }: SteadyReport): void {
  for (const { tick, text } of faults) {
    printFault(`seed ${plan.seed}, tick ${tick} (${plan.modeId}, ${plan.players})`, text);
  }
  totals.matches++;
  totals.minutes += ticks / TICKS_PER_SECOND / 60;
  if (winner) totals.finished++;
  totals.units = Math.max(totals.units, units);
  totals.heapMb = Math.max(totals.heapMb, heapMb);
}

function printFault(where: string, text: string): void {
  totals.faults++;
  console.log(`${where}: ${text}`);
}
