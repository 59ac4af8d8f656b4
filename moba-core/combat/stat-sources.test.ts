/*
 * Checks what items, runes and dragons add to a unit by running the complete stat computation
 * instead of calling single steps. Most cases compute a unit with the bonus and a plain twin in
 * the same context, then compare the difference with an expected object. An unexpected side effect
 * on another numeric stat therefore fails the test too. The item catalog is replaced by a mock
 * that reads an item's passives from its id, while the rune and dragon numbers come from the real
 * rules.
 */
import { describe, expect, test, vi } from 'vitest';
import { computeUnitStats } from '#core/combat/stat-computation';
import { refreshHomeSpeed } from '#core/combat/stat-sources';
import { createRuneState } from '#core/content/runes/rune-state';
import type { InventoryItem, ItemDefinition, ItemPassiveInfo } from '#core/model/items';
import type { RunePage } from '#core/model/runes';
import type { Unit } from '#core/model/unit';
import type { UnitStats } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';
import { makeUnit } from '#core/testing/fixtures';

// These tests do not depend on the numbers of real items: an id like "u:p_ie,p_lw" is an item with these
// unique passives, "p:..." one with ordinary passives.
vi.mock('#core/catalogs/item-catalog', () => ({
  // The part before the colon selects the kind of item, the part after it lists the passives. An
  // id of another kind, like "unknown", yields undefined, which is how the tests get an item the
  // catalog lacks.
  getItemDef: (id: string): Partial<ItemDefinition> | undefined => {
    const [kind, list = ''] = id.split(':');
    if (kind === 'boots') return { name: id, category: 'boots', stats: {} };
    if (kind === 'tear') return { name: id, stats: { mp: 500 } };
    if (kind !== 'u' && kind !== 'p') return undefined;
    return { name: id, stats: {}, [kind === 'u' ? 'uniquePassives' : 'passives']: list.split(',') };
  },
  ITEM_PASSIVES: new Map<string, Partial<ItemPassiveInfo>>([
    ['p_weak', { uniqueGroup: 'blade' }],
    ['p_other', { uniqueGroup: 'blade' }],
    ['p_strong', { uniqueGroup: 'blade', priority: 2 }],
  ]),
}));

/**
 * At time 100 a fight at 96 is four seconds old and one at 95 five, so cases can sit on either
 * side of the combat limit.
 */
const CONTEXT: UnitStatContext = {
  timeSec: 100,
  urfMode: false,
  aramMeleeMrBonus: 0,
  inRiver: false,
  inOwnFountain2000: false,
};

/**
 * Slots keep the order of the arguments, which matters where two passives of a group tie.
 */
const holding = (...ids: string[]): (InventoryItem | null)[] =>
  ids.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));

/** The stats that differ from those of a unit without bonuses, and by how much. */
function gains(set: Partial<Unit>, context: Partial<UnitStatContext> = {}, base = {}): Partial<UnitStats> {
  // The twin gets the same base and level, so growth by level cancels out and the bonuses under
  // test remain.
  const unit = makeUnit({ base, set });
  const plain = makeUnit({ base, set: { level: unit.level } });
  for (const each of [unit, plain]) computeUnitStats(each, { ...CONTEXT, ...context }, false);
  const result: Record<string, number> = {};
  for (const [key, value] of Object.entries(unit.stats)) {
    const other = plain.stats[key as keyof UnitStats];
    // Flags and text such as the range type are not compared, so a change in them has to be tested
    // separately.
    if (typeof value === 'number' && value !== other) {
      // Rounding to four decimals removes floating-point noise, which lets the cases use exact
      // equality.
      result[key] = Math.round((value - (other as number)) * 10_000) / 10_000;
    }
  }
  return result;
}

describe('item passives', () => {
  // The inputs sit on limits: 500 tear stacks count as 360 mana, of which 3% is 10.8 ability
  // power. Thirty glory stacks count as 25 × 5 = 125 with the first glory passive, but as 10 × 4 =
  // 40 with the seal alone. The block of 8.5 is 5 + 0.0035 × 1000 maximum health.
  test.each<[string, Partial<Unit>, Partial<UnitStats>]>([
    ['u:p_boot_swift', {}, { slowResist: 0.25 }],
    ['u:p_boot_tabi', {}, { aaDamageTakenMult: -0.1 }],
    ['u:p_boot_merc', {}, { tenacity: 0.3 }],
    ['u:p_boot_sorc', {}, { magicPenFlat: 15 }],
    ['u:p_boot_ion', {}, { spellCdrMult: -0.1 }],
    ['u:p_ench_dist', {}, { mobilitySpellCdrMult: -0.15 }],
    ['u:p_ie', {}, { critMult: 0.4 }],
    ['u:p_rand', {}, { critDamageTakenMult: -0.3 }],
    ['u:p_void', {}, { magicPenPct: 0.4 }],
    ['u:p_lw', {}, { armorPenPct: 0.35 }],
    ['u:p_dirk,p_collector', {}, { armorPenFlat: 20 }],
    ['u:p_youmuu', { lastCombatAt: 96 }, { armorPenFlat: 18 }],
    ['u:p_youmuu', { lastCombatAt: 95 }, { armorPenFlat: 18, ms: 20 }],
    ['u:p_soulguard_might', {}, { ad: 45, bonusAd: 45 }],
    ['u:p_spirit_armor', {}, { healReceivedBonus: 0.25, shieldReceivedBonus: 0.25 }],
    ['u:p_mana_charge,p_awe_ap', { tearManaStacks: 500 }, { maxMp: 360, ap: 10.8 }],
    ['u:p_mana_charge', { tearManaStacks: -5 }, {}],
    ['u:p_glory_mejai,p_glory_seal', { gloryStacks: 30 }, { ap: 125, ms: 35 }],
    ['u:p_glory_seal', { gloryStacks: 30 }, { ap: 40 }],
    ['u:p_bow', {}, { range: 50 }],
    ['u:p_cold_steel', {}, { flatAaBlock: 8.5 }],
    ['p:p_heal_power_10,p_heal_power_12', {}, { healPowerBonus: 0.22 }],
  ])('%s with %o', (item, set, expected) => {
    expect(gains({ inventory: holding(item), ...set })).toEqual(expected);
  });

  test('unique passives count once, plain ones with every copy', () => {
    // Two copies still give 0.4, whereas the ordinary passive below adds 0.1 twice.
    expect(gains({ inventory: holding('u:p_ie', 'u:p_ie') })).toEqual({ critMult: 0.4 });
    const plain = holding('p:p_heal_power_10', 'p:p_heal_power_10');
    expect(gains({ inventory: plain })).toEqual({ healPowerBonus: 0.2 });
  });

  test('of a group the highest priority is in force, the first when equal', () => {
    // Spreading the set into an array keeps its insertion order, so these cases check the order as
    // well as the content.
    const active = (...ids: string[]) => {
      const unit = makeUnit({ set: { inventory: holding(...ids) } });
      computeUnitStats(unit, CONTEXT, false);
      return [...(unit.activeUniquePassives ?? [])];
    };
    // Both blade passives have the default priority 1, so the earlier one stays. It is listed
    // after p_ie because winners of groups are added at the end.
    expect(active('u:p_weak', 'u:p_ie', 'u:p_other')).toEqual(['p_ie', 'p_weak']);
    expect(active('u:p_weak', 'u:p_strong')).toEqual(['p_strong']);
    expect(active('unknown', 'u:p_ie')).toEqual(['p_ie']);
  });

  test('an unknown item takes its enchant with it', () => {
    const inventory = holding('unknown', 'boots:');
    // Both slots get the same enchant, so the two results differ just by whether the item itself
    // is known.
    for (const slot of inventory) if (slot) slot.enchantId = 'u:p_ie';
    expect(gains({ inventory: inventory.slice(0, 1) })).toEqual({});
    expect(gains({ inventory: inventory.slice(1) })).toEqual({ critMult: 0.4 });
  });
});

describe('the speed of the home enchant', () => {
  // Damage at 98 is two seconds old at time 100, too recent for the peace bonus. Each test builds
  // its own hero, because computing changes the unit.
  const hero = () => makeUnit({ set: { inventory: holding('u:p_ench_home'), lastHeroDamageTakenAt: 98 } });

  test('ends when the hero leaves the fountain, even if nothing else happens', () => {
    const unit = hero();
    computeUnitStats(unit, { ...CONTEXT, inOwnFountain2000: true }, false);
    const fountainSpeed = unit.stats.ms;
    // The place has not changed, so the bonus equals the one stored by the computation and no new
    // one is requested.
    refreshHomeSpeed(unit, { ...CONTEXT, inOwnFountain2000: true });
    expect(unit.dirtyStats).toBe(false);

    // Outside the fountain and still in the fight the bonus is 0 instead of 0.4, and this
    // difference marks the stats dirty.
    refreshHomeSpeed(unit, CONTEXT);
    expect(unit.dirtyStats).toBe(true);
    computeUnitStats(unit, CONTEXT, false);
    expect(unit.stats.ms).toBeLessThan(fountainSpeed);
    expect(unit.stats.ms).toBe(350);
  });

  test('comes back when five seconds have passed without a fight among heroes', () => {
    const unit = hero();
    computeUnitStats(unit, CONTEXT, false);
    // At 102 the damage is four seconds old and the bonus is still 0; at 103 the limit of five is
    // reached and it becomes 0.15.
    refreshHomeSpeed(unit, { ...CONTEXT, timeSec: 102 });
    expect(unit.dirtyStats).toBe(false);
    refreshHomeSpeed(unit, { ...CONTEXT, timeSec: 103 });
    expect(unit.dirtyStats).toBe(true);
  });
});

describe('runes', () => {
  const page = (change: Partial<RunePage>): RunePage => ({
    primaryTree: '',
    keystone: '',
    primaryMinors: [],
    secondaryTree: '',
    secondaryMinors: [],
    shards: [],
    ...change,
  });
  const withRunes = (
    change: Partial<RunePage>,
    stacks: Record<string, number> = {},
    set: Partial<Unit> = {},
  ) => {
    // Deaths nearby have a field of their own in the rune state, while the other counts are looked
    // up in the map by rune id. The loop also copies the deaths into the map, where no rule looks
    // for them.
    const runeState = { ...createRuneState(), nearbyDeaths: stacks.nearbyDeaths ?? 0 };
    for (const [id, count] of Object.entries(stacks)) runeState.stacks.set(id, count);
    return { runePage: page(change), runeState, ...set } satisfies Partial<Unit>;
  };

  // Two adaptive shards make 18 force, worth 0.6 attack damage each, hence 10.8. The health shard
  // gives its level 1 value of 15.
  test.each<[string, Partial<RunePage>, Partial<UnitStats>]>([
    ['two adaptive shards', { shards: ['adaptive', 'adaptive', ''] }, { ad: 10.8, bonusAd: 10.8 }],
    [
      'resistances',
      { shards: ['cdr', 'armor', 'mr'] },
      { cdr: 0.08, armor: 6, bonusArmor: 6, mr: 8, bonusMr: 8 },
    ],
    ['growing health', { shards: ['as', 'unknown', 'hp'] }, { as: 0.1, maxHp: 15 }],
  ])('shards: %s', (_name, change, expected) => {
    expect(gains(withRunes(change))).toEqual(expected);
  });

  // Pairs of rows straddle a threshold: five and six tempo stacks, or 700 and 699 of 1000 health.
  // Counts beyond a maximum, such as 260 legend stacks, show that the surplus is ignored.
  test.each<[string, number, Partial<UnitStats>, Partial<Unit>]>([
    ['r_k_tempo', 5, { as: 0.3 }, {}],
    ['r_k_tempo', 6, { as: 0.36, asCap: 0.5, range: 50 }, {}],
    ['r_k_conq', 10, { ad: 7.2, bonusAd: 7.2, omnivamp: 0.1 }, {}],
    ['r_m_legend', 24, {}, {}],
    ['r_m_legend', 260, { as: 0.18 }, {}],
    ['r_m_eye', 12, { ad: 7.2, bonusAd: 7.2 }, {}],
    ['r_m_flow', 30, { maxMp: 250 }, {}],
    ['r_m_flow', 30, { maxHp: 100 }, { resourceType: 'energy' }],
    ['r_m_focus', 0, { ad: 1.8, bonusAd: 1.8 }, { hp: 700 }],
    ['r_m_focus', 0, {}, { hp: 699 }],
    ['r_m_revive', 0, { healPowerBonus: 0.05, healReceivedBonus: 0.05, shieldReceivedBonus: 0.05 }, {}],
    ['r_m_flinch', 0, { armor: 3, bonusArmor: 3, mr: 3, bonusMr: 3 }, {}],
    ['r_m_boots', 0, {}, {}],
    ['r_m_boots', 0, { ms: 10 }, { inventory: holding('boots:') }],
    ['r_m_insight', 0, { spellCdrMult: -0.05, itemActiveCdrMult: -0.1 }, {}],
  ])('%s with %d stacks gives %o', (id, stacks, expected, set) => {
    // The prefix decides the place in the page, since a keystone is not looked up among the minor
    // runes.
    const change = id.startsWith('r_k') ? { keystone: id } : { secondaryMinors: [id] };
    expect(gains(withRunes(change, { [id]: stacks }, set))).toEqual(expected);
  });

  test('r_m_grow adds a last bonus with its thirtieth step', () => {
    const grow = (nearbyDeaths: number) =>
      gains(withRunes({ primaryMinors: ['r_m_grow'] }, { nearbyDeaths }));
    // 239 deaths make 29 full steps of 3 health. With 240 there are 30 steps, and the 3% applies
    // to 1000 + 90, so 90 + 32.7 = 122.7.
    expect(grow(239)).toEqual({ maxHp: 87 });
    expect(grow(240)).toEqual({ maxHp: 122.7 });
  });

  test('r_m_storm gathers every ten minutes and feeds what the hero has more of', () => {
    const storm = (timeSec: number, stacks = 0) =>
      gains(
        {
          ...withRunes({ primaryMinors: ['r_m_storm'] }),
          gloryStacks: stacks,
          inventory: holding('u:p_glory_seal'),
        },
        { timeSec },
      );
    // The first step needs 600 seconds. At 1200 two steps give 4 × 2 × 3 / 2 = 12 force, which is
    // 7.2 attack damage.
    expect(storm(599)).toEqual({});
    expect(storm(1200)).toEqual({ ad: 7.2, bonusAd: 7.2 });
    // One seal stack adds 4 ability power before the runes run, so the 12 force now goes to
    // ability power and makes 16.
    expect(storm(1200, 1)).toEqual({ ap: 16 });
  });

  test('a page without its state gives nothing', () => {
    // These shards would all add something if the rune state were present.
    expect(gains({ runePage: page({ shards: ['as', 'armor', 'hp'] }) })).toEqual({});
  });
});

test('dragons count up to four of a kind, for heroes only', () => {
  // Five fire dragons test the cap: four raise 100 attack damage by 20%.
  const teamDragonStacks = { fire: 5, mountain: 0, ocean: 3, cloud: 4, thunder: 1 };
  const base = { ms: 300 };
  // The last fight was one second ago, so four cloud dragons give just their 16%, from 300 to 348,
  // without the extra speed outside combat.
  const hero = makeUnit({ base, set: { lastCombatAt: 99 } });
  computeUnitStats(hero, { ...CONTEXT, teamDragonStacks }, false);
  expect(hero.stats.ad).toBeCloseTo(120);
  expect(hero.stats.ms).toBeCloseTo(348);
  expect(hero.stats.slowResist).toBeCloseTo(0.16);
  expect(hero.stats).toMatchObject({ as: 1.06, cdr: 0.03, armor: 0 });

  const minion = makeUnit({ kind: 'minion' });
  computeUnitStats(minion, { ...CONTEXT, teamDragonStacks }, false);
  expect(minion.stats.ad).toBe(100);
});
