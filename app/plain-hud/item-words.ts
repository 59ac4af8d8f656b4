/*
 * Builds the texts about items in the player's language, from the item itself and from the
 * catalogs of its powers.
 */
import { ITEM_ACTIVES, ITEM_PASSIVES } from '#core/content/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';
import { say } from '#ui/language/i18n';

/**
 * An item without an English name shows its `name` in both languages.
 */
export function nameOf({ name, nameEn = name }: ItemDefinition): string {
  return say(name, nameEn);
}

/** What an item is for, in a few words. */
export function summarizeItem({ tacticalDescZh = '', tacticalDescEn = '' }: ItemDefinition): string {
  return say(tacticalDescZh, tacticalDescEn);
}

/** Everything that a player wants to know before buying. */
export function describeItem(item: ItemDefinition): string {
  // Shared passives come before unique ones, and the active power last.
  const passives = [...(item.passives ?? []), ...(item.uniquePassives ?? [])];
  const powers = [...passives.map((id) => ITEM_PASSIVES.get(id)), ITEM_ACTIVES.get(item.active?.id ?? '')];
  // One line for each part. A power that the catalogs don't know is left out, not shown as a gap.
  return [
    `${nameOf(item)} · ${item.cost}`,
    summarizeItem(item),
    ...powers.flatMap((power) =>
      power ? `${say(power.nameZh, power.nameEn)}: ${say(power.descZh, power.descEn)}` : [],
    ),
  ].join('\n');
}
