/*
 * Turns the details of the player's hero into the hero part of a frame. Most values are rounded
 * and included each time, but skill names, costs, ranges and shop offers are null unless something
 * has changed. To know that, the block keeps two keys from the call before and compares them with
 * new ones. The bag is read through one helper, so that its slot numbers agree wherever they
 * appear.
 */
import type { BattleClient } from '#battle/client/battle-client';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { RECALL_SEC } from '#core/model/balance-rules';
import { SKILL_KEYS } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT, type ItemDefinition, TRINKET_INDEX } from '#core/model/items';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { type HostHeroDetail, threeDecimals, twoDecimals } from '#native/host-frame';
import { ShopListCache } from '#native/shop-list';
import { translate } from '#shared/text/translate';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * The item with this id gets the potion button and is left out of the active ones.
 */
const POTION = 'c_hp';
const ACTIVE_BUTTONS = 2;
/**
 * Used when the trinket slot is empty or its number is not in the catalog.
 */
const DEFAULT_TRINKET = 't_yellow';

/** Builds the local hero's part of the frame. What rarely changes is in the frames in which it has. */
export class HeroBlock {
  private readonly shopLists = new ShopListCache();
  /**
   * The key of the shop list in the latest result. The offers are included again when the key
   * differs.
   */
  private sentShopKey = '';
  private staticKey = '';

  constructor(private readonly client: BattleClient) {}

  /**
   * Each result must reach the app. The keys are stored as soon as it is built, so changes in a
   * result that was thrown away would not be repeated in the next one.
   */
  buildHostHeroDetail(detail: SelfHeroHudDetail): HostHeroDetail {
    const { heroId, level, skillLevels, skillPoints, cooldownsSec } = detail;
    // May be missing for an unknown hero. Skill names then fall back to their keys.
    const definition = sharedHeroRegistry.get(heroId);
    const spells = getUnitSpellIds(this.client.getLastInterpolatedUnit(detail.entityId));
    const shopList = this.shopLists.getCachedHostShopList(detail, spells);
    // Must be compared before the next line overwrites the stored key, or no change would ever be
    // seen.
    const hasNewOffers = shopList.key !== this.sentShopKey;
    this.sentShopKey = shopList.key;
    // Items shorten the cooldowns between two levels.
    const maxCd = detail.skillMaxCooldownsSec.map(twoDecimals);
    // Going from level 3 to 4, for example, changes this text, and then maximum cooldowns, costs,
    // ranges, spells and names are all sent together. Costs and ranges are not in the key
    // themselves, so they go out when something else in it changes.
    const staticKey = [heroId, ...spells, level, skillLevels.join(','), maxCd.join(',')].join('|');
    const isChanged = staticKey !== this.staticKey;
    this.staticKey = staticKey;

    // A null in a field that depends on isChanged or hasNewOffers means that the value sent
    // earlier still holds, so the app has to keep it.
    return {
      hp: Math.round(detail.hp),
      max: Math.round(detail.maxHp),
      shield: Math.round(detail.shield),
      mp: Math.round(detail.mp),
      maxMp: Math.round(detail.maxMp),
      level,
      k: detail.kills,
      d: detail.deaths,
      a: detail.assists,
      cs: detail.cs,
      gold: Math.round(detail.gold),
      respawn: twoDecimals(detail.respawnSec),
      cd: cooldownsSec.slice(0, FIRST_ITEM_SLOT).map(twoDecimals),
      maxCd: isChanged ? maxCd : null,
      skillCosts: isChanged ? detail.skillCosts.map(Math.round) : null,
      wardCd: twoDecimals(cooldownsSec[TRINKET_SLOT] ?? 0),
      trinketId: getItemByNumericId(detail.items[TRINKET_INDEX] ?? 0)?.id ?? DEFAULT_TRINKET,
      points: skillPoints,
      levels: skillLevels,
      ranges: isChanged ? detail.skillRanges.map(Math.round) : null,
      ranged: detail.rangeType === 'ranged',
      heroId,
      ad: Math.round(detail.ad),
      ap: Math.round(detail.ap),
      armor: Math.round(detail.armor),
      mr: Math.round(detail.mr),
      as: twoDecimals(detail.attackSpeed),
      ms: Math.round(detail.moveSpeed),
      crit: Math.round(detail.critPct),
      cdr: Math.round(detail.cdrPct),
      atkRange: Math.round(detail.attackRange),
      xp: threeDecimals(detail.xpRatio ?? 0),
      cc: detail.ccFlags,
      wards: detail.wardCount,
      undo: detail.undoDepth,
      canLearn: SKILL_KEYS.map(
        (key, slot) =>
          skillPoints > 0 &&
          canRankUpSkill(level, slot, skillLevels[slot] ?? 0, definition?.skills[key].maxRank),
      ),
      spells: isChanged ? spells : null,
      itemIds: bagSlotsOf(detail).map((item) => item?.id ?? null),
      ...activesOf(detail),
      itemCd: cooldownsSec.slice(FIRST_ITEM_SLOT, TRINKET_SLOT).map(twoDecimals),
      skills: isChanged
        ? [
            ...SKILL_KEYS.map((key) => translate(definition?.skills[key].name || key)),
            ...spells.map((spellId) => translate(SUMMONER_SPELL_RUNTIME.get(spellId)?.name ?? '仙术')),
          ]
        : null,
      recall: detail.recalling ? twoDecimals(detail.castRemainSec ?? 0) : 0,
      recallMax: twoDecimals(detail.castMaxSec || RECALL_SEC),
      items: shopList.items,
      shop: shopList.shop,
      shopItems: hasNewOffers ? shopList.shopItems : null,
      inShopZone: shopList.inShopZone,
    };
  }
}

/** One button uses potions. Two more are for the first other items with an active. */
function activesOf(detail: SelfHeroHudDetail): Pick<HostHeroDetail, 'potionSlot' | 'activeSlots'> {
  // With a potion in slot 0 and items with an active in slots 2, 3 and 4, this gives potionSlot 0
  // and activeSlots 2 and 3.
  const slots = bagSlotsOf(detail);
  // This is -1 without a potion. No slot has that number, so the filter below then leaves out
  // nothing.
  const potionSlot = slots.findIndex((item) => item?.id === POTION);
  // Returning an empty array drops the slot, while a number is kept. Slot 0 is kept too, because
  // the test is on the item and not on the number.
  const others = slots.flatMap((item, slot) => (item?.active && slot !== potionSlot ? slot : []));
  return { potionSlot, activeSlots: others.slice(0, ACTIVE_BUTTONS) };
}

/**
 * The list is as long as the bag even if fewer items are given, with undefined for an empty slot.
 * So an index in it is the slot number, which the potion and active buttons rely on.
 */
function bagSlotsOf({ items }: SelfHeroHudDetail): (ItemDefinition | undefined)[] {
  return Array.from({ length: INVENTORY_SLOT_COUNT }, (_, slot) => getItemByNumericId(items[slot] ?? 0));
}
