import { LANE_CONFIG } from '#core/lanes/lane-config';
import { isTargetable } from '#core/model/crowd-control';
import type { TeamVisibilityTest } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Attack range around a turret's centre; a unit is in range when its body touches it. */
export function turretAttackRange(turret: Unit): number {
  return LANE_CONFIG.turrets.range + turret.radius;
}

/** Distance from a turret's centre within which a unit of that radius can be hit. */
export function turretReach(turret: Unit, unitRadius: number): number {
  return turretAttackRange(turret) + unitRadius;
}

export function turretReachWithMargin(turret: Unit, unitRadius: number, margin: number): number {
  return turretReach(turret, unitRadius) + margin;
}

/** Distance within which a point is dangerous for a unit of that radius, including a safety margin. */
export function turretThreatRadius(turret: Unit, unitRadius: number, margin: number): number {
  return turretReach(turret, unitRadius) + margin;
}

export function isInTurretReach(turret: Unit, unit: Unit): boolean {
  const dx = unit.x - turret.x;
  const dy = unit.y - turret.y;
  const reach = turretReach(turret, unit.radius);
  return dx * dx + dy * dy <= reach * reach;
}

/** Whether a turret may attack the unit; checked both for new and for current targets. */
export function isValidTurretTarget(turret: Unit, unit: Unit, isVisible: TeamVisibilityTest): boolean {
  return (
    isTargetable(unit) &&
    unit.team !== turret.team &&
    unit.team !== 'neutral' &&
    unit.kind !== 'ward' &&
    unit.kind !== 'flag' &&
    isInTurretReach(turret, unit) &&
    isVisible(turret.team, unit)
  );
}
