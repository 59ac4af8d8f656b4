import { TICK_DT } from '#core/model/basics';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** A tap at most this long before the hero can strike again means the next blow. */
const EARLY_SEC = 0.2;

/**
 * A tap on attack. As in a match, it waits for the end of a skill or stun and until the hero can strike again, and a
 * stick that is pushed only moves him when the blow has landed.
 */
export class WaitingTap {
  private isWaiting = false;
  /** In trials, a blow only begins in the step after the skill or stun. */
  private wasBusy = false;
  private wasStriking = false;

  /** Called in every step. Returns whether the hero attacks. */
  step(hero: Unit | undefined, isTapped = false): boolean {
    if (!hero) return isTapped;
    const { phase, cooldownRemaining } = hero.autoAttack;
    const isRecovering = cooldownRemaining > TICK_DT;
    const isStunned = (hero.ccMask & CC_MASK_DISABLING) !== 0;
    const isNearlyReady = isRecovering && cooldownRemaining <= EARLY_SEC;
    const isBusy = hero.castState !== null || hero.activeDash !== null || isStunned || isNearlyReady;
    const isStriking = phase === 'windup';
    const hasStruck = this.wasStriking && phase === 'backswing';
    const isElsewhere = hero.pendingCast !== null || hero.channelState !== null;
    this.isWaiting &&= !hasStruck && !isElsewhere && (isBusy || this.wasBusy || isStriking);
    this.isWaiting ||= isTapped;
    this.wasBusy = isBusy;
    this.wasStriking = isStriking;
    // Whoever attacked too early would stop.
    return this.isWaiting && !isRecovering;
  }

  /** For orders that count more than the blow. */
  forget(): void {
    this.isWaiting = false;
  }
}
