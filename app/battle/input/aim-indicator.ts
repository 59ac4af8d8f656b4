/*
 * Works out which indicator belongs on the ground for a skill being aimed, and where.
 * `describeAim` takes the slot's spec and the current scene, looks at the shape first and then at
 * the target type, and returns a plain description without drawing or storing anything. Skills
 * aimed at units or points have their own helpers, which snap to a unit or pull the point into
 * range. `aimAngle` supplies the direction for these descriptions and for the casts themselves.
 */
import type { SlotSpec } from '#app/battle/input/cast-slots';
import { pointInPolygon } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Maximum length of an indicator, even if the skill reaches farther. */
const LONGEST = { shot: 2500, unit: 3500, point: 4000 };
/**
 * 72 degrees, for cones whose spec gives no angle.
 */
const USUAL_CONE_RAD = 0.4 * Math.PI;
/**
 * Added to the unit's own radius, so that the ring surrounds it: a radius of 65 gives 120.
 */
const SNAP_MARGIN = 55;
const UNSNAPPED_RADIUS = 120;
/**
 * How far beyond a bush's radius a point may lie and still be tested against its polygon.
 */
const BUSH_SLACK = 40;

export interface AimScene {
  hero: InterpolatedUnit;
  /** The point below the pointer. */
  point: Vec2;
  /**
   * Undefined until the first point of a vector cast has been set.
   */
  vectorStart: Vec2 | undefined;
  bushes: readonly MapBush[];
  /** Only called if the skill needs a unit. */
  pickUnit(): InterpolatedUnit | undefined;
}

type AimBase = Pick<IndicatorSpec, 'originX' | 'originY' | 'tone'> & { angle: number };

/** Describes the indicator on the ground while a skill is being aimed. */
export function describeAim(spec: SlotSpec, scene: AimScene): IndicatorSpec {
  // The order of the checks matters: a cone, global, selfAoe or rect shape wins over the target
  // type, so a unit skill with the shape of a cone is drawn as a cone.
  const { range, radius, width, indicatorShape: shape, targetType } = spec;
  const { hero, point, vectorStart } = scene;
  const base: AimBase = { originX: hero.x, originY: hero.y, angle: aimAngle(hero, point), tone: 'self' };
  const reach = Math.min(LONGEST.shot, range);
  if (shape === 'cone') {
    const coneAngleRad = spec.coneAngleRad ?? USUAL_CONE_RAD;
    return {
      ...base,
      kind: 'cone',
      range: reach,
      radius: Math.min(LONGEST.shot, radius || reach),
      coneAngleRad,
    };
  }
  if (shape === 'global') return { ...base, kind: 'global', width };
  if (shape === 'selfAoe') {
    // Centred on the hero wherever the pointer is. If the spec has no radius, its range is used as
    // one.
    return {
      ...base,
      kind: 'circle',
      range: 0,
      targetX: hero.x,
      targetY: hero.y,
      radius: radius || range,
      followsHero: true,
    };
  }
  if (shape === 'rect') return { ...base, kind: 'rect', range: reach, width };
  if (targetType === 'vector') {
    // Before the first press, the start follows the pointer and there is no end, as spreading
    // undefined adds nothing. Afterwards the start stays fixed and the pointer marks the end.
    const start = vectorStart ?? point;
    const end = vectorStart && { vectorEndX: point.x, vectorEndY: point.y };
    return { ...base, kind: 'vector', range, targetX: start.x, targetY: start.y, width, ...end };
  }
  if (targetType === 'unit') return describeUnitAim(spec, base, scene);
  if (targetType === 'point') return describePointAim(spec, base, scene);
  return { ...base, kind: 'line', range: reach, width };
}

/** Direction from the hero to the point. If both are the same, the hero's own direction. */
export function aimAngle(hero: InterpolatedUnit | null, { x, y }: Vec2): number {
  if (!hero) return 0;
  // Within a distance of 1 the direction would jump about with tiny movements, and for identical
  // points `atan2` would give 0 whichever way the hero faces.
  return Math.hypot(x - hero.x, y - hero.y) <= 1 ? hero.facing : Math.atan2(y - hero.y, x - hero.x);
}

function describeUnitAim(spec: SlotSpec, base: AimBase, { point, pickUnit }: AimScene): IndicatorSpec {
  const unit = pickUnit();
  const { x: targetX, y: targetY } = unit ?? point;
  const aim = {
    ...base,
    kind: 'target' as const,
    range: Math.min(LONGEST.unit, spec.range),
    targetX,
    targetY,
  };
  // Has no `targetEntityId`, which makes `Aiming` forget the unit it had snapped to before.
  if (!unit) return { ...aim, radius: UNSNAPPED_RADIUS, snapped: false };
  const tone = spec.unitFilter === 'ally' ? 'ally' : 'enemy';
  return { ...aim, targetEntityId: unit.id, radius: unit.radius + SNAP_MARGIN, tone, snapped: true };
}

function describePointAim(spec: SlotSpec, base: AimBase, { hero, point, bushes }: AimScene): IndicatorSpec {
  const range = Math.min(LONGEST.point, spec.range);
  // The place is limited by the skill's full range, while the drawn range stops at LONGEST.point.
  const place = spec.clampGroundToRange ? pullIntoRange(hero, point, spec.range) : point;
  // The tone changes when a ward would land in a bush, judged by the place after it has been
  // pulled into range.
  const tone = spec.isWardPlacement && bushes.some((bush) => isInBush(place, bush)) ? 'ally' : 'self';
  return { ...base, kind: 'circle', range, targetX: place.x, targetY: place.y, radius: spec.radius, tone };
}

function pullIntoRange(origin: Vec2, point: Vec2, range: number): Vec2 {
  const dx = point.x - origin.x;
  const dy = point.y - origin.y;
  const distance = Math.hypot(dx, dy);
  // A range of 0 or less means no limit. Past this line the distance is greater than 0, so the
  // division is sound: with the origin at 0/0, the point 600/800 and a range of 500, the result is
  // 300/400.
  if (range <= 0 || distance <= range) return point;
  return { x: origin.x + (dx / distance) * range, y: origin.y + (dy / distance) * range };
}

function isInBush({ x, y }: Vec2, { center, radius, polygon }: MapBush): boolean {
  const distance = Math.hypot(x - center.x, y - center.y);
  // Fewer than three corners enclose no area, so the circle decides alone. Otherwise the distance
  // quickly rules out far bushes before the polygon is tested.
  if (polygon.length < 3) return distance <= radius;
  return distance <= radius + BUSH_SLACK && pointInPolygon(x, y, polygon);
}
