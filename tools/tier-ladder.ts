/*
 * Measures whether each bot tier beats the one below it. The options are checked first, then
 * turned into a flat list of match requests, which the pool plays with the ladder worker. Once all
 * results are in, they are grouped by pair of tiers and summed up, and the exit code tells whether
 * every pair reached the required share of wins.
 */
import { parseArgs } from 'node:util';
import { MODE_IDS } from '#core/map/mode-rules';
import { playMatches } from './matches/match-pool';
import { BOT_TIERS } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';
import type { LadderRequest, LadderResult, Lead } from './tier-ladder/ladder-match';

/*
 * Lets each tier play against the one below it, with each seed played once on either side:
 *
 *   npx tsx tools/tier-ladder.ts [--seeds 10] [--from 1] [--minutes 70] [--tiers hard,nightmare,doom] [--mode aram]
 *
 * A tier must win seven out of ten matches. With --minutes 10 no match ends, but the leads in gold already
 * show a lot in much less time.
 */

const LEAST_SHARE_WON = 0.7;

const options = orFail(
  () =>
    parseArgs({
      options: {
        seeds: { type: 'string', default: '10' },
        from: { type: 'string', default: '1' },
        minutes: { type: 'string', default: '70' },
        tiers: { type: 'string', default: BOT_TIERS.join() },
        mode: { type: 'string', default: 'classic_5v5' },
      },
    }).values,
);
const modeId = known('mode', options.mode, MODE_IDS);
const minutes = wholeNumber('minutes', options.minutes);
const from = wholeNumber('from', options.from);
/**
 * With --from 3 and --seeds 2 the seeds are 3 and 4.
 */
const seeds = Array.from({ length: wholeNumber('seeds', options.seeds) }, (_, index) => from + index);
const tiers = options.tiers.split(',').map((tier) => known('tier', tier, BOT_TIERS));
/**
 * The tiers must be given from weakest to strongest. After slice(1), index 0 is the second tier,
 * so tiers[index] is the one before it: hard,nightmare,doom gives nightmare against hard and doom
 * against nightmare.
 */
const rungs = tiers.slice(1).map((higherTier, index) => ({ higherTier, lowerTier: tiers[index]! }));

/**
 * Three tiers and ten seeds make 2 x 10 x 2 = 40 matches.
 */
const requests = rungs.flatMap((rung) =>
  seeds.flatMap((seed) =>
    (['blue', 'red'] as const).map((side) => ({ ...rung, modeId, seed, minutes, side })),
  ),
);
const results = await playMatches(new URL('./tier-ladder/worker.ts', import.meta.url), requests, printMatch);
for (const { higherTier, lowerTier } of rungs) {
  // Relies on results having the same order as requests.
  const played = results.filter((_, index) => requests[index]!.higherTier === higherTier);
  const count = (outcome: LadderResult['outcome']) =>
    played.filter((match) => match.outcome === outcome).length;
  const meanLead = (key: keyof Lead) =>
    played.reduce((sum, match) => sum + match.earlyLead[key], 0) / played.length;
  const early = describe({ gold: meanLead('gold'), kills: meanLead('kills'), creeps: meanLead('creeps') });
  console.log(
    `${higherTier} against ${lowerTier}: won ${count('won')}, lost ${count('lost')}, open ${count('open')}; ` +
      `mean lead at 10:00 ${early}`,
  );
  // Open matches count as played but not as won: of 20 matches 14 must be won, however the others
  // end. Setting exitCode instead of exiting lets the remaining pairs be printed.
  if (count('won') < LEAST_SHARE_WON * played.length) process.exitCode = 1;
}

/**
 * This and describe are used further up, which works only because function declarations are
 * hoisted.
 */
function printMatch(result: LadderResult, { higherTier, side, seed }: LadderRequest): void {
  console.log(
    `${higherTier} as ${side}, seed ${seed}: ${result.outcome} after ${result.minutes.toFixed(0)} minutes; ` +
      `at 10:00 ${describe(result.earlyLead)}; at the end ${describe(result.finalLead)}`,
  );
}

function describe({ gold, kills, creeps }: Lead): string {
  return `${gold.toFixed(0)} gold, ${kills.toFixed(1)} kills, ${creeps.toFixed(0)} creeps`;
}
