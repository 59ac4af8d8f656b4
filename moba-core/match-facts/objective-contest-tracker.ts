/*
 * Tallies the damage each team deals to an epic monster and, when it falls, turns the tally into
 * evidence of how it was taken. Damage events are filtered by target, credited to a team, capped
 * at the remaining health and added to a state kept per unit id. Observing a unit may wipe its
 * tally after a reset or healing. Resolving a kill removes the state and judges it, so damage has
 * to be recorded first and each fall resolved once per tracker. The numbering of monsters outlives
 * the single states and ends only with a full reset.
 */
import { judgeContest } from '#core/match-facts/objective-evidence';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { DamageEvent, MatchEvent } from '#core/model/match-events';
import type { ContestedObjective, ObjectiveEvidence } from '#core/model/objective-evidence';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What both teams did to one epic monster since its last reset. */
export interface ObjectiveContestState {
  unitId: number;
  objectiveType: ContestedObjective;
  /** Number of this monster among those of its type, starting at 1. */
  spawnBatch: number;
  /**
   * How often the tally of this monster was wiped.
   */
  resetEpoch: number;
  blueEffectiveDamage: number;
  redEffectiveDamage: number;
  blueLastDamageSec: number;
  redLastDamageSec: number;
  blueSmiteSec: number;
  redSmiteSec: number;
  /**
   * Only a tally with damage can be wiped, so the epoch does not rise for an untouched monster.
   */
  wasDamaged: boolean;
  wasResetting: boolean;
  /**
   * Health after the latest hit or observation, undefined before either. It survives a wipe.
   */
  lastHp?: number;
}

export interface ObjectiveHit {
  unitId: number;
  objectiveType: ContestedObjective;
  sourceTeam: PlayTeam;
  amount: number;
  /** Health before the hit; damage beyond it is ignored. */
  preHp?: number;
  timeSec: number;
  causeId?: string;
  isBlocked?: boolean;
}

export interface ObjectiveFall {
  unitId?: number;
  objectiveType: ContestedObjective;
  killerTeam: PlayTeam | null;
  killerId: number | null;
  timeSec: number;
  /** States directly whether the last hit was Smite; otherwise `lethalIsSmite` is used. */
  lethalCauseId?: string;
  lethalIsSmite?: boolean;
}

/**
 * Lies so far before any match time that it fails the recency check: at second 0 the gap is
 * already 999.
 */
const NEVER = -999;
const ACTIVE_SEC = 3;
/**
 * The share has to be greater than this; exactly 0.6 is no steal.
 */
const STEAL_SHARE = 0.6;
/**
 * Of 6000 health, 5950 is above this share and 5900 is below it.
 */
const HEALED_SHARE = 0.985;

/**
 * Widened to strings so that any monster type can be looked up without a cast.
 */
const TRACKED: ReadonlySet<string> = new Set<ContestedObjective>([
  'dragon',
  'elder_dragon',
  'pioneer',
  'baron',
]);

/** Tracks who fights epic monsters and decides how each one was taken: uncontested, contested or stolen. */
export class ObjectiveContestTracker {
  readonly states = new Map<number, ObjectiveContestState>();
  readonly spawnBatchByType = new Map<ContestedObjective, number>();

  reset(): void {
    this.states.clear();
    this.spawnBatchByType.clear();
  }

  getOrCreate(unitId: number, objectiveType: ContestedObjective): ObjectiveContestState {
    const known = this.states.get(unitId);
    if (known) return known;
    // The count is kept when a state is removed, so the next monster of the type gets the next
    // number.
    const spawnBatch = (this.spawnBatchByType.get(objectiveType) ?? 0) + 1;
    this.spawnBatchByType.set(objectiveType, spawnBatch);
    const state = { unitId, objectiveType, spawnBatch, resetEpoch: 0, wasResetting: false, ...untouched() };
    this.states.set(unitId, state);
    return state;
  }

  /** When a monster resets or has healed, earlier damage no longer counts. */
  observeUnitState(
    unitId: number,
    objectiveType: ContestedObjective,
    hp: number,
    maxHp: number,
    resetting: boolean,
  ): void {
    const state = this.getOrCreate(unitId, objectiveType);
    // A maximum of 0 is treated as full health, which avoids a division by zero.
    const share = maxHp > 0 ? hp / maxHp : 1;
    // Only the change into resetting counts. A monster that resets over several observations
    // raises its epoch once.
    const startsReset = resetting && !state.wasResetting;
    // High health alone is not healing: a monster hit from 6000 to 5940 is still at 99 percent,
    // and its damage must stay. The health also has to have risen since it was last known.
    const hasHealed = !resetting && share >= HEALED_SHARE && state.lastHp !== undefined && hp > state.lastHp;
    if (state.wasDamaged && (startsReset || hasHealed)) this.triggerReset(unitId);
    // Both values are stored last because the checks above compare against the previous
    // observation.
    state.wasResetting = resetting;
    state.lastHp = hp;
  }

  observeTrackedUnits(world: World): void {
    for (const state of this.states.values()) {
      const unit = world.getUnit(state.unitId);
      // The tally of a dead monster is dropped here, so its kill has to be resolved earlier or it
      // is judged without damage. Removing the current entry does not disturb the iteration of a
      // Map.
      if (!unit?.alive) this.states.delete(state.unitId);
      else this.observeUnit(unit, state.objectiveType);
    }
  }

  observeUnit(unit: Unit, objectiveType: ContestedObjective): void {
    const isResetting = unit.monsterData?.resetting ?? false;
    this.observeUnitState(unit.id, objectiveType, unit.hp, unit.stats.maxHp, isResetting);
  }

  recordWorldDamage(world: World, event: DamageEvent): void {
    const target = world.getUnit(event.targetId);
    const objectiveType = target && trackedTypeOf(target);
    if (!objectiveType) return;
    const sourceTeam = teamBehind(world, event.sourceId);
    // Damage without a team behind it, such as that of a neutral unit without an owner, is left
    // out of both sums and does not affect the shares.
    if (!sourceTeam) return;
    const { targetId: unitId, amount, preHp, timeSec, causeId } = event;
    const isBlocked = event.isBlockedBySpellShield || event.isInvulnerableBlocked || event.isMiss;
    this.recordDamage({ unitId, objectiveType, sourceTeam, amount, preHp, timeSec, causeId, isBlocked });
  }

  recordDamage(hit: ObjectiveHit): void {
    const effective = effectiveDamage(hit);
    // Returns before a state is created, so a blocked hit neither starts a tally nor uses up a
    // number.
    if (effective <= 0) return;
    const state = this.getOrCreate(hit.unitId, hit.objectiveType);
    // Storing the health after the hit lets the next observation notice healing: 3000 damage at
    // 5950 leaves 2950, and anything higher later is a rise.
    if (hit.preHp !== undefined && Number.isFinite(hit.preHp)) state.lastHp = hit.preHp - effective;
    state.wasDamaged = true;
    const isSmite = hit.causeId === 's_smite';
    if (hit.sourceTeam === 'blue') {
      state.blueEffectiveDamage += effective;
      // The maximum keeps the latest time even if hits arrive out of order.
      state.blueLastDamageSec = Math.max(state.blueLastDamageSec, hit.timeSec);
      if (isSmite) state.blueSmiteSec = Math.max(state.blueSmiteSec, hit.timeSec);
    } else {
      state.redEffectiveDamage += effective;
      state.redLastDamageSec = Math.max(state.redLastDamageSec, hit.timeSec);
      if (isSmite) state.redSmiteSec = Math.max(state.redSmiteSec, hit.timeSec);
    }
  }

  /** Adds position and evidence to the event of an epic monster's death before later listeners see it. */
  captureEvent(world: World, event: MatchEvent): void {
    if (event.type === 'Damage') {
      this.recordWorldDamage(world, event);
      return;
    }
    // A fall without a unit id is left as it is, without position or evidence.
    if (event.type !== 'ObjectiveKill' || event.objectiveType === 'crab' || !event.objectiveUnitId) return;
    const unit = world.getUnit(event.objectiveUnitId);
    // The position is read now because the unit may no longer be found when the event is read
    // later.
    if (unit) event.objectivePosition = { x: unit.x, y: unit.y };
    const { objectiveUnitId: unitId, objectiveType } = event;
    // This uses up the state, so resolving the same fall again in this tracker would find no
    // damage.
    event.objectiveEvidence = this.resolveKill({ ...event, unitId, objectiveType });
  }

  triggerReset(unitId: number): void {
    const state = this.states.get(unitId);
    // Number, last known health and the resetting mark stay; only the tally is wiped. The epoch is
    // read from the old state before the assignment changes it.
    if (state) Object.assign(state, untouched(), { resetEpoch: state.resetEpoch + 1 });
  }

  /** Decides how the monster was taken, and removes it from the tracker. */
  resolveKill(fall: ObjectiveFall): ObjectiveEvidence {
    const state = this.takeState(fall);
    const { objectiveType, killerTeam, killerId, lethalCauseId } = fall;
    // Starts as an unknown fall, which stays the verdict if no team made the kill. Without a state
    // the sums are 0 and the number is the latest one given to this type, or 1.
    const evidence: ObjectiveEvidence = {
      unitId: fall.unitId ?? state?.unitId ?? 0,
      objectiveType,
      spawnBatch: state?.spawnBatch ?? this.spawnBatchByType.get(objectiveType) ?? 1,
      resetEpoch: state?.resetEpoch ?? 0,
      killerTeam,
      killerId,
      blueEffectiveDamage: Math.round(state?.blueEffectiveDamage ?? 0),
      redEffectiveDamage: Math.round(state?.redEffectiveDamage ?? 0),
      opponentDamageShare: 0,
      opponentParticipated: false,
      opponentActiveWithin3s: false,
      isContested: false,
      isSteal: false,
      isSmiteSteal: false,
      isSmiteDuel: false,
      verdict: 'unknown_fall',
    };
    if (lethalCauseId) evidence.lethalCauseId = lethalCauseId;
    if (killerTeam) judgeFall(evidence, state, killerTeam, fall);
    return evidence;
  }

  private takeState({ unitId, objectiveType }: ObjectiveFall): ObjectiveContestState | undefined {
    // Without an id the first tracked monster of the type is taken, in the order they were first
    // seen.
    const state = unitId === undefined ? this.findByType(objectiveType) : this.states.get(unitId);
    if (state) this.states.delete(state.unitId);
    return state;
  }

  private findByType(objectiveType: ContestedObjective): ObjectiveContestState | undefined {
    for (const state of this.states.values()) if (state.objectiveType === objectiveType) return state;
    return undefined;
  }
}

/** The type under which an epic monster is tracked; undefined for other units. */
export function trackedTypeOf({ kind, monsterData }: Unit): ContestedObjective | undefined {
  // The type is checked as well as the epic mark, which makes the cast below valid.
  if (kind !== 'monster' || !monsterData?.isEpic || !TRACKED.has(monsterData.monsterType)) return undefined;
  return monsterData.monsterType as ContestedObjective;
}

/**
 * Exactly the fields that a wipe clears; a field added here is also cleared on every reset. Each
 * call returns a new object.
 */
function untouched() {
  return {
    blueEffectiveDamage: 0,
    redEffectiveDamage: 0,
    blueLastDamageSec: NEVER,
    redLastDamageSec: NEVER,
    blueSmiteSec: NEVER,
    redSmiteSec: NEVER,
    wasDamaged: false,
  };
}

/** A neutral unit counts for its owner's team. */
function teamBehind(world: World, sourceId: number): PlayTeam | undefined {
  const source = world.getUnit(sourceId);
  if (!source) return undefined;
  if (source.team !== 'neutral') return source.team;
  // Only the direct owner is asked. If that owner is gone or neutral, the damage belongs to
  // nobody.
  const owner = source.ownerId === undefined ? undefined : world.getUnit(source.ownerId);
  return owner && owner.team !== 'neutral' ? owner.team : undefined;
}

function effectiveDamage({ amount, preHp, isBlocked }: ObjectiveHit): number {
  if (isBlocked || !Number.isFinite(amount)) return 0;
  // 5000 damage at 1200 health counts as 1200. Without a usable health value the amount counts in
  // full.
  return preHp !== undefined && Number.isFinite(preHp) ? Math.min(amount, Math.max(0, preHp)) : amount;
}

function judgeFall(
  evidence: ObjectiveEvidence,
  state: ObjectiveContestState | undefined,
  killerTeam: PlayTeam,
  { timeSec, lethalCauseId, lethalIsSmite }: ObjectiveFall,
): void {
  const blue = state?.blueEffectiveDamage ?? 0;
  const red = state?.redEffectiveDamage ?? 0;
  const isBlueOpponent = enemyTeam(killerTeam) === 'blue';
  const opponent = isBlueOpponent ? blue : red;
  const opponentLastSec = (isBlueOpponent ? state?.blueLastDamageSec : state?.redLastDamageSec) ?? NEVER;
  // Without any damage the share is 0 instead of the result of dividing 0 by 0.
  const share = blue + red > 0 ? opponent / (blue + red) : 0;
  // Both ends are included: for a fall at 100, a hit at 97 is recent and one at 96.5 is not. A
  // time after the fall does not count.
  const isRecent = (sec: number) => timeSec >= sec && timeSec - sec <= ACTIVE_SEC;

  // Rounded only for the evidence; the steal check below uses the exact share.
  evidence.opponentDamageShare = Math.round(share * 10_000) / 10_000;
  evidence.opponentParticipated = opponent > 0;
  evidence.opponentActiveWithin3s = opponent > 0 && isRecent(opponentLastSec);
  // Any damage by the losers is enough, however long ago, whereas a steal also needs recent
  // damage.
  evidence.isContested = opponent > 0;
  evidence.isSteal = share > STEAL_SHARE && evidence.opponentActiveWithin3s;

  const isLethalSmite = lethalCauseId ? lethalCauseId === 's_smite' : lethalIsSmite === true;
  // The killing blow proves the killer's smite even when no smite damage was recorded. The default
  // covers a missing state.
  const hasSmitten = (team: PlayTeam, sec = NEVER) => isRecent(sec) || (isLethalSmite && killerTeam === team);
  evidence.isSmiteSteal = evidence.isSteal && isLethalSmite;
  evidence.isSmiteDuel =
    opponent > 0 && hasSmitten('blue', state?.blueSmiteSec) && hasSmitten('red', state?.redSmiteSec);
  // Comes last because the evidence is handed over with the shares and flags set above.
  evidence.verdict = judgeContest(evidence);
}
