import { computeItemOwnCost, ITEM_CATALOG } from '#core/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';
import type { StatModifierKey, StatModifiers } from '#core/model/unit-stats';

/*
 * Prints the value of each item's stats next to its price, to reveal outliers:
 *
 *   npx tsx tools/item-table.ts [category]
 *
 * The value of a stat is what basic items charge for it. Other effects (on-hit damage, auras, actives ...)
 * are not included, so items with strong effects should be well below 100 %.
 */

const GOLD_PER_POINT: Partial<Record<StatModifierKey, number>> = {
  ad: 35,
  ap: 20,
  as: 2500,
  crit: 4000,
  hp: 2.5,
  mp: 1.4,
  armor: 20,
  mr: 18,
  hpRegen5: 30,
  mpRegen5: 25,
  ms: 12,
  msPct: 4000,
  cdr: 2600,
  ls: 3700,
  omnivamp: 4000,
  tenacity: 1000,
  armorPenFlat: 30,
  armorPenPct: 3500,
  magicPenFlat: 30,
  magicPenPct: 3000,
  healPowerBonus: 4000,
};

/** Passives that amount to stats, calculated with typical late-game attack damage and ability power. */
const PASSIVE_STATS: Readonly<Record<string, StatModifiers>> = {
  p_dirk: { armorPenFlat: 10 },
  p_collector: { armorPenFlat: 10 },
  p_youmuu: { armorPenFlat: 18, ms: 10 },
  p_lw: { armorPenPct: 0.35 },
  p_void: { magicPenPct: 0.4 },
  p_boot_sorc: { magicPenFlat: 15 },
  p_boot_merc: { tenacity: 0.3 },
  p_heal_power_10: { healPowerBonus: 0.1 },
  p_heal_power_12: { healPowerBonus: 0.12 },
  p_soulguard_might: { ad: 40 },
  p_rab: { ap: 90 },
  p_mana_charge: { mp: 360 },
  p_awe_ap: { ap: 30 },
};

const wanted = process.argv[2];
console.log(['item'.padEnd(18), 'price', ' own', ' worth', '  %', ' passives, active'].join(' '));
for (const category of new Set(ITEM_CATALOG.map((item) => item.category))) {
  if (wanted ? category !== wanted : category === 'consumable' || category === 'trinket') continue;
  const items = ITEM_CATALOG.filter((item) => item.category === category);
  console.log(`\n${category}`);
  for (const item of items.sort((a, b) => efficiency(b) - efficiency(a))) console.log(describe(item));
}

function describe(item: ItemDefinition): string {
  const effects = [...(item.passives ?? []), ...(item.uniquePassives ?? []), item.active?.id ?? ''];
  return [
    item.id.padEnd(18),
    String(item.cost).padStart(5),
    String(computeItemOwnCost(item.id)).padStart(4),
    String(Math.round(worthOf(item))).padStart(6),
    String(Math.round(100 * efficiency(item))).padStart(4),
    effects.filter(Boolean).join(', '),
  ].join(' ');
}

function efficiency(item: ItemDefinition): number {
  return item.cost > 0 ? worthOf(item) / item.cost : 0;
}

function worthOf(item: ItemDefinition): number {
  const blocks = [item.stats];
  for (const id of [...(item.passives ?? []), ...(item.uniquePassives ?? [])]) {
    const stats = PASSIVE_STATS[id];
    if (stats) blocks.push(stats);
  }
  let gold = 0;
  for (const block of blocks) {
    for (const [key, value] of Object.entries(block)) {
      gold += (GOLD_PER_POINT[key as StatModifierKey] ?? 0) * value;
    }
  }
  return gold;
}
