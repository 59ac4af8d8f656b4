import { TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../matches/match-seats';
import { sum } from '../terminal/report-text';
import { timeCalls } from './time-calls';

/**
 * What the commanders of both teams cost in a running match, with their tactical maps: together under 0.08 ms of a
 * tick on average.
 *
 *   npx tsx tools/bench/commanders.ts
 */

const MINUTES = 20;
const BUDGET = 0.08;
const SIDES = ['blue', 'red'] as const;

/**
 * On a busy machine, some calls have to wait for a processor. The second figure therefore excludes the
 * slowest ones.
 */
const CALM_SHARE = 0.95;

function report(name: string, times: number[], ticks: number): [mean: number, calm: number] {
  const sorted = times.toSorted((a, b) => a - b);
  const calmCalls = sorted.slice(0, Math.ceil(sorted.length * CALM_SHARE));
  const mean = sum(times) / ticks;
  const calm = (sum(calmCalls) / calmCalls.length) * (times.length / ticks);
  print(name, mean, calm);
  return [mean, calm];
}

function print(name: string, mean: number, calm: number): void {
  console.log(`${name}: ${mean.toFixed(4)} ms a tick on average, ${calm.toFixed(4)} without the slowest 5 %`);
}

const world = new MatchWorld({ seed: 1 });
seatBots(world, { tiers: { blue: 'hard', red: 'hard' } });
const maps: number[] = [];
const commanders: number[] = [];
for (const team of SIDES) {
  timeCalls(world.ai.tacticalMaps[team], 'update', (ms) => maps.push(ms));
  timeCalls(world.ai.commanders[team], 'update', (ms) => commanders.push(ms));
}
while (!world.winner && world.tick < MINUTES * 60 * TICKS_PER_SECOND) {
  world.stepTick();
  world.drainEvents();
}
const [mapMean, mapCalm] = report('tactical maps', maps, world.tick);
const [commanderMean, commanderCalm] = report('commanders', commanders, world.tick);
print(`both (budget ${BUDGET})`, mapMean + commanderMean, mapCalm + commanderCalm);
