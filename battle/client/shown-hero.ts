import type { HeroPrediction } from '#battle/client/hero-prediction';
import { clamp } from '#core/kernel/geometry';
import { MOVING_SPEED, NORMAL_MOVE_SPEED } from '#shared/projection/unit-status';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/**
 * Position errors of a walking hero can be corrected unnoticed up to this speed, in map units per second.
 */
const GENTLE_SPEED = 85;
// Share of an error that is corrected per second.
const SMALL_ERROR_RATE = 8;
const LARGE_ERROR_RATE = 1.7;
const LONGEST_DASH = 900;

const THROWN = WireCcFlags.KNOCKBACK | WireCcFlags.PULL;

/**
 * Where the local hero is displayed: at its predicted position, or at the one in the frames while the match
 * moves it. Errors of the prediction are corrected gradually while the hero walks.
 */
export class ShownHero {
  isCarried = false;

  private readonly prediction: HeroPrediction;
  private x = 0;
  private y = 0;
  /** Remaining correction of earlier errors. */
  private offsetX = 0;
  private offsetY = 0;
  private hasChangedHands = false;
  /** The offset comes from a dash and is reduced at the dash's speed. */
  private rushSpeed = 0;
  private lastStepSec = 0;

  constructor(prediction: HeroPrediction) {
    this.prediction = prediction;
  }

  reset(): void {
    this.isCarried = false;
    this.jump();
  }

  /** Displays the hero at its correct position immediately. */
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

  /** Hides a correction of the predicted position by a temporary offset. */
  hideError(backX: number, backY: number): void {
    if (this.isCarried || this.hasChangedHands) return;
    this.offsetX += backX;
    this.offsetY += backY;
  }

  /** Reduces the offset: slowly enough to be unnoticed, faster if it would be visible anyway. */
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

  /** Moves the hero's displayed unit to the position its player expects. */
  present(unit: InterpolatedUnit): void {
    const { prediction, isCarried } = this;
    const { walk, vx, vy } = prediction;
    if (!prediction.initialized) return;
    if (this.hasChangedHands) this.goOnFromHere(unit);
    // The hero has respawned, but the displayed frame is older.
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

  /** When changing between predicted and received position, continues from where the hero was displayed. */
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
