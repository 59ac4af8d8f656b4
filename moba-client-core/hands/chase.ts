import type { Moment } from '#client/hands/moment';
import { reaches } from '#client/hands/ordered-blow';
import { attackSearchRange } from '#client/touch-hud/targeting/attack-targets';
import { isFoundWithin } from '#client/touch-hud/targeting/unit-order';
import { DEFAULT_ATTACK_RANGE } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Cosine of the largest angle between the joystick and the way to the enemy. */
const TOWARD = 0.5;
/** A tap that another one follows within this time means the enemy. A single tap means the minion. */
const NEXT_TAP_MS = 350;

/**
 * Whoever steers at a locked hero just out of reach runs after him, and his taps spare the minions that he passes. Or he
 * farms, and has forgotten the lock: that shows when no second tap follows.
 */
export class Chase {
  private spared: { id: number; untilMs: number } | null = null;

  /** Whether this is a minion on the way. Last hits are always meant. */
  passes({ hero, self, stick, units, lockedId }: Moment, { kind, hp }: InterpolatedUnit): boolean {
    if (!stick || !lockedId || kind !== 'minion' || hp <= (self?.ad ?? 0)) return false;
    const locked = units.find(({ id }) => id === lockedId);
    if (locked?.kind !== 'hero') return false;
    const ahead = (locked.x - hero.x) * stick.x + (locked.y - hero.y) * stick.y;
    const range = attackSearchRange('normal', self?.attackRange ?? DEFAULT_ATTACK_RANGE, hero.radius, false);
    return ahead > TOWARD * distanceBetween(hero, locked) && isFoundWithin(hero, locked, range);
  }

  spare({ id }: InterpolatedUnit, nowMs: number): void {
    this.spared = { id, untilMs: nowMs + NEXT_TAP_MS };
  }

  forget(): void {
    this.spared = null;
  }

  /** The spared minion, once it turns out that the last tap has meant it. A held button tries again by itself. */
  takeMeant(moment: Moment, isHeld: boolean, nowMs: number): InterpolatedUnit | undefined {
    const { spared } = this;
    if (!spared) return undefined;
    const minion = moment.units.find(({ id }) => id === spared.id);
    const isOpen = nowMs < spared.untilMs && minion && (isHeld || this.passes(moment, minion));
    if (isOpen) return undefined;
    this.spared = null;
    return !isHeld && minion?.alive && reaches(moment, minion, 0) ? minion : undefined;
  }
}
