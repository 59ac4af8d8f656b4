/*
 * Times computeUnitStats for three level-16 heroes with six items and for a minion, prints a table
 * and fails the run when the slowest kind reaches the budget. The timing rounds come first and
 * leave the fastest time of each kind in one map, from which the table, the ratios and the verdict
 * are read. Allocation is measured afterwards with separate calls, so its garbage collections do
 * not fall into the timed loops.
 */
import { performance } from 'node:perf_hooks';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { DEFAULT_INSCRIPTION_PAGE } from '#core/catalogs/inscription-page';
import { computeUnitStats } from '#core/combat/stat-computation';
import { createRuneState } from '#core/content/runes/rune-state';
import type { Unit } from '#core/model/unit';
import type { UnitStatContext } from '#core/model/world-contexts';
import { makeUnit } from '#core/testing/fixtures';

/**
 * The cost of recalculating a unit's stats, for units as they occur in a match. A hero with six items should
 * take under 5 µs.
 *
 *   npx tsx tools/bench/stats.ts
 */

const BUDGET_US = 5;
const ROUNDS = 9;

/**
 * The heroes' slow ends at 1600 and their flinchUntil is 1502, both later than this timeSec. Move
 * them together, or the heroes would be measured with effects that have run out.
 */
const context: UnitStatContext = {
  timeSec: 1500,
  teamDragonStacks: { fire: 2, mountain: 1, ocean: 0, cloud: 1, thunder: 1 },
  urfMode: false,
  aramMeleeMrBonus: 0,
  inRiver: false,
  inOwnFountain2000: false,
};

const heroes = {
  fighter: sixItemHero(
    ['i_trinity', 'i_bc', 'i_boot_merc', 'i_lifeline', 'i_rand', 'i_spirit_armor'],
    'r_k_conq',
  ),
  mage: sixItemHero(['i_seraph', 'i_luden', 'i_boot_sorc', 'i_rab', 'i_void', 'i_mejai'], 'r_k_comet'),
  archer: sixItemHero(['i_ie', 'i_bow', 'i_boot_zerk', 'i_lw', 'i_bt', 'i_hurricane'], 'r_k_tempo'),
};
const minion = makeUnit({ kind: 'minion', base: { hpGrowth: 20, adGrowth: 2 } });

// The flag must be set before the new context is created: V8 adds gc to the globals of contexts
// made afterwards, not to the one already running.
setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc') as () => void;

// The kinds alternate as in a match, because the engine would optimise a function that always receives the
// same kind.
const units: [string, Unit][] = [...Object.entries(heroes), ['minion', minion]];
const best = new Map<string, number>();
for (let round = 0; round < ROUNDS; round++) {
  for (const [name, unit] of units) {
    // Infinity lets the first round always count. Later rounds replace a time only when they are
    // faster, since interruptions can only add to it.
    best.set(
      name,
      Math.min(
        best.get(name) ?? Infinity,
        microsecondsPer(() => recompute(unit), 20_000),
      ),
    );
  }
}
/**
 * This time is printed but not put into the map, so it cannot exceed the budget.
 */
const explained = microsecondsPer(() => computeUnitStats(heroes.fighter, context, true), 2000);

/**
 * The minion is the unit of the second column: at 0.5 µs for it, a hero of 3 µs shows 6.0.
 */
const base = best.get('minion') ?? 1;
console.log('unit        µs    × minion  bytes allocated');
for (const [name, unit] of units) {
  const time = best.get(name) ?? 0;
  const row = [name.padEnd(8), time.toFixed(2).padStart(6), (time / base).toFixed(1).padStart(8)];
  console.log(...row, String(bytesPer(() => recompute(unit), 20_000)).padStart(10));
}
console.log(`explained fighter: ${explained.toFixed(1)} µs`);

const slowest = Math.max(...best.values());
console.log(slowest < BUDGET_US ? `within ${BUDGET_US} µs` : `OVER the budget of ${BUDGET_US} µs`);
// Exactly 5 µs already counts as over. Setting exitCode instead of exiting lets the output finish.
if (slowest >= BUDGET_US) process.exitCode = 1;

function recompute(unit: Unit): void {
  computeUnitStats(unit, context, false);
}

/**
 * Returns the mean of one batch, loop included: 20,000 calls in 60 ms give 60 * 1000 / 20,000 = 3
 * µs.
 */
function microsecondsPer(action: () => void, times: number): number {
  const start = performance.now();
  for (let i = 0; i < times; i++) action();
  return ((performance.now() - start) * 1000) / times;
}

/**
 * Collecting first keeps older garbage from being freed inside the loop, which would lower the
 * difference. Growth of 2,000,000 bytes over 20,000 calls gives 100 per call.
 */
function bytesPer(action: () => void, times: number): number {
  collectGarbage();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < times; i++) action();
  return Math.round((process.memoryUsage().heapUsed - before) / times);
}

function sixItemHero(itemIds: string[], keystone: string): Unit {
  const hero = makeUnit({
    base: {
      hpGrowth: 108,
      mpGrowth: 40,
      hpRegen5Growth: 0.7,
      mpRegen5Growth: 0.6,
      adGrowth: 4.5,
      asGrowth: 0.036,
      armorGrowth: 4.2,
      mrGrowth: 1.8,
    },
    set: {
      level: 16,
      gloryStacks: 12,
      tearManaStacks: 300,
      inventory: itemIds.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 })),
      runePage: {
        primaryTree: 'pojun',
        keystone,
        primaryMinors: ['r_m_legend', 'r_m_eye', 'r_m_coup'],
        secondaryTree: 'panshi',
        secondaryMinors: ['r_m_grow', 'r_m_flinch'],
        shards: ['adaptive', 'armor', 'hp'],
        inscriptions: DEFAULT_INSCRIPTION_PAGE,
      },
      runeState: {
        ...createRuneState(),
        stacks: new Map([
          ['r_k_conq', 10],
          ['r_k_tempo', 6],
          ['r_m_legend', 200],
          ['r_m_eye', 8],
        ]),
        nearbyDeaths: 90,
        flinchUntil: 1502,
        permanentBonusHp: 60,
      },
    },
  });
  // The buffs get 1, 2 and 3 stacks, so the last is at its maximum, and none of them expires.
  for (let i = 0; i < 3; i++) {
    hero.buffs.push({
      id: i,
      key: `buff_${i}`,
      sourceId: hero.id,
      appliedAt: 0,
      expireAt: Infinity,
      stacks: 1 + i,
      maxStacks: 3,
      modifiers: { adPct: 0.02, msPct: 0.05 },
    });
  }
  hero.ccs.push({ id: 1, type: 'slow', sourceId: 9, appliedAt: 0, expiresAt: 1600, magnitude: 0.3 });
  return hero;
}
