/*
 * Advances the time-dependent state of a hero's items. `tickItemCooldownsAndCharges` is the entry
 * point: each tick it counts down cooldowns, recharges items, rearms the spell shield and measures
 * walking. When the caller marks a whole second and the hero lives, it passes on to
 * `stepItemSecond`, which heals, burns, renews auras and pays income. Those amounts are meant for
 * one full second, so the flag must be set once per second. Auras are ordinary buffs with a short
 * life that end by themselves once they are no longer renewed.
 */
import { formatNum } from '#core/catalogs/number-format';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal } from '#core/combat/heals-and-shields';
import { findBuffByKey, hasLiveBuff, holdsItem } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { chargePeriodSec, maxItemCharges } from '#core/content/items/item-charges';
import { isStrikable } from '#core/content/items/nearby-units';
import { armSpellShield } from '#core/content/items/ownership-effects';
import { isUnitInShopZone, type ShopRulesCtx } from '#core/content/items/shop-zone';
import {
  advanceSupportQuest,
  findSupportItem,
  getSupportCharges,
  MAX_SUPPORT_CHARGES,
} from '#core/content/items/support-quest';
import { MAX_TEAR_CHARGES, MAX_TEAR_STACKS } from '#core/content/items/tear-charges';
import { resolveActiveUniquePassives } from '#core/content/items/unique-passives';
import { dealProc } from '#core/content/proc-damage';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { ShopCtx } from '#core/model/world-contexts';

/**
 * Without `getUnits` the effects on nearby units are skipped, and without `damageCtx` the burns
 * deal no damage. Healing and income still work.
 */
export type ItemUpkeepCtx = ShopRulesCtx & Partial<Pick<ShopCtx, 'damageCtx' | 'getUnits'>>;

/**
 * Timed effects of a hero's items: cooldowns and charges every tick, even while dead; auras, burns,
 * regeneration and income once a second. The first part runs for every hero and tick and allocates nothing.
 */
export function tickItemCooldownsAndCharges(
  hero: Unit,
  dt: number,
  ctx: ItemUpkeepCtx,
  isWholeSecond: boolean,
): void {
  if (hero.kind !== 'hero') return;
  // A dead hero is never treated as being in the shop, so a body lying there restores no charges.
  const isInShop = hero.alive && isUnitInShopZone(hero, ctx);
  const { inventory, trinket } = hero;
  for (let i = 0; i < inventory.length; i++) {
    const held = inventory[i];
    if (held) tickItem(hero, held, dt, isInShop);
  }
  // The trinket gets `false` because the base doesn't refill it. It recharges by its timer alone.
  if (trinket) tickItem(hero, trinket, dt, false);

  // The countdowns stop at exactly 0, which the comparison with `=== 0` for the spell shield
  // relies on.
  hero.gaCooldown = Math.max(0, hero.gaCooldown - dt);
  hero.spellbladeCooldown = Math.max(0, hero.spellbladeCooldown - dt);
  hero.lifelineCooldown = Math.max(0, hero.lifelineCooldown - dt);
  hero.ludenCooldown = Math.max(0, hero.ludenCooldown - dt);
  hero.spellShieldCooldown = Math.max(0, hero.spellShieldCooldown - dt);
  // Checked every tick, not only when the countdown ends: the shield may have been lost by dying, and the
  // hero may have been dead when the countdown ended.
  if (hero.alive && hero.spellShieldCooldown === 0 && holdsItem(hero, 'i_banshee')) {
    armSpellShield(hero, ctx.timeSec);
  }

  // Resolved into the shared set to avoid an allocation. The set is no longer read once
  // `stepItemSecond` begins.
  const passives = resolveActiveUniquePassives(hero, tickPassives);
  if (passives.has('p_mana_charge')) refillTearCharges(hero, dt);
  if (hero.alive && passives.has('p_energize_shiv')) energizeByWalking(hero);
  if (hero.alive && isWholeSecond) stepItemSecond(hero, ctx, isInShop);
}

/** Shared set; it must be read before anything is called that could use it again. */
const tickPassives = new Set<string>();

/**
 * Runs down the cooldown, then recharges. A full item leaves its timer untouched, and a tick adds
 * one charge at most.
 */
function tickItem(hero: Unit, held: InventoryItem, dt: number, isInShop: boolean): void {
  held.cooldownRemaining = Math.max(0, held.cooldownRemaining - dt);
  const maxCharges = maxItemCharges(held.itemId);
  if (maxCharges === 0) return;
  // Written again each tick because the maximum can change with the item: the support item goes
  // from 3 to 4 when it is finished.
  held.maxCharges = maxCharges;
  if (isInShop) {
    held.charges = maxCharges;
    held.chargeTimer = 0;
    return;
  }
  // A missing count means empty here, unlike the charges in `refillTearCharges`, where it means
  // full.
  const charges = held.charges ?? 0;
  if (charges >= maxCharges) return;
  const period = chargePeriodSec(held.itemId, hero.level);
  const timer = (held.chargeTimer ?? 0) + dt;
  // The remainder is carried over, so recharging doesn't drift with the tick length. With a period
  // of 30, a timer of 30.02 gives a charge and continues at 0.02.
  held.chargeTimer = timer >= period ? timer - period : timer;
  held.charges = timer >= period ? charges + 1 : charges;
}

const TEAR_CHARGE_SEC = 4;

/**
 * Restores one cast charge every four seconds, also while the hero is dead. It stops for good once
 * `tearManaStacks` has reached its limit, since further charges would have no use.
 */
function refillTearCharges(hero: Unit, dt: number): void {
  const state = hero.customState;
  const charges = state._tearCharges ?? MAX_TEAR_CHARGES;
  if (charges >= MAX_TEAR_CHARGES || hero.tearManaStacks >= MAX_TEAR_STACKS) return;
  const timer = (state._tearTimer ?? 0) + dt;
  state._tearTimer = timer >= TEAR_CHARGE_SEC ? timer - TEAR_CHARGE_SEC : timer;
  state._tearCharges = timer >= TEAR_CHARGE_SEC ? charges + 1 : charges;
}

/** Only walking charges the item; blinks and teleports do not. */
function energizeByWalking(hero: Unit): void {
  const last = hero.customState._lastEnergizePos;
  // The first call has nothing to compare with and just remembers the position.
  if (!last) {
    hero.customState._lastEnergizePos = { x: hero.x, y: hero.y };
    return;
  }
  const walked = Math.sqrt(distSq(last.x, last.y, hero.x, hero.y));
  // Steps of 600 or more within one tick count as a blink, and steps of 1 or less as standing
  // still. 24 units of walking give one charge, so 240 give 10, up to 100.
  if (hero.energizeStacks < 100 && walked > 1 && walked < 600) {
    hero.energizeStacks = Math.min(100, hero.energizeStacks + walked / 24);
  }
  // The position is stored even if the step didn't count. Otherwise the distance of a blink would
  // be measured again on the next tick.
  last.x = hero.x;
  last.y = hero.y;
}

// ---------------------------------------------------------------- once a second

const HOME_HASTE: StatModifiers = { msPct: 0.4 };
const CAPTAIN_MINION: StatModifiers = { ms: 15, outgoingDamageMult: 1.1 };
const CAPTAIN_HERO: StatModifiers = { msPct: 0.08 };
const FORTIFY_PER_ENEMY: StatModifiers = { armorPct: 0.05, mrPct: 0.05 };
const IRON_TRAIL: StatModifiers = { msPct: 0.15 };

/** Longer than the one-second refresh interval, so that auras have no gaps. */
const AURA_SEC = 1.5;

function stepItemSecond(hero: Unit, ctx: ItemUpkeepCtx, isInShop: boolean): void {
  const now = ctx.timeSec;
  // This set is read between calls that heal and deal damage, so the shared one from the tick must
  // not be used here.
  const passives = resolveActiveUniquePassives(hero);
  const units = ctx.getUnits?.();

  // Damage from a hero stops the healing for six seconds. At 2400 maximum health it restores 48 a
  // second, at 3000 it restores 120.
  if (passives.has('p_wm') && now - hero.lastHeroDamageTakenAt >= 6) {
    const { maxHp } = hero.stats;
    applyHeal(hero, hero, maxHp * (maxHp >= 2500 ? 0.04 : 0.02), now, ctx.damageCtx);
  }
  if (passives.has('p_ench_home') && isInShop) restoreAtHome(hero, now);
  if (units) {
    // The branches exclude each other, so a hero holding both items burns with the stronger aura
    // alone.
    if (passives.has('p_sun')) burnAround(hero, ctx, units, SUN_BURN);
    else if (passives.has('p_immolate_bami')) burnAround(hero, ctx, units, SLAG_BURN);
    if (passives.has('p_ench_capt')) leadAllies(hero, units, now);
    if (passives.has('p_winter_aura')) chillAttackers(hero, units, now);
    if (passives.has('p_gargoyle_fortify')) fortify(hero, units, now);
    // This effect depends on a buff of the hero, not on an item in the inventory.
    if (hasLiveBuff(hero, 'elixir_iron', now)) leaveIronTrail(hero, units, now);
  }
  const supportItem = findSupportItem(hero);
  if (supportItem) stepSupportItem(hero, supportItem);
}

function restoreAtHome(hero: Unit, now: number): void {
  const { maxHp, maxMp } = hero.stats;
  if (hero.hp < maxHp) applyHeal(hero, hero, 0.25 * maxHp, now, { ignoreGrievous: true });
  // The outer `Math.max` keeps mana that is already above the maximum. With a maximum of 1000, 900
  // becomes 1000, but 1100 stays 1100.
  if (hero.resourceType === 'mana') hero.mp = Math.max(hero.mp, Math.min(maxMp, hero.mp + 0.25 * maxMp));
  // Renewed every second in the shop zone, so the haste lasts up to four seconds after leaving it.
  applyBuff(hero, { key: 'i_ench_home_ms', sourceId: hero.id, now, duration: 4, modifiers: HOME_HASTE });
}

/**
 * `base` is the damage of one second before the share of bonus health. `monsterFactor` multiplies
 * the whole sum.
 */
interface BurnAura {
  sourceKey: string;
  name: string;
  radius: number;
  base: number;
  monsterFactor: number;
}

const SUN_BURN: BurnAura = { sourceKey: 'i_sun', name: '日炎', radius: 600, base: 20, monsterFactor: 1.5 };
const SLAG_BURN: BurnAura = { sourceKey: 'i_bami', name: '熔渣', radius: 400, base: 15, monsterFactor: 1.25 };

/**
 * Whether a unit may be hit is checked just before its own damage, so one that died earlier in the
 * loop is skipped.
 */
function burnAround(hero: Unit, ctx: ItemUpkeepCtx, units: readonly Unit[], aura: BurnAura): void {
  const { damageCtx } = ctx;
  if (!damageCtx) return;
  // Bonus health is what exceeds the hero's base health. With 600 of it, the stronger burn deals
  // 20 + 6 = 26, and 26 × 1.5 = 39 to monsters.
  const bonusHp = Math.max(0, hero.stats.maxHp - hero.stats.baseHp);
  for (const unit of units) {
    if (!isStrikable(hero, unit) || !isWithin(unit, hero, aura.radius)) continue;
    const factor = unit.kind === 'monster' ? aura.monsterFactor : 1;
    const amount = (aura.base + 0.01 * bonusHp) * factor;
    dealProc(damageCtx, {
      source: hero,
      target: unit,
      amount,
      damageType: 'magical',
      sourceKey: aura.sourceKey,
      rawFormula: damageCtx.onDamageTrace && burnFormula(aura, bonusHp, factor, amount),
      isAoE: true,
      isDoT: true,
      dotKind: 'burn',
    });
  }
}

/**
 * The text for the damage trace. A factor of 1 is left out.
 */
function burnFormula({ name, base }: BurnAura, bonusHp: number, factor: number, amount: number): string {
  const suffix = factor === 1 ? '' : ` × ${factor} 野怪`;
  return `${name}灼烧 (${base} + 1%×额外HP ${formatNum(bonusHp, 0)})${suffix} = ${formatNum(amount)}`;
}

/**
 * The hero does not receive its own aura. Allies other than minions and heroes get nothing.
 */
function leadAllies(hero: Unit, units: readonly Unit[], now: number): void {
  for (const ally of units) {
    if (ally === hero || !ally.alive || ally.team !== hero.team || !isWithin(ally, hero, 1100)) continue;
    const modifiers =
      ally.kind === 'minion' ? CAPTAIN_MINION : ally.kind === 'hero' ? CAPTAIN_HERO : undefined;
    if (!modifiers) continue;
    applyBuff(ally, { key: 'i_capt_aura', sourceId: hero.id, now, duration: AURA_SEC, modifiers });
  }
}

function chillAttackers(hero: Unit, units: readonly Unit[], now: number): void {
  for (const enemy of units) {
    if (!isEnemyHeroNear(hero, enemy)) continue;
    applyCc(
      enemy,
      { type: 'cripple', duration: AURA_SEC, magnitude: 0.2, sourceId: hero.id, key: 'i_iceheart_aura' },
      now,
    );
  }
}

/**
 * Sets the number of stacks to the enemy heroes nearby, at most five. With none, it returns and
 * lets the existing buff expire.
 */
function fortify(hero: Unit, units: readonly Unit[], now: number): void {
  let enemies = 0;
  for (const unit of units) if (isEnemyHeroNear(hero, unit)) enemies++;
  const stacks = Math.min(5, enemies);
  if (stacks === 0) return;
  const buff = findBuffByKey(hero, 'i_gargoyle_fortify');
  if (buff) {
    // The count is overwritten because `addStacks` would add to the old one, and it could never
    // fall. As this bypasses `applyBuff`, the stats must be marked dirty by hand.
    buff.stacks = stacks;
    buff.expireAt = now + AURA_SEC;
    hero.dirtyStats = true;
    return;
  }
  applyBuff(hero, {
    key: 'i_gargoyle_fortify',
    sourceId: hero.id,
    now,
    duration: AURA_SEC,
    addStacks: stacks,
    maxStacks: 5,
    modifiers: FORTIFY_PER_ENEMY,
  });
}

function isEnemyHeroNear(hero: Unit, unit: Unit): boolean {
  if (!unit.alive || unit.kind !== 'hero' || unit.team === hero.team || unit.team === 'neutral') return false;
  return isWithin(unit, hero, 700);
}

function leaveIronTrail(hero: Unit, units: readonly Unit[], now: number): void {
  for (const ally of units) {
    if (ally === hero || !ally.alive || ally.kind !== 'hero' || ally.team !== hero.team) continue;
    if (!isWithin(ally, hero, 600)) continue;
    applyBuff(ally, {
      key: 'c_el_iron_trail',
      sourceId: hero.id,
      now,
      duration: AURA_SEC,
      modifiers: IRON_TRAIL,
    });
  }
}

const SUPPORT_CHARGE_SEC = 20;

/** Passive income of the support item and the recovery of its charges. */
function stepSupportItem(hero: Unit, item: InventoryItem): void {
  // Read before the quest advances, because that may turn the item into `i_sup2`. The second in
  // which this happens still pays 0.3.
  const isFinished = item.itemId === 'i_sup2';
  const income = isFinished ? 0.4 : 0.3;
  hero.gold += income;
  hero.totalGoldEarned += income;
  if (!isFinished) advanceSupportQuest(hero, item, income);

  const state = hero.customState;
  const charges = getSupportCharges(hero);
  if (charges >= MAX_SUPPORT_CHARGES) {
    // The timer is cleared while the charges are full, so a spent charge takes the whole 20
    // seconds to return.
    state.supExecTimer = 0;
    return;
  }
  // Counts calls, not elapsed time, and so relies on being called once a second. The twentieth
  // call adds the charge and starts again at 0.
  const seconds = (state.supExecTimer ?? 0) + 1;
  state.supExecTimer = seconds >= SUPPORT_CHARGE_SEC ? 0 : seconds;
  if (seconds >= SUPPORT_CHARGE_SEC) state.supExecCharges = charges + 1;
}
