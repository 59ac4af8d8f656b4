import type { TouchHud } from '#client/touch-hud/touch-hud';
import { clamp01 } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';

/** Players who look at the map from the other side see the minimap rotated by half a turn as well. */
export function isMinimapTurned(cameraYawRad: number): boolean {
  return Math.abs(cameraYawRad) > Math.PI / 2;
}

/**
 * The map position under a finger on the minimap. A map with a single long lane uses only the middle half of
 * its height.
 */
export function screenPointToMinimapCore(hud: TouchHud, x: number, y: number): Vec2 {
  const { width = MAP_EXTENT, height = MAP_EXTENT } = hud.mapGeometry ?? {};
  const box = hud.layout.minimapRect;
  const across = clamp01((x - box.x) / box.w);
  const share = (y - box.y) / box.h;
  const down = clamp01(width > 2 * height ? 2 * share - 0.5 : share);
  return isMinimapTurned(hud.cameraYawRad)
    ? { x: (1 - across) * width, y: down * height }
    : { x: across * width, y: (1 - down) * height };
}
