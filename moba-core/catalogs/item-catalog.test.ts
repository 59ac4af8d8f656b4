/*
 * Checks the assembled item catalog as data: its order, its references, its prices and the numbers
 * in its texts. The tests that walk the whole catalog collect readable messages in a list and
 * expect it to be empty, so one run reports all bad records and not just the first. Two fixed
 * lists stand beside the catalog, one for the order of the ids and one for whole builds. The
 * helpers at the end follow recipes and compare items, and the last test feeds hand-made records
 * to the functions that complete them.
 */
import { expect, test } from 'vitest';
import {
  computeItemTags,
  getItemByNumericId,
  getItemDef,
  getItemNumericId,
  ITEM_ACTIVES,
  ITEM_CATALOG,
  ITEM_PASSIVES,
  normalizeItemDef,
} from '#core/catalogs/item-catalog';
import type { ItemDefinition, RawItemDefinition } from '#core/model/items';
import type { StatModifierKey } from '#core/model/unit-stats';

/**
 * Servers, hosts and clients identify items by their position in this list. New ones may only follow all of
 * these, and join the list once they are released.
 */
const WIRE_ORDER = `
  i_dark_seal i_doran_blade i_doran_ring i_doran_shield
  i_amp i_belt i_bf i_chain i_cloak i_cloth i_dag i_long i_neg i_null i_pick i_rejuvenation i_rod i_ruby
  i_sapph i_tear
  i_bami i_blast i_codex i_dirk i_exec i_hexdrinker i_obliv i_phage i_qss i_recurve i_sheen i_tiamat i_vamp
  i_warden i_zeal
  i_bc i_botrk i_bow i_bt i_collector i_ga i_gale_fan i_hurricane i_hydra i_ie i_lifeline i_lw i_maw i_mortal
  i_msci i_shiv i_trinity i_wits i_youmuu
  i_banshee i_frostwand i_grimoire i_lich i_luden i_mejai i_protobelt i_qiankun i_rab i_seraph i_stinger_fang
  i_torment i_void
  i_gargoyle i_iceheart i_rand i_spirit_armor i_sun i_thorn i_wm
  i_censer i_locket i_mikael i_redemption i_shurelya
  i_boots i_boot_ion i_boot_merc i_boot_sorc i_boot_swift i_boot_tabi i_boot_zerk
  i_ench_alac i_ench_capt i_ench_dist i_ench_furor i_ench_home
  i_jg i_sup1 i_sup2
  c_el_iron c_el_sorc c_el_wrath c_hp c_mp c_vward c_ward
  t_blue t_red t_yellow`
  .trim()
  .split(/\s+/);

test('the order of the catalog is the one that travels', () => {
  // Only the front of the catalog is compared, so items added at the end pass. A fifth starter
  // would fail, because it would move i_amp from number 5 to 6 and shift all that follow.
  expect(ITEM_CATALOG.slice(0, WIRE_ORDER.length).map((item) => item.id)).toEqual(WIRE_ORDER);
  expect(getItemNumericId('i_dark_seal')).toBe(1);
  expect(getItemByNumericId(104)?.id).toBe('t_yellow');
  // 0 is also the number given for an unknown id, so it must not lead back to an item.
  expect(getItemByNumericId(0)).toBeUndefined();
});

test('outside text finds no item but a real one', () => {
  // Names such as constructor exist on every plain object and would be found there; the lookups
  // use maps, which hold only real ids. Case and spaces count too.
  for (const text of ['', 'constructor', '__proto__', 'I_BF', 'i_bf ']) {
    expect(getItemDef(text)).toBeUndefined();
    expect(getItemNumericId(text)).toBe(0);
  }
});

test('every reference of an item leads somewhere', () => {
  const faults: string[] = [];
  for (const item of ITEM_CATALOG) {
    for (const id of item.from) if (!getItemDef(id)) faults.push(`${item.id} is made of unknown ${id}`);
    for (const id of [...(item.passives ?? []), ...(item.uniquePassives ?? [])]) {
      if (!ITEM_PASSIVES.has(id)) faults.push(`${item.id} has unknown passive ${id}`);
    }
    if (item.active && !ITEM_ACTIVES.has(item.active.id)) faults.push(`${item.id} has an unknown active`);
  }
  // The other direction: texts that no item uses are reported as well, so removing the last item
  // with a passive or active means removing its text too.
  const used = new Set(
    ITEM_CATALOG.flatMap((item) => [...(item.passives ?? []), ...(item.uniquePassives ?? [])]),
  );
  for (const id of ITEM_PASSIVES.keys()) if (!used.has(id)) faults.push(`no item has passive ${id}`);
  for (const id of ITEM_ACTIVES.keys()) {
    if (!ITEM_CATALOG.some((item) => item.active?.id === id)) faults.push(`no item has active ${id}`);
  }
  expect(faults).toEqual([]);
});

test('prices add up, and bots and players can pay them', () => {
  const faults: string[] = [];
  for (const item of ITEM_CATALOG) {
    const { id, cost, category } = item;
    // A part listed twice is paid twice. Parts may cost exactly as much as the item, but not more:
    // computeItemOwnCost cuts a negative remainder to 0 and would hide the mistake.
    const parts = item.from.reduce((sum, part) => sum + priceOf(part), 0);
    if (parts > cost) faults.push(`${id} costs less than its parts`);
    // A part without components has depth 1, so chains of up to four are accepted. A cycle runs
    // into the limit and gives 7.
    if (item.from.some((part) => depthOf(part) > 4)) faults.push(`${id} is part of itself`);
    // Heroes start with 500 gold. After a jungle or support item, some must be left for potions.
    if (['starter', 'jungle', 'support'].includes(category) && cost > 450) faults.push(`${id} is no opener`);
    // Bots sell items cheaper than 2000 to make room, and screens recognise an active elixir by its price.
    if (category === 'legendary' && cost < 2000 && id !== 'i_mejai') faults.push(`${id} looks unfinished`);
    if (category === 'epic' && cost >= 2000) faults.push(`${id} looks finished`);
    // Both ends are allowed: 300 and 500 pass, 299 and 501 do not.
    if (id.startsWith('c_el_') && (cost < 300 || cost > 500)) faults.push(`${id} is no elixir price`);
  }
  expect(faults).toEqual([]);
});

test('no item is as good as another one in every way for no more gold', () => {
  const rivals = ITEM_CATALOG.filter((item) => !['trinket', 'consumable'].includes(item.category));
  const faults: string[] = [];
  for (const better of rivals) {
    for (const worse of rivals) {
      // An item that cannot be bought directly, or that needs smite, is no replacement open to
      // everyone. It is still checked as the worse one of a pair.
      if (better === worse || better.notDirectlyPurchasable || better.requiresSmite) continue;
      // Enchantments do not occupy a slot, so they are compared only with each other.
      if ((better.category === 'enchant') !== (worse.category === 'enchant')) continue;
      // Equal prices count, so two items with the same content are reported twice, once in each
      // direction.
      if (better.cost <= worse.cost && hasAllOf(better, worse))
        faults.push(`${better.id} replaces ${worse.id}`);
    }
  }
  expect(faults).toEqual([]);
});

test('a finished item keeps the stats of each of its parts', () => {
  const faults: string[] = [];
  for (const item of ITEM_CATALOG) {
    for (const id of item.from) {
      const part = getItemDef(id)!;
      for (const key of Object.keys(part.stats) as StatModifierKey[]) {
        // Each part is compared on its own, not the sum: two parts with 10 ad each are satisfied
        // by an item with 10. A stat the item lacks counts as 0.
        if ((item.stats[key] ?? 0) < part.stats[key]!) faults.push(`${item.id} loses ${key} of ${id}`);
      }
    }
  }
  expect(faults).toEqual([]);
});

test('an active has the cooldown and the reach that its texts promise', () => {
  const faults: string[] = [];
  for (const { id, active } of ITEM_CATALOG) {
    const info = ITEM_ACTIVES.get(active?.id ?? '');
    // Wards and potions have charges instead.
    if (!active || !info?.uniqueGroup) continue;
    for (const number of [active.cooldown, active.range, active.radius]) {
      // Whole numbers are compared, so 50 is not found inside 500, while 2.5 stays in one piece. A
      // value the item does not define has nothing to tell and passes.
      const isTold = (text: string) => number === undefined || text.match(/[\d.]+/g)?.includes(`${number}`);
      if (!isTold(info.descZh) || !isTold(info.descEn)) faults.push(`${id} does not tell ${number}`);
    }
  }
  expect(faults).toEqual([]);
});

test('short texts state the real numbers', () => {
  const faults: string[] = [];
  for (const item of ITEM_CATALOG) {
    for (const text of [item.tacticalDescZh ?? '', item.tacticalDescEn ?? '']) {
      if (!text) faults.push(`${item.id} has no text`);
      // Only whole numbers after a plus sign are read. "+25%" becomes 0.25 and "+40" stays 40.
      for (const [, number, percent] of text.matchAll(/\+(\d+)(%?)/g)) {
        const value = percent ? Number(number) / 100 : Number(number);
        // Any stat with exactly this value will do, whatever its key. Dividing by 100 gives the
        // same floating-point number as the written decimal, so no tolerance is needed.
        if (!Object.values(item.stats).includes(value)) faults.push(`${item.id} has no ${number}${percent}`);
      }
    }
  }
  expect(faults).toEqual([]);
});

/** Builds that bots and screens recommend. */
const BUILDS = `
  i_doran_blade i_boot_tabi i_trinity i_bc i_lifeline i_rand
  i_doran_ring i_boot_merc i_seraph i_frostwand i_torment i_qiankun
  i_sup1 i_boot_ion i_redemption i_shurelya i_locket i_mikael
  i_jg i_boot_tabi i_youmuu i_collector i_bc i_ga
  i_doran_blade i_boot_zerk i_ie i_hurricane i_botrk i_lw
  i_doran_blade i_boot_zerk i_ie i_collector i_gale_fan i_lw
  i_sup1 i_boot_merc i_locket i_shurelya i_iceheart i_gargoyle
  i_sup1 i_boot_tabi i_locket i_sun i_thorn i_gargoyle
  i_doran_ring i_boot_sorc i_seraph i_luden i_rab i_qiankun
  i_doran_ring i_boot_sorc i_luden i_lich i_rab i_qiankun
  i_doran_shield i_boot_tabi i_sun i_thorn i_rand i_spirit_armor
  i_doran_blade i_boot_zerk i_ie i_gale_fan i_bt i_ga
  i_boot_sorc i_lich i_rab i_void i_qiankun i_banshee
  i_boot_tabi i_sun i_thorn i_rand i_banshee i_wm
  i_boot_zerk i_ie i_bow i_bt i_lw i_msci
  i_boot_tabi i_bc i_botrk i_lw i_rand i_ga`
  .trim()
  .split('\n')
  .map((line) => line.trim().split(' '));

test('recommended builds hold at most one item of each limited group', () => {
  for (const build of BUILDS) {
    // Items without a limit group are dropped first; otherwise two of them would count as a
    // repeated group.
    const groups = build.map((id) => getItemDef(id)!.limitGroup).filter(Boolean);
    expect(new Set(groups).size, build.join(' ')).toBe(groups.length);
  }
});

test('a record is completed with defaults and shop tags', () => {
  const raw: RawItemDefinition = {
    id: 'x',
    name: 'x',
    category: 'basic',
    cost: 1300,
    stats: { ad: 10, ls: 0 },
  };
  // Floor(7 x 1300 / 10) is 910, where multiplying by 0.7 and rounding down would give 909.
  expect(normalizeItemDef(raw)).toMatchObject({ sellable: true, from: [], maxStack: 1, sellPrice: 910 });
  expect(normalizeItemDef({ ...raw, category: 'consumable' })).toMatchObject({
    sellable: false,
    sellPrice: 0,
  });
  // The record's own tags come first and keep their order. The ad stat adds no second 'ad', and
  // omnivamp leads to 'lifesteal'.
  expect(computeItemTags({ ...raw, tags: ['support', 'ad'], stats: { ad: 10, omnivamp: 0.1 } })).toEqual([
    'support',
    'ad',
    'lifesteal',
  ]);
  // A passive in both lists gives its tag once, and the ls of 0 gives no 'lifesteal'.
  expect(computeItemTags({ ...raw, passives: ['p_sup1'], uniquePassives: ['p_sup1'] })).toEqual([
    'ad',
    'vision',
  ]);
});

function priceOf(id: string): number {
  return getItemDef(id)?.cost ?? 0;
}

/** Length of the longest chain of recipes. If there is a cycle, the limit is reached. */
function depthOf(id: string, limit = 6): number {
  if (limit === 0) return 1;
  // The 0 covers items without components, as the maximum of nothing would be minus infinity.
  return 1 + Math.max(0, ...(getItemDef(id)?.from ?? []).map((part) => depthOf(part, limit - 1)));
}

/**
 * Passives and actives are matched by id alone, so a stronger variant such as p_cleave_hydra does
 * not stand in for p_cleave. Whatever only the better item has is ignored.
 */
function hasAllOf(better: ItemDefinition, worse: ItemDefinition): boolean {
  if (worse.active && better.active?.id !== worse.active.id) return false;
  const passives = [...(better.passives ?? []), ...(better.uniquePassives ?? [])];
  const needed = [...(worse.passives ?? []), ...(worse.uniquePassives ?? [])];
  if (!needed.every((id) => passives.includes(id))) return false;
  return (Object.keys(worse.stats) as StatModifierKey[]).every(
    (key) => (better.stats[key] ?? 0) >= (worse.stats[key] ?? 0),
  );
}
