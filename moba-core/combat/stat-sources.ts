/*
 * Gathers the bonuses of a unit's equipment, rune page and team dragons into one `StatSums`, which
 * the stat computation turns into final stats. The steps hand results to each other through it:
 * the boots flag set with the items is read by a rune, and adaptive runes react to the attack
 * damage and ability power added before them. Tables map an id to fixed modifiers or to a rule
 * that reads the unit and the time. Where a trace is attached, naming a source labels the amounts
 * added after it, so the name has to come before the amount.
 */
import { getItemPassiveName, getRuneName } from '#core/catalogs/content-names';
import { computeInscriptionPageStats, summarizeInscriptionPage } from '#core/catalogs/inscription-page';
import { getItemDef, ITEM_PASSIVES } from '#core/catalogs/item-catalog';
import { formatNum } from '#core/catalogs/number-format';
import { levelScaledValue } from '#core/combat/stat-growth';
import { type StatSums, type StatTotal, TOTALS } from '#core/combat/stat-sums';
import { hasLiveBuff, hasMinorRune } from '#core/combat/unit-loadout';
import { BALANCE_RULES, OUT_OF_COMBAT_SEC } from '#core/model/balance-rules';
import type { InscriptionPage, InscriptionStats } from '#core/model/inscriptions';
import type { InventorySlots } from '#core/model/items';
import type { MinorRuneId } from '#core/model/runes';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';

// What items, runes, inscriptions and dragons add to a unit's stats. The steps must run in the order in
// which `computeUnitStats` calls them, because some read what earlier ones have added. Texts are built only
// when a trace is attached.

type StatRule = (sums: StatSums, unit: Unit, context: UnitStatContext) => void;

// ---------------------------------------------------------------- items

/** Stat blocks and plain passives of everything in the six slots; every copy counts. */
export function addItems(sums: StatSums, inventory: InventorySlots): void {
  const { trace } = sums;
  // Read later by the rune `r_m_boots`, so it must be settled before the rune page is added. The
  // reset clears an answer left in sums that are used again.
  sums.wearsBoots = false;
  for (let i = 0; i < inventory.length; i++) {
    const slot = inventory[i];
    const item = slot ? getItemDef(slot.itemId) : undefined;
    // An empty slot or an unknown item is skipped as a whole, its enchant included.
    if (!slot || !item) continue;
    if (item.category === 'boots') sums.wearsBoots = true;

    trace?.from('item', `装备·${item.name}`);
    sums.addFixed(item.stats);
    if (item.passives) {
      for (const id of item.passives) {
        trace?.from('item_passive', `装备被动·${getItemPassiveName(id)}`);
        // Passives missing from the table give undefined here, so `add` has to accept an absent
        // amount.
        sums.add(TOTALS.healPowerBonus, PLAIN_PASSIVE_HEAL_POWER.get(id));
      }
    }
    const enchant = slot.enchantId ? getItemDef(slot.enchantId) : undefined;
    if (enchant) {
      trace?.from('enchant', `附魔·${enchant.name}`);
      sums.addFixed(enchant.stats);
    }
  }
}

/**
 * Amounts add up across passives and copies: one of each gives 0.22.
 */
const PLAIN_PASSIVE_HEAL_POWER: ReadonlyMap<string, number> = new Map([
  ['p_heal_power_10', 0.1],
  ['p_heal_power_12', 0.12],
]);

/**
 * Fills `active` with the unique passives in effect: each once, and of a group only the one with the
 * highest priority (the first in a tie). The winners of groups come last.
 */
export function collectUniquePassives(inventory: InventorySlots, active: Set<string>): void {
  // Resetting the counts is enough to empty the scratch lists, because entries at or beyond a
  // count are not read.
  passiveCount = 0;
  groupCount = 0;
  for (let i = 0; i < inventory.length; i++) {
    const slot = inventory[i];
    const item = slot ? getItemDef(slot.itemId) : undefined;
    if (!slot || !item) continue;
    registerPassives(item.uniquePassives);
    if (slot.enchantId) registerPassives(getItemDef(slot.enchantId)?.uniquePassives);
  }
  // A later slot can still outrank an earlier holder, so the winners are known only after the
  // loop.
  for (let i = 0; i < groupCount; i++) addPassive(groupHolders[i] as string);

  // Most recomputations have nothing to do with items; comparing first avoids refilling the set.
  if (holdsExactly(active)) return;
  // Filled in the order of the scratch list, so that the comparison by position succeeds next time
  // if the inventory is unchanged.
  active.clear();
  for (let i = 0; i < passiveCount; i++) active.add(passives[i] as string);
}

// Scratch state of the running collection, reused by the next call.
const passives: string[] = [];
/**
 * The lists are shared by all units, so one collection has to finish before another begins.
 */
let passiveCount = 0;
/**
 * The three group lists run in parallel: one index stands for the same group in each of them.
 */
const groupNames: string[] = [];
const groupHolders: string[] = [];
const groupPriorities: number[] = [];
let groupCount = 0;

/**
 * A passive without a group is in effect at once; one with a group merely competes for that
 * group's entry.
 */
function registerPassives(ids: readonly string[] | undefined): void {
  if (!ids) return;
  for (let i = 0; i < ids.length; i++) {
    const id = ids[i] as string;
    const info = ITEM_PASSIVES.get(id);
    if (info?.uniqueGroup === undefined) {
      addPassive(id);
      continue;
    }
    const { uniqueGroup, priority = 1 } = info;
    let index = 0;
    // The search ends at `groupCount` when the group has not been met before.
    while (index < groupCount && groupNames[index] !== uniqueGroup) index++;
    // A new group takes the next entry. A known one changes hands only for a strictly higher
    // priority: 1 against 1 keeps the earlier passive, 2 replaces it.
    if (index === groupCount) groupCount++;
    else if (priority <= (groupPriorities[index] as number)) continue;
    groupNames[index] = uniqueGroup;
    groupHolders[index] = id;
    groupPriorities[index] = priority;
  }
}

function addPassive(id: string): void {
  // A duplicate keeps the position of its first appearance.
  for (let i = 0; i < passiveCount; i++) if (passives[i] === id) return;
  passives[passiveCount++] = id;
}

/**
 * Order counts too: the same passives in another order compare as different, and the set is
 * refilled.
 */
function holdsExactly(active: ReadonlySet<string>): boolean {
  if (active.size !== passiveCount) return false;
  let index = 0;
  for (const id of active) if (id !== passives[index++]) return false;
  return true;
}

/**
 * Expects `sums.passives` to hold the passives in effect already. It walks the table rather than
 * the set, so the order of the item slots does not affect the order of the bonuses.
 */
export function addUniquePassives(sums: StatSums, unit: Unit, context: UnitStatContext): void {
  if (sums.passives.size === 0) return;
  for (const [id, bonus] of UNIQUE_PASSIVES) {
    if (!sums.passives.has(id)) continue;
    fromPassive(sums, id);
    if (typeof bonus === 'function') bonus(sums, unit, context);
    else sums.addFixed(bonus);
  }
}

/**
 * A row holds fixed modifiers, or a rule where the amount depends on the unit, the context or
 * earlier sums. Passives that need later totals, `p_awe_ap` and `p_cold_steel`, have no row and
 * are added by functions of their own.
 */
const UNIQUE_PASSIVES: readonly (readonly [id: string, bonus: StatModifiers | StatRule])[] = [
  ['p_boot_swift', { slowResist: 0.25 }],
  ['p_boot_tabi', { aaDamageTakenMult: 0.9 }],
  ['p_boot_merc', { tenacity: 0.3 }],
  ['p_boot_sorc', { magicPenFlat: 15 }],
  [
    'p_boot_ion',
    (sums) => {
      // Multiplying lets reductions compound: together with the 0.95 of `r_m_insight` this makes
      // 0.855.
      sums.spellCdrMult *= 0.9;
    },
  ],
  [
    'p_ench_dist',
    (sums) => {
      sums.mobilitySpellCdrMult *= 0.85;
    },
  ],
  ['p_ie', { critDmg: 0.4 }],
  ['p_rand', { critDamageTakenMult: 0.7 }],
  ['p_void', { magicPenPct: 0.4 }],
  ['p_lw', { armorPenPct: 0.35 }],
  ['p_rab', { apPct: 0.3 }],
  ['p_dirk', { armorPenFlat: 10 }],
  [
    'p_youmuu',
    (sums, unit, context) => {
      sums.add(TOTALS.armorPenFlat, 18);
      // A fight exactly `OUT_OF_COMBAT_SEC` ago counts as over, so the speed starts at that
      // moment. The penetration above applies in combat as well.
      if (context.timeSec - unit.lastCombatAt < OUT_OF_COMBAT_SEC) return;
      fromPassive(sums, 'p_youmuu', '(脱战)');
      sums.add(TOTALS.ms, 20);
    },
  ],
  ['p_collector', { armorPenFlat: 10 }],
  [
    'p_soulguard_might',
    (sums) => {
      sums.trace?.explain(`45% × 基础AD ${formatNum(sums.levelAd)}`);
      // With 100 attack damage from base and level this adds 45, which counts as bonus attack
      // damage.
      sums.add(TOTALS.ad, 0.45 * sums.levelAd);
    },
  ],
  ['p_spirit_armor', { healReceivedBonus: 0.25, shieldReceivedBonus: 0.25 }],
  [
    'p_mana_charge',
    (sums, unit) => {
      const stacks = capStacks(unit.tearManaStacks, 360);
      sums.trace?.explain(`层数 ${formatNum(stacks)}/360`);
      sums.add(TOTALS.mp, stacks);
    },
  ],
  [
    'p_glory_mejai',
    (sums, unit) => {
      const stacks = capStacks(unit.gloryStacks, 25);
      sums.trace?.explain(`${stacks}层 × 5`);
      sums.add(TOTALS.ap, 5 * stacks);
      // The speed needs ten stacks, while the ability power grows from the first one.
      if (stacks < 10) return;
      fromPassive(sums, 'p_glory_mejai', '(≥10层)');
      sums.add(TOTALS.msPct, 0.1);
    },
  ],
  [
    'p_glory_seal',
    (sums, unit) => {
      // Both glory passives count the same stacks, so the seal gives way to the stronger one.
      // Otherwise 30 stacks would pay 125 and another 40.
      if (sums.passives.has('p_glory_mejai')) return;
      const stacks = capStacks(unit.gloryStacks, 10);
      sums.trace?.explain(`${stacks}层 × 4`);
      sums.add(TOTALS.ap, 4 * stacks);
    },
  ],
  ['p_bow', (sums) => sums.add(TOTALS.range, sums.rangeType === 'ranged' ? 100 : 50)],
  [
    'p_ench_home',
    (sums, unit, context) => {
      const bonus = homeSpeedBonus(unit, context);
      // Remembered for `refreshHomeSpeed` to compare with. A traced run leaves the unit's stored
      // value as it was.
      if (!sums.trace) unit.customState._homeSpeedBonus = bonus;
      fromPassive(sums, 'p_ench_home', bonus === HOME_FOUNTAIN_SPEED ? '(泉水)' : '(脱战)');
      sums.add(TOTALS.msPct, bonus);
    },
  ],
];

const HOME_FOUNTAIN_SPEED = 0.4;
const HOME_PEACE_SPEED = 0.15;

function homeSpeedBonus(unit: Unit, context: UnitStatContext): number {
  // The short speed boost from the fountain shop replaces the permanent bonus.
  if (hasLiveBuff(unit, 'i_ench_home_ms', context.timeSec)) return 0;
  // The fountain comes before the combat check, so a hero gets the 40% there even right after a
  // fight.
  if (context.inOwnFountain2000) return HOME_FOUNTAIN_SPEED;
  // The later of damage taken and damage dealt counts, so either one restarts the wait.
  const lastFight = Math.max(unit.lastHeroDamageTakenAt, unit.lastHeroDamageDealtAt);
  return context.timeSec - lastFight >= OUT_OF_COMBAT_SEC ? HOME_PEACE_SPEED : 0;
}

/**
 * Call once a second for every hero. This bonus depends only on place and time, so nothing else marks the
 * stats dirty when a hero leaves the fountain.
 */
export function refreshHomeSpeed(unit: Unit, context: UnitStatContext): void {
  // Reads the passives of the last computation, so an enchant bought since then shows up only
  // after a recomputation.
  if (!unit.activeUniquePassives?.has('p_ench_home')) return;
  // Marks the stats dirty only when the bonus has changed, which spares a recomputation every
  // second. With nothing stored yet the values differ too, and the stats are marked.
  if (unit.customState._homeSpeedBonus !== homeSpeedBonus(unit, context)) unit.dirtyStats = true;
}

/** Depends on all bonus mana, so it must run after the runes. */
export function addBonusManaPassive(sums: StatSums): void {
  if (!sums.passives.has('p_awe_ap')) return;
  // Counts just the mana added so far; whatever is added after this call earns no ability power.
  const bonusMana = sums.get(TOTALS.mp);
  fromPassive(sums, 'p_awe_ap');
  sums.trace?.explain(`3% × 额外法力 ${formatNum(bonusMana, 0)}`);
  // 360 bonus mana give 10.8 ability power, and a negative total gives none instead of taking some
  // away.
  sums.add(TOTALS.ap, 0.03 * Math.max(0, bonusMana));
}

/** Depends on final maximum health. */
export function addMaxHealthPassive(sums: StatSums, maxHp: number): void {
  if (!sums.passives.has('p_cold_steel')) return;
  fromPassive(sums, 'p_cold_steel');
  sums.trace?.explain(`5 + 0.35% × 最大生命 ${formatNum(maxHp, 0)}`);
  // The caller passes the finished maximum, since percentage bonuses count as well: 1000 health
  // block 5 + 3.5 = 8.5.
  sums.add(TOTALS.flatAaBlock, 5 + 0.0035 * maxHp);
}

function fromPassive(sums: StatSums, id: string, suffix = ''): void {
  sums.trace?.from('item_passive', `唯一被动·${getItemPassiveName(id)}${suffix}`);
}

/**
 * Negative counts become 0 and surplus ones the cap, so -5 tear stacks do not cost mana.
 */
function capStacks(stacks: number, cap: number): number {
  return Math.min(cap, Math.max(0, stacks));
}

// ---------------------------------------------------------------- runes

/** Permanent bonuses, inscriptions, shards, keystone and minor runes. */
export function addRunePage(sums: StatSums, unit: Unit, context: UnitStatContext): void {
  const { runePage, runeState } = unit;
  const { trace } = sums;
  // Page and state are needed together; a page alone gives nothing, not even its shards.
  if (!runePage || !runeState) return;

  trace?.from('rune', '符文永久生命(不灭守/仙饼)');
  sums.add(TOTALS.hp, runeState.permanentBonusHp);
  // Units with another resource keep their permanent health but get no mana.
  if (unit.resourceType === 'mana') {
    trace?.from('rune', '符文永久法力(仙饼)');
    sums.add(TOTALS.mp, runeState.permanentBonusMp);
  }
  if (runePage.inscriptions) addInscriptions(sums, unit, runePage.inscriptions);

  // A shard's position decides which table is searched. An id missing from that table adds
  // nothing, for example "cdr" in the second position.
  addShard(sums, OFFENSE_SHARDS.get(runePage.shards[0] ?? ''));
  addShard(sums, FLEX_SHARDS.get(runePage.shards[1] ?? ''));
  // The health shard has no fixed amount: it gives 15 at level 1 and 140 at level 18, so it cannot
  // be a table entry.
  if (runePage.shards[2] === 'hp') {
    trace?.from('shard', `属性碎片(防御·成长生命 Lv.${unit.level})`);
    sums.add(TOTALS.hp, levelScaledValue(15, 140, unit.level));
  } else {
    addShard(sums, DEFENSE_SHARDS.get(runePage.shards[2] ?? ''));
  }

  // An unknown or absent keystone finds no rule and is skipped.
  KEYSTONES.get(runePage.keystone)?.(sums, unit, context);
  // The runes run in table order, not in that of the page. This matters for `r_m_impact`, which
  // stands last and compares totals that the other runes have changed.
  for (const [id, rule] of MINOR_RUNES) {
    if (!hasMinorRune(unit, id)) continue;
    fromRune(sums, id);
    rule(sums, unit, context);
  }
}

function addInscriptions(sums: StatSums, unit: Unit, page: InscriptionPage): void {
  const { trace } = sums;
  // The page is added as one sum, but the trace lists it line by line below. Without muting, it
  // would appear there twice.
  trace?.mute();
  sums.addFixed(inscriptionStats(unit, page, trace === null));
  if (!trace) return;
  for (const line of summarizeInscriptionPage(page)) {
    trace.from('inscription', line.label);
    for (const key of Object.keys(line.stats) as (keyof InscriptionStats)[]) {
      const value = line.stats[key];
      // The sums contain these values already, so here they are just noted; zero and absent ones
      // get no entry.
      if (value) trace.noteTotal(TOTALS[key], value);
    }
  }
}

/** Pages never change, so a unit sums each page it holds only once. */
function inscriptionStats(unit: Unit, page: InscriptionPage, mayStore: boolean): InscriptionStats {
  // Compares the page object itself. A new page is summed again, but a change made inside the same
  // object would go unnoticed.
  if (unit.cachedInscriptionRef === page && unit.cachedInscriptionStats) return unit.cachedInscriptionStats;
  const stats = computeInscriptionPageStats(page);
  if (mayStore) {
    unit.cachedInscriptionRef = page;
    unit.cachedInscriptionStats = stats;
  }
  return stats;
}

/**
 * The bonus names either a fixed total or adaptive force, for which the sums pick attack damage or
 * ability power when it is added.
 */
interface Shard {
  label: string;
  bonus: StatTotal | 'adaptiveForce';
  amount: number;
}

const OFFENSE_SHARDS: ReadonlyMap<string, Shard> = new Map([
  ['adaptive', { label: '属性碎片(进攻)', bonus: 'adaptiveForce', amount: 9 }],
  ['as', { label: '属性碎片(进攻·攻速)', bonus: TOTALS.as, amount: 0.1 }],
  ['cdr', { label: '属性碎片(进攻·冷却)', bonus: TOTALS.cdr, amount: 0.08 }],
]);

const FLEX_SHARDS: ReadonlyMap<string, Shard> = new Map([
  ['adaptive', { label: '属性碎片(灵活)', bonus: 'adaptiveForce', amount: 9 }],
  ['armor', { label: '属性碎片(灵活·护甲)', bonus: TOTALS.armor, amount: 6 }],
  ['mr', { label: '属性碎片(灵活·魔抗)', bonus: TOTALS.mr, amount: 8 }],
]);

/** The third option, scaling health, depends on the level. */
const DEFENSE_SHARDS: ReadonlyMap<string, Shard> = new Map([
  ['armor', { label: '属性碎片(防御·护甲)', bonus: TOTALS.armor, amount: 6 }],
  ['mr', { label: '属性碎片(防御·魔抗)', bonus: TOTALS.mr, amount: 8 }],
]);

function addShard(sums: StatSums, shard: Shard | undefined): void {
  // Covers an empty position as well as an unknown id.
  if (!shard) return;
  sums.trace?.from('shard', shard.label);
  if (shard.bonus === 'adaptiveForce') sums.addAdaptiveForce(shard.amount);
  else sums.add(shard.bonus, shard.amount);
}

const KEYSTONES: ReadonlyMap<string, StatRule> = new Map<string, StatRule>([
  [
    'r_k_tempo',
    (sums, unit) => {
      const stacks = runeStacks(unit, 'r_k_tempo');
      if (stacks <= 0) return;
      const isMelee = sums.rangeType === 'melee';
      sums.trace?.from('rune', `基石·${getRuneName('r_k_tempo')} (×${stacks})`);
      // Five stacks give a melee unit 0.3 attack speed and a ranged one 0.225.
      sums.add(TOTALS.as, stacks * (isMelee ? 0.06 : 0.045));
      if (stacks < 6) return;
      // Full stacks replace the attack speed cap instead of adding to it; below six the usual cap
      // stays.
      sums.asCap = BALANCE_RULES.attackSpeed.tempoCap;
      sums.trace?.from('rune', `基石·${getRuneName('r_k_tempo')}(满层)`);
      sums.add(TOTALS.range, isMelee ? 50 : 75);
    },
  ],
  [
    'r_k_conq',
    (sums, unit) => {
      const stacks = runeStacks(unit, 'r_k_conq');
      if (stacks <= 0) return;
      sums.trace?.from('rune', `基石·${getRuneName('r_k_conq')}(×${stacks})`);
      // The amount per stack grows with the level: ten stacks are worth 12 force at level 1 and 29
      // at level 18.
      sums.addAdaptiveForce(stacks * levelScaledValue(1.2, 2.9, unit.level));
      if (stacks < 10) return;
      sums.trace?.from('rune', `基石·${getRuneName('r_k_conq')}(满层)`);
      sums.add(TOTALS.omnivamp, sums.rangeType === 'melee' ? 0.1 : 0.08);
    },
  ],
]);

const MINOR_RUNES: readonly (readonly [id: MinorRuneId, rule: StatRule])[] = [
  [
    'r_m_legend',
    (sums, unit) => {
      // Only full groups of 25 stacks count: 24 give nothing, 260 give the maximum of ten steps.
      const steps = Math.min(10, Math.floor(runeStacks(unit, 'r_m_legend') / 25));
      if (steps <= 0) return;
      // The suffix is built before the call, so the check avoids that work when nobody traces.
      // Constant suffixes elsewhere need no such check.
      if (sums.trace) fromRune(sums, 'r_m_legend', ` (${steps}/10层)`);
      sums.add(TOTALS.as, 0.018 * steps);
    },
  ],
  [
    'r_m_eye',
    (sums, unit) => {
      const stacks = Math.min(10, runeStacks(unit, 'r_m_eye'));
      if (stacks <= 0) return;
      if (sums.trace) fromRune(sums, 'r_m_eye', `(×${stacks})`);
      sums.addAdaptiveForce(1.2 * stacks);
    },
  ],
  [
    'r_m_flow',
    (sums, unit) => {
      const stacks = Math.min(25, runeStacks(unit, 'r_m_flow'));
      if (stacks <= 0) return;
      if (sums.trace) fromRune(sums, 'r_m_flow', ` (×${stacks})`);
      // At the cap of 25 stacks this is 250 mana, or 100 health for units with another resource.
      if (unit.resourceType === 'mana') sums.add(TOTALS.mp, 10 * stacks);
      else sums.add(TOTALS.hp, 4 * stacks);
    },
  ],
  [
    'r_m_focus',
    (sums, unit) => {
      // Uses the maximum health from before this recomputation; a new unit without one counts as healthy.
      const { maxHp } = unit.stats;
      // Exactly 70% still qualifies: 700 of 1000 health gets the bonus, 699 does not.
      if (maxHp > 0 && unit.hp / maxHp < 0.7) return;
      fromRune(sums, 'r_m_focus', '(≥70%血)');
      sums.addAdaptiveForce(levelScaledValue(3, 12, unit.level));
    },
  ],
  [
    'r_m_storm',
    (sums, _unit, context) => {
      // The first step comes at 600 seconds; before that the rune adds nothing.
      const steps = Math.floor(context.timeSec / 600);
      if (steps <= 0) return;
      if (sums.trace) fromRune(sums, 'r_m_storm', `(${steps * 10}分)`);
      // Every step is worth 4 more than the one before, so the total runs 4, 12, 24 after ten,
      // twenty and thirty minutes.
      sums.addAdaptiveForce((4 * steps * (steps + 1)) / 2);
    },
  ],
  [
    'r_m_grow',
    (sums, unit) => {
      // Eight deaths make a step, so the maximum of 30 is reached with 240.
      const steps = Math.min(30, Math.floor((unit.runeState?.nearbyDeaths ?? 0) / 8));
      if (steps <= 0) return;
      if (sums.trace) fromRune(sums, 'r_m_grow', ` (${steps}层)`);
      sums.add(TOTALS.hp, 3 * steps);
      if (steps < 30) return;
      // Names the source again so that the trace shows the final 3% apart from the health per
      // step.
      fromRune(sums, 'r_m_grow', '(满30层)');
      sums.add(TOTALS.hpPct, 0.03);
    },
  ],
  [
    'r_m_revive',
    (sums) => {
      sums.add(TOTALS.healPowerBonus, 0.05);
      sums.add(TOTALS.healReceivedBonus, 0.05);
      sums.add(TOTALS.shieldReceivedBonus, 0.05);
    },
  ],
  [
    'r_m_flinch',
    (sums, unit, context) => {
      const amount = unit.level >= 9 ? 5 : 3;
      sums.add(TOTALS.armor, amount);
      sums.add(TOTALS.mr, amount);
      // The end time is exclusive: at `flinchUntil` itself the tenacity is gone, while the
      // resistances stay.
      if (context.timeSec >= (unit.runeState?.flinchUntil ?? 0)) return;
      fromRune(sums, 'r_m_flinch', '(触发)');
      sums.add(TOTALS.tenacity, 0.2);
    },
  ],
  ['r_m_boots', (sums) => sums.add(TOTALS.ms, sums.wearsBoots ? 10 : 0)],
  [
    'r_m_insight',
    (sums) => {
      sums.spellCdrMult *= 0.95;
      sums.itemActiveCdrMult *= 0.9;
    },
  ],
  [
    'r_m_impact',
    (sums, unit, context) => {
      if (context.timeSec >= (unit.runeState?.impactUntil ?? 0)) return;
      fromRune(sums, 'r_m_impact', '(触发)');
      // Compares the bonuses gathered so far, not the final stats. A tie, as with no bonuses at
      // all, gives armor penetration.
      sums.add(sums.get(TOTALS.ad) >= sums.get(TOTALS.ap) ? TOTALS.armorPenFlat : TOTALS.magicPenFlat, 10);
    },
  ],
];

/**
 * Counts a unit without rune state, or a rune that has not gathered any stacks, as 0.
 */
function runeStacks(unit: Unit, id: string): number {
  return unit.runeState?.stacks.get(id) ?? 0;
}

function fromRune(sums: StatSums, id: string, suffix = ''): void {
  sums.trace?.from('rune', `符文·${getRuneName(id)}${suffix}`);
}

// ---------------------------------------------------------------- dragons

const MAX_DRAGONS_PER_KIND = 4;

export function addDragons(sums: StatSums, unit: Unit, context: UnitStatContext): void {
  const taken = context.teamDragonStacks;
  // Minions and other units get nothing, and neither does a hero when the context carries no
  // dragon counts.
  if (!taken || unit.kind !== 'hero') return;
  const { trace } = sums;

  const fire = Math.min(MAX_DRAGONS_PER_KIND, taken.fire ?? 0);
  trace?.from('dragon', `元素龙·烈焰 ×${fire}`);
  // The last argument is the number of dragons, so four of them make 4 × 0.05 = 0.2.
  sums.add(TOTALS.adPct, 0.05, fire);
  sums.add(TOTALS.apPct, 0.05, fire);

  const mountain = Math.min(MAX_DRAGONS_PER_KIND, taken.mountain ?? 0);
  trace?.from('dragon', `元素龙·山脉 ×${mountain}`);
  sums.add(TOTALS.armorPct, 0.06, mountain);
  sums.add(TOTALS.mrPct, 0.06, mountain);

  const cloud = Math.min(MAX_DRAGONS_PER_KIND, taken.cloud ?? 0);
  trace?.from('dragon', `元素龙·疾风 ×${cloud}`);
  sums.add(TOTALS.msPct, 0.04, cloud);
  sums.add(TOTALS.slowResist, 0.04, cloud);
  // Comes on top of the 4% per dragon above: four dragons give 16% speed in combat and 28% outside
  // it.
  if (context.timeSec - unit.lastCombatAt >= OUT_OF_COMBAT_SEC) {
    trace?.from('dragon', `元素龙·疾风(脱战) ×${cloud}`);
    sums.add(TOTALS.msPct, 0.03, cloud);
  }

  const thunder = Math.min(MAX_DRAGONS_PER_KIND, taken.thunder ?? 0);
  trace?.from('dragon', `元素龙·雷霆 ×${thunder}`);
  sums.add(TOTALS.as, 0.06, thunder);
  sums.add(TOTALS.cdr, 0.03, thunder);
}
