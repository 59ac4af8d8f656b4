import { TELEGRAPH_MARGIN, telegraphDepth } from '#adventure/common/arena-geometry';
import type { TelegraphArea } from '#adventure/common/pve-records';
import { cos, hypot } from '#core/kernel/deterministic-math';

/**
 * Whether an attack hits a unit at this position. The apex of a cone and the area behind the start of a line
 * are safe.
 */
export function isInsideTelegraph(area: TelegraphArea, x: number, z: number): boolean {
  if (area.shape !== 'cone') return telegraphDepth(area, x, z) >= 0;
  const dx = x - area.x;
  const dz = z - area.z;
  const distance = hypot(dx, dz);
  if (distance > area.radius + TELEGRAPH_MARGIN || distance <= 0.01) return false;
  return (dx * area.dirX + dz * area.dirZ) / distance >= cos(area.angleRad / 2);
}
