import { appendFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { DefaultNeuralWeights } from '#core/bots/policy/default-weights';
import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';
import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import { playMatches } from './matches/match-pool';
import { BOT_TIERS } from './matches/match-seats';
import { describeEstimate, estimate } from './policy/estimate';
import { gainOfAdvice, type Lesson, learnAdvice, learnBaseline, lessonsOf } from './policy/learning';
import type { PlayedPolicyMatch, PolicyMatch } from './policy/policy-match';
import { fail, known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Trains the commander's network with matches between bots, and compares it with the rules alone:
 *
 *   npx tsx tools/train-policy.ts --matches 200 --pairs 50 [--seed 20261226] [--tier doom] [--folder .cache/policy]
 *
 * 1. When two orders are about equally good, both sides choose at random (policy/trial-policy.ts). The
 *    matches are saved in the folder and only missing ones are played: empty it after changing the bots.
 * 2. The network learns which order paid off in which situation (policy/learning.ts) and is saved as
 *    weights.json in the folder. Every fourth match is not used for training, but to check what the network
 *    has learned.
 * 3. The network plays pairs of new matches against the rules alone: the same seed and heroes, once on each
 *    side, at the tier on which it has the most influence. It is an improvement only if its share of wins is
 *    above one half by more than the margin.
 *
 * The same options and the same bots give the same weights.
 */

const WORKER = new URL('./policy/worker.ts', import.meta.url);
/** On lower tiers, the network has little influence. */
const TRIAL_TIERS = ['hard', 'nightmare', 'doom'];
const TRIAL_MINUTES = 25;
const CHECK_MINUTES = 45;
const HELD_OUT_EVERY = 4;
/** Larger than any seed used for training. */
const CHECK_SEED_OFFSET = 1_000_000;
/** With fewer trials, the result would not mean anything. */
const LEAST_TRIALS_SHOWN = 30;

const options = orFail(
  () =>
    parseArgs({
      options: {
        matches: { type: 'string', default: '200' },
        pairs: { type: 'string', default: '50' },
        seed: { type: 'string', default: '20261226' },
        tier: { type: 'string', default: 'doom' },
        folder: { type: 'string', default: '.cache/policy' },
      },
    }).values,
);
const seed = wholeNumber('seed', options.seed);
const matchCount = wholeNumber('matches', options.matches);
const pairCount = wholeNumber('pairs', options.pairs);
const checkTier = known('tier', options.tier, BOT_TIERS);
if (matchCount < 2 * HELD_OUT_EVERY) fail(`--matches takes ${2 * HELD_OUT_EVERY} or more`);

mkdirSync(options.folder, { recursive: true });
const trained = train(await gatherTrials(join(options.folder, 'matches.jsonl')));
writeFileSync(join(options.folder, 'weights.json'), JSON.stringify(trained));
if (pairCount > 0) await check(trained);

async function gatherTrials(file: string): Promise<PlayedPolicyMatch[]> {
  const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n').filter(Boolean) : [];
  const kept = new Map(
    lines.map((line): PlayedPolicyMatch => JSON.parse(line)).map((one) => [one.seed, one]),
  );
  const wanted = Array.from({ length: matchCount }, (_, index) => ({
    seed: seed + index,
    tier: TRIAL_TIERS[index % TRIAL_TIERS.length]!,
    minutes: TRIAL_MINUTES,
  }));
  const missing = wanted.filter((match) => !kept.has(match.seed));
  await playMatches<PolicyMatch, PlayedPolicyMatch>(WORKER, missing, (played) => {
    kept.set(played.seed, played);
    appendFileSync(file, `${JSON.stringify(played)}\n`);
  });
  return wanted.map((match) => kept.get(match.seed)!);
}

function train(played: readonly PlayedPolicyMatch[]): NeuralWeightsBundle {
  const random = new Xoshiro128Random(seed);
  const matches = played.map(lessonsOf);
  const heldOut = matches.filter((_, index) => index % HELD_OUT_EVERY === 0);
  const taught = matches.filter((match) => !heldOut.includes(match));
  const beyondBaseline = learnBaseline(taught.flat(), random);
  const net = learnAdvice(taught.flat().map(beyondBaseline), random);

  console.log(`${played.length} matches, ${matches.flat().length} trials`);
  printCloseCalls(matches.flat().map(beyondBaseline));
  for (const [name, group] of Object.entries({ taught, 'held-out': heldOut })) {
    // In each match, both sides ran trials.
    const gains = group.map((match) => (1000 * gainOfAdvice(net, match.map(beyondBaseline))) / 2);
    console.log(
      `by the ${name} matches the network is worth ${describeEstimate(estimate(gains))} gold a match`,
    );
  }
  return { ...DefaultNeuralWeights, trainedMatches: taught.length, macro: net.toSpec() };
}

/** If an order pays off in all close calls with another one, the rules give it too low a score. */
function printCloseCalls(lessons: readonly Lesson[]): void {
  console.log('gold that one order gains over another in a close call:');
  for (const [index, one] of MACRO_ORDERS.entries()) {
    for (const other of MACRO_ORDERS.slice(index + 1)) {
      const gains = lessons
        .filter(({ favoured, slighted }) =>
          [favoured, slighted].every((order) => order === one || order === other),
        )
        .map(({ favoured, gained }) => (favoured === one ? 2000 : -2000) * gained);
      if (gains.length < LEAST_TRIALS_SHOWN) continue;
      console.log(`  ${one} over ${other}: ${describeEstimate(estimate(gains))} (${gains.length} trials)`);
    }
  }
}

async function check(bundle: NeuralWeightsBundle): Promise<void> {
  const matches = Array.from({ length: pairCount }, (_, pair) =>
    (['blue', 'red'] as const).map((team) => ({
      seed: seed + CHECK_SEED_OFFSET + pair,
      tier: checkTier,
      minutes: CHECK_MINUTES,
      candidate: { bundle, team },
    })),
  ).flat();
  const played = await playMatches<PolicyMatch, PlayedPolicyMatch>(
    WORKER,
    matches,
    (result, { candidate }) => {
      const { seed, winner, leads, overruledShare } = result;
      console.log(
        `seed ${seed}, for ${candidate?.team}: winner ${winner}, blue leads by ${leads.at(-1)}, overruled ${overruledShare.toFixed(4)}`,
      );
    },
  );
  /**
   * One value for each pair of matches. The measure is told whether the network played blue (1) or red (-1).
   */
  const overPairs = (measure: (match: PlayedPolicyMatch, side: number) => number) =>
    estimate(
      Array.from(
        { length: pairCount },
        (_, pair) => (measure(played[2 * pair]!, 1) + measure(played[2 * pair + 1]!, -1)) / 2,
      ),
    );
  const wins = overPairs(({ winner }, side) => 50 + 50 * side * (winner ? (winner === 'blue' ? 1 : -1) : 0));
  const lead = overPairs(({ leads }, side) => side * leads.at(-1)!);
  const overruled = overPairs(({ overruledShare }) => 100 * overruledShare);
  console.log(`against the rules alone, ${pairCount} pairs at tier ${checkTier}:`);
  console.log(`  it wins ${describeEstimate(wins, 1)} % of the matches`);
  console.log(`  it leads by ${describeEstimate(lead)} gold at the end`);
  console.log(`  it overrules ${describeEstimate(overruled, 2)} % of the decisions`);
  console.log(
    wins.mean - wins.margin > 50 ? 'A clear gain.' : 'No clear gain: these weights have not earned a place.',
  );
}
