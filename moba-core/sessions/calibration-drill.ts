/*
 * Watches the hero's basic attack tick by tick and compares its phase with that of the tick
 * before: from windup to backswing an attack has been released, from windup to idle while walking
 * it was cancelled. Released attacks on dummies move the drill from standing to moving to
 * completed. In the moving part an attack counts only if the hero walked far enough since the
 * previous one. Damage is read separately from the match events and summed up in total and over a
 * sliding window.
 */
import { canMove, hasCc } from '#core/model/crowd-control';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { hasWalkedFrom, type TrainingDummies } from '#core/sessions/training-dummies';
import type { CalibrationDrillState } from '#core/sessions/training-records';

const ATTACKS_PER_PHASE = 3;
/** Distance from the starting point from which moving between two attacks counts. */
const WALK_DISTANCE = 35;
/**
 * Added to the attack period, so the next attack may come slightly late and still count.
 */
const WALK_GRACE_SEC = 0.5;
const DPS_WINDOW_SEC = 5;

/** The movement between an attack on a dummy and the next one. */
interface PendingWalk {
  targetId: number;
  x: number;
  y: number;
  started: number;
  deadline: number;
  /**
   * Milliseconds from the attack until the distance was covered; undefined until then, and the
   * next attack doesn't count without it.
   */
  moveMs?: number;
}

/**
 * Evaluates how a hero attacks practice dummies: three attacks standing still, then three with a movement
 * in between. Also measures the damage dealt.
 */
export class CalibrationDrill {
  state = newDrill();
  private totalMoveMs = 0;
  private pendingWalk: PendingWalk | null = null;
  private prevPhase: Unit['autoAttack']['phase'] = 'idle';
  private prevTargetId: number | null = null;
  /**
   * Oldest hit first, so expired ones can be removed from the front.
   */
  private damageWindow: { timeSec: number; amount: number }[] = [];
  /** The event queue at the last check, and how many of its events were processed. */
  private previousEvents: readonly MatchEvent[] | undefined;
  private eventsRead = 0;
  private readonly world: World;
  private readonly dummies: TrainingDummies;

  constructor(world: World, dummies: TrainingDummies) {
    this.world = world;
    this.dummies = dummies;
  }

  /**
   * Replaces the state object, so a reference taken earlier no longer follows the drill.
   */
  reset(waitingEvents: readonly MatchEvent[]): void {
    this.state = newDrill();
    this.forgetPast(waitingEvents);
  }

  /** Keeps the results but ignores damage events that are still in the queue. */
  forgetPast(waitingEvents: readonly MatchEvent[]): void {
    this.totalMoveMs = 0;
    this.damageWindow = [];
    this.forgetAttack();
    // Marks the whole queue as read, so the next step begins with events added after this point.
    this.previousEvents = waitingEvents;
    this.eventsRead = waitingEvents.length;
  }

  /** Called when the dummies are removed or the hero is moved by the training tools. */
  forgetAttack(): void {
    // With the previous phase set to idle, the next step can't take the interruption for a
    // released or cancelled attack.
    this.pendingWalk = null;
    this.prevPhase = 'idle';
    this.prevTargetId = null;
  }

  /** Once a tick. */
  step(hero: Unit, events: readonly MatchEvent[]): void {
    // The order matters: measureWalk must finish the current walk before countAttack evaluates it
    // and starts the next one, and the previous phase and target are replaced only after both have
    // used them.
    this.countDamage(hero, events);
    const { phase, targetId } = hero.autoAttack;
    const isWalking = isOnItsWay(hero);
    // Uses the target of the previous tick, because the hero may already have dropped or changed
    // it when the windup ends.
    const target = this.prevTargetId === null ? undefined : this.world.getUnit(this.prevTargetId);
    const wasWindingUp =
      this.prevPhase === 'windup' &&
      target?.alive === true &&
      target.team !== hero.team &&
      this.dummies.has(target.id);
    // A windup that ends in idle without any movement, for example after a stop, isn't counted as
    // a cancel.
    if (wasWindingUp && phase === 'idle' && isWalking) {
      this.state.earlyMoveCancels++;
      this.state.windupCancelFlashTick = this.world.tick;
    }
    this.measureWalk(hero, isWalking);
    if (wasWindingUp && phase === 'backswing' && !hasCc(hero, 'blind')) this.countAttack(hero, target.id);
    this.prevPhase = phase;
    this.prevTargetId = targetId;
  }

  private countDamage(hero: Unit, events: readonly MatchEvent[]): void {
    const { state, world } = this;
    // Continues in the same queue where the last step stopped: with 5 events read and 8 present,
    // it handles indices 5 to 7. Another array, or one that has become shorter, is read from the
    // start.
    const isSameQueue = events === this.previousEvents && events.length >= this.eventsRead;
    for (let i = isSameQueue ? this.eventsRead : 0; i < events.length; i++) {
      const event = events[i]!;
      if (event.type !== 'Damage' || event.sourceId !== hero.id || !(event.amount > 0)) continue;
      if (!this.dummies.has(event.targetId)) continue;
      state.totalDamage += event.amount;
      this.damageWindow.push({ timeSec: world.timeSec, amount: event.amount });
    }
    this.previousEvents = events;
    this.eventsRead = events.length;
    // A hit exactly as old as the window still counts. Infinity ends the loop when the window is
    // empty.
    while ((this.damageWindow[0]?.timeSec ?? Infinity) < world.timeSec - DPS_WINDOW_SEC) {
      this.damageWindow.shift();
    }
    let sum = 0;
    for (const { amount } of this.damageWindow) sum += amount;
    // Divides by the full window even if the hits came close together: 500 damage within one
    // second shows as 100.
    state.recentDps = Math.round(sum / DPS_WINDOW_SEC);
  }

  private measureWalk(hero: Unit, isWalking: boolean): void {
    const walk = this.pendingWalk;
    if (!walk) return;
    const now = this.world.timeSec;
    // A walk is worthless once the next attack is overdue, the dummy is gone, or the hero is dead,
    // thrown or unable to move.
    const isOver =
      now > walk.deadline ||
      !hero.alive ||
      isThrown(hero) ||
      !this.dummies.has(walk.targetId) ||
      !canMove(hero);
    if (isOver) this.pendingWalk = null;
    else if (walk.moveMs === undefined && hasWalkedFrom(hero, walk, WALK_DISTANCE)) {
      // The time is taken only once, so the hero may stop after covering the distance. If he got
      // that far without walking, the attempt is dropped.
      if (isWalking) walk.moveMs = Math.round((now - walk.started) * 1000);
      else this.pendingWalk = null;
    }
  }

  /**
   * An attack in the moving part without a finished walk on the same dummy adds nothing and takes
   * nothing away, but it still starts a new walk below.
   */
  private countAttack(hero: Unit, targetId: number): void {
    const { state, pendingWalk } = this;
    const now = this.world.timeSec;
    if (state.phase === 'stationary_aa') {
      state.stationaryCommitted++;
      if (state.stationaryCommitted >= ATTACKS_PER_PHASE) state.phase = 'moving_orb_walk';
    } else if (
      state.phase === 'moving_orb_walk' &&
      pendingWalk?.targetId === targetId &&
      pendingWalk.moveMs !== undefined
    ) {
      state.lastPostCommitMoveMs = pendingWalk.moveMs;
      this.totalMoveMs += pendingWalk.moveMs;
      state.movingEffectiveOrbWalks++;
      state.avgPostCommitMoveMs = Math.round(this.totalMoveMs / state.movingEffectiveOrbWalks);
      if (state.movingEffectiveOrbWalks >= ATTACKS_PER_PHASE) state.phase = 'completed';
    }
    const deadline = now + hero.autoAttack.totalAttackPeriod + WALK_GRACE_SEC;
    // The third standing attack has already changed the phase above, so it also begins the first
    // walk. With an attack period of 1 second, that walk has 1.5 seconds.
    this.pendingWalk =
      state.phase === 'moving_orb_walk' ? { targetId, x: hero.x, y: hero.y, started: now, deadline } : null;
  }
}

function newDrill(): CalibrationDrillState {
  return {
    phase: 'stationary_aa',
    stationaryCommitted: 0,
    movingEffectiveOrbWalks: 0,
    earlyMoveCancels: 0,
    lastPostCommitMoveMs: null,
    avgPostCommitMoveMs: null,
    windupCancelFlashTick: -999,
    totalDamage: 0,
    recentDps: 0,
  };
}

/**
 * Waypoints come from move orders, analogDir from direct steering; either counts as walking if the
 * hero is free to move.
 */
function isOnItsWay(hero: Unit): boolean {
  const hasWay = hero.moveWaypoints.length > 0 || hero.analogDir !== null;
  return hero.alive && canMove(hero) && !isThrown(hero) && hasWay;
}

function isThrown({ activeDash, activeDisplace }: Unit): boolean {
  return activeDash !== null || activeDisplace !== null;
}
