import type { ResourceType, Team, UnitKind } from '#core/model/basics';

export type RangeType = 'melee' | 'ranged';
export type GrowthCurve = 'linear' | 'nonlinear';
export type AdaptiveType = 'physical' | 'magical';

/**
 * Fixed stats of a unit: values at level 1 and growth per level. Fractions are written as 0.25 for 25 %;
 * absent growth means 0.
 */
export interface UnitBaseStats {
  hp: number;
  hpGrowth?: number;
  /** Mana or energy; 0 for units without a resource. */
  mp: number;
  /** Energy does not grow. */
  mpGrowth?: number;
  /** Health regenerated per 5 seconds. */
  hpRegen5: number;
  hpRegen5Growth?: number;
  mpRegen5: number;
  mpRegen5Growth?: number;
  ad: number;
  adGrowth?: number;
  /** Attacks per second. */
  as: number;
  /** Attack speed gained per level, as a fraction of `as`. */
  asGrowth?: number;
  armor: number;
  armorGrowth?: number;
  mr: number;
  mrGrowth?: number;
  ms: number;
  range: number;
  /** If absent (only on units other than heroes), it is derived from `range`. */
  rangeType?: RangeType;
  /** Speed of the attack's projectile; 0 for melee attackers. */
  projectileSpeed: number;
  /** Share of the attack time used by the windup. */
  attackWindupPct: number;
  /** How much attack speed shortens the windup; 1 (fully) by default. */
  attackWindupMod?: number;
  /** Share of the target's armor that attacks ignore; used by turrets. */
  armorPenPct?: number;
  /** "nonlinear" by default. */
  growthCurve?: GrowthCurve;
  collisionRadius?: number;
  terrainRadius?: number;
  visionRadius?: number;
}

/** Minions, monsters and structures have no levels, mana or natural regeneration. */
export const NO_GROWTH_OR_MANA = {
  hpGrowth: 0,
  mp: 0,
  mpGrowth: 0,
  hpRegen5: 0,
  hpRegen5Growth: 0,
  mpRegen5: 0,
  mpRegen5Growth: 0,
  adGrowth: 0,
  asGrowth: 0,
  armorGrowth: 0,
  mrGrowth: 0,
};

/**
 * The computed stats used by all combat rules. Each unit has one such record, which is updated in place, so
 * references to it stay valid.
 */
export interface UnitStats {
  maxHp: number;
  /** Health at the current level without bonuses; the other `base` fields likewise. */
  baseHp: number;
  maxMp: number;
  baseMp: number;
  hpRegen5: number;
  mpRegen5: number;
  baseAd: number;
  bonusAd: number;
  ad: number;
  ap: number;
  /** Attacks per second at level 1. Growth per level counts as a bonus and is not included. */
  baseAs: number;
  as: number;
  asCap: number;
  crit: number;
  critMult: number;
  /** Life steal. */
  ls: number;
  /** Spell vamp. */
  sv: number;
  omnivamp: number;
  baseArmor: number;
  bonusArmor: number;
  armor: number;
  baseMr: number;
  bonusMr: number;
  mr: number;
  ms: number;
  cdr: number;
  /** Penetration reduces the resistances of this unit's targets. */
  armorPenFlat: number;
  armorPenPct: number;
  magicPenFlat: number;
  magicPenPct: number;
  /** Shred reduces this unit's own resistances. */
  armorShredFlat: number;
  armorShredPct: number;
  mrShredFlat: number;
  mrShredPct: number;
  tenacity: number;
  slowResist: number;
  range: number;
  rangeType: RangeType;
  projectileSpeed: number;
  attackWindupPct: number;
  attackWindupMod: number;
  /** Share by which healing of this unit is reduced. */
  grievousWounds: number;
  damageReductionPct: number;
  /** Additional share of damage taken from all attackers. */
  damageAmpPct: number;
  outgoingDamageMult: number;
  critDamageTakenMult: number;
  aaDamageTakenMult: number;
  healPowerBonus: number;
  healReceivedBonus: number;
  shieldReceivedBonus: number;
  /** Amount subtracted from each attack taken. */
  flatAaBlock: number;
  adaptiveType: AdaptiveType;
  spellCdrMult: number;
  /** Applied in addition to `spellCdrMult` for summoner spells that move the hero. */
  mobilitySpellCdrMult: number;
  itemActiveCdrMult: number;
  /** Whether the unit can walk through others. */
  ghosted: boolean;
  slowImmunity: boolean;
  unstoppable: boolean;
}

/**
 * Stat bonuses of buffs, items, enchants, hero forms and inscriptions. `computeUnitStats` defines how each
 * one combines. Absent keys and 0 have no effect, except for damage multipliers, where 0 is meaningful.
 */
export interface StatModifiers {
  hp?: number;
  hpPct?: number;
  mp?: number;
  hpRegen5?: number;
  mpRegen5?: number;
  ad?: number;
  adPct?: number;
  ap?: number;
  apPct?: number;
  /** Fraction of base attack speed. */
  as?: number;
  crit?: number;
  critDmg?: number;
  ls?: number;
  sv?: number;
  omnivamp?: number;
  armor?: number;
  armorPct?: number;
  mr?: number;
  mrPct?: number;
  ms?: number;
  msPct?: number;
  /** Factor on movement speed; applied once per stack. */
  msMult?: number;
  cdr?: number;
  armorPenFlat?: number;
  armorPenPct?: number;
  magicPenFlat?: number;
  magicPenPct?: number;
  armorShredFlat?: number;
  armorShredPct?: number;
  mrShredFlat?: number;
  mrShredPct?: number;
  tenacity?: number;
  slowResist?: number;
  range?: number;
  damageReductionPct?: number;
  damageAmpPct?: number;
  /** The three damage factors are applied once, regardless of stacks. */
  outgoingDamageMult?: number;
  critDamageTakenMult?: number;
  aaDamageTakenMult?: number;
  healPowerBonus?: number;
  healReceivedBonus?: number;
  shieldReceivedBonus?: number;
  flatAaBlock?: number;
}

export type StatModifierKey = keyof StatModifiers;

/** The stats listed in an explanation, in display order. */
export type ExplainedStat =
  | 'ad'
  | 'ap'
  | 'as'
  | 'crit'
  | 'critMult'
  | 'armorPenPct'
  | 'armorPenFlat'
  | 'magicPenPct'
  | 'magicPenFlat'
  | 'outgoingDamageMult'
  | 'maxHp'
  | 'armor'
  | 'mr'
  | 'armorShredFlat'
  | 'armorShredPct'
  | 'mrShredFlat'
  | 'mrShredPct'
  | 'damageReductionPct'
  | 'damageAmpPct'
  | 'aaDamageTakenMult'
  | 'critDamageTakenMult'
  | 'flatAaBlock'
  | 'tenacity'
  | 'slowResist'
  | 'ls'
  | 'sv'
  | 'omnivamp'
  | 'healPowerBonus'
  | 'healReceivedBonus'
  | 'shieldReceivedBonus'
  | 'grievousWounds'
  | 'hpRegen5'
  | 'ms'
  | 'cdr'
  | 'range'
  | 'maxMp'
  | 'mpRegen5';

export type StatContributionCategory =
  | 'base'
  | 'growth'
  | 'form'
  | 'buff'
  | 'item'
  | 'item_passive'
  | 'enchant'
  | 'rune'
  | 'inscription'
  | 'shard'
  | 'dragon'
  | 'mode'
  | 'adaptive'
  | 'cc';

/**
 * How a contribution changes the stat: a starting value, an added amount, a fraction added to the stat's
 * percentage, a factor, a share that multiplies what remains (1 - value), one of several candidates of
 * which the largest counts, or a fixed final value.
 */
export type StatContributionOp = 'base' | 'add' | 'pct' | 'mult' | 'mult_comp' | 'max' | 'cap';

export interface StatContribution {
  stat: ExplainedStat;
  category: StatContributionCategory;
  /** Where the value comes from, as text for the player. */
  source: string;
  op: StatContributionOp;
  value: number;
  detail?: string;
}

export interface StatExplanationLine {
  key: ExplainedStat;
  labelZh: string;
  group: 'offense' | 'defense' | 'sustain' | 'utility';
  /** How to show `finalValue`: amount, percentage, factor, attacks per second, distance. */
  format: 'flat' | 'pct' | 'mult' | 'as' | 'range';
  finalValue: number;
  formula: string;
  note?: string;
  contributions: StatContribution[];
}

export interface ExplainedShield {
  id: number;
  key?: string;
  type: string;
  amount: number;
  maxAmount: number;
  /** Null if it does not expire. */
  remainingSec: number | null;
}

export interface ExplainedBuff {
  key: string;
  stacks: number;
  maxStacks: number;
  remainingSec: number | null;
  modifiers?: StatModifiers;
  grievousWounds?: number;
}

export interface ExplainedCrowdControl {
  type: string;
  magnitude: number;
  remainingSec: number | null;
  damageAmp?: number;
  damageAmpSourceId?: number;
}

export interface ExplainedItem {
  slot: number;
  itemId: string;
  name: string;
  enchantId?: string;
  enchantName?: string;
}

/** Everything besides stats that a damage preview needs; contains only keys that apply. */
export interface ExplainedCombatMeta {
  hasCoupRune?: true;
  hasJungleItem?: true;
  turretFortified?: true;
  turretBackdoor?: true;
  minionType?: string;
  baronEmpoweredMinion?: true;
  monsterType?: string;
  isTrainingImmortal?: true;
}

/** A unit's stats at one moment, with the reason for every number. Plain data. */
export interface UnitStatExplanation {
  unitId: number;
  name: string;
  kind: UnitKind;
  team: Team;
  heroId?: string;
  level: number;
  form?: string;
  alive: boolean;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  resourceType: ResourceType;
  statRevision: number;
  timeSec: number;
  adaptiveType: AdaptiveType;
  stats: UnitStats;
  lines: StatExplanationLine[];
  shields: ExplainedShield[];
  buffs: ExplainedBuff[];
  ccs: ExplainedCrowdControl[];
  items: ExplainedItem[];
  activeUniquePassives: { id: string; nameZh: string }[];
  teamDragonStacks?: Record<string, number>;
  combatMeta: ExplainedCombatMeta;
}
