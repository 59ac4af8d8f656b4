import type { EventBus } from '#core/kernel/event-bus';
import type { DamageType, Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * A hit as described by whoever deals it. `applyDamage` only reads it. Absent flags are false unless their
 * comment says otherwise.
 */
export interface DamageRequest {
  /** Null for damage by the environment (fountain laser, shrinking ring). */
  source: Unit | null;
  /** Who is to be named for damage that outlives its source, such as the burn of a slain monster. */
  goneSourceId?: number;
  target: Unit;
  /** Damage before any rule. Negative amounts do nothing; 0 still counts as a hit. */
  amount: number;
  damageType: DamageType;
  /** Id of what dealt the damage: skill, item, rune or buff key, "turret_shot" ... */
  sourceKey?: string;
  /** Overrides the label that traces derive from the key. */
  sourceLabel?: string;
  /** Formula of `amount` as text; only built while an inspector is attached. */
  rawFormula?: string;
  isAutoAttack?: boolean;
  isAbility?: boolean;
  isAoE?: boolean;
  isDoT?: boolean;
  /** Derived from `sourceKey` when absent. */
  dotKind?: DotKind;
  /** Damage caused by another hit. It does not trigger the hooks that follow ordinary damage. */
  isProc?: boolean;
  /** Dealt by a pet or summon on its owner's behalf. */
  isPet?: boolean;
  isSummonerSpell?: boolean;
  isFountainLaser?: boolean;
  ignoresShield?: boolean;
  /** Skips reductions, but not vulnerability and rune effects. */
  ignoresReduction?: boolean;
  /** Defaults to the value of `isAutoAttack`. */
  canCrit?: boolean;
  /** Sets whether the hit is critical, instead of rolling: attacks roll when they are launched. */
  isCritOverride?: boolean;
  /** Hits even if the source is blinded now, because the projectile was launched before. */
  skipBlindCheck?: boolean;
  /** An ability or summoner spell that may damage structures. */
  canDamageStructures?: boolean;
  /** By default, spell shields block hero abilities, but not attacks or triggered damage. */
  blockableBySpellShield?: boolean;
  /** Life steal applies although this is no auto attack. */
  appliesLifeSteal?: boolean;
  /** Defaults to the value of `isAbility`. */
  appliesSpellVamp?: boolean;
  /**
   * Whether minions defend the victim. By default not for area damage, damage over time and triggered
   * damage.
   */
  drawsMinionAggro?: boolean;
  /** Called once when the hit lands, even on an invulnerable target. */
  onHitSuccess?: () => void;
}

export type DotKind = 'burn' | 'poison';

export interface DamageResult {
  /** Health actually lost. */
  finalHpDamage: number;
  /** After crit, resistances, reductions and amplifiers, before shields; never negative. */
  postMitigationDamage: number;
  /** Includes emergency shields. */
  shieldAbsorbed: number;
  isCrit: boolean;
  /** True for a missed attack of a blinded unit. */
  missed: boolean;
  blockedBySpellShield: boolean;
  killed: boolean;
  triggeredRevive: boolean;
}

/** Typed shields absorb only their own damage type, universal ones absorb everything. */
export type ShieldType = 'physical' | 'magic' | 'universal';

export interface ShieldEntry {
  id: number;
  /** The target itself if the shield has no other source. */
  sourceId: number;
  /** A shield with a key is refreshed instead of added again. */
  key?: string;
  type: ShieldType;
  amount: number;
  maxAmount: number;
  createdAt: number;
  /** Infinity means that it does not expire. */
  expireAt: number;
}

/** What a shield absorbed from one hit, for the combat inspector. */
export interface ShieldAbsorbDetail {
  shieldId: number;
  key?: string;
  shieldType: ShieldType;
  beforeAmount: number;
  absorbed: number;
  afterAmount: number;
  broken: boolean;
  /** Set for the absorption by an emergency shield. */
  fromLifeline?: true;
}

export interface ShieldAbsorption {
  remaining: number;
  absorbed: number;
}

/** Where heals and shields are reported; without an event bus they are not. */
export interface ShieldReport {
  events?: EventBus;
  tick?: number;
}

export interface HealOptions extends ShieldReport {
  /** Marks a healing spell: a second one within 25 s restores only half. */
  isHealSpell?: boolean;
  ignoreGrievous?: boolean;
  /** Excess healing becomes a shield of up to this amount. */
  allowOverhealShieldCap?: number;
  isVamp?: boolean;
}

/** Who damaged a unit and when; newest last. */
export interface DamageCredit {
  attackerId: number;
  timestamp: number;
  isHero: boolean;
  team: Team;
}

/** Who healed or shielded a hero and when. */
export interface HelpCredit {
  helperId: number;
  timestamp: number;
}

export interface KillBounty {
  /** Before the gold multiplier of the mode. */
  bounty: number;
  /** Whether a kill streak or farm lead increased the bounty. */
  isShutdown: boolean;
}

export type LethalCauseKind =
  | 'fountain'
  | 'turret'
  | 'monster'
  | 'summoner_spell'
  | 'summon'
  | 'dot'
  | 'auto_attack'
  | 'skill'
  | 'unknown';

export interface LethalCause {
  causeId?: string;
  causeKind: LethalCauseKind;
  /** 0 to 3 for Q, W, E, R if a skill of the killer dealt the last hit. */
  skillSlot?: number;
}
