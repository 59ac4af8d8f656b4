/*
 * Spends gold on things outside the build plan: trinkets, boot enchantments, control wards,
 * elixirs and potions. A visit swaps the trinket before it works through the plan and buys the
 * other extras afterwards, so these get only the gold and slots that remain. Purchases go through
 * the shared `buy`, which notes on the pass that something was bought. The count and time of
 * control ward purchases are kept in the bot's memory, because they must outlast the visit.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import {
  buy,
  countFreeSlots,
  ELIXIR_GOLD,
  FULL_BUILD,
  type ShoppingPass,
  wantsElixir,
} from '#core/bots/shopping/shopping-pass';
import { getItemDef } from '#core/catalogs/item-catalog';
import { countHeld, holdsItem } from '#core/combat/unit-loadout';
import { computeItemPurchaseCost } from '#core/content/items/purchase-cost';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

/** Purchases in addition to the build plan. */

// ---------------------------------------------------------------- the trinket

const SWEEPER_LEVEL = 6;
const FARSIGHT_LEVEL = 9;
const FARSIGHT_SKILL = 0.78;
/** Above this skill, a bot always remembers to do it; below, it depends on chance. */
const SURE_SKILL = 0.45;

export function swapTrinket(pass: ShoppingPass): void {
  const { world, hero, role, profile, restricted } = pass;
  // Only the `t_yellow` trinket is exchanged, so after a successful swap later visits stop here.
  if (restricted || hero.trinket?.itemId !== 't_yellow') return;
  const { sweepWardAwareness, antiFacecheckSkill } = profile;
  const { ai } = world.rng;
  const isGrown = hero.level >= SWEEPER_LEVEL;
  const hasOtherWards = holdsItem(hero, 'i_sup1') || holdsItem(hero, 'i_sup2');
  const sweeps = role === 'support' ? isGrown || hasOtherWards : role === 'jungle' && isGrown;
  // The random number is drawn only for a skill below 0.45. If it fails, the code goes on to the
  // `t_blue` check, and the next visit may draw again.
  if (sweepWardAwareness > 0 && sweeps && (sweepWardAwareness >= SURE_SKILL || ai.next() < SURE_SKILL)) {
    buy(pass, 't_red');
    return;
  }
  const { archetype } = getBotHeroProfile(hero.heroId ?? '');
  if (hero.level < FARSIGHT_LEVEL || (archetype !== 'marksman' && archetype !== 'mage')) return;
  // The skill is both threshold and chance: at 0.8, a draw of 0.79 buys and a draw of 0.85 waits
  // for another visit.
  if (antiFacecheckSkill >= FARSIGHT_SKILL && ai.next() < antiFacecheckSkill) buy(pass, 't_blue');
}

// ---------------------------------------------------------------- after the planned items

export function buyExtras(pass: ShoppingPass): void {
  // The order sets the priority, since each purchase leaves less gold and fewer slots for the
  // next.
  enchantBoots(pass);
  buyControlWard(pass);
  buyElixir(pass);
  buyPotions(pass);
}

const ENCHANT_ITEMS = 4;

function enchantBoots(pass: ShoppingPass): void {
  const { hero, plan, restricted, completed } = pass;
  const { enchantId } = plan;
  if (restricted || !enchantId || completed < ENCHANT_ITEMS) return;
  // The enchantment is recorded on the boots themselves. Looking for finished boots without one
  // keeps the bot from paying twice.
  const hasPlainBoots = hero.inventory.some(
    (held) => held && !held.enchantId && (getItemDef(held.itemId)?.bootTier ?? 0) >= 2,
  );
  if (hasPlainBoots && hero.gold >= computeItemPurchaseCost(hero, enchantId).cost) buy(pass, enchantId);
}

interface WardHabit {
  /**
   * Compared with the running total of wards bought, not with the number in the bag.
   */
  most: number;
  intervalSec: number;
}

const SUPPORT_WARDS: WardHabit = { most: 8, intervalSec: 110 };
const JUNGLE_WARDS: WardHabit = { most: 5, intervalSec: 145 };
const LANER_WARDS: WardHabit = { most: 2, intervalSec: 210 };
const WARD_GOLD = getItemDef('c_vward')!.cost;
const WARDS_FROM_SEC = 180;
const LEAST_WARD_CHANCE = 0.35;

function buyControlWard(pass: ShoppingPass): void {
  const { world, hero, profile, restricted, completed, telemetry } = pass;
  const habit = wardHabit(pass);
  const memory = botMemory(hero);
  const { controlWardBuyRate } = profile;
  if (restricted || !habit || memory._totalControlWardsBought >= habit.most) return;
  if (world.timeSec < WARDS_FROM_SEC || hero.gold < WARD_GOLD || controlWardBuyRate <= 0) return;
  if (holdsItem(hero, 'c_vward') || hasControlWardOut(world.units, hero)) return;
  // A support who bought a ward at 300 s can buy the next one from 410 s.
  if (world.timeSec - memory._lastControlWardBuyAt < habit.intervalSec) return;
  if (countFreeSlots(hero) === 0 || completed >= FULL_BUILD) return;
  // Drawn last, when everything else already allows the ward. A rate of 0.1 is raised to a chance
  // of 0.35, while 0.4 stays 0.4.
  const thinksOfIt =
    controlWardBuyRate >= SURE_SKILL || world.rng.ai.next() < Math.max(LEAST_WARD_CHANCE, controlWardBuyRate);
  if (!thinksOfIt || !buy(pass, 'c_vward')) return;
  // Written only after the shop has accepted the order, so a refused purchase or a failed draw
  // uses up neither the interval nor the total.
  memory._lastControlWardBuyAt = world.timeSec;
  memory._totalControlWardsBought++;
  telemetry?.incHero(hero.id, 'controlWardsBought');
}

/** Undefined if the hero needs its gold for something better. */
function wardHabit({ hero, role, profile, completed }: ShoppingPass): WardHabit | undefined {
  if (role === 'bot') return undefined;
  if (role === 'support') return SUPPORT_WARDS;
  if (role === 'jungle') return completed >= 1 && hero.gold >= 150 ? JUNGLE_WARDS : undefined;
  // Laners buy wards only between their second and fourth finished item, and only with gold and
  // slots to spare.
  const isSettled = completed === 2 || completed === 3;
  const hasMeans = hero.gold >= 450 && countFreeSlots(hero) >= 2;
  return profile.visionControlSkill >= 0.72 && isSettled && hasMeans ? LANER_WARDS : undefined;
}

function hasControlWardOut(units: readonly Unit[], hero: Unit): boolean {
  // A disabled ward does not count as placed, so it does not hold back a new one.
  return units.some(
    ({ alive, wardData }) =>
      alive && wardData?.kind === 'control' && wardData.ownerId === hero.id && !wardData.disabled,
  );
}

function buyElixir(pass: ShoppingPass): void {
  const { world, hero, role } = pass;
  // `wantsElixir` also rejects a hero with an active elixir or one in the bag, which prevents a
  // second purchase.
  if (hero.gold < ELIXIR_GOLD || !wantsElixir(pass)) return;
  const { archetype, damageProfile } = getBotHeroProfile(hero.heroId ?? '');
  const forDamage = damageProfile === 'ap' ? 'c_el_sorc' : 'c_el_wrath';
  const elixir = archetype === 'tank' || role === 'support' ? 'c_el_iron' : forDamage;
  if (!buy(pass, elixir) || !hero.alive) return;
  // With a full inventory, the shop has already applied the elixir.
  const slot = hero.inventory.findIndex((held) => held?.itemId === elixir);
  if (slot >= 0) world.applyUnitCommand(hero, { type: 'UseItem', slot: FIRST_ITEM_SLOT + slot });
}

const POTIONS_UNTIL_SEC = 600;
const JUNGLE_POTIONS_UNTIL_SEC = 360;

const POTIONS = { plain: 1, firstClears: 2 };

function stockPotions(pass: ShoppingPass, most: number): void {
  const { hero } = pass;
  if (countFreeSlots(hero) === 0) return;
  let held = countHeld(hero, 'c_hp');
  // Ends at the first refused order, for example when the gold runs out.
  while (held < most && buy(pass, 'c_hp')) held++;
}

function buyPotions(pass: ShoppingPass): void {
  const { world, hero, role } = pass;
  if (world.timeSec >= POTIONS_UNTIL_SEC) return;
  const isClearing = role === 'jungle' && world.timeSec < JUNGLE_POTIONS_UNTIL_SEC;
  stockPotions(pass, isClearing ? POTIONS.firstClears : POTIONS.plain);
  // Slots are counted again because the health potion may have taken the last one.
  if (hero.resourceType !== 'mana' || countFreeSlots(hero) === 0) return;
  const { archetype } = getBotHeroProfile(hero.heroId ?? '');
  const isCaster = archetype === 'mage' || archetype === 'support';
  if (isCaster && !holdsItem(hero, 'c_mp')) buy(pass, 'c_mp');
}
