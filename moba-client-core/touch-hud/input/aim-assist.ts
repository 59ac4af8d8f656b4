/*
 * Corrects the direction and length of an aim by writing them into the wheel that is passed in, so
 * that whoever reads this wheel afterwards sees the corrected values. A hovered unit sets the
 * direction first, for any kind of control. The assist toward enemies follows for skill shots
 * alone and starts from that direction.
 */
import { type SkillControlSpec, unitFilterOf } from '#client/targeting/skill-control-specs';
import { bearingOf } from '#client/targeting/unit-order';
import type { CastControl } from '#client/touch-hud/input/cast-control';
import type { ActiveWheelState } from '#client/touch-hud/input/skill-wheel';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { enemiesInSightOf, localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { clamp, distanceBetween } from '#core/kernel/geometry';
import { wrapFacingAngle } from '#core/map/layout-geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The state of an aim at one moment. */
export interface Aim {
  wheel: ActiveWheelState;
  control: CastControl;
  /** The enemy whose portrait the thumb is on, or the destination on the minimap. */
  hovered: InterpolatedUnit | undefined;
}

/**
 * The angle is about 5.5 degrees to either side. Distances are in world units.
 */
const ASSIST = { halfAngleRad: 0.096, leastDistance: 40, beyondRange: 60 };
const LEAST_HOVER_RATIO = 0.2;

/**
 * Aims at an enemy whose portrait the thumb is on, and turns a skill shot slightly toward an enemy hero that
 * it would just miss.
 */
export function bendAim({ lastHudState }: TouchHud, { wheel, control, hovered }: Aim): void {
  const hero = localHeroOf(lastHudState);
  if (!hero || !lastHudState) return;
  // A unit at practically the same spot as the hero has no usable direction, so the thumb's own is
  // kept.
  if (hovered && distanceBetween(hero, hovered) > 1) turnTo(wheel, bearingOf(hero, hovered));
  if (control.kind !== 'skill') return;
  const { castRange } = control.skill;
  // With a range of 800, a unit 600 away gives 0.75, one at 100 is raised to 0.2 and one at 1000
  // is cut to 1. A range of zero cannot be divided by.
  if (hovered && castRange > 0)
    wheel.ratio = clamp(distanceBetween(hero, hovered) / castRange, LEAST_HOVER_RATIO, 1);
  if (wheel.inCancelZone || !isSkillShot(control.skill)) return;

  // Read once before the loop, so that each miss is measured from the original aim and not from
  // one already bent toward another enemy.
  const angle = Math.atan2(wheel.dirWorldY, wheel.dirWorldX);
  let leastMiss = ASSIST.halfAngleRad;
  for (const enemy of enemiesInSightOf(lastHudState)) {
    const distance = distanceBetween(hero, enemy);
    if (distance < ASSIST.leastDistance || distance > castRange + enemy.radius + ASSIST.beyondRange) continue;
    // The difference has to be wrapped: directions of 3.1 and -3.1 are 0.08 apart, not 6.2.
    const miss = Math.abs(wrapFacingAngle(bearingOf(hero, enemy) - angle));
    if (miss >= leastMiss) continue;
    // The limit shrinks with every better match, which leaves the wheel on the enemy closest to
    // the aim.
    leastMiss = miss;
    turnTo(wheel, bearingOf(hero, enemy));
  }
}

function isSkillShot(skill: SkillControlSpec): boolean {
  const { targetType, isMobility, indicator } = skill;
  const isArea = indicator?.shape === 'circle' || indicator?.shape === 'selfAoe' || targetType === 'ground';
  return !isArea && !isMobility && targetType !== 'self' && !unitFilterOf(skill);
}

function turnTo(wheel: ActiveWheelState, angle: number): void {
  wheel.dirWorldX = Math.cos(angle);
  wheel.dirWorldY = Math.sin(angle);
}
