import type { DamageType, Team, UnitKind } from '#core/model/basics';
import type { ShieldAbsorbDetail } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { UnitStatExplanation } from '#core/model/unit-stats';

/** The full record of one hit, created only while a combat inspector is attached. */
export interface DamageTrace {
  id: number;
  tick: number;
  timeSec: number;
  /** 0 without a source. */
  sourceId: number;
  sourceName: string;
  sourceKind: UnitKind | 'environment';
  sourceTeam: Team | 'environment';
  sourceHeroId?: string;
  sourceLevel?: number;
  sourceAd?: number;
  sourceAp?: number;
  targetId: number;
  targetName: string;
  targetKind: UnitKind;
  targetTeam: Team;
  targetHeroId?: string;
  targetLevel: number;
  targetHpBefore: number;
  targetMaxHp: number;
  targetHpAfter: number;
  targetShieldBefore: number;
  targetShieldAfter: number;
  damageType: DamageType;
  sourceKindTag: DamageSourceTag;
  sourceKey?: string;
  sourceLabel: string;
  rawFormula?: string;
  flags: DamageTraceFlags;
  outcome: DamageOutcome;
  rawAmount: number;
  isCrit: boolean;
  critChance: number;
  critMult: number;
  critDamageTakenMult: number;
  postCritDamage: number;
  /** Null for true damage and for hits that were stopped before resistance applied. */
  resistance: ResistanceBreakdown | null;
  postResistDamage: number;
  modifiers: DamageModifierStep[];
  postMitigationDamage: number;
  shieldAbsorbed: number;
  /** First the normal absorption, then that of an emergency shield. */
  shieldDetails: ShieldAbsorbDetail[];
  lifelineTriggered?: string;
  finalHpDamage: number;
  clampedByTrainingImmortal: boolean;
  killed: boolean;
  isExecute: boolean;
  executeReason?: ExecuteReason;
  triggeredRevive: boolean;
  vampHeals: VampHeal[];
  /** Keys under which the collector keeps both sides' stat explanations. */
  attackerBreakdownKey?: string;
  targetBreakdownKey?: string;
}

export interface DamageTraceFlags {
  isAutoAttack: boolean;
  isAbility: boolean;
  isAoE: boolean;
  isDoT: boolean;
  isProc: boolean;
  isPet: boolean;
  isSummonerSpell: boolean;
  ignoresShield: boolean;
  ignoresReduction: boolean;
  isFountainLaser: boolean;
}

export type DamageOutcome =
  | 'normal'
  | 'miss_blind'
  | 'blocked_structure_ability'
  | 'blocked_stasis'
  | 'blocked_untargetable'
  | 'blocked_invulnerable'
  | 'blocked_spell_shield'
  | 'ward_rule';

export type ExecuteReason = 'elder_dragon' | 'collector';

export type DamageSourceTag =
  | 'auto_attack'
  | 'summoner'
  | 'dot'
  | 'turret'
  | 'ability'
  | 'item_proc'
  | 'rune_proc'
  | 'fountain'
  | 'other';

export interface DamageSourceInfo {
  tag: DamageSourceTag;
  key?: string;
  label: string;
}

/** The four resistance steps: flat shred, percent shred, percent and flat penetration. */
export interface ResistanceBreakdown {
  resistType: 'armor' | 'mr';
  rawResist: number;
  flatShred: number;
  afterFlatShred: number;
  pctShred: number;
  afterPctShred: number;
  pctPen: number;
  afterPctPen: number;
  flatPen: number;
  effectiveResist: number;
  multiplier: number;
  /** Negative when a negative resistance raises the damage. */
  mitigationPct: number;
}

export type DamageModifierId =
  | 'damage_reduction_pct'
  | 'aa_damage_taken_mult'
  | 'flat_aa_block'
  | 'outgoing_damage_mult'
  | 'turret_fortified'
  | 'turret_backdoor'
  | 'minion_vs_structure'
  | 'baron_gaze'
  | 'dragon_vengeance_dr'
  | 'dragon_vengeance_amp'
  | 'jungle_item_monster'
  | 'vulnerability_amp'
  | 'r_m_coup'
  | 'r_k_glacial'
  | 'r_m_bone';

/** A reduction or amplifier that changed the damage. */
export interface DamageModifierStep {
  id: DamageModifierId;
  label: string;
  formula: string;
  before: number;
  after: number;
  /** For steps that multiply. */
  factor?: number;
  /** For steps that subtract; negative. */
  delta?: number;
  detail?: string;
}

export interface VampHeal {
  kind: 'lifesteal' | 'spellvamp' | 'omnivamp' | 'elixir_wrath';
  rate: number;
  coeff: number;
  rawHeal: number;
  actualRestored: number;
  grievousWounds: number;
}

/** Called by the world while an inspector is attached. */
export interface CombatDebugHooks {
  /** Key of the unit's stat explanation; undefined while the inspector is paused. */
  resolveUnitBreakdownKey(unit: Unit): string | undefined;
  onDamageTrace(trace: DamageTrace): void;
}

/** The skill of a caster that is being executed right now. */
export interface ActiveCastLabel {
  skillId: string;
  /** "[Q] name Lv.3" */
  label: string;
}

/** What a local match host sends to the analysis panels. */
export interface CombatDebugPayload {
  tick: number;
  timeSec: number;
  localHeroId: number;
  fullSync?: true;
  traces: DamageTrace[];
  /** By breakdown key. */
  statSnapshots: Record<string, UnitStatExplanation>;
  /** By unit id. */
  liveBreakdowns: Record<number, UnitStatExplanation>;
  units: CombatDebugUnitRow[];
}

export interface CombatDebugUnitRow {
  id: number;
  name: string;
  kind: UnitKind;
  team: Team;
  heroId?: string;
  level: number;
  alive: boolean;
  hp: number;
  maxHp: number;
  ad: number;
  ap: number;
  armor: number;
  mr: number;
  statRevision: number;
}

export interface CombatDebugPayloadRequest {
  localHeroId: number;
  inspectUnitIds?: readonly number[];
  fullSync?: boolean;
  /** Newest trace id that the receiver has. */
  sinceTraceId?: number;
  /** Kept by the caller between payloads. */
  sentSnapshotKeys?: Set<string>;
  /** Kept by the caller between payloads: last signature by unit id. */
  sentLiveSignatures?: Map<number, string>;
}
