import { performance } from 'node:perf_hooks';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield } from '#core/combat/heals-and-shields';
import { createRuneState } from '#core/content/runes/rune-state';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { UnitStats } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';
import { makeDamageCtx, passTime } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

/**
 * What the damage pipeline costs for each hit. 100,000 hits between heroes with items, runes and shields
 * must stay under 150 ms, and allocate little more than their results and events.
 *
 *   npx tsx tools/bench/damage.ts
 */

const BUDGET_MS = 150;
const HITS = 100_000;
const ROUNDS = 9;
/** Roughly the number of hits in a busy tick, after which the host drains the events. */
const HITS_PER_TICK = 50;

const bare = duel((unit) => unit);
const geared = duel(equip);
const inspected = duel(equip);
let traces = 0;
inspected.ctx.onDamageTrace = () => traces++;

setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc') as () => void;

const duels = { bare, geared, inspected };
const best = new Map<string, number>();
// The duels alternate, because the engine would optimise a function that always receives the same kind of
// hit.
for (let round = 0; round < ROUNDS; round++) {
  for (const [name, one] of Object.entries(duels)) {
    const hits = name === 'inspected' ? HITS / 10 : HITS;
    const start = performance.now();
    fight(one, hits);
    const ms = (performance.now() - start) * (HITS / hits);
    best.set(name, Math.min(best.get(name) ?? Number.POSITIVE_INFINITY, ms));
  }
}

const base = best.get('bare') ?? 1;
console.log('heroes      ms for 100,000 hits    × bare    bytes for a hit');
for (const [name, one] of Object.entries(duels)) {
  const ms = best.get(name) ?? 0;
  const row = [name.padEnd(12), ms.toFixed(1).padStart(18), (ms / base).toFixed(1).padStart(9)];
  console.log(...row, String(bytesPerHit(one)).padStart(18));
}
const cost = best.get('geared') ?? 0;
console.log(cost < BUDGET_MS ? `within ${BUDGET_MS} ms` : `OVER the budget of ${BUDGET_MS} ms`);
if (cost >= BUDGET_MS || traces === 0) process.exitCode = 1;

interface Duel {
  ctx: DamageCtx;
  heroes: Unit[];
  requests: DamageRequest[];
}

/** Two heroes who attack, cast and burn each other, with prepared requests for each hit. */
function duel(prepare: (unit: Unit) => Unit): Duel {
  const heroes = [prepare(makeUnit({ team: 'blue' })), prepare(makeUnit({ team: 'red' }))];
  const [blue, red] = heroes as [Unit, Unit];
  const requests = [
    [blue, red],
    [red, blue],
  ].flatMap(([source, target]): DamageRequest[] => [
    { source: source!, target: target!, amount: 120, damageType: 'physical', isAutoAttack: true },
    {
      source: source!,
      target: target!,
      amount: 200,
      damageType: 'magical',
      isAbility: true,
      sourceKey: 'x_q',
    },
    { source: source!, target: target!, amount: 30, damageType: 'magical', isProc: true, sourceKey: 'i_sun' },
    {
      source: source!,
      target: target!,
      amount: 25,
      damageType: 'true',
      isDoT: true,
      sourceKey: 'red_burn_1',
    },
  ]);
  return { ctx: makeDamageCtx(heroes), heroes, requests };
}

/**
 * A late-game hero with six items, runes that react to hits, buffs, and bonuses for dealing and taking
 * damage.
 */
function equip(unit: Unit): Unit {
  const itemIds = ['i_ie', 'i_bt', 'i_lifeline', 'i_collector', 'i_censer', 'i_ga'];
  unit.inventory = itemIds.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));
  unit.runePage = {
    primaryTree: 'pojun',
    keystone: 'r_k_conq',
    primaryMinors: ['r_m_coup', 'r_m_legend', 'r_m_triumph'],
    secondaryTree: 'panshi',
    secondaryMinors: ['r_m_bone', 'r_m_revive'],
    shards: [],
  };
  unit.runeState = createRuneState();
  for (const key of ['buff_red', 'buff_blue', 'i_censer_buff', 'elixir_wrath', 'i_bc_shred']) {
    unit.buffs.push({ id: 1, key, sourceId: 0, appliedAt: 0, expireAt: 1e9, stacks: 1, maxStacks: 1 });
  }
  const bonuses: Partial<UnitStats> = {
    crit: 0.4,
    ls: 0.15,
    sv: 0.1,
    omnivamp: 0.05,
    armor: 130,
    mr: 90,
    armorPenPct: 0.3,
    armorShredPct: 0.2,
    magicPenFlat: 15,
    damageReductionPct: 0.05,
    damageAmpPct: 0.1,
    outgoingDamageMult: 1.1,
    flatAaBlock: 12,
  };
  Object.assign(unit.stats, bonuses);
  return unit;
}

/** Health is so high that the fight never ends, but never full, so that heals have an effect. */
function fight({ ctx, heroes, requests }: Duel, hits: number): void {
  const isGeared = heroes[0]!.runePage !== null;
  for (const hero of heroes) hero.stats.maxHp = 2e6;
  for (let i = 0; i < hits; i++) {
    applyDamage(ctx, requests[i % requests.length]!);
    if (i % HITS_PER_TICK !== 0) continue;
    ctx.events.clear();
    passTime(ctx, 1 / 30);
    for (const hero of heroes) {
      hero.hp = 1e6;
      if (!isGeared) continue;
      addShield(hero, hero, 'universal', 4000, 2, ctx.timeSec, 'shield');
      addShield(hero, hero, 'magic', 2000, 3, ctx.timeSec, 'ward');
    }
  }
}

function bytesPerHit(one: Duel): number {
  collectGarbage();
  const before = process.memoryUsage().heapUsed;
  // So few hits that the garbage collector does not run in between.
  fight(one, 1000);
  return Math.round((process.memoryUsage().heapUsed - before) / 1000);
}
