import type { GameClient } from '#client/game-client/game-client';
import { attackSearchRange } from '#client/touch-hud/targeting/attack-targets';
import type { Striker } from '#client/touch-hud/targeting/attack-timings';
import { reaches } from '#client/touch-hud/targeting/ordered-blow';
import { isFoundWithin } from '#client/touch-hud/targeting/unit-order';
import { DEFAULT_ATTACK_RANGE } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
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

  constructor(private readonly client: GameClient) {}

  /** Whether this is a minion on the way. Last hits are always meant. */
  passes({ hero, self }: Striker, { kind, hp }: InterpolatedUnit, steering: Vec2 | undefined): boolean {
    const { latestUnitById, touch } = this.client;
    const locked = latestUnitById.get(touch.targets.lockedTargetId ?? 0);
    if (!steering || kind !== 'minion' || hp <= (self?.ad ?? 0)) return false;
    if (locked?.kind !== 'hero') return false;
    const ahead = (locked.x - hero.x) * steering.x + (locked.y - hero.y) * steering.y;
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
  takeMeant(striker: Striker, steering: Vec2 | undefined, nowMs: number): InterpolatedUnit | undefined {
    const { spared } = this;
    if (!spared) return undefined;
    const { latestUnitById, touch } = this.client;
    const minion = latestUnitById.get(spared.id);
    const isHeld = touch.attacks.heldMode !== null;
    const isOpen = nowMs < spared.untilMs && minion && (isHeld || this.passes(striker, minion, steering));
    if (isOpen) return undefined;
    this.spared = null;
    return !isHeld && minion?.alive && reaches(striker, minion, 0) ? minion : undefined;
  }
}
