import { performance } from 'node:perf_hooks';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { TICK_DT, TICKS_PER_SECOND } from '#core/model/basics';
import { hurt, jungleScenario } from '#core/testing/jungle-scenario';
import type { Scenario } from '#core/testing/scenario';
import { clearCamps, fightItOut, gatherAtPit, spawnJungler } from '#core/testing/scripted-jungler';
import { getJungleCallbacks } from '#core/world/system-callbacks';
import { clock } from '../terminal/report-text';

/**
 * How strong the jungle is compared with the heroes, and what it costs. A jungler should finish the first
 * round of camps between 3:00 and 3:40; a single hero should lose to the baron, three should win. A tick of
 * the jungle should take under 0.01 ms while all monsters are idle and under 0.1 ms with five camps fighting,
 * and allocate no more than the numbers that the engine boxes when units move.
 *
 *   npx tsx tools/bench/jungle.ts
 */

setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc') as () => void;

console.log('first clear of seven camps, which appear at 1:30');
for (const heroId of DEFAULT_HERO_ROSTER_IDS) {
  const match = jungleScenario({ map: 'real', structures: true, atSec: 40 });
  const jungler = spawnJungler(match, heroId);
  const clears = clearCamps(match, jungler);
  const times = clears.map(({ clearedAt }) => clock(clearedAt)).join(' ');
  const lowest = Math.min(...clears.map(({ healthLeft }) => healthLeft));
  const end = jungler.alive ? `level ${jungler.level}, never below ${lowest} %` : 'dead';
  console.log(`  ${heroId.padEnd(22)} ${times}  ${end}`);
}

const SOLO = ['pk_jianxian', 'libai', 'wukong_jade', 'lan_zephyr', 'aeria_frost_archer'];
const PARTIES = [
  ['pk_jianxian', 'libai', 'aeria_frost_archer'],
  ['orik', 'vespera', 'valeria_hex_sheriff'],
  ['wukong_jade', 'lyra', 'vagner'],
];
const groups = [...SOLO.map((heroId) => [heroId]), ...PARTIES];
for (const [pitId, atSec, level, items] of [
  ['pit_dragon', 360, 6, 1],
  ['pit_baron', 510, 8, 1],
  ['pit_baron', 1260, 13, 3],
  ['pit_baron', 1800, 18, 5],
] as const) {
  console.log(`\n${pitId} at ${clock(atSec)}, heroes of level ${level} with ${items} items`);
  for (const heroIds of groups) {
    const fight = gatherAtPit(pitId, heroIds, { atSec, level, items });
    const seconds = fightItOut(fight);
    const { monster, heroes } = fight;
    const left = heroes.map(({ hp, stats }) => percent(hp, stats.maxHp)).join(' ');
    const result = monster.alive ? `${percent(monster.hp, monster.stats.maxHp)} left` : 'dead';
    console.log(
      `  ${heroIds.join(', ').padEnd(44)} ${seconds.toFixed(0).padStart(3)} s  ` +
        `${monster.monsterData!.monsterType} ${result}, heroes ${left}`,
    );
  }
}

console.log('\na tick of the jungle');
measure('all 40 monsters asleep', idleJungle(), 0.01);
measure('five camps fighting', fightingJungle(), 0.1);

/** 21 minutes into a match, when all camps and both pits have monsters. */
function idleJungle(): Scenario {
  const match = jungleScenario({ map: 'real', structures: true, atSec: 1260 });
  for (let i = 0; i < 10; i++) match.hero(i < 5 ? 'blue' : 'red', { x: 1000 + 100 * i, y: 1000 });
  return match.run(5);
}

function fightingJungle(): Scenario {
  const match = idleJungle();
  const { camps } = match.world.map;
  for (const [index, hero] of match.world.heroes.slice(0, 5).entries()) {
    const { id, pos } = camps[index]!;
    match.world.setUnitPosition(hero.id, pos.x + 200, pos.y);
    const [monsterId] = match.world.jungle.camps.get(id)!.aliveIds;
    hurt(match, hero, match.world.getUnit(monsterId!)!);
  }
  return match.ticks(3);
}

/** Steps only the jungle, in ticks without hits; the best of several rounds. */
function measure(what: string, match: Scenario, budget: number): void {
  const { world } = match;
  const { jungle, rng, primitives, ai } = world;
  const callbacks = getJungleCallbacks(world);
  const primCtx = world.getPrimCtx();
  const damageCtx = world.getDamageCtx();
  const step = (ticks: number) => {
    for (let i = 1; i <= ticks; i++) {
      const isWholeSecond = i % TICKS_PER_SECOND === 0;
      jungle.step(
        world.timeSec,
        TICK_DT,
        isWholeSecond,
        rng.jungle,
        callbacks,
        primitives,
        primCtx,
        damageCtx,
        ai.telemetry,
      );
    }
  };
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 60; round++) {
    const start = performance.now();
    step(1000);
    best = Math.min(best, (performance.now() - start) / 1000);
  }
  let bytes = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 5; round++) {
    collectGarbage();
    const before = process.memoryUsage().heapUsed;
    step(1000);
    bytes = Math.min(bytes, Math.max(0, Math.round((process.memoryUsage().heapUsed - before) / 1000)));
  }
  const verdict = best < budget ? 'within' : 'OVER';
  console.log(
    `  ${what.padEnd(24)} ${best.toFixed(4)} ms, ${verdict} ${budget} ms; ${bytes} bytes allocated`,
  );
  if (best >= budget) process.exitCode = 1;
}

function percent(part: number, whole: number): string {
  return `${Math.round((100 * Math.max(0, part)) / whole)} %`;
}
