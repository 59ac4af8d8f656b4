import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { CC_MASK_UNREACHABLE } from '#core/model/crowd-control';
import type { TargetPriority } from '#shared/hud/hud-display-config';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isPickup } from '#shared/wire/template-visuals';

/** Negative if the first unit is the better target. At 0 the next criterion decides. */
export type UnitOrder = (a: InterpolatedUnit, b: InterpolatedUnit) => number;

/** If the order is undecided, the lower id wins. */
export function firstBy(units: readonly InterpolatedUnit[], order: UnitOrder): InterpolatedUnit | null {
  let best: InterpolatedUnit | null = null;
  for (const unit of units) if (!best || (order(unit, best) || unit.id - best.id) < 0) best = unit;
  return best;
}

/** Prefers the lower value, unless the difference is within the tolerance. */
export function preferLower(a: number, b: number, tolerance = 0): number {
  return Math.abs(a - b) > tolerance ? a - b : 0;
}

/** Prefers a unit with the quality over one without. */
export function preferHaving(a: boolean | undefined, b: boolean | undefined): number {
  return Number(b ?? false) - Number(a ?? false);
}

/** Prefers the weaker unit by the player's target priority. "smart" compares the share of health. */
export function preferWeaker(priority: TargetPriority, a: InterpolatedUnit, b: InterpolatedUnit): number {
  if (priority === 'lowest_hp') return preferLower(a.hp, b.hp, 1);
  return priority === 'lowest_hp_pct' || priority === 'smart'
    ? preferLower(hpShare(a), hpShare(b), 0.005)
    : 0;
}

export function bearingOf(from: Readonly<Vec2>, to: Readonly<Vec2>): number {
  return Math.atan2(to.y - from.y, to.x - from.x);
}

/** Whether the unit is alive, visible and at least partly inside the range. */
export function isFoundWithin(caster: Vec2, unit: InterpolatedUnit, range: number): boolean {
  if (!unit.alive || !unit.visible || unit.kind === 'flag' || isPickup(unit)) return false;
  return distanceBetween(caster, unit) <= range + unit.radius;
}

export function isTargetable(unit: InterpolatedUnit): boolean {
  return (unit.ccFlags & CC_MASK_UNREACHABLE) === 0 && !isPickup(unit);
}
