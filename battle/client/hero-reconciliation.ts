import type { ConnectionQuality } from '#battle/client/connection-quality';
import type { HeroPrediction } from '#battle/client/hero-prediction';
import { type Course, STANDING } from '#battle/client/hero-walk';
import { TICK_MS } from '#battle/client/render-clock';
import type { ShownHero } from '#battle/client/shown-hero';
import { clamp, dist } from '#core/kernel/geometry';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import type { WireEntity } from '#shared/wire/entity-record';
import { BUFF_ICON_CC_BASE } from '#shared/wire/id-tables';
import { AnimState, isAttackState, WireCcFlags } from '#shared/wire/wire-enums';

export interface ReconcileResult {
  /** How far the prediction was off, in map units. */
  errorDist: number;
  /** "ignore": too small to notice; "smooth": corrected gradually; "snap": corrected immediately. */
  action: 'ignore' | 'smooth' | 'snap';
}

export const RECONCILE_IGNORE_DIST = 25;
export const RECONCILE_SNAP_DIST = 250;

const { TAUNT, FEAR, CHARM, KNOCKBACK, PULL, ROOT, AI_TAKEOVER, RECALLING } = WireCcFlags;
/** Crowd control that moves the hero. */
const CARRYING_CC = TAUNT | FEAR | CHARM | KNOCKBACK | PULL;
/** Crowd control that cancels what the hero was doing. */
const STOPPING_CC = CARRYING_CC | CC_MASK_DISABLING;
export const PREDICTION_BLOCKING_CC = STOPPING_CC | ROOT;

const PLAIN_CASTS_BELOW = 4096;
/** Number of consecutive frames after which a deviation counts as intended. */
const FEW_FRAMES = 2;
/** Maximum time for which a frame's state is extrapolated, on fast and slow connections. */
const LOOKAHEAD = { nearMs: 160, farMs: 260, farFromRttMs: 150 };
/** Unconfirmed orders are simulated slightly longer than that. */
const ORDER_REPLAY = { extraMs: 40, leastMs: 110, mostMs: 220 };
/** Rates at which errors are corrected, per second. */
const PULL_RATE = { resting: 8, near: 6, far: 4.5 };
/** Below this distance, a standing hero counts as being at its correct position. */
const AT_REST = 1.5;
/** Heroes cannot walk farther than this between two frames. */
const HOP_DISTANCE = 90;
/** Between two frames. */
const NO_MOVE = 3;
/** Cosine of the angle by which a hero may deviate from its path. */
const SAME_HEADING = 0.85;
export const SEQ_SPAN = 65536;

/**
 * Corrects the predicted hero. A frame shows the hero before the latest orders arrived at the server.
 * Simulating these orders from that position gives the current position.
 */
export class HeroReconciliation {
  lastReconcile: ReconcileResult = { errorDist: 0, action: 'ignore' };

  private readonly prediction: HeroPrediction;
  private readonly connection: ConnectionQuality;
  private readonly shown: ShownHero;
  /** The hero's movement according to orders confirmed by the frames. */
  private settled: Course = STANDING;
  private settledHoldUntilMs = 0;

  private lastFrameMs: number | undefined;
  private lastX = 0;
  private lastY = 0;
  private wasAlive = false;
  private wasStopped = false;
  private controlEndMs = Number.POSITIVE_INFINITY;
  private idleFrames = 0;
  private strayFrames = 0;
  private offWayFrames = 0;

  constructor(prediction: HeroPrediction, shown: ShownHero, connection: ConnectionQuality) {
    this.prediction = prediction;
    this.shown = shown;
    this.connection = connection;
  }

  reset(): void {
    this.settled = STANDING;
    this.settledHoldUntilMs = 0;
    this.lastFrameMs = undefined;
    this.wasAlive = false;
    this.wasStopped = false;
    this.controlEndMs = Number.POSITIVE_INFINITY;
    this.idleFrames = 0;
    this.strayFrames = 0;
    this.offWayFrames = 0;
    this.shown.reset();
    this.lastReconcile = { errorDist: 0, action: 'ignore' };
  }

  // ---------------------------------------------------------------- frames

  /** Processes the hero's entity in a new frame, together with the last order included in it. */
  noteFrame(hero: WireEntity, ackSeq: number, nowMs: number): void {
    const { prediction } = this;
    const { walk, orders } = prediction;
    if (hero.selfDetail) walk.speed = Math.max(100, hero.selfDetail.ms);
    const clockMs = prediction.initialized ? walk.timeMs : nowMs;
    const hasNews = this.settleOrders(ackSeq, nowMs);
    const hasHopped = this.hasHopped(hero);
    this.noteHabits(hero, hasNews);

    const { frameAtMs, untilMs } = this.replaySpan(clockMs);
    const { x, y } = walk;
    walk.placeAt(hero.x, hero.y, hero.facing, frameAtMs);
    if (walk.hasLostWay(this.settled)) {
      this.settled = prediction.replanned(this.settled, hero.x, hero.y);
    }
    walk.follow(this.settled);
    this.noteStraying(hero);
    this.holdAsShown(hero, frameAtMs);
    if (orders.length === 0) this.keepHeading(hero);
    for (let i = 0; i < orders.length; i++) {
      const order = orders[i]!;
      walk.walkUntil(clamp(order.sentAtMs, walk.timeMs, untilMs));
      prediction.begin(order);
    }
    walk.walkUntil(untilMs);
    walk.timeMs = clockMs;

    const isFresh = !prediction.initialized || hasHopped || (hero.alive && !this.wasAlive);
    prediction.initialized = true;
    this.judge(x, y, isFresh, clamp((nowMs - (this.lastFrameMs ?? nowMs - 50)) / 1000, 0.016, 0.25));
    this.lastFrameMs = nowMs;
    this.lastX = hero.x;
    this.lastY = hero.y;
    this.wasAlive = hero.alive;
  }

  /** Moves confirmed orders from the list of pending ones to the current movement. */
  private settleOrders(ackSeq: number, nowMs: number): boolean {
    const { orders } = this.prediction;
    const { rttMs } = this.connection;
    let covered = 0;
    while (covered < orders.length && isCovered(orders[covered]!, ackSeq, nowMs, rttMs)) covered++;
    if (covered === 0) return false;
    let course = this.settled;
    for (let i = 0; i < covered; i++) {
      const order = orders[i]!;
      course = order.course ?? course;
      if (order.holdMs > 0) this.settledHoldUntilMs = order.sentAtMs + order.holdMs;
    }
    // The match planned the path from its own position of the hero, so it may lead around another corner.
    if (course !== this.settled) {
      this.settled = this.prediction.replanned(course, this.lastX, this.lastY);
    }
    orders.splice(0, covered);
    return true;
  }

  /**
   * The client time to which the frame corresponds, and the time until which the hero is simulated from it.
   */
  private replaySpan(clockMs: number): { frameAtMs: number; untilMs: number } {
    const { rttMs } = this.connection;
    const longestMs = rttMs > LOOKAHEAD.farFromRttMs ? LOOKAHEAD.farMs : LOOKAHEAD.nearMs;
    const lookaheadMs = Math.min(longestMs, (rttMs + TICK_MS) / 2);
    const { extraMs, leastMs, mostMs } = ORDER_REPLAY;
    const firstOrderMs = this.prediction.orders[0]?.sentAtMs ?? clockMs;
    return {
      frameAtMs: Math.min(firstOrderMs, clockMs - lookaheadMs),
      untilMs: Math.min(clockMs, firstOrderMs + clamp(lookaheadMs + extraMs, leastMs, mostMs)),
    };
  }

  private hasHopped({ x, y, animState }: WireEntity): boolean {
    return animState !== AnimState.Dash && dist(x, y, this.lastX, this.lastY) > HOP_DISTANCE;
  }

  private noteHabits({ alive, animState, ccFlags }: WireEntity, hasNews: boolean): void {
    const isStopped = !alive || animState === AnimState.Dash || (ccFlags & STOPPING_CC) !== 0;
    if (isStopped && !this.wasStopped && !hasNews) this.settled = STANDING;
    this.wasStopped = isStopped;
    this.idleFrames = animState === AnimState.Idle && !hasNews ? this.idleFrames + 1 : 0;
  }

  /** Detects movement for which the player gave no order; its cause is unknown to the client. */
  private noteStraying({ animState, alive, ccFlags }: WireEntity): void {
    const { walk, orders } = this.prediction;
    const isStraying = animState === AnimState.Run && !walk.isGoing && orders.length === 0;
    this.strayFrames = isStraying ? this.strayFrames + 1 : 0;
    this.shown.setCarried(
      !alive ||
        animState === AnimState.Dash ||
        (ccFlags & (CARRYING_CC | AI_TAKEOVER)) !== 0 ||
        this.strayFrames > FEW_FRAMES,
    );
  }

  /**
   * The match steers heroes around other units, which the prediction does not know. If the hero deviates
   * from its path, it is assumed to continue in that direction.
   */
  private keepHeading({ x, y }: WireEntity): void {
    const { walk } = this.prediction;
    const next = walk.waypoints[0];
    const dx = x - this.lastX;
    const dy = y - this.lastY;
    const moved = Math.hypot(dx, dy);
    const distance = next ? dist(x, y, next.x, next.y) : 0;
    const isOffWay =
      next !== undefined &&
      moved > NO_MOVE &&
      dx * (next.x - x) + dy * (next.y - y) < SAME_HEADING * moved * distance;
    this.offWayFrames = isOffWay ? this.offWayFrames + 1 : 0;
    if (this.offWayFrames > FEW_FRAMES) walk.analogDir = { x: dx / moved, y: dy / moved };
  }

  /** Keeps the hero standing as long as the frame requires it. */
  private holdAsShown(hero: WireEntity, frameAtMs: number): void {
    const { walk } = this.prediction;
    const { ccFlags, castRemainDeci, castSkillId, animState } = hero;
    const isAttacking = isAttackState(animState);
    if ((ccFlags & PREDICTION_BLOCKING_CC) === 0) this.controlEndMs = Number.POSITIVE_INFINITY;
    if (this.shown.isCarried) walk.hold(Number.POSITIVE_INFINITY);
    else if ((ccFlags & PREDICTION_BLOCKING_CC) !== 0) walk.hold(this.endOfControl(hero, frameAtMs));
    else if ((ccFlags & RECALLING) !== 0) walk.hold(Number.POSITIVE_INFINITY, true);
    else if (castSkillId !== 0) {
      const shownEndMs = frameAtMs + castRemainDeci * 100;
      const isOwnCast = castSkillId < PLAIN_CASTS_BELOW;
      walk.hold(isOwnCast ? Math.max(shownEndMs, this.settledHoldUntilMs) : shownEndMs);
    } else if (this.idleFrames >= FEW_FRAMES || (isAttacking && this.settled.hunt)) {
      walk.hold(Number.POSITIVE_INFINITY, true);
    } else walk.hold(0);
  }

  /**
   * The remaining time of crowd control is sent rounded up to fifths of a second, so the earliest end of
   * all frames is the most accurate.
   */
  private endOfControl({ buffs }: WireEntity, frameAtMs: number): number {
    const icon = buffs.find(({ iconId }) => iconId >= BUFF_ICON_CC_BASE);
    if (!icon) return Number.POSITIVE_INFINITY;
    const toldMs = frameAtMs + icon.remDeci * 100;
    const isAnother = toldMs > this.controlEndMs + 250;
    this.controlEndMs = isAnother ? toldMs : Math.min(this.controlEndMs, toldMs);
    return this.controlEndMs;
  }

  /**
   * The simulation has ended at the corrected position. Unless the error is large, returns to the earlier
   * position and moves it slightly towards the corrected one.
   */
  private judge(fromX: number, fromY: number, isFresh: boolean, dtSec: number): void {
    const { walk, orders, vx, vy } = this.prediction;
    const { x, y } = walk;
    const widening = clamp((this.connection.rttMs - 140) / 160, 0, 1);
    const errorDist = isFresh || this.shown.isCarried ? 0 : dist(fromX, fromY, x, y);
    if (isFresh || errorDist > RECONCILE_SNAP_DIST + 130 * widening) {
      this.lastReconcile = { errorDist, action: 'snap' };
      this.shown.jump();
      return;
    }
    const isSmall = errorDist < RECONCILE_IGNORE_DIST + 20 * widening;
    this.lastReconcile = { errorDist, action: isSmall ? 'ignore' : 'smooth' };
    if (this.shown.isCarried) return;
    const isResting = vx === 0 && vy === 0 && orders.length === 0;
    const smallRate = isResting && errorDist > AT_REST ? PULL_RATE.resting : 0;
    const rate = isSmall ? smallRate : widening > 0.3 ? PULL_RATE.far : PULL_RATE.near;
    const pull = 1 - Math.exp(-rate * dtSec);
    walk.shiftTo(fromX + (x - fromX) * pull, fromY + (y - fromY) * pull);
    this.shown.hideError(fromX - walk.x, fromY - walk.y);
  }
}

/**
 * Frames contain 0 before any order has been received, but the first order of a session also has number 0.
 */
function isCovered(
  order: { seq: number; sentAtMs: number },
  ackSeq: number,
  nowMs: number,
  rttMs: number,
): boolean {
  if (order.seq === 0 && ackSeq === 0) return nowMs - order.sentAtMs > rttMs + 100;
  const ahead = (order.seq - ackSeq + SEQ_SPAN) % SEQ_SPAN;
  return ahead === 0 || ahead >= SEQ_SPAN / 2;
}
