import { truncate } from '#core/kernel/reused-list';
import type { PlayTeam } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { VisionObserver } from '#core/model/vision-records';
import {
  CONTROL_WARD_RADIUS,
  FARSIGHT_PULSE_RADIUS,
  NEARSIGHT_RADIUS,
  STRUCTURE_VISION_RADIUS,
} from '#core/vision/vision-config';

/**
 * Observers that never move. What they see is cached until one of them appears, disappears or changes its
 * radius.
 */
export function isStaticObserver(unit: Unit): boolean {
  return unit.kind === 'ward' || isStructure(unit);
}

/** How far a unit currently sees; 0 for dead or blinded units and disabled wards. */
export function sightRadiusOf(unit: Unit, timeSec: number): number {
  if (!unit.alive || unit.visionRadius <= 0) return 0;
  const ward = unit.wardData;
  if (ward) {
    if (ward.disabled) return 0;
    if (ward.farsightPulseUntil !== undefined && timeSec < ward.farsightPulseUntil)
      return FARSIGHT_PULSE_RADIUS;
  }
  if (unit.kind === 'hero' && (unit.ccMask & CC_FLAGS.nearsight) !== 0) return NEARSIGHT_RADIUS;
  return unit.visionRadius;
}

/** How far a unit detects stealthed units; 0 for all except turrets and control wards. */
export function trueSightRadiusOf(unit: Unit): number {
  if (unit.kind === 'turret') return STRUCTURE_VISION_RADIUS;
  return unit.wardData?.kind === 'control' ? CONTROL_WARD_RADIUS : 0;
}

/** Fills `list` with the team's observers in unit order; its records are reused. */
export function collectObservers(
  list: VisionObserver[],
  team: PlayTeam,
  units: readonly Unit[],
  timeSec: number,
): void {
  let count = 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.team !== team) continue;
    const radius = sightRadiusOf(unit, timeSec);
    if (radius <= 0) continue;
    const observer = list[count];
    if (observer) {
      observer.unit = unit;
      observer.radius = radius;
      observer.radiusSq = radius * radius;
    } else {
      list.push({ unit, radius, radiusSq: radius * radius });
    }
    count++;
  }
  truncate(list, count);
}
