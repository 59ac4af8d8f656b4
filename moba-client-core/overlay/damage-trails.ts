import { isSuperMinion } from '#client/units/unit-scale';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const HOLD_SEC = 0.14;
const DRAIN_SEC = 0.24;
/** Share of the maximum health that the trail loses per second, at least. */
const SLOWEST_DRAIN = 0.55;
/** A smaller difference is only a rounding error. */
const HEALTH_ROUNDING = 0.5;

/** The part of a health bar that was just lost and is still draining away. */
export interface DamageTrail {
  delayedHp: number;
  lastHp: number;
  holdSec: number;
  /** Health per second. */
  drainRate: number;
  /** The largest gap since this trail began. */
  peakGap: number;
  /** Whether its unit had a bar in this frame. */
  isSeen: boolean;
}

type TrailedUnit = Pick<InterpolatedUnit, 'id' | 'hp' | 'maxHp'>;

/** Only for units that take several hits to kill. */
export function shouldShowDamageTrail(unit: InterpolatedUnit): boolean {
  if (unit.kind === 'monster') return unit.isLarge === true || unit.isEpic === true;
  return unit.kind === 'hero' || isStructure(unit) || isSuperMinion(unit);
}

export class DamageTrails {
  private readonly trails = new Map<number, DamageTrail>();

  get(unitId: number): DamageTrail | undefined {
    return this.trails.get(unitId);
  }

  update(unit: TrailedUnit, dtSec: number): void {
    const { id, hp } = unit;
    const trail = this.trails.get(id);
    if (!trail) {
      this.trails.set(id, { delayedHp: hp, lastHp: hp, holdSec: 0, drainRate: 0, peakGap: 0, isSeen: true });
      return;
    }
    trail.isSeen = true;
    if (hp < trail.lastHp - HEALTH_ROUNDING) takeHit(trail, hp);
    else if (hp >= trail.delayedHp - HEALTH_ROUNDING) end(trail, hp);
    if (trail.delayedHp > hp + HEALTH_ROUNDING) drain(trail, unit, dtSec);
    trail.lastHp = hp;
  }

  /**
   * Forgets units that had no bar since the last call, so that a unit that comes back into view shows no old
   * damage.
   */
  forgetUnseen(): void {
    this.trails.forEach(forgetIfUnseen);
  }

  clear(): void {
    this.trails.clear();
  }
}

function forgetIfUnseen(trail: DamageTrail, id: number, trails: Map<number, DamageTrail>): void {
  if (trail.isSeen) trail.isSeen = false;
  else trails.delete(id);
}

function takeHit(trail: DamageTrail, hp: number): void {
  if (trail.delayedHp > trail.lastHp + HEALTH_ROUNDING) {
    const gap = trail.delayedHp - hp;
    trail.peakGap = Math.max(trail.peakGap, gap);
    if (trail.drainRate > 0) trail.drainRate = Math.max(trail.drainRate, gap / DRAIN_SEC);
    return;
  }
  trail.delayedHp = trail.lastHp;
  trail.holdSec = HOLD_SEC;
  trail.drainRate = 0;
  trail.peakGap = Math.max(1, trail.delayedHp - hp);
}

function drain(trail: DamageTrail, { hp, maxHp }: TrailedUnit, dtSec: number): void {
  const held = Math.min(trail.holdSec, dtSec);
  trail.holdSec -= held;
  const left = dtSec - held;
  if (left <= 0 || trail.holdSec > 0) return;
  if (trail.drainRate === 0) {
    trail.drainRate = Math.max(SLOWEST_DRAIN * Math.max(1, maxHp), (trail.delayedHp - hp) / DRAIN_SEC);
  }
  trail.delayedHp = Math.max(hp, trail.delayedHp - trail.drainRate * left);
  if (trail.delayedHp <= hp + HEALTH_ROUNDING) end(trail, hp);
}

function end(trail: DamageTrail, hp: number): void {
  trail.delayedHp = hp;
  trail.holdSec = 0;
  trail.drainRate = 0;
  trail.peakGap = 0;
}
