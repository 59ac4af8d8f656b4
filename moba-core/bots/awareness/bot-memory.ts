import type { LaneId, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * What a bot remembers about its hero between turns, stored in the hero's `customState` under these keys.
 * Times are match seconds; -99 and -999 stand for "never", an id of -1 for "none".
 */
export interface BotMemory {
  /** Time of the hero's first decision. */
  _aiFirstStepAt: number | undefined;

  // ---------------------------------------------------------------- fights
  _lastComboCastAt: number;
  _lastFlashEngageAt: number;
  _lastEngagePingAt: number;
  _lastFocusTargetId: number;
  _stance: FightStance;
  /** When the current stance last matched the situation. */
  _stanceFittedAt: number;
  /** The last time at which no enemy hero was attacking this one. */
  _leftAloneAt: number;
  /** An enemy that just used a skill on the hero, and until when the hero tries to punish it. */
  _punishEnemyId: number;
  _punishEnemyUntil: number;
  _lastTradeStatAt: number;
  _lastAttackMoveAt: number;
  _lastOocSupportAt: number;
  _cleanseCcSeenAt: number | undefined;
  /** Where the hero has been standing and since when, and the end of the step that makes it move again. */
  _standingPt: Vec2 | undefined;
  _standingSince: number;
  _restlessUntil: number;
  /** How often in a row the hero has just turned round, when it last did, and until when it no longer may. */
  _turnsBack: number;
  _turnedBackAt: number;
  _steadyUntil: number;

  // ---------------------------------------------------------------- turrets and dives
  _diveCommitUntil: number;
  _diveAbortUntil: number;
  _turretEscapeUntil: number;
  _turretNoReenterUntil: number;
  _turretEscapePos: Vec2 | undefined;
  _turretEscapeTurretId: number;
  _lastTurretEscStatAt: number;
  /** A destination that cannot be reached without passing a turret, and until when that is assumed. */
  _noWayTo: Vec2 | undefined;
  _noWayUntil: number;

  // ---------------------------------------------------------------- flight and recall
  _escapeFlashUntil: number;
  _escapeFlashThreatPos: Vec2 | undefined;
  _retreatCommitUntil: number;
  _retreatBeganAt: number;
  /** The position chosen for a recall was not safe; the hero keeps walking until then. */
  _walkHomeUntil: number;
  /** After retreating without going home, the hero waits for allies until then. */
  _regroupUntil: number;
  /** When the hero last attacked a wave on its way to somewhere else. */
  _waveOnWayAt: number;
  _wallRetreatPt: Vec2 | undefined;
  _wallRetreatAt: number;
  _wallRetreatThreat: Vec2 | undefined;
  _lastRecallCheckAt: number;
  _recallAbortUntil: number;
  _lastPlannedRecallAt: number;

  // ---------------------------------------------------------------- dodging
  _dodgeMoveUntil: number;
  _dodgeDestX: number;
  _dodgeDestY: number;
  _dodgeThreatKind: 'missile' | 'area' | undefined;
  _dodgeThreatId: number | undefined;
  _dodgeRolledMissiles: Set<number> | undefined;
  _dodgeRolledAreas: Set<number> | undefined;
  _dodgeRolledCasts: Set<number> | undefined;
  _lastDodgePerpSign: 1 | -1;
  _lastDodgeAttackerId: number;

  // ---------------------------------------------------------------- lanes
  _lastLanePokeAt: number;
  _pokeTetherUntil: number;
  _wavePaceAt: number;
  _wavePaceSide: 1 | -1;
  _lastWaveTrimAt: number;
  /** Until these times, the hero does not reverse a step away from minions, or a support's short trip. */
  _stepBackUntil: number;
  /** Until when a laner does not walk to a minion from which it has turned back. */
  _settledUntil: number;
  _supErrandUntil: number;
  /** How the hero last handled its wave. */
  _waveState: string | undefined;
  _splitHoldUntil: number;
  _splitHoldPt: Vec2 | undefined;
  _fogHoldUntil: number;
  _fogHoldPt: Vec2 | undefined;
  _anchorHoverAt: number;

  // ---------------------------------------------------------------- ganks and ambushes
  _lastGankEvalAt: number;
  _lastGankedHeroId: number;
  /** `createdAt` of the last gank call that was counted as joined. */
  _lastGankCallId: number;
  _postGankShoveUntil: number;
  _postGankShoveLane: LaneId | undefined;
  _supMidRoamUntil: number;
  _ambushState: AmbushState | undefined;
  _ambushVisionDenied: boolean;
  _lastAmbushAt: number;
  /** `createdAt` of the last ambush that was counted as triggered. */
  _lastAmbushTrigAt: number;
  /** `startedAt` of the last skirmish that was counted as joined. */
  _lastSkirmishRallyKey: number;

  // ---------------------------------------------------------------- vision
  _afDetourPos: Vec2 | undefined;
  _afDetourUntil: number;
  _afBushDecisions: Map<number, BushProbeDecision> | undefined;
  _lastBushProbeAt: number;
  _lastFacecheckWardAt: number;
  _lastFacecheckAvoidAt: number;
  _sweepPatrolUntil: number;
  _sweepPatrolWaypoints: Vec2[] | undefined;
  _sweepPatrolIdx: number;
  _lastClearedWardId: number;
  _lastControlWardAt: number;
  /** While the hero walks to a ward position, the bot checks its wards on every turn. */
  _wardWalkUntil: number;
  _adHocVisionUntil: number;
  _adHocVisionCdUntil: number;
  _holdPatrolAt: number;
  _zonePatrolAt: number;

  // ---------------------------------------------------------------- jungle and shop
  _crabLastSeenId: string | undefined;
  _crabLastSeenPos: Vec2 | undefined;
  _crabLastSeenAt: number;
  /** Direction along the river in which the hero searches for the crab of each site. */
  _crabSweepDirs: Map<string, 1 | -1> | undefined;
  _lastYieldCampId: number;
  _yieldStartedAt: number;
  _lastRouteCampId: string | undefined;
  _campPauseUntil: number;
  _leashedBuffId: number;
  _lastControlWardBuyAt: number;
  _totalControlWardsBought: number;
}

/** A bot's judgement of the fight around it, from worst to best. */
export type FightStance = 'flee' | 'wary' | 'even' | 'press';

/** The ambush in which the hero is waiting. */
export interface AmbushState extends Vec2 {
  bushId: number;
  startedAt: number;
  expiresAt: number;
}

/** Whether the hero checks a bush by walking in; decided again after `until`. */
export interface BushProbeDecision {
  allow: boolean;
  until: number;
}

const FRESH: Readonly<BotMemory> = {
  _aiFirstStepAt: undefined,
  _lastComboCastAt: -99,
  _lastFlashEngageAt: -99,
  _lastEngagePingAt: -99,
  _lastFocusTargetId: -1,
  _stance: 'even',
  _stanceFittedAt: 0,
  _leftAloneAt: 0,
  _punishEnemyId: -1,
  _punishEnemyUntil: 0,
  _lastTradeStatAt: -99,
  _lastAttackMoveAt: -99,
  _lastOocSupportAt: -99,
  _cleanseCcSeenAt: undefined,
  _standingPt: undefined,
  _standingSince: 0,
  _restlessUntil: -99,
  _turnsBack: 0,
  _turnedBackAt: -99,
  _steadyUntil: 0,
  _diveCommitUntil: 0,
  _diveAbortUntil: 0,
  _turretEscapeUntil: 0,
  _turretNoReenterUntil: 0,
  _turretEscapePos: undefined,
  _turretEscapeTurretId: -1,
  _lastTurretEscStatAt: -99,
  _noWayTo: undefined,
  _noWayUntil: 0,
  _escapeFlashUntil: 0,
  _escapeFlashThreatPos: undefined,
  _retreatCommitUntil: 0,
  _retreatBeganAt: -99,
  _walkHomeUntil: 0,
  _regroupUntil: -99,
  _waveOnWayAt: -99,
  _wallRetreatPt: undefined,
  _wallRetreatAt: -99,
  _wallRetreatThreat: undefined,
  _lastRecallCheckAt: -99,
  _recallAbortUntil: 0,
  _lastPlannedRecallAt: -99,
  _dodgeMoveUntil: 0,
  _dodgeDestX: 0,
  _dodgeDestY: 0,
  _dodgeThreatKind: undefined,
  _dodgeThreatId: undefined,
  _dodgeRolledMissiles: undefined,
  _dodgeRolledAreas: undefined,
  _dodgeRolledCasts: undefined,
  _lastDodgePerpSign: 1,
  _lastDodgeAttackerId: -1,
  _lastLanePokeAt: -99,
  _pokeTetherUntil: 0,
  _wavePaceAt: 0,
  _wavePaceSide: 1,
  _lastWaveTrimAt: -99,
  _stepBackUntil: 0,
  _settledUntil: 0,
  _supErrandUntil: 0,
  _waveState: undefined,
  _splitHoldUntil: 0,
  _splitHoldPt: undefined,
  _fogHoldUntil: 0,
  _fogHoldPt: undefined,
  _anchorHoverAt: 0,
  _lastGankEvalAt: -99,
  _lastGankedHeroId: -1,
  _lastGankCallId: -1,
  _postGankShoveUntil: -99,
  _postGankShoveLane: undefined,
  _supMidRoamUntil: 0,
  _ambushState: undefined,
  _ambushVisionDenied: false,
  _lastAmbushAt: -99,
  _lastAmbushTrigAt: -1,
  _lastSkirmishRallyKey: -1,
  _afDetourPos: undefined,
  _afDetourUntil: -99,
  _afBushDecisions: undefined,
  _lastBushProbeAt: -99,
  _lastFacecheckWardAt: -99,
  _lastFacecheckAvoidAt: -99,
  _sweepPatrolUntil: 0,
  _sweepPatrolWaypoints: undefined,
  _sweepPatrolIdx: 0,
  _lastClearedWardId: -1,
  _lastControlWardAt: -99,
  _wardWalkUntil: 0,
  _adHocVisionUntil: 0,
  _adHocVisionCdUntil: 0,
  _holdPatrolAt: 0,
  _zonePatrolAt: 0,
  _crabLastSeenId: undefined,
  _crabLastSeenPos: undefined,
  _crabLastSeenAt: -99,
  _crabSweepDirs: undefined,
  _lastYieldCampId: -1,
  _yieldStartedAt: -99,
  _lastRouteCampId: undefined,
  _campPauseUntil: 0,
  _leashedBuffId: -1,
  _lastControlWardBuyAt: -999,
  _totalControlWardsBought: 0,
};

/** The hero's memory for reading and writing; fields never written have default values. */
export function botMemory(hero: Unit): BotMemory {
  const state = hero.customState as BotMemory & { _hasBotMemory?: boolean };
  if (!state._hasBotMemory) {
    Object.assign(state, { ...FRESH, ...state, _hasBotMemory: true });
  }
  return state;
}

/**
 * Values that each hero stores permanently on a minion, monster or site: a random number, or when it was
 * first seen.
 */
export type PerHeroMark = '_lhRoll_' | '_smiteDelay_' | '_smiteCrossedAt_';

/** The hero's value on another unit, created on first use, so that random numbers are drawn only once. */
export function heroMark(unit: Unit, mark: PerHeroMark, heroId: number, create: () => number): number {
  const key = `${mark}${heroId}` as const;
  unit.customState[key] ??= create();
  return unit.customState[key];
}
