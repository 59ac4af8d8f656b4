/*
 * Declares the shapes of the records about bots and matches: counters per hero and per match, log
 * entries, commander decisions and scouting attempts. The two counter lists exist at run time and
 * also supply the key types, so a list and its record type cannot drift apart. Nothing here fills
 * or checks a record.
 */
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole, TelemetryLogExtra } from '#core/model/systems';

/** Actions of a bot's hero, each counted once. */
export const HERO_COUNTERS = [
  'dodgesAttempted',
  'dodgesExecuted',
  'telegraphDodges',
  'kiteSteps',
  'tradesInitiated',
  'combosBasic',
  'combosAdvanced',
  'waveFreezes',
  'waveSlowPushes',
  'waveHardPushes',
  'towerCsPreps',
  'ganksStarted',
  'ganksParticipated',
  'ambushesStarted',
  'ambushesTriggered',
  'facecheckAvoids',
  'bushProbes',
  'turretAggroEscapes',
  'coordinatedDives',
  'peelActions',
  'flankEngages',
  'wardsPlaced',
  'controlWardsBought',
  'wardsCleared',
  'counterItemsBought',
  'recallsPlanned',
  'smitesUsed',
  'pioneersSummoned',
  'buffRaidsStarted',
  'buffsYielded',
  'humanSynergies',
  'visionHoldTicks',
  'skirmishRallies',
  'objectiveTurns',
] as const;
/**
 * Derived from the list, so a name added there becomes a required field of `HeroAiMetrics` at
 * once.
 */
export type HeroCounter = (typeof HERO_COUNTERS)[number];

/** Actions of monsters, minions and turrets in the whole match. */
export const ENV_COUNTERS = [
  'monsterPackAggros',
  'monsterPatienceResets',
  'crabEvades',
  'grompFrenzies',
  'buffSpecials',
  'dragonRoars',
  'dragonElementSkills',
  'elderEnrages',
  'pioneerEyeProcs',
  'pioneerCharges',
  'pioneerSiegeSpawns',
  'pioneerSiegeHits',
  'baronAcidPools',
  'baronSpikeKnockups',
  'baronTailSweeps',
  'baronFrenzies',
  'baronAggroSwaps',
  'minionP1Aggros',
  'minionBushBreaks',
  'minionLeashReturns',
  'turretP1Locks',
  'turretDiveHandoffs',
  // A maximum, not a sum: the longest series of turret hits on one hero.
  'turretMaxRampHit',
] as const;
export type EnvCounter = (typeof ENV_COUNTERS)[number];
/**
 * Code that merges two of these records cannot simply add every field: for `turretMaxRampHit`, 4
 * and 6 give 6, not 10.
 */
export type AiEnvCounters = Record<EnvCounter, number>;

/**
 * Every counter is required, so a new record must start each one at a number; incrementing a
 * missing one would give NaN. The identity fields are readonly, while the counters, and the
 * contents of the map, can change.
 */
export interface HeroAiMetrics extends Record<HeroCounter, number> {
  readonly playerId: string;
  readonly unitId: number;
  readonly team: PlayTeam;
  readonly tier: string;
  readonly role: SeatRole;
  /** Number of decisions for each chosen intent. */
  readonly intentTicks: Map<BotIntent, number>;
}

export interface TelemetryLogEntry extends TelemetryLogExtra {
  timeSec: number;
  category: string;
  message: string;
}

/** One decision of a team's commander. */
export interface MacroDecisionRecord {
  decisionId: string;
  sourceTick: number;
  timeSec: number;
  team: PlayTeam;
  candidateOrder: MacroOrder;
  runnerUpOrder?: MacroOrder;
  /**
   * Zero is a valid number here, so test for undefined rather than for a falsy value. The type
   * also allows a gap without a runner-up, and the reverse.
   */
  top2EvGap?: number;
  committedOrder: MacroOrder;
  hysteresisHeld: boolean;
  /**
   * Optional even when `hysteresisHeld` is true; the type does not link the two.
   */
  holdReason?: string;
  neuralOverrodeRule: boolean;
  unproductiveOscillation: boolean;
  /**
   * Each member carries an order of its own, which the type allows to differ from
   * `committedOrder`.
   */
  assignments: MemberDecisionRecord[];
}

export interface MemberDecisionRecord {
  unitId: number;
  order: MacroOrder;
  lane: LaneId;
  taskRole?: 'defender';
  expectedEtaSec?: number;
  backupUnitId?: number;
}

/**
 * Either the skill was cast or the name gives the one reason for skipping it; a record holds a
 * single outcome, even if several reasons applied.
 */
export type ScoutingOutcome =
  | 'cast'
  | 'skipped_already_covered'
  | 'skipped_not_learned'
  | 'skipped_on_cd'
  | 'skipped_low_resource'
  | 'skipped_out_of_range';

/** A skill that a bot considered using to reveal an area. */
export interface ScoutingRecord {
  tick: number;
  timeSec: number;
  unitId: number;
  heroId: string;
  skillId: string;
  targetX: number;
  targetY: number;
  outcome: ScoutingOutcome;
}
