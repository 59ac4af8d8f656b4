import { getItemDef } from '#core/catalogs/item-catalog';
import type { BuffEntry } from '#core/model/buffs';
import type { MinorRuneId } from '#core/model/runes';
import type { Unit } from '#core/model/unit';

// Queries on a unit's items and buffs that run several times per hit, so they must not allocate.

/** Whether one of the six item slots holds the item; the trinket does not count. */
export function holdsItem(unit: Unit, itemId: string): boolean {
  const { inventory } = unit;
  for (let i = 0; i < inventory.length; i++) if (inventory[i]?.itemId === itemId) return true;
  return false;
}

export function hasMinorRune(unit: Unit, runeId: MinorRuneId): boolean {
  const page = unit.runePage;
  return page !== null && (page.primaryMinors.includes(runeId) || page.secondaryMinors.includes(runeId));
}

/**
 * Adds a copy of the entry with all fields in a fixed order: engines read buffs faster when all share one
 * layout, and every tick reads them all.
 */
export function addBuffEntry(unit: Unit, entry: BuffEntry): BuffEntry {
  const added: BuffEntry = {
    id: entry.id,
    key: entry.key,
    sourceId: entry.sourceId,
    sourceTeam: entry.sourceTeam,
    appliedAt: entry.appliedAt,
    expireAt: entry.expireAt,
    stacks: entry.stacks,
    maxStacks: entry.maxStacks,
    modifiers: entry.modifiers,
    hot: entry.hot,
    dot: entry.dot,
    grievousWounds: entry.grievousWounds,
    slowImmunity: entry.slowImmunity,
    crippleImmunity: entry.crippleImmunity,
    ghosted: entry.ghosted,
    unstoppable: entry.unstoppable,
    cleansableSpellDebuff: entry.cleansableSpellDebuff,
    formBound: entry.formBound,
    rangeOverride: entry.rangeOverride,
    reviveProtection: entry.reviveProtection,
    data: entry.data,
    persistThroughDeath: entry.persistThroughDeath,
  };
  unit.buffs.push(added);
  return added;
}

export function findBuffByKey(unit: Unit, key: string): BuffEntry | undefined {
  const { buffs } = unit;
  for (let i = 0; i < buffs.length; i++) if (buffs[i]!.key === key) return buffs[i];
  return undefined;
}

/** Whether the unit holds the buff and its time is not up. */
export function hasLiveBuff(unit: Unit, key: string, now: number): boolean {
  const { buffs } = unit;
  for (let i = 0; i < buffs.length; i++) {
    const buff = buffs[i]!;
    if (buff.key === key && now < buff.expireAt) return true;
  }
  return false;
}

/** Removes buffs in place, because the list may be being iterated. */
export function removeBuffsWhere(unit: Unit, isGone: (buff: BuffEntry) => boolean): void {
  const { buffs } = unit;
  let kept = 0;
  for (const buff of buffs) if (!isGone(buff)) buffs[kept++] = buff;
  if (kept === buffs.length) return;
  buffs.length = kept;
  unit.dirtyStats = true;
}

/** Counts every item of a stack. */
export function countHeld({ inventory }: Unit, itemId: string): number {
  let count = 0;
  for (const held of inventory) if (held?.itemId === itemId) count += held.stacks;
  return count;
}

export function countLegendaries({ inventory }: Unit): number {
  let count = 0;
  for (const held of inventory) if (held && getItemDef(held.itemId)?.category === 'legendary') count++;
  return count;
}
