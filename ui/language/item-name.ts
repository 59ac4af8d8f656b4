/*
 * Picks an item's name by language; without `nameEn`, English shows `name`.
 */
import type { ItemDefinition } from '#core/model/items';
import { say } from '#ui/language/i18n';

export function itemName({ name, nameEn }: Pick<ItemDefinition, 'name' | 'nameEn'>): string {
  return say(name, nameEn ?? name);
}
