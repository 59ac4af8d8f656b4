import { LANE_CONFIG } from '#core/lanes/lane-config';
import { isOutOfPlay } from '#core/model/crowd-control';
import type { TeamVisibilityTest } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Radius around a turret's centre that its attacks cover; a unit is in reach when it touches it. */
export function turretAttackRange(turret: Unit): number {
  return LANE_CONFIG.turrets.range + turret.radius;
}

/** Distance from a turret's centre up to which a unit of that radius can be shot. */
export function turretReach(turret: Unit, unitRadius: number): number {
  return turretAttackRange(turret) + unitRadius;
}

export function turretReachWithMargin(turret: Unit, unitRadius: number, margin: number): number {
  return turretReach(turret, unitRadius) + margin;
}

/** Distance up to which a point counts as threatened for a unit of that radius that keeps a margin. */
export function turretThreatRadius(turret: Unit, unitRadius: number, margin: number): number {
  return turretReach(turret, unitRadius) + margin;
}

export function isInTurretReach(turret: Unit, unit: Unit): boolean {
  const dx = unit.x - turret.x;
  const dy = unit.y - turret.y;
  const reach = turretReach(turret, unit.radius);
  return dx * dx + dy * dy <= reach * reach;
}

/** Whether a turret may shoot the unit: to choose it, and to stay with it. */
export function isValidTurretTarget(turret: Unit, unit: Unit, isVisible: TeamVisibilityTest): boolean {
  return (
    unit.alive &&
    unit.selectable &&
    unit.team !== turret.team &&
    unit.team !== 'neutral' &&
    unit.kind !== 'ward' &&
    unit.kind !== 'flag' &&
    !isOutOfPlay(unit) &&
    isInTurretReach(turret, unit) &&
    isVisible(turret.team, unit)
  );
}
