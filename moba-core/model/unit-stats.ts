import type { ResourceType, Team, UnitKind } from '#core/model/basics';

export type RangeType = 'melee' | 'ranged';
export type GrowthCurve = 'linear' | 'nonlinear';
export type AdaptiveType = 'physical' | 'magical';

/**
 * What a unit's definition fixes: values at level 1 and their growth per level.
 * Fractions are written as 0.25 for 25 %; an absent growth counts as 0.
 */
export interface UnitBaseStats {
  hp: number;
  hpGrowth?: number;
  /** Mana or energy; 0 for units without a resource. */
  mp: number;
  /** Only mana grows. */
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
  /** Absent on units that are not heroes: then it follows from `range`. */
  rangeType?: RangeType;
  /** Speed of the attack's projectile; 0 for melee attackers. */
  projectileSpeed: number;
  /** Share of the attack period spent winding up. */
  attackWindupPct: number;
  /** How far attack speed shortens the windup; absent counts as 1, in full. */
  attackWindupMod?: number;
  /** Share of the target's armor that attacks ignore; turrets have some of their own. */
  armorPenPct?: number;
  /** Absent counts as "nonlinear". */
  growthCurve?: GrowthCurve;
  collisionRadius?: number;
  terrainRadius?: number;
  visionRadius?: number;
}

/** Minions, monsters and structures have no levels and no mana, and their base stats regenerate nothing. */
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
 * The computed values that every combat rule reads. One record per unit for its
 * whole life, updated in place, so that every holder sees the new values.
 */
export interface UnitStats {
  maxHp: number;
  /** Health of the current level before bonuses; the other `base` fields likewise. */
  baseHp: number;
  maxMp: number;
  baseMp: number;
  hpRegen5: number;
  mpRegen5: number;
  baseAd: number;
  bonusAd: number;
  ad: number;
  ap: number;
  /** Attacks per second at level 1: attack speed growth is a bonus, not part of this. */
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
  /** Penetration weakens the resistance of this unit's targets. */
  armorPenFlat: number;
  armorPenPct: number;
  magicPenFlat: number;
  magicPenPct: number;
  /** Shred weakens this unit's own resistance. */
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
  /** Share by which heals on this unit are weakened. */
  grievousWounds: number;
  damageReductionPct: number;
  /** Extra share of damage this unit takes, from any attacker. */
  damageAmpPct: number;
  outgoingDamageMult: number;
  critDamageTakenMult: number;
  aaDamageTakenMult: number;
  healPowerBonus: number;
  healReceivedBonus: number;
  shieldReceivedBonus: number;
  /** Amount removed from each auto attack taken. */
  flatAaBlock: number;
  adaptiveType: AdaptiveType;
  spellCdrMult: number;
  /** On top of `spellCdrMult`, for summoner spells that move the hero. */
  mobilitySpellCdrMult: number;
  itemActiveCdrMult: number;
  /** Passes through other units. */
  ghosted: boolean;
  slowImmunity: boolean;
  unstoppable: boolean;
}

/**
 * Stat bonuses that buffs, items, enchants, hero forms and inscriptions carry.
 * `computeUnitStats` says how each key combines. An absent key or a 0 gives
 * nothing, except that a present damage multiplier of 0 counts.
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
  /** Factor on movement speed; counts once per stack. */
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
  /** The three damage factors count once, whatever the stacks. */
  outgoingDamageMult?: number;
  critDamageTakenMult?: number;
  aaDamageTakenMult?: number;
  healPowerBonus?: number;
  healReceivedBonus?: number;
  shieldReceivedBonus?: number;
  flatAaBlock?: number;
}

export type StatModifierKey = keyof StatModifiers;

/** The stats that an explanation has a line for, in the order of the lines. */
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
 * How a contribution's value enters the stat: a starting value, an amount added,
 * a fraction added to the stat's percent, a factor, a share that is compounded
 * (kept share × (1 - value)), one candidate of which the largest counts, or the
 * value that the stat is fixed to.
 */
export type StatContributionOp = 'base' | 'add' | 'pct' | 'mult' | 'mult_comp' | 'max' | 'cap';

export interface StatContribution {
  stat: ExplainedStat;
  category: StatContributionCategory;
  /** Text for the player: where the value comes from. */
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
  /** Null: lasts until it is used up or removed. */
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

/** What a damage preview must know of a unit besides its stats; only keys that apply. */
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
