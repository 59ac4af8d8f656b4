import { performance } from 'node:perf_hooks';
import type { BotAgent } from '#core/bots/agent/bot-agent';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { MatchWorld } from '#core/world/match-world';

/**
 * What the commanders of both teams cost in a running match, with their tactical maps: together under 0.08 ms of a
 * tick on average.
 *
 *   npx tsx tools/bench/commanders.ts
 */

const MINUTES = 20;
const BUDGET = 0.08;
const SIDES = ['blue', 'red'] as const;
const ROLES: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];

/** Replaces a method by one that notes how long each call takes. */
function clock<Args extends unknown[], Result>(
  owner: { update: (...args: Args) => Result },
  times: number[],
): void {
  const update = owner.update;
  owner.update = (...args) => {
    const start = performance.now();
    const result = update.apply(owner, args);
    times.push(performance.now() - start);
    return result;
  };
}

/** On a busy machine some calls wait for a processor; the second figure leaves the slowest out. */
const CALM_SHARE = 0.95;

function report(name: string, times: number[], ticks: number): [mean: number, calm: number] {
  const sorted = times.toSorted((a, b) => a - b);
  const calmCalls = sorted.slice(0, Math.ceil(sorted.length * CALM_SHARE));
  const mean = sum(times) / ticks;
  const calm = (sum(calmCalls) / calmCalls.length) * (times.length / ticks);
  print(name, mean, calm);
  return [mean, calm];
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

function print(name: string, mean: number, calm: number): void {
  console.log(`${name}: ${mean.toFixed(4)} ms a tick on average, ${calm.toFixed(4)} without the slowest 5 %`);
}

const world = new MatchWorld({ seed: 1 });
const agent = world.ai as BotAgent;
const maps: number[] = [];
const commanders: number[] = [];
for (const team of SIDES) {
  for (let i = 0; i < ROLES.length; i++) {
    const heroId =
      DEFAULT_HERO_ROSTER_IDS[(2 * i + (team === 'red' ? 1 : 0)) % DEFAULT_HERO_ROSTER_IDS.length];
    const hero = world.spawnHero({ playerId: `${team}_${i}`, team, heroId: heroId! });
    agent.attachBot(hero, { role: ROLES[i]!, tier: 'hard' });
  }
  clock(agent.tacticalMaps[team], maps);
  clock(agent.commanders[team], commanders);
}
while (!world.winner && world.tick < MINUTES * 60 * TICKS_PER_SECOND) {
  world.stepTick();
  world.drainEvents();
}
const [mapMean, mapCalm] = report('tactical maps', maps, world.tick);
const [commanderMean, commanderCalm] = report('commanders', commanders, world.tick);
print(`both (budget ${BUDGET})`, mapMean + commanderMean, mapCalm + commanderCalm);
