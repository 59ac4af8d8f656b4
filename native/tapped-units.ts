import type { Moment } from '#client/hands/moment';
import { isAttackable } from '#client/targeting/attack-targets';
import { firstBy, isFoundWithin } from '#client/targeting/unit-order';
import { clamp, distanceBetween } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** An input of the player with the data needed to interpret it. */
export interface HostInput extends Vec2, Moment {
  /** Its meaning depends on the kind of input. */
  n: number;
  /** Where the hero was when the player gave it. */
  from: Vec2;
}

/** Maximum distance between a tap and a unit. */
const TAP_RADIUS = 145;
const TAP_MARGIN = 40;
/** Penalty for units not under the tap, which are compared by their distance to the hero. */
const OFF_TAP = 500;
/** Penalty for all but heroes. */
const NO_HERO = 170;

export function onMap({ x, y }: Vec2): Vec2 {
  return { x: clamp(x, 0, MAP_EXTENT), y: clamp(y, 0, MAP_EXTENT) };
}

/** For a button that is tapped, not dragged, the shells give the hero's own place, as rounded as they know it. */
export function isTap(input: Pick<HostInput, 'hero' | 'x' | 'y'>): boolean {
  return distanceBetween(input.hero, input) < 1;
}

/** The nearest enemy under the tap. */
export function findTapped(input: HostInput): InterpolatedUnit | null {
  const distance = (unit: InterpolatedUnit) => distanceBetween(unit, input);
  const isMeant = (unit: InterpolatedUnit) =>
    distance(unit) <= Math.max(TAP_RADIUS, unit.radius + TAP_MARGIN) && isAttackable(input.hero, unit);
  const pool = input.units.filter((unit) => unit.alive && unit.visible && isMeant(unit));
  return firstBy(pool, (a, b) => distance(a) - distance(b));
}

/** The unit under the tap, else the one nearest to the hero. */
export function pickNearPoint(
  input: HostInput,
  range: number,
  accepts: (unit: InterpolatedUnit) => boolean,
): InterpolatedUnit | null {
  const score = (unit: InterpolatedUnit) => {
    const fromTap = distanceBetween(unit, input);
    const isTapped = fromTap < Math.max(TAP_RADIUS, unit.radius);
    return (
      (isTapped ? fromTap : OFF_TAP + distanceBetween(unit, input.hero)) +
      (unit.kind === 'hero' ? 0 : NO_HERO)
    );
  };
  const pool = input.units.filter((unit) => isFoundWithin(input.hero, unit, range) && accepts(unit));
  return firstBy(pool, (a, b) => score(a) - score(b));
}
