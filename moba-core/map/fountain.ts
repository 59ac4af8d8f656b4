import { MAP_EXTENT, roundHalfUp } from '#core/map/layout-geometry';
import type { PlayTeam } from '#core/model/basics';
import type { FountainBarrierArc, MapLayout } from '#core/model/map-layout';

export const FOUNTAIN_RADIUS_CLASSIC = 1100;
export const FOUNTAIN_RADIUS_3V3 = 650;
export const FOUNTAIN_RADIUS_ARAM = 380;

/**
 * Radius of a fountain's zone. Also its attack range, its vision, and the area where enemies cannot place
 * wards.
 */
export function getFountainRadius(layout: Pick<MapLayout, 'variant'>): number {
  if (layout.variant === 'aram') return FOUNTAIN_RADIUS_ARAM;
  if (layout.variant === 'classic_3v3') return FOUNTAIN_RADIUS_3V3;
  return FOUNTAIN_RADIUS_CLASSIC;
}

/**
 * The barrier that keeps a team in its fountain at the start of a match. On the square maps its centre is
 * not the fountain itself but a point nearer to the corner.
 */
export function getFountainBarrierArc(
  layout: Pick<MapLayout, 'variant' | 'width' | 'height' | 'fountain'>,
  team: PlayTeam,
): FountainBarrierArc {
  const isBlue = team === 'blue';
  if (layout.variant === 'aram') {
    const { x, y } = layout.fountain[team];
    return {
      team,
      cx: x,
      cy: y,
      innerR: 460,
      thickness: 140,
      arcStartRad: degrees(isBlue ? -82 : 98),
      arcEndRad: degrees(isBlue ? 82 : 262),
    };
  }
  const scale = layout.width / MAP_EXTENT;
  const inset = roundHalfUp(320 * scale);
  return {
    team,
    cx: isBlue ? inset : layout.width - inset,
    cy: isBlue ? inset : layout.height - inset,
    innerR: roundHalfUp(805 * scale),
    thickness: roundHalfUp(160 * scale),
    arcStartRad: degrees(isBlue ? -3 : 177),
    arcEndRad: degrees(isBlue ? 93 : 273),
  };
}

function degrees(angle: number): number {
  return (angle * Math.PI) / 180;
}
