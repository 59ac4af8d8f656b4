import { UNIT_NAMES } from '#catalog/english/unit-names';
import { RUNE_TREE_INFO } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { INSCRIPTION_CATALOG, INSCRIPTION_STAT_KEYS } from '#core/content/catalogs/inscription-catalog';
import { ITEM_ACTIVES, ITEM_CATALOG, ITEM_PASSIVES } from '#core/content/catalogs/item-catalog';
import { BUFF_ICON_CATALOG } from '#core/content/catalogs/status-icons';
import { CURRENCIES } from '#shared/economy/currencies';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import type { Phrases } from '#shared/text/phrase-book';

const RECORDS: readonly object[] = [
  ...ITEM_CATALOG.map(({ name, nameEn }) => ({ zh: name, en: nameEn })),
  ...ITEM_PASSIVES.values(),
  ...ITEM_ACTIVES.values(),
  ...BUFF_ICON_CATALOG,
  ...INSCRIPTION_CATALOG,
  ...INSCRIPTION_STAT_KEYS,
  ...RUNE_TREE_INFO.values(),
  ...SPELL_INFO.values(),
  ...Object.values(CURRENCIES),
  ...Object.values(LANE_INFO),
];

/** What the catalogs name in both languages is known wherever a text mentions it. */
export const CATALOG_PHRASES: Phrases = Object.fromEntries([...RECORDS.flatMap(twinsOf), ...UNIT_NAMES]);

function twinsOf(record: object): [string, string][] {
  const texts = new Map(Object.entries(record));
  return [...texts].flatMap(([key, chinese]): [string, string][] => {
    const english = key === 'zh' ? texts.get('en') : key.endsWith('Zh') && texts.get(`${key.slice(0, -2)}En`);
    return typeof chinese === 'string' && typeof english === 'string' ? [[chinese, english]] : [];
  });
}
