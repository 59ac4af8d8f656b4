import { performance } from 'node:perf_hooks';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import type { MinionWaveManager } from '#core/lanes/minion-wave-manager';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { MatchWorld } from '#core/world/match-world';

/**
 * What lane minions and structures cost in a running match: together under 0.45 ms of a tick with 220 minions
 * alive, and under 0.25 ms on average over a match.
 *
 *   npx tsx tools/bench/lanes.ts
 */

const ROLES: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];
const CROWD = 220;
const TICKS_PER_ROUND = 150;
const ROUNDS = 24;
const MATCH_MINUTES = 15;

/** Replaces a system's step by one that adds its time to the account. */
function clock(world: MatchWorld): { minions: number; structures: number } {
  const spent = { minions: 0, structures: 0 };
  const { minions, structures } = world;
  const stepMinions = minions.step;
  minions.step = (now, dt, units, callbacks) => {
    const start = performance.now();
    stepMinions.call(minions, now, dt, units, callbacks);
    spent.minions += performance.now() - start;
  };
  const stepStructures = structures.step;
  structures.step = (
    timeSec,
    dt,
    tick,
    units,
    primitives,
    prim,
    damage,
    events,
    isVisible,
    onBack,
    telemetry,
  ) => {
    const start = performance.now();
    stepStructures.call(
      structures,
      timeSec,
      dt,
      tick,
      units,
      primitives,
      prim,
      damage,
      events,
      isVisible,
      onBack,
      telemetry,
    );
    spent.structures += performance.now() - start;
  };
  return spent;
}

const countMinions = ({ units }: MatchWorld): number =>
  units.reduce((count, unit) => count + (unit.kind === 'minion' && unit.alive ? 1 : 0), 0);

/** Keeps the lanes full and the match going, whatever falls: the next wave comes as soon as there is room. */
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

/** With ten bots, whose fights call minions and turrets. */
function measureMatch(): void {
  const world = new MatchWorld({ seed: 1 });
  const spent = clock(world);
  DEFAULT_HERO_ROSTER_IDS.slice(0, 10).forEach((heroId, index) => {
    const team = index < 5 ? 'blue' : 'red';
    const hero = world.spawnHero({ playerId: `player_${index}`, team, heroId });
    world.ai.attachBot(hero, { role: ROLES[index % 5]!, tier: 'hard' });
  });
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
