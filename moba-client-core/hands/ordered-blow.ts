import { reaches } from '#client/hands/attack-choice';
import { computeLocalAaTimings } from '#client/hands/attack-timings';
import type { Striker } from '#client/hands/moment';
import { windupRangeSlack } from '#core/combat/auto-attacks';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import { EARLY_TAP_MS } from '#shared/input/early-taps';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, isAttackState, isCastState } from '#shared/wire/wire-enums';

/** The match counts in ticks, and orders don't arrive evenly. */
const SLACK_MS = 110;
const LONGEST_WAIT_MS = 750;
/** Attack orders may be sent this long before the hero can attack again. */
const READY_LEAD_MS = 90;

interface Line {
  jitterMs: number;
  /** From an order to the picture that shows its result. */
  answerDelayMs: number;
}

/**
 * The blow that the player has ordered. The joystick waits for it, because it repeats its orders all the time and would
 * take the blow back.
 */
export class OrderedBlow {
  /** When the match will allow the hero's next attack, or 0 for now. */
  readyAtMs = 0;
  targetId = 0;
  private orderedAtMs = -Infinity;
  private endMs = 0;
  /** Until then, the match may have carried the blow out without having reported it. */
  private reportMs = 0;

  isAwaited(nowMs: number): boolean {
    return nowMs < this.endMs;
  }

  /** If ordered too early, the hero would stop and wait for the attack. */
  isReady(striker: Striker, nowMs: number): boolean {
    const nextAtMs = nowMs < this.reportMs ? this.nextAtMs(striker) : 0;
    return !this.isAwaited(nowMs) && nowMs >= Math.max(nextAtMs, this.readyAtMs) - READY_LEAD_MS;
  }

  /** Whether a tap that comes too early means the next blow. */
  isNext(striker: Striker, nowMs: number): boolean {
    const leftMs = Math.max(this.nextAtMs(striker), this.readyAtMs) - nowMs;
    return leftMs < EARLY_TAP_MS || isBusy(striker.hero);
  }

  /** When the hero can strike again after the last order. */
  nextAtMs(striker: Striker): number {
    return this.orderedAtMs + 1000 * computeLocalAaTimings(striker).periodSec;
  }

  /** To be called for a blow that can begin at once. */
  order(striker: Striker, { id }: InterpolatedUnit, line: Line & { nowMs: number }): void {
    this.targetId = id;
    this.orderedAtMs = line.nowMs;
    this.endMs = Math.max(line.nowMs, this.readyAtMs) + waitMs(striker, 2 * line.jitterMs);
    this.reportMs = this.endMs + line.answerDelayMs;
  }

  /**
   * The joystick also waits for a blow that only begins after a skill or stun, but for none that will miss, nor for one
   * that a stun has taken back.
   */
  step(striker: Striker | undefined, units: readonly InterpolatedUnit[], nowMs: number): void {
    if (!this.isAwaited(nowMs)) return;
    const target = units.find(({ id }) => id === this.targetId);
    const isLater = striker !== undefined && isBusy(striker.hero);
    const slack = isLater ? 0 : windupRangeSlack('melee');
    if (!striker || !target?.alive || !target.visible || !reaches(striker, target, slack)) this.forget();
    else if (isLater) {
      this.endMs = Math.max(this.endMs, nowMs + waitMs(striker, 0));
      this.reportMs = Math.max(this.reportMs, nowMs + SLACK_MS);
    } else if (nowMs >= this.reportMs && !isAttackState(striker.hero.animState)) this.forget();
  }

  /** The match has reported the end of the windup, which is as old as the answer to an order. */
  confirm(striker: Striker, nowMs: number, answerDelayMs: number): void {
    const { periodSec, windupSec } = computeLocalAaTimings(striker);
    this.readyAtMs = nowMs + 1000 * (periodSec - windupSec) - answerDelayMs;
    this.forget();
  }

  /** A skill allows the next attack at once. */
  ready(): void {
    this.readyAtMs = 0;
    this.orderedAtMs = -Infinity;
  }

  forget(): void {
    this.endMs = this.reportMs = 0;
  }
}

/** Whether the hero can only strike later. */
export function isBusy({ animState, ccFlags }: InterpolatedUnit): boolean {
  return isCastState(animState) || animState === AnimState.Dash || (ccFlags & CC_MASK_DISABLING) !== 0;
}

function waitMs(striker: Striker, jitterMs: number): number {
  return Math.min(1000 * computeLocalAaTimings(striker).windupSec + SLACK_MS + jitterMs, LONGEST_WAIT_MS);
}
