import type { DamageType, Team } from '#core/model/basics';
import type { StatModifiers } from '#core/model/unit-stats';

/** A timed, keyed effect in `buffs` of `Unit`. `applyBuff` keeps at most one entry per key. */
export interface BuffEntry {
  id: number;
  key: string;
  /** Unit credited with the effect: its damage and heals over time are dealt in this unit's name. */
  sourceId: number;
  sourceTeam?: Team;
  appliedAt: number;
  /** Match time in seconds, or infinity. */
  expireAt: number;
  /** How many times `modifiers` count. */
  stacks: number;
  maxStacks: number;
  modifiers?: StatModifiers;
  hot?: HealOverTime;
  dot?: DamageOverTime;
  /** Share of healing lost; the strongest entry of a unit counts. */
  grievousWounds?: number;
  slowImmunity?: boolean;
  crippleImmunity?: boolean;
  ghosted?: boolean;
  unstoppable?: boolean;
  /** Removed by cleanse, quicksilver and a revive. */
  cleansableSpellDebuff?: boolean;
  /** The entry counts only while the unit is in this form. */
  formBound?: string;
  rangeOverride?: BuffRangeOverride;
  reviveProtection?: BuffReviveProtection;
  /** Free data of the writer. */
  data?: BuffData;
  persistThroughDeath?: boolean;
}

export interface HealOverTime {
  interval: number;
  nextTickAt: number;
  healPerTick: number;
  /** Only for units whose resource is mana. */
  manaPerTick?: number;
}

export interface DamageOverTime {
  interval: number;
  nextTickAt: number;
  damagePerTick: number;
  damageType: DamageType;
  isAbility?: boolean;
  /** Absent: ticks until the entry expires. */
  remainingTicks?: number;
}

export interface BuffRangeOverride {
  rangeType: 'melee' | 'ranged';
  attackRange: number;
  projectileSpeed?: number;
  splashRadius?: number;
  splashMagicDamage?: number;
  nonBlockable?: boolean;
}

export interface BuffReviveProtection {
  /** The lowest priority is consumed first. */
  priority: number;
  stasisDuration: number;
  healAmount: number;
  manaAmount: number;
  key: string;
}

export interface BuffData {
  reviveHp?: number;
  reviveMp?: number;
  [key: string]: unknown;
}

/** What `applyBuff` is asked for. */
export interface BuffRequest {
  key: string;
  sourceId: number;
  now: number;
  /** Seconds; absent or not finite: the entry never expires. */
  duration?: number;
  /** Stacks to add; a new entry starts with this many (1 when absent). */
  addStacks?: number;
  maxStacks?: number;
  modifiers?: StatModifiers;
  hot?: HealOverTime;
  dot?: DamageOverTime;
  grievousWounds?: number;
  slowImmunity?: boolean;
  ghosted?: boolean;
  unstoppable?: boolean;
  cleansableSpellDebuff?: boolean;
}
