/*
 * Works out which shape should appear on the ground for a pressed or aimed button, as a
 * description that others draw. Both entry points choose by the kind of control (skill, spell or
 * ward) and then add the hero's position and a tone to the shape. A press shows the range or the
 * likely target, while an aim also uses the wheel's direction and length. Nothing is stored here:
 * the HUD and the wheel are only read, so calling it again for each change is enough.
 */
import {
  AIM_LEEWAY,
  pickBestUnitByFilter,
  pickUnitNearAimPoint,
  type TargetFilter,
} from '#client/targeting/cast-targets';
import { type SkillControlSpec, unitFilterOf } from '#client/targeting/skill-control-specs';
import {
  isSpellRecasting,
  MAX_SPELL_AIM,
  type SpellControlSpec,
} from '#client/targeting/spell-control-specs';
import type { Aim } from '#client/touch-hud/input/aim-assist';
import { castControlOf } from '#client/touch-hud/input/cast-control';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { heroPositionOf, localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween, isWithin, polygonHolds } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** An indicator without its origin, which is always the hero. Its tone is "self" by default. */
type Shape = Omit<IndicatorSpec, 'originX' | 'originY'>;

/** Aims shorter than this share of the range are lengthened to it, for units and for points on the ground. */
export const LEAST_AIM_RATIO = { unit: 0.35, ground: 0.08 };
/**
 * Filters for targets on the hero's own side. They decide the tone of a target and whose portrait
 * may be taken as one.
 */
const FRIENDLY: ReadonlySet<TargetFilter> = new Set(['ally', 'allyOther', 'allyTp']);

/**
 * Shown on the ground while a button is pressed but not aimed: its range, or the unit that a tap would hit.
 */
export function touchDownIndicator(hud: TouchHud, slot: number): IndicatorSpec | undefined {
  const hero = localHeroOf(hud.lastHudState);
  const shape = hero && touchDownShape(hud, hero, slot);
  // The shape is spread last so that its own tone replaces the default.
  return shape && { originX: hero.x, originY: hero.y, tone: 'self', ...shape };
}

function touchDownShape(hud: TouchHud, hero: InterpolatedUnit, slot: number): Shape | undefined {
  const { units = [], self, lockedTargetId: lockedId } = hud.lastHudState ?? {};
  const priority = hud.displayConfig.targetPriority;
  // Looks for the unit that would be chosen without aiming, taking the locked target and the
  // player's priority setting into account.
  const best = (filter: TargetFilter, range: number) =>
    onUnit(pickBestUnitByFilter(hero, units, { filter, range, lockedId, priority }), filter);
  const control = castControlOf(hud, slot);
  if (control.kind === 'ward') return { kind: 'rangeRing', range: control.ward.range };
  if (control.kind === 'spell') {
    const { targetType, range } = control.spell;
    if (targetType === 'self' || isSpellRecasting(self, slot))
      return { kind: 'rangeRing', range, tone: 'ally' };
    if (targetType === 'direction') return { kind: 'rangeRing', range };
    // The search uses the full range, but the shown range is capped, because some spells could
    // reach farther than is useful to draw.
    return { ...best(targetType, range), range: Math.min(range, MAX_SPELL_AIM) };
  }
  const { castRange: range, indicator } = control.skill;
  const filter = unitFilterOf(control.skill);
  if (filter) return { ...best(filter, range), range };
  // A skill without a target filter shows its range. If it has none, there is nothing to show.
  if (indicator?.shape !== 'selfAoe') return range > 0 ? { kind: 'rangeRing', range } : undefined;
  const radius = indicator.radius ?? range;
  return radius > 0 ? circleAt(hero, 0, radius) : undefined;
}

/** Shown on the ground while a skill is aimed. It turns red when releasing would cancel the cast. */
export function aimIndicator(hud: TouchHud, aim: Aim): IndicatorSpec {
  const { x, y } = heroPositionOf(hud.lastHudState);
  const { dirWorldX, dirWorldY, inCancelZone } = aim.wheel;
  const shape = aimShape(hud, aim);
  // Cancelling outranks the tone of the shape, and for this reason the tone comes last in the
  // result as well.
  const tone = inCancelZone ? 'enemy' : (shape.tone ?? 'self');
  return { originX: x, originY: y, angle: Math.atan2(dirWorldY, dirWorldX), ...shape, tone };
}

function aimShape(hud: TouchHud, aim: Aim): Shape {
  const { control } = aim;
  if (control.kind === 'skill') return skillShape(hud, aim, control.skill);
  if (control.kind === 'spell') return spellShape(hud, aim, control.spell);
  // The least ratio is 0, so a ward can be aimed right at the hero's feet. The tone changes when
  // the place lies in a bush.
  const place = aimedPoint(hud, aim, control.ward.range, 0);
  return { ...circleAt(place, control.ward.range, 120), tone: isPointInBush(hud, place) ? 'ally' : 'self' };
}

function spellShape(hud: TouchHud, aim: Aim, spell: SpellControlSpec): Shape {
  const { lastHudState } = hud;
  const { range } = spell;
  if (spell.targetType === 'self' || isSpellRecasting(lastHudState?.self, aim.wheel.slot)) {
    return { kind: 'rangeRing', range: Math.max(220, range), tone: 'ally' };
  }
  if (spell.targetType === 'direction') return { kind: 'line', range, width: spell.width };
  // The target the wheel has already snapped to comes before the locked one, so a running aim is
  // not pulled away by the lock.
  const stickyId = aim.wheel.snappedTargetId ?? lastHudState?.lockedTargetId;
  const search = {
    filter: spell.targetType,
    range: range + AIM_LEEWAY,
    shownRange: Math.min(range, MAX_SPELL_AIM),
    stickyId,
  };
  // snap gives nothing only while there is no hero or state. The plain line is for that case.
  return snap(hud, aim, search) ?? { kind: 'line', range, width: 120 };
}

function skillShape(hud: TouchHud, aim: Aim, skill: SkillControlSpec): Shape {
  const { castRange: range, targetType } = skill;
  const { shape, radius, width, coneAngleRad } = skill.indicator ?? {};
  // A circle is placed on the ground even if the skill has a unit filter, so it skips the
  // snapping.
  const filter = shape === 'circle' ? undefined : unitFilterOf(skill);
  // The search reaches 180 beyond the cast range, while the drawn range stays the real one.
  const snapped =
    filter &&
    snap(hud, aim, { filter, range: range + 180, shownRange: range, stickyId: aim.wheel.snappedTargetId });
  // A skill with a filter ends here even if no unit was found, since snap then returns an open
  // target mark. The shapes below are for skills without one, or for scenes without a hero.
  if (snapped) return snapped;
  if (shape === 'cone')
    return { kind: 'cone', range, radius: radius ?? range, coneAngleRad: coneAngleRad ?? 0.4 * Math.PI };
  // The radius falls back to the range, and a range of zero to 260.
  if (shape === 'selfAoe') return circleAt(heroPositionOf(hud.lastHudState), 0, radius ?? (range || 260));
  if (shape === 'global') return { kind: 'global', width: width ?? 150 };
  if (shape === 'circle' || targetType === 'ground') {
    // With a range of 1000 the centre is at least 80 away from the hero, however short the aim.
    return circleAt(aimedPoint(hud, aim, range, LEAST_AIM_RATIO.ground), range, radius ?? 220);
  }
  return shape === 'rect'
    ? { kind: 'rect', range, width: width ?? 150 }
    : { kind: 'line', range, width: width ?? 140 };
}

interface SnapSearch {
  filter: TargetFilter;
  /**
   * How far to look for units. `shownRange` is the drawn range, and also the length that a full
   * aim stands for.
   */
  range: number;
  shownRange: number;
  stickyId: number | null | undefined;
}

/**
 * Aims at the unit that the thumb is on, if it is a valid target, or else at the unit closest to the aim.
 * Undefined in scenes without units.
 */
function snap(hud: TouchHud, aim: Aim, search: SnapSearch): Shape | undefined {
  const hero = localHeroOf(hud.lastHudState);
  if (!hero || !hud.lastHudState) return undefined;
  const { filter, range, shownRange } = search;
  const { hovered } = aim;
  // A friendly filter accepts a hovered unit of the hero's team. The other filters accept whatever
  // is hovered, except the one for monsters, which are not picked by portrait.
  const takesHovered = FRIENDLY.has(filter) ? hovered?.team === hero.team : filter !== 'monster';
  // The radius is added so that touching the range with its edge is enough: at a range of 600, a
  // unit of radius 50 counts up to 650. Otherwise the search around the aimed point decides.
  const unit =
    hovered && takesHovered && distanceBetween(hero, hovered) <= range + hovered.radius
      ? hovered
      : pickUnitNearAimPoint(hero, hud.lastHudState.units, {
          ...search,
          aim: aimedPoint(hud, aim, shownRange, LEAST_AIM_RATIO.unit),
        });
  return { ...onUnit(unit, filter), range: shownRange };
}

function onUnit(unit: InterpolatedUnit | null, filter: TargetFilter): Shape {
  // No unit in reach: a mark without a position, flagged as not snapped.
  if (!unit) return { kind: 'target', radius: 120, snapped: false };
  const { id: targetEntityId, x: targetX, y: targetY } = unit;
  const tone = FRIENDLY.has(filter) ? 'ally' : 'enemy';
  return { kind: 'target', targetEntityId, targetX, targetY, radius: unit.radius + 55, tone, snapped: true };
}

function circleAt({ x, y }: Vec2, range: number, radius: number): Shape {
  return { kind: 'circle', targetX: x, targetY: y, range, radius, followsHero: true };
}

function aimedPoint({ lastHudState }: TouchHud, { wheel }: Aim, range: number, leastRatio: number): Vec2 {
  const { x, y } = heroPositionOf(lastHudState);
  // At a range of 800 and a least ratio of 0.35, an aim of 0.1 is lengthened to 280, while one of
  // 0.5 stays at 400. The wheel's direction has to have length 1 for this to hold.
  const distance = range * Math.max(leastRatio, wheel.ratio);
  return { x: x + wheel.dirWorldX * distance, y: y + wheel.dirWorldY * distance };
}

function isPointInBush({ mapGeometry }: TouchHud, point: Vec2): boolean {
  // Fewer than three points enclose no area, so such a bush is tested as a circle. Without map
  // geometry no point is in a bush.
  return (mapGeometry?.bushes ?? []).some(({ center, radius, polygon }) =>
    polygon.length < 3 ? isWithin(point, center, radius) : polygonHolds(polygon, point),
  );
}
