/*
 * Replaces a hero's build in the middle of a match in two stages. The first stage checks level,
 * experience, gold, skill ranks, spells, items and rune page and keeps the results in local
 * values; the second writes them to the hero. Level comes first because the experience, the ranks
 * and the purchase of new items are judged against it. Items the hero lacks are bought on a
 * scratch copy of him, so a refusal leaves the real one as he was. Saved equipment state goes on
 * last, over the finished inventory, and then the stats are recalculated.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { HERO_LEVEL_CAP, HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { syncOwnershipEffects } from '#core/content/items/ownership-effects';
import { buyItem } from '#core/content/items/shop';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { advanceSupportQuest } from '#core/content/items/support-quest';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT, type InventorySlots } from '#core/model/items';
import type { RunePage } from '#core/model/runes';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';
import { type EquipmentState, restoreEquipmentState } from '#core/sessions/equipment-state';
import { areRegularSpells } from '#core/sessions/pve-combat-session';
import type { MatchWorld } from '#core/world/match-world';
import { createSpellSlot } from '#core/world/spawning/spawn-heroes';

/** Changes to a hero's build; absent fields stay as they are. */
export interface BuildSyncRequest {
  heroId?: string;
  level?: number;
  xp?: number;
  gold?: number;
  skillRanks?: Partial<Record<SkillKey, number>>;
  spells?: readonly string[];
  /** By slot. */
  items?: readonly (string | null)[];
  equipment?: EquipmentState;
  runePage?: RunePage;
}

/**
 * Thrown when a build breaks a game rule. A separate class lets callers catch it without hiding programming
 * errors.
 */
export class BuildRejection extends RangeError {}

/**
 * Passed to the support quest when i_sup2 is requested, which turns a freshly bought i_sup1 into
 * it.
 */
const QUEST_GOLD_OF_SECOND_ITEM = 400;

/**
 * Sets a hero's whole build according to the rules of a match. Throws with a reason, without changing
 * anything, if any part is invalid.
 */
export function syncHeroBuild(world: MatchWorld, hero: Unit, request: BuildSyncRequest): void {
  // The checks run in this order because each later one takes the level, and the inventory also
  // needs the final spells.
  const level = checkLevel(hero, request);
  const xp = checkXp(hero, request, level);
  if (request.gold !== undefined && !(Number.isFinite(request.gold) && request.gold >= 0)) {
    throw new BuildRejection('金币无效');
  }
  const ranks = checkRanks(hero, request, level);
  // Without requested spells the current ones still count, because new items are bought with them
  // in mind.
  const spells = request.spells ? exchangeSpells(hero, request.spells) : (hero.spells ?? []);
  const spellIds = spells.map(({ spellId }) => spellId);
  const inventory = request.items
    ? rebuildInventory(world, hero, { itemIds: request.items, spellIds, level })
    : hero.inventory;
  // Items that are kept don't go through the shop again, so a change of spells has to be compared
  // with the whole inventory here.
  if (request.spells && !matchSmite(inventory, spellIds)) throw new BuildRejection('装备与仙术不匹配');
  if (request.runePage && !validateRunePage(request.runePage).valid) throw new BuildRejection('符文页无效');

  // Everything has been checked; nothing below can fail.
  if (request.items || request.spells) clearShopUndo(hero);
  hero.level = level;
  hero.xp = xp;
  if (request.gold !== undefined) hero.gold = request.gold;
  if (request.spells) hero.spells = spells;
  if (request.runePage) hero.runePage = request.runePage;
  // Ranks come in the order of SKILL_KEYS, so the slot index links the two. The points left are
  // the level minus all ranks: level 5 with Q 2 and W 1 leaves 2. checkRanks has already ensured
  // that this can't be negative.
  let spent = 0;
  for (const [slot, key] of SKILL_KEYS.entries()) {
    const rank = ranks[slot] ?? 0;
    spent += rank;
    if (hero.skills) hero.skills[key].rank = rank;
  }
  hero.skillPoints = level - spent;
  // rebuildInventory returns a new array, so this comparison is true whenever items were
  // requested, even if the ids are the same as before.
  if (inventory !== hero.inventory) {
    hero.inventory = inventory;
    syncOwnershipEffects(hero, world.timeSec);
  }
  // Must follow the new level and inventory, since saved slots are matched against both. The stats
  // are recalculated afterwards so that they include everything above.
  if (request.equipment) applyEquipment(world, hero, request.equipment);
  world.recalcUnitStats(hero);
  // Current values are only cut to the new maximum. A build that raises the maximum doesn't heal
  // the hero.
  hero.hp = Math.min(hero.hp, hero.stats.maxHp);
  hero.mp = Math.min(hero.mp, hero.stats.maxMp);
}

// ---------------------------------------------------------------- checks

function checkLevel(hero: Unit, { heroId, level = hero.level }: BuildSyncRequest): number {
  if (heroId !== undefined && heroId !== hero.heroId) throw new BuildRejection('不能在战斗中替换英雄');
  if (!Number.isInteger(level) || level < 1 || level > HERO_LEVEL_CAP)
    throw new BuildRejection('等级超出对战范围');
  return level;
}

/**
 * HERO_XP_THRESHOLDS[level - 1] is where a level begins and HERO_XP_THRESHOLDS[level] where the
 * next one does. Without requested experience, an unchanged level keeps the hero's value and a new
 * level starts at its beginning.
 */
function checkXp(hero: Unit, request: BuildSyncRequest, level: number): number {
  const begin = HERO_XP_THRESHOLDS[level - 1] ?? 0;
  const xp = request.xp ?? (level === hero.level ? hero.xp : begin);
  // The upper bound is exclusive, because reaching it would already be the next level. At the cap
  // there is no upper bound, but the value must still be finite.
  const isBelowNext = level >= HERO_LEVEL_CAP || xp < (HERO_XP_THRESHOLDS[level] ?? Infinity);
  if (!Number.isFinite(xp) || xp < begin || !isBelowNext) throw new BuildRejection('经验与英雄等级不匹配');
  return xp;
}

/**
 * Returns one rank for each key in the order of SKILL_KEYS. Keys that aren't requested keep their
 * current rank and are checked too, so lowering only the level can fail because of ranks the hero
 * already has.
 */
function checkRanks(hero: Unit, { skillRanks }: BuildSyncRequest, level: number): number[] {
  const ranks = SKILL_KEYS.map((key, slot) => {
    const rank = skillRanks?.[key] ?? hero.skills?.[key].rank ?? 0;
    const isWhole = Number.isInteger(rank) && rank >= 0;
    const maxRank = hero.skills?.[key].def.maxRank;
    // Asks whether the last step up to this rank is allowed at the level: rank 3 is checked as a
    // step from rank 2. Rank 0 needs no step.
    if (!isWhole || (rank > 0 && !canRankUpSkill(level, slot, rank - 1, maxRank))) {
      throw new BuildRejection(`技能等级无效 ${key}`);
    }
    return rank;
  });
  // Ranks that are each allowed can still cost too much together: Q 3, W 3 and E 3 need 9 points,
  // more than level 5 gives.
  if (ranks.reduce((total, rank) => total + rank, 0) > level) throw new BuildRejection('技能点不足');
  return ranks;
}

/** A spell that stays keeps its state; a new one gets the remaining cooldown of the spell it replaces. */
function exchangeSpells(hero: Unit, spellIds: readonly string[]): SummonerSpellSlot[] {
  if (!areRegularSpells(spellIds)) throw new BuildRejection('仙术组合无效');
  const current = hero.spells ?? [];
  // Spells being given up hand over their cooldowns in slot order. Going from s_flash with 77
  // seconds left and s_ignite to s_ignite and s_smite, s_ignite is kept and s_smite starts with
  // 77. This stops a swap from clearing a cooldown.
  const leaving = current.filter(({ spellId }) => !spellIds.includes(spellId));
  return spellIds.map((spellId) => {
    const kept = current.find((slot) => slot.spellId === spellId);
    if (kept) return kept;
    return { ...createSpellSlot(spellId), cooldownRemaining: leaving.shift()?.cooldownRemaining ?? 0 };
  });
}

/**
 * With Smite no item may forbid it, and without Smite no item may require it. Empty slots and
 * items without a definition pass.
 */
function matchSmite(inventory: InventorySlots, spellIds: readonly string[]): boolean {
  const hasSmite = spellIds.includes('s_smite');
  return inventory.every((held) => {
    const item = held && getItemDef(held.itemId);
    return !item || !(hasSmite ? item.forbidsSmite : item.requiresSmite);
  });
}

// ---------------------------------------------------------------- inventory

export interface InventoryRequest {
  /**
   * The index is the slot; null leaves it empty, and so does a list that ends early.
   */
  itemIds: readonly (string | null)[];
  /**
   * The spells the hero will have, which may differ from those he has now.
   */
  spellIds: readonly string[];
  level: number;
}

/** Fills the slots: items already owned keep their state, others are bought. */
export function rebuildInventory(
  world: MatchWorld,
  hero: Unit,
  { itemIds, spellIds, level }: InventoryRequest,
): InventorySlots {
  // Counts entries, not items: seven nulls are refused as well.
  if (itemIds.length > INVENTORY_SLOT_COUNT) throw new BuildRejection('背包已满');
  // A copy, because items are taken out of it below and the hero's own inventory must stay intact
  // if a later entry is refused.
  const pool = [...hero.inventory];
  const result: InventorySlots = Array.from({ length: INVENTORY_SLOT_COUNT }, () => null);
  const groups = new Set<string>();
  const copies = new Map<string, number>();
  for (const [slot, itemId] of itemIds.entries()) {
    if (itemId === null) continue;
    checkPackItem(itemId, groups, copies);
    // Matches by id alone, so an item may move to another slot and keep its state.
    const owned = pool.findIndex((held) => held?.itemId === itemId);
    if (owned >= 0) {
      // This is the hero's own item object, not a copy. Clearing its place in the pool makes a
      // second entry with the same id find another owned copy or buy a new one, instead of sharing
      // one object between two slots.
      result[slot] = pool[owned]!;
      pool[owned] = null;
    } else result[slot] = buyFresh(world, hero, { itemId, spellIds, level });
  }
  return result;
}

/**
 * Called once for each entry in slot order; the set and the map carry what earlier entries used.
 * Of two items in the same limit group the second is refused, as with i_boot_merc followed by
 * i_boot_tabi.
 */
function checkPackItem(itemId: string, groups: Set<string>, copies: Map<string, number>): void {
  const item = getItemDef(itemId);
  const isCarried = item && item.category !== 'trinket' && item.category !== 'enchant';
  if (!isCarried || (item.limitGroup && groups.has(item.limitGroup))) {
    throw new BuildRejection(`背包装备不合法 ${itemId}`);
  }
  if (item.limitGroup) groups.add(item.limitGroup);
  const count = (copies.get(itemId) ?? 0) + 1;
  copies.set(itemId, count);
  // Counts slots holding the id, not the stacks inside them. The limit concerns only items with a
  // maxStack above 1.
  if (item.maxStack > 1 && count > item.maxStack) throw new BuildRejection(`Too many copies of ${itemId}`);
}

/** Buys on a copy of the hero, which applies all shop rules without changing the hero. */
function buyFresh(
  world: MatchWorld,
  hero: Unit,
  { itemId, spellIds, level }: { itemId: string; spellIds: readonly string[]; level: number },
): InventorySlots[number] {
  // The upgraded support item is reached through its predecessor: i_sup1 is bought, then the quest
  // is advanced on that same object, which is returned as i_sup2.
  const isUpgraded = itemId === 'i_sup2';
  const boughtId = isUpgraded ? 'i_sup1' : itemId;
  // The spread copies only the top level, so nested objects not replaced here are still shared
  // with the real hero; whatever a purchase modifies in place needs its own entry. The gold equals
  // the price, so the hero's purse plays no part, and the empty inventory puts the item in slot 0,
  // where it is read below.
  const buyer: Unit = {
    ...hero,
    level,
    spells: spellIds.map(createSpellSlot),
    inventory: Array.from({ length: INVENTORY_SLOT_COUNT }, () => null),
    undoStack: [],
    gold: getItemDef(boughtId)?.cost ?? 0,
    ccs: [],
    ccMask: 0,
    buffs: [],
    shields: [],
    customState: {},
    activeDash: null,
    activeDisplace: null,
  };
  const shop = {
    timeSec: world.timeSec,
    fountainPos: world.map.fountain,
    isAramMode: false,
    allowAnywhereShop: true,
  };
  const { ok } = buyItem(buyer, boughtId, shop, true);
  const bought = buyer.inventory[0];
  if (!ok || !bought) throw new BuildRejection(`背包装备不可用 ${itemId}`);
  if (isUpgraded) advanceSupportQuest(buyer, bought, QUEST_GOLD_OF_SECOND_ITEM);
  return bought;
}

function applyEquipment(world: MatchWorld, hero: Unit, equipment: EquipmentState): void {
  const itemIds = hero.inventory.map((held) => held?.itemId ?? null);
  // Returns nothing if the saved state can't be used; the hero then keeps what the steps before
  // gave him.
  const restored = restoreEquipmentState(equipment, itemIds, hero.level);
  if (!restored) return;
  for (const [index, slot] of restored.slots.entries()) {
    const held = hero.inventory[index];
    if (!held || !slot) continue;
    // Object.assign overwrites only the fields the saved slot contains, so an enchantment missing
    // there would otherwise survive from the old state.
    held.enchantId = undefined;
    Object.assign(held, slot);
  }
  hero.tearManaStacks = restored.tearManaStacks ?? 0;
  const { trinket } = restored;
  // Without a saved trinket the hero keeps his own.
  if (!trinket) return;
  hero.trinket = { ...trinket, purchasedAt: world.timeSec };
  if (trinket.itemId === 't_yellow') hero.trinket.maxCharges = 2;
}
