import type { DamageType, Team } from '#core/model/basics';
import type { StatModifiers } from '#core/model/unit-stats';

/**
 * A timed effect in a unit's `buffs`, identified by its key. `applyBuff` keeps at most one entry per key.
 */
export interface BuffEntry {
  id: number;
  key: string;
  /** The unit credited with the effect; its damage and healing over time count as this unit's. */
  sourceId: number;
  sourceTeam?: Team;
  appliedAt: number;
  /** Match time in seconds, or infinity. */
  expireAt: number;
  /** Multiplies `modifiers`. */
  stacks: number;
  maxStacks: number;
  modifiers?: StatModifiers;
  hot?: HealOverTime;
  dot?: DamageOverTime;
  /** Share by which healing is reduced; only the strongest entry of a unit counts. */
  grievousWounds?: number;
  slowImmunity?: boolean;
  crippleImmunity?: boolean;
  ghosted?: boolean;
  unstoppable?: boolean;
  /** Removed by cleanse, quicksilver and a revive. */
  cleansableSpellDebuff?: boolean;
  /** The entry has an effect only while the unit is in this form. */
  formBound?: string;
  rangeOverride?: BuffRangeOverride;
  reviveProtection?: BuffReviveProtection;
  /** Custom data of whoever created the buff. */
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
  /** Ticks until the entry expires when absent. */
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
  /** The entry with the lowest priority is consumed first. */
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

/** Arguments of `applyBuff`. */
export interface BuffRequest {
  key: string;
  sourceId: number;
  now: number;
  /** Seconds; the entry never expires when absent or infinite. */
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
