import type { MinionWaveManager } from '#core/lanes/minion-wave-manager';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../matches/match-seats';
import { timeCalls } from './time-calls';

/**
 * The cost of lane minions and structures in a running match: together under 0.45 ms per tick with 220 living
 * minions, and under 0.25 ms on average over a match.
 *
 *   npx tsx tools/bench/lanes.ts
 */

const CROWD = 220;
const TICKS_PER_ROUND = 150;
const ROUNDS = 24;
const MATCH_MINUTES = 15;

/** Measures the milliseconds that both systems take. */
function clock({ minions, structures }: MatchWorld): { minions: number; structures: number } {
  const spent = { minions: 0, structures: 0 };
  timeCalls(minions, 'step', (ms) => (spent.minions += ms));
  timeCalls(structures, 'step', (ms) => (spent.structures += ms));
  return spent;
}

const countMinions = ({ units }: MatchWorld): number =>
  units.reduce((count, unit) => count + (unit.kind === 'minion' && unit.alive ? 1 : 0), 0);

/**
 * Keeps the lanes full and the match running, whatever is destroyed: the next wave starts as soon as there is
 * room.
 */
function stepCrowd(world: MatchWorld): void {
  const waves = world.minions as MinionWaveManager;
  const isFull = countMinions(world) + waves.pendingSpawns.length >= CROWD - 10;
  waves.nextWaveAt = isFull ? Infinity : world.timeSec;
  for (const structure of world.allStructures)
    if (structure.kind === 'nexus') structure.hp = structure.stats.maxHp;
  world.stepTick();
  world.drainEvents();
}

function measureCrowd(): void {
  const world = new MatchWorld({ seed: 1 });
  const spent = clock(world);
  while (world.timeSec < 200) stepCrowd(world);
  const rounds = Array.from({ length: ROUNDS }, () => {
    spent.minions = 0;
    spent.structures = 0;
    let alive = 0;
    for (let i = 0; i < TICKS_PER_ROUND; i++) {
      stepCrowd(world);
      alive += countMinions(world);
    }
    return {
      minions: spent.minions / TICKS_PER_ROUND,
      structures: spent.structures / TICKS_PER_ROUND,
      alive: alive / TICKS_PER_ROUND,
    };
  });
  rounds.sort((a, b) => a.minions + a.structures - b.minions - b.structures);
  for (const [name, round] of [
    ['best', rounds[0]!],
    ['median', rounds[ROUNDS / 2]!],
  ] as const) {
    const { minions, structures, alive } = round;
    console.log(
      `${name} round, ${alive.toFixed(0)} minions: ${(minions + structures).toFixed(3)} ms a tick ` +
        `(minions ${minions.toFixed(3)}, structures ${structures.toFixed(3)}; budget 0.45)`,
    );
  }
}

/** A match with ten bots, whose fights attract minions and turrets. */
function measureMatch(): void {
  const world = new MatchWorld({ seed: 1 });
  const spent = clock(world);
  seatBots(world, { tiers: { blue: 'hard', red: 'hard' } });
  const ticks = MATCH_MINUTES * 60 * TICKS_PER_SECOND;
  for (let i = 0; i < ticks; i++) {
    world.stepTick();
    world.drainEvents();
  }
  const mean = (spent.minions + spent.structures) / ticks;
  console.log(`${MATCH_MINUTES} minutes of a match: ${mean.toFixed(3)} ms a tick on average (budget 0.25)`);
}

measureCrowd();
measureMatch();
