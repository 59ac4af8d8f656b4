import { preferHaving } from '#client/targeting/unit-order';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { isElixirBuff } from '#core/content/items/elixirs';
import { INVENTORY_SLOT_COUNT, type ItemDefinition } from '#core/model/items';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { isPioneerEyeHeld, OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/*
 * A phone has no space for six inventory buttons, so there are buttons for one potion, one ward and two
 * active items.
 */

export interface BagItemRef {
  /** Its cast slot. */
  slot: number;
  itemNumId: number;
  def: ItemDefinition;
}

export interface WardControlSpec {
  /** Works at the hero's position without aiming, like the sweeper. */
  isSelfCast: boolean;
  range: number;
  activeId: string | undefined;
}

type Detail = SelfHeroHudDetail | null | undefined;

const SUPPORT_WARD = 'act_sup_ward';
/** Best first. */
const WARD_ACTIVES = ['act_ward_control', 'act_ward_stealth', SUPPORT_WARD];
const ITEM_CONTROLS = ['item_6', 'item_7'];

/** The potion that the hero needs most. Whoever needs none gets the elixir, unless it would replace one that works. */
export function findBagConsumable(self: Detail): BagItemRef | null {
  if (!self) return null;
  const potions = potionsIn(self);
  const health = potions.find(({ def }) => def.id === 'c_hp');
  const mana = potions.find(({ def }) => def.id === 'c_mp');
  if (health && self.hp < self.maxHp - 1) return health;
  if (mana && self.mp < self.maxMp - 1) return mana;
  const elixir = potions.find((potion) => potion !== health && potion !== mana);
  const hasDrunk = self.buffs?.some(isElixirBuff);
  return (!hasDrunk && elixir) || health || mana || null;
}

/** All potions and elixirs in the bag. */
export function potionsIn(self: Detail): BagItemRef[] {
  return usableItems(self).filter(
    ({ def }) => def.category === 'consumable' && def.active?.targetKind === 'none',
  );
}

export function findBagWard(self: Detail): BagItemRef | null {
  const items = usableItems(self);
  return (
    WARD_ACTIVES.flatMap((activeId) => items.filter(({ def }) => def.active?.id === activeId))[0] ?? null
  );
}

/**
 * The two items that are most useful at the moment. The wards of a support item come last, and only while the
 * button for wards offers another one.
 */
export function findActiveEquipItems(self: Detail, isDead: boolean): BagItemRef[] {
  const worksNow = ({ def }: BagItemRef) => !isDead || def.active?.usableWhileDead;
  const isReady = ({ slot }: BagItemRef) => (self?.cooldownsSec[slot] ?? 0) <= OVER_SEC;
  const isForWards = ({ def }: BagItemRef) => def.active?.id === SUPPORT_WARD;
  const wardSlot = findBagWard(self)?.slot;
  return usableItems(self)
    .filter(
      ({ def, slot }) => def.category !== 'consumable' && def.category !== 'trinket' && slot !== wardSlot,
    )
    .sort(
      (a, b) =>
        preferHaving(isForWards(b), isForWards(a)) ||
        preferHaving(worksNow(a), worksNow(b)) ||
        preferHaving(isReady(a), isReady(b)) ||
        a.slot - b.slot,
    )
    .slice(0, ITEM_CONTROLS.length);
}

export function resolveActiveEquipForControl(
  controlId: string,
  equipment: readonly BagItemRef[],
): BagItemRef | null {
  return equipment[ITEM_CONTROLS.indexOf(controlId)] ?? null;
}

/** The aiming data of the trinket, or of a ward in the bag. */
export function resolveWardControlSpec(self: Detail, slot: number): WardControlSpec {
  if (slot === TRINKET_SLOT && isPioneerEyeHeld(self))
    return { activeId: undefined, isSelfCast: true, range: 0 };
  const { id: activeId, targetKind, range = 600 } = itemInSlot(self, slot)?.active ?? {};
  if (targetKind === 'none') return { activeId, isSelfCast: true, range: 0 };
  return { activeId, isSelfCast: false, range };
}

/** By cast slot; the trinket comes after the six inventory slots. */
export function itemInSlot(self: Detail, slot: number): ItemDefinition | undefined {
  return getItemByNumericId(self?.items[slot - FIRST_ITEM_SLOT] ?? 0);
}

function usableItems(self: Detail): BagItemRef[] {
  const items: BagItemRef[] = [];
  for (let index = 0; index < INVENTORY_SLOT_COUNT; index++) {
    const itemNumId = self?.items[index] ?? 0;
    const def = getItemByNumericId(itemNumId);
    if (def?.active) items.push({ slot: FIRST_ITEM_SLOT + index, itemNumId, def });
  }
  return items;
}
