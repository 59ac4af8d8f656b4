/*
 * Translates what a hero carries into the slot numbers that orders expect. The lookups search
 * spells or inventory for the first entry that has the right id and is ready, then add the first
 * slot number of that list to its index.
 */
import { READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';

/** Slots for "Cast" and "UseItem" orders by content; -1 if nothing suitable is ready. */

export function isReady({ cooldownRemaining }: { readonly cooldownRemaining: number }): boolean {
  return cooldownRemaining <= READY_COOLDOWN_SEC;
}

/** Slot 4 or 5. */
export function readySpellSlot({ spells }: Unit, spellId: string): number {
  // A hero without a spell list gives -1, like one whose spell is on cooldown.
  const index = spells?.findIndex((spell) => spell.spellId === spellId && isReady(spell)) ?? -1;
  return index < 0 ? -1 : FIRST_SPELL_SLOT + index;
}

export function flashSlot(hero: Unit): number {
  return readySpellSlot(hero, 's_flash');
}

/** Smite without charges is not ready. */
export function smiteSlot({ spells }: Unit): number {
  // A Smite whose charges are undefined counts as ready; just an explicit 0 rules it out.
  const index = spells?.findIndex((spell) => isSmite(spell) && isReady(spell) && spell.charges !== 0) ?? -1;
  return index < 0 ? -1 : FIRST_SPELL_SLOT + index;
}

export function smiteCharges({ spells }: Unit): number {
  const smite = spells?.find(isSmite);
  if (!smite) return 0;
  // Without a charge count, a ready Smite is worth one charge. A count of 0 stays 0.
  return smite.charges ?? (isReady(smite) ? 1 : 0);
}

function isSmite({ spellId }: SummonerSpellSlot): boolean {
  return spellId === 's_smite';
}

/** The item that puts its owner into stasis. */
export function stasisItemSlot(hero: Unit): number {
  return readyItemSlot(hero, 'i_qiankun');
}

export function controlWardSlot(hero: Unit): number {
  return readyItemSlot(hero, 'c_vward');
}

function readyItemSlot({ inventory }: Unit, itemId: string): number {
  // Inventory places can be empty, hence the optional access.
  const index = inventory.findIndex((item) => item?.itemId === itemId && isReady(item));
  return index < 0 ? -1 : FIRST_ITEM_SLOT + index;
}
