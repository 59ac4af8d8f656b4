import { boxHolds } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { clamp01 } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';

/** Players who look at the map from the other side see the minimap rotated by half a turn as well. */
export function isMinimapTurned(cameraYawRad: number): boolean {
  return Math.abs(cameraYawRad) > Math.PI / 2;
}

/** The place on the map where something is dropped that a finger has dragged to the minimap. */
export function placeOnMinimap(hud: TouchHud, finger: Vec2): Vec2 | undefined {
  const isOnMinimap = hud.layout.rects.some((rect) => rect.kind === 'minimap' && boxHolds(rect, finger));
  return isOnMinimap ? screenPointToMinimapCore(hud, finger.x, finger.y) : undefined;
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
