import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/**
 * A tap on attack while the hero is steered. As in a match, it waits for the end of a skill or stun, and the hero only
 * walks on when the blow has landed.
 */
export class WaitingTap {
  private isWaiting = false;
  /** In trials, a blow only begins in the step after the skill or stun. */
  private wasBusy = false;

  /** Called in every step. Returns whether the hero attacks. */
  step(hero: Unit | undefined, isTapped = false): boolean {
    const isStunned = hero !== undefined && (hero.ccMask & CC_MASK_DISABLING) !== 0;
    const isBusy = Boolean(hero?.castState || hero?.activeDash || isStunned);
    const isStriking = hero?.autoAttack.phase === 'windup';
    this.isWaiting = isTapped || (this.isWaiting && (isBusy || this.wasBusy || isStriking));
    this.wasBusy = isBusy;
    return this.isWaiting;
  }
}
