import { parseArgs } from 'node:util';
import { MODE_IDS } from '#core/map/mode-rules';
import { playMatches } from './matches/match-pool';
import type { SteadyReport, SteadyRequest } from './steady/watched-match';
import { known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Plays many matches in parallel and prints a line for each fault:
 *
 *   npx tsx tools/steady.ts --count 200 [--from 0] [--players random] [--minutes 10] [--sight]
 *
 * Mode, heroes and tiers of a match depend on its seed: "--from 17 --count 1" repeats the match with seed 17
 * and its fault. Bots must finish their match, unless --minutes ends it earlier; random players give valid
 * and invalid orders. --sight also reads the frames of both teams and checks that they contain nothing that
 * the team cannot see.
 */

const options = orFail(
  () =>
    parseArgs({
      options: {
        count: { type: 'string', default: '20' },
        from: { type: 'string', default: '0' },
        players: { type: 'string', default: 'bots' },
        minutes: { type: 'string' },
        sight: { type: 'boolean', default: false },
      },
    }).values,
);
const from = wholeNumber('from', options.from);
const match = {
  hasRandomPlayers: known('players', options.players, ['bots', 'random']) === 'random',
  minutes: options.minutes === undefined ? undefined : wholeNumber('minutes', options.minutes),
  sight: options.sight,
};
const reports = await playMatches<SteadyRequest, SteadyReport>(
  new URL('./steady/worker.ts', import.meta.url),
  Array.from({ length: wholeNumber('count', options.count) }, (_, index) => ({
    ...match,
    seed: from + index,
  })),
  printMatch,
);
for (const modeId of MODE_IDS) {
  printTotals(
    modeId,
    reports.filter(({ plan }) => plan.modeId === modeId),
  );
}
printTotals('all', reports);
if (reports.some(({ faults }) => faults.length > 0)) process.exitCode = 1;

function printMatch({ plan: { seed, modeId, tiers }, minutes, winner, faults }: SteadyReport): void {
  const end = `${winner ?? 'nobody'} has won after ${minutes.toFixed(0)} minutes`;
  console.log(`seed ${seed}, ${modeId}, ${tiers.blue} against ${tiers.red}: ${end}`);
  for (const { tick, text } of faults) console.log(`  FAULT at tick ${tick}: ${text}`);
}

function printTotals(name: string, played: readonly SteadyReport[]): void {
  if (played.length === 0) return;
  const sum = (read: (report: SteadyReport) => number) =>
    played.reduce((all, report) => all + read(report), 0);
  const most = (read: (report: SteadyReport) => number) => Math.max(...played.map(read)).toFixed(0);
  console.log(
    `${name}: ${played.length} matches, ${sum(({ winner }) => (winner ? 1 : 0))} won, ` +
      `${sum(({ minutes }) => minutes).toFixed(0)} minutes; at most ${most(({ minutes }) => minutes)} minutes, ` +
      `${most(({ units }) => units)} units and ${most(({ heapMb }) => heapMb)} MB of heap; ` +
      `faults: ${sum(({ faults }) => faults.length)}`,
  );
}
