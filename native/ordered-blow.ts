import { attackSearchRange } from '#client/touch-hud/targeting/attack-targets';
import { computeLocalAaTimings } from '#client/touch-hud/targeting/attack-timings';
import { isFoundWithin } from '#client/touch-hud/targeting/unit-order';
import type { HostInput } from '#native/tapped-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, isCastState } from '#shared/wire/wire-enums';

/** Orders don't arrive evenly, and the match counts in ticks. */
const SLACK_MS = 110;

/**
 * The blow that the player has ordered. The joystick waits for it, because it repeats its orders all the time and would
 * take the blow back.
 */
export class OrderedBlow {
  private windupMs = 0;
  private endMs = 0;
  private readyMs = 0;

  isAwaited(nowMs: number): boolean {
    return nowMs < this.endMs;
  }

  /** Nothing waits for a blow that can't begin at once. */
  order(targetId: number, { hero, units, self }: HostInput, nowMs: number): void {
    const target = units.find(({ id }) => id === targetId);
    if (!self || !target || nowMs < this.readyMs) return;
    if (!isFoundWithin(hero, target, attackSearchRange('normal', self.attackRange, hero.radius, true)))
      return;
    const { periodSec, windupSec } = computeLocalAaTimings(hero, self, self.attackSpeed);
    this.windupMs = 1000 * windupSec + SLACK_MS;
    this.endMs = nowMs + this.windupMs;
    this.readyMs = nowMs + 1000 * periodSec;
  }

  /** The blow only begins after a skill, which may also ready it anew. */
  step(hero: InterpolatedUnit, nowMs: number): void {
    if (!isCasting(hero)) return;
    this.readyMs = 0;
    if (this.isAwaited(nowMs)) this.endMs = nowMs + this.windupMs;
  }
}

export function isCasting({ animState }: InterpolatedUnit): boolean {
  return isCastState(animState) || animState === AnimState.Dash;
}
