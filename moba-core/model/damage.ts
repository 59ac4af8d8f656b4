import type { EventBus } from '#core/kernel/event-bus';
import type { DamageType, Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * One hit, as its dealer describes it. Read only for the damage pipeline; an
 * absent flag counts as false unless its comment says otherwise.
 */
export interface DamageRequest {
  /** Null for damage of the environment (fountain laser, shrinking ring). */
  source: Unit | null;
  target: Unit;
  /** Raw damage before any rule. A negative amount does nothing; 0 is a hit. */
  amount: number;
  damageType: DamageType;
  /** Id of what dealt the damage: skill, item, rune or buff key, "turret_shot" ... */
  sourceKey?: string;
  /** Overrides the label that traces derive from the key. */
  sourceLabel?: string;
  /** Formula text of `amount`; callers build it only while the inspector listens. */
  rawFormula?: string;
  isAutoAttack?: boolean;
  isAbility?: boolean;
  isAoE?: boolean;
  isDoT?: boolean;
  /** Derived from `sourceKey` when absent. */
  dotKind?: DotKind;
  /** Damage that another hit triggered. Procs never reach the post-damage hooks. */
  isProc?: boolean;
  /** Dealt by a pet or summon on its owner's behalf. */
  isPet?: boolean;
  isSummonerSpell?: boolean;
  isFountainLaser?: boolean;
  ignoresShield?: boolean;
  /** Skips the reductions, but not vulnerability and the rune steps. */
  ignoresReduction?: boolean;
  /** Absent: the value of `isAutoAttack`. */
  canCrit?: boolean;
  /** Decides the crit in place of the roll: attacks roll it when they commit. */
  isCritOverride?: boolean;
  /** A blinded source still hits (the projectile left before the blind). */
  skipBlindCheck?: boolean;
  /** An ability or summoner spell that may damage structures. */
  canDamageStructures?: boolean;
  /** Absent: abilities of heroes are blockable, attacks and procs are not. */
  blockableBySpellShield?: boolean;
  /** Life steal applies although this is no auto attack. */
  appliesLifeSteal?: boolean;
  /** Absent: the value of `isAbility`. */
  appliesSpellVamp?: boolean;
  /** Whether minions come to the victim's help. Absent: neither AoE, DoT nor proc. */
  drawsMinionAggro?: boolean;
  /** Called once when the hit connects, also on an invulnerable target. */
  onHitSuccess?: () => void;
}

export type DotKind = 'burn' | 'poison';

export interface DamageResult {
  /** Hit points that this hit removed. */
  finalHpDamage: number;
  /** After crit, resistances, reductions and amplifiers, before shields; never negative. */
  postMitigationDamage: number;
  /** Lifeline shields included. */
  shieldAbsorbed: number;
  isCrit: boolean;
  /** A blinded auto attack. */
  missed: boolean;
  blockedBySpellShield: boolean;
  killed: boolean;
  triggeredRevive: boolean;
}

/** Typed shields take only their damage type, universal ones take every type. */
export type ShieldType = 'physical' | 'magic' | 'universal';

export interface ShieldEntry {
  id: number;
  /** The target itself when nobody gave the shield. */
  sourceId: number;
  /** A keyed shield is refreshed in place of stacking. */
  key?: string;
  type: ShieldType;
  amount: number;
  maxAmount: number;
  createdAt: number;
  /** Infinity for a shield without end. */
  expireAt: number;
}

/** What a shield gave in one absorption, for the combat inspector. */
export interface ShieldAbsorbDetail {
  shieldId: number;
  key?: string;
  shieldType: ShieldType;
  beforeAmount: number;
  absorbed: number;
  afterAmount: number;
  broken: boolean;
  /** Present for the absorption that follows a lifeline item. */
  fromLifeline?: true;
}

export interface ShieldAbsorption {
  remaining: number;
  absorbed: number;
}

/** Where heals and shields report to; without a bus they stay silent. */
export interface ShieldReport {
  events?: EventBus;
  tick?: number;
}

export interface HealOptions extends ShieldReport {
  /** A healing spell: a second one within 25 s restores half. */
  isHealSpell?: boolean;
  ignoreGrievous?: boolean;
  /** Excess healing fills the overheal shield up to this amount. */
  allowOverhealShieldCap?: number;
  isVamp?: boolean;
}

/** Who damaged a unit and when; the newest stands last. */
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
  /** A kill streak or a farm lead raised the price. */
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
  /** 0 to 3 for Q, W, E, R, when the killing skill is one of the killer's. */
  skillSlot?: number;
}
