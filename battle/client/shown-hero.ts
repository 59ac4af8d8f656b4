import type { HeroPrediction } from '#battle/client/hero-prediction';
import { clamp } from '#core/kernel/geometry';
import { MOVING_SPEED, NORMAL_MOVE_SPEED } from '#shared/projection/unit-status';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/** A walking hero that drifts by less, in map units per second, seems to walk as it should. */
const GENTLE_SPEED = 85;
// Shares of an error that fade per second.
const SMALL_ERROR_RATE = 8;
const LARGE_ERROR_RATE = 1.7;
const LONGEST_DASH = 900;

const THROWN = WireCcFlags.KNOCKBACK | WireCcFlags.PULL;

/**
 * Where the player sees the local hero: at its predicted place, or, while the match carries it off by rules of its
 * own, where the frames show it. Errors of the prediction never show at once: the hero glides into its true place
 * while it walks.
 */
export class ShownHero {
  isCarried = false;

  private readonly prediction: HeroPrediction;
  private x = 0;
  private y = 0;
  /** What is left of past errors. */
  private offsetX = 0;
  private offsetY = 0;
  private hasChangedHands = false;
  /** The offset is the rest of a dash, which goes on as fast as the dash. */
  private rushSpeed = 0;
  private lastStepSec = 0;

  constructor(prediction: HeroPrediction) {
    this.prediction = prediction;
  }

  reset(): void {
    this.isCarried = false;
    this.jump();
  }

  /** The hero is shown at its true place at once. */
  jump(): void {
    this.offsetX = 0;
    this.offsetY = 0;
    this.rushSpeed = 0;
    this.hasChangedHands = false;
    this.x = this.prediction.walk.x;
    this.y = this.prediction.walk.y;
  }

  setCarried(isCarried: boolean): void {
    if (isCarried !== this.isCarried) this.hasChangedHands = true;
    this.isCarried = isCarried;
  }

  /** The predicted place has moved by that much, which the player need not see. */
  hideError(backX: number, backY: number): void {
    if (this.isCarried || this.hasChangedHands) return;
    this.offsetX += backX;
    this.offsetY += backY;
  }

  /** Lets errors fade: slowly enough to go unseen, faster where nothing could hide them. */
  step(dtSec: number): void {
    this.lastStepSec = dtSec;
    const offset = Math.hypot(this.offsetX, this.offsetY);
    if (offset === 0) return;
    const gentle = Math.min(GENTLE_SPEED, SMALL_ERROR_RATE * offset);
    const speed = Math.max(gentle, LARGE_ERROR_RATE * offset, this.rushSpeed);
    const left = Math.max(0, 1 - (speed * dtSec) / offset);
    if (left === 0) this.rushSpeed = 0;
    this.offsetX *= left;
    this.offsetY *= left;
  }

  place(): { x: number; y: number; facing: number } {
    return { x: this.x, y: this.y, facing: this.prediction.walk.facing };
  }

  /** Puts the hero's unit, as the frames show it, where its player expects it. */
  present(unit: InterpolatedUnit): void {
    const { prediction, isCarried } = this;
    const { walk, vx, vy } = prediction;
    if (!prediction.initialized) return;
    if (this.hasChangedHands) this.goOnFromHere(unit);
    // The hero lives again, but the screen is not there yet.
    if (!isCarried && !unit.alive) return;
    const place = isCarried ? unit : walk;
    this.x = place.x + this.offsetX;
    this.y = place.y + this.offsetY;
    unit.x = this.x;
    unit.y = this.y;
    if (isCarried) return;
    unit.vx = vx;
    unit.vy = vy;
    unit.facing = walk.facing;
    if (unit.animState !== AnimState.Idle && unit.animState !== AnimState.Run) return;
    const speed = Math.hypot(vx, vy);
    const isMoving = speed > MOVING_SPEED;
    unit.animState = isMoving ? AnimState.Run : AnimState.Idle;
    unit.animRate = isMoving ? clamp(speed / NORMAL_MOVE_SPEED, 0.45, 2.2) : 1;
  }

  /** The other side now says where the hero is; its motion goes on from where it was shown. */
  private goOnFromHere(unit: InterpolatedUnit): void {
    const { prediction, isCarried, lastStepSec } = this;
    const place = isCarried ? unit : prediction.walk;
    const motion = isCarried ? unit : prediction;
    this.hasChangedHands = false;
    this.offsetX = this.x + motion.vx * lastStepSec - place.x;
    this.offsetY = this.y + motion.vy * lastStepSec - place.y;
    const wasDashing = unit.animState === AnimState.Dash || (unit.ccFlags & THROWN) !== 0;
    this.rushSpeed = !isCarried && wasDashing ? Math.hypot(unit.vx, unit.vy) : 0;
    if (Math.hypot(this.offsetX, this.offsetY) > LONGEST_DASH) this.jump();
  }
}
