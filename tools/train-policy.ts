import { writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';
import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import { MacroNet } from './policy/macro-net';
import type { PolicyMatch, PolicyMatchResult } from './policy/play-worker';
import { startTsWorker } from './ts-worker';

/*
 * Trains the commander's network from matches of bots against themselves, and measures it against the rules alone:
 *
 *   npx tsx tools/train-policy.ts --matches 64 --checks 32 --minutes 22 --out /tmp/weights.json
 *
 * The commanders try orders that look a little worse than the best; the network learns what each order brought within
 * the next minute, compared with what the situation promised anyway. Ship the bundle only for a clear gain.
 */

const SEED = 20261226;
const EXPLORATION = 9;
const EPOCHS = 14;
const BATCH = 64;
const RATE = 8e-4;

const { values } = parseArgs({
  options: {
    matches: { type: 'string', default: '64' },
    checks: { type: 'string', default: '32' },
    minutes: { type: 'string', default: '22' },
    tier: { type: 'string', default: 'nightmare' },
    out: { type: 'string' },
  },
});
const minutes = Number(values.minutes);
const { tier } = values;

const played = await playAll(
  Array.from({ length: Number(values.matches) }, (_, index) => ({
    seed: SEED + index,
    minutes,
    tier,
    explorationNoise: EXPLORATION,
  })),
);
const samples = played.flatMap((match) => match.samples);
console.log(`${played.length} matches, ${samples.length} decisions`);
const bundle: NeuralWeightsBundle = {
  version: 11,
  trainedAt: new Date().toISOString(),
  trainedMatches: played.length,
  proVideosUsed: 0,
  macroScale: 6.5,
  heroScale: 6.5,
  macro: train(samples).toSpec(),
};
if (values.out) writeFileSync(values.out, JSON.stringify(bundle));

const checks = await playAll(
  Array.from({ length: Number(values.checks) }, (_, index) => ({
    seed: SEED + 5000 + (index >> 1),
    minutes: 40,
    tier,
    explorationNoise: 0,
    candidate: { bundle, team: index % 2 === 0 ? ('blue' as const) : ('red' as const) },
  })),
);
report(checks);

function train(data: PolicyMatchResult['samples']): MacroNet {
  const random = new Xoshiro128Random(SEED);
  const net = new MacroNet(() => random.next());
  /** Learns what the situation itself promises, whatever is ordered. */
  const promise = new MacroNet(() => random.next());
  for (let epoch = 0; epoch < EPOCHS; epoch++) {
    let squared = 0;
    const order = shuffled(data.length, random);
    for (const [place, index] of order.entries()) {
      const { features, committedOrderIdx, advantage } = data[index]!;
      const gained = Math.tanh(advantage / 4);
      const surprise = -promise.learn(features, 0, gained);
      squared += net.learn(features, committedOrderIdx, 2 * surprise) ** 2;
      if (place % BATCH !== BATCH - 1) continue;
      const rate = RATE * (1 - epoch / EPOCHS);
      promise.step(rate, BATCH);
      net.step(rate, BATCH);
    }
    console.log(`epoch ${epoch + 1}: error ${(squared / data.length).toFixed(4)}`);
  }
  return net;
}

function shuffled(length: number, random: Xoshiro128Random): number[] {
  const order = Array.from({ length }, (_, index) => index);
  for (let i = length - 1; i > 0; i--) {
    const other = random.int(0, i + 1);
    [order[i], order[other]] = [order[other]!, order[i]!];
  }
  return order;
}

function report(results: PolicyMatchResult[]): void {
  let wins = 0;
  let decided = 0;
  let goldLead = 0;
  for (const [index, { winner, blueGoldShare }] of results.entries()) {
    const team = index % 2 === 0 ? 'blue' : 'red';
    if (winner) decided++;
    if (winner === team) wins++;
    goldLead += (team === 'blue' ? blueGoldShare : 1 - blueGoldShare) - 0.5;
  }
  const chance = Math.sqrt(decided) / 2;
  console.log(
    `the network won ${wins} of ${decided} decided matches (${(decided / 2).toFixed(1)} ± ${chance.toFixed(1)} by chance)`,
  );
  console.log(`its share of the gold: ${(50 + (100 * goldLead) / results.length).toFixed(2)} %`);
}

async function playAll(matches: PolicyMatch[]): Promise<PolicyMatchResult[]> {
  const results = new Array<PolicyMatchResult>(matches.length);
  let next = 0;
  const work = async (): Promise<void> => {
    for (let index = next++; index < matches.length; index = next++)
      results[index] = await playOne(matches[index]!);
  };
  await Promise.all(Array.from({ length: Math.min(matches.length, availableParallelism()) }, work));
  return results;
}

function playOne(match: PolicyMatch): Promise<PolicyMatchResult> {
  return new Promise((resolve, reject) => {
    const worker = startTsWorker(new URL('./policy/play-worker.ts', import.meta.url), match);
    worker.once('message', resolve).once('error', reject);
  });
}
