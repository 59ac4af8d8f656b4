/*
 * Decides which inscriptions the catalogue lists, by stat group and by search text. The filter
 * table feeds both the buttons and the check, which are tied together by `key`.
 */
import type { InscriptionDefinition, InscriptionStatKey } from '#core/model/inscriptions';
import type { TextPair } from '#shared/text/text-pair';
import { isFoundBy } from '#shared/text/text-search';

export interface StatFilter {
  key: string;
  label: TextPair;
  /** If empty, every inscription is shown. */
  matches: readonly InscriptionStatKey[];
}

export const INSCRIPTION_STAT_FILTERS: readonly StatFilter[] = [
  { key: 'all', label: ['全部', 'All'], matches: [] },
  { key: 'ad', label: ['物攻', 'AD'], matches: ['ad'] },
  { key: 'pen', label: ['穿透', 'Pen'], matches: ['armorPenFlat', 'magicPenFlat'] },
  { key: 'as', label: ['攻速', 'AS'], matches: ['as'] },
  { key: 'crit', label: ['暴击', 'Crit'], matches: ['crit', 'critDmg'] },
  { key: 'ap', label: ['法强', 'AP'], matches: ['ap'] },
  { key: 'vamp', label: ['吸血', 'Vamp'], matches: ['ls', 'sv'] },
  { key: 'hp', label: ['生命', 'HP'], matches: ['hp', 'hpRegen5'] },
  { key: 'def', label: ['双抗', 'Def'], matches: ['armor', 'mr'] },
  { key: 'ms', label: ['移速', 'MS'], matches: ['msPct'] },
  { key: 'cdr', label: ['冷缩', 'CDR'], matches: ['cdr'] },
];

/**
 * One matching stat is enough: `pen` accepts an inscription that has only `magicPenFlat`. A stat
 * that is absent or zero in `lv5Stats` doesn't count. An unknown key finds no filter, falls back
 * to an empty list and so lets everything through.
 */
export function passesStatFilter({ lv5Stats }: InscriptionDefinition, filterKey: string): boolean {
  const matches = INSCRIPTION_STAT_FILTERS.find(({ key }) => key === filterKey)?.matches ?? [];
  return matches.length === 0 || matches.some((stat) => lv5Stats[stat]);
}

export function inscriptionIsFoundBy(
  search: string,
  { nameZh, nameEn, tagZh, tagEn }: InscriptionDefinition,
): boolean {
  return isFoundBy(search, [nameZh, nameEn, tagZh, tagEn]);
}
