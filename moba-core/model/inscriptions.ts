export type InscriptionColor = 'red' | 'blue' | 'green';

export type InscriptionStatKey =
  | 'ad'
  | 'armorPenFlat'
  | 'as'
  | 'crit'
  | 'critDmg'
  | 'ls'
  | 'ap'
  | 'magicPenFlat'
  | 'sv'
  | 'hp'
  | 'hpRegen5'
  | 'armor'
  | 'mr'
  | 'msPct'
  | 'cdr';

/** Totals by stat; can also be used as stat modifiers. */
export type InscriptionStats = Partial<Record<InscriptionStatKey, number>>;

export interface InscriptionDefinition {
  id: string;
  color: InscriptionColor;
  nameZh: string;
  nameEn: string;
  tagZh: string;
  tagEn: string;
  /** Icon key. */
  glyph: string;
  /** What one inscription gives at level 5. */
  lv5Stats: Readonly<InscriptionStats>;
}

export interface InscriptionSlot {
  id: string;
  /** 1 to 5. */
  level: number;
}

/**
 * Ten slots for each colour. Pages must be replaced rather than modified, because their stats are cached by
 * page.
 */
export interface InscriptionPage {
  red: readonly (InscriptionSlot | null)[];
  blue: readonly (InscriptionSlot | null)[];
  green: readonly (InscriptionSlot | null)[];
}

export interface InscriptionSummaryLine {
  label: string;
  stats: InscriptionStats;
}

export interface InscriptionStatInfo {
  key: InscriptionStatKey;
  labelZh: string;
  labelEn: string;
  /** The value is a fraction. */
  isPct: boolean;
  category: 'physical' | 'magic' | 'defense' | 'utility';
  accent: string;
}

/** Levels of the ten owned copies by inscription id, highest first. */
export type InscriptionInventory = Readonly<Record<string, readonly number[]>>;
