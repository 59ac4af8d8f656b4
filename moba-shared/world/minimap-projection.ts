import { rotated } from '#core/kernel/geometry';

/** A square minimap of an adventure scene. The world's +x points right and its +z down. */
export interface MinimapView {
  mapSizePx: number;
  paddingPx?: number;
  /** The world position at its centre. */
  centerX?: number;
  centerZ?: number;
  /** Half the side length of the visible area, in metres. */
  halfSizeM: number;
  /** If false, it rotates with the camera. */
  northUp?: boolean;
  cameraYawRad?: number;
}

export function worldToMinimapPx(x: number, z: number, view: MinimapView): { px: number; py: number } {
  const { centerX = 0, centerZ = 0 } = view;
  const { middlePx, pxPerM } = measure(view);
  const offset = rotated({ x: x - centerX, y: z - centerZ }, minimapRotationRad(view));
  return { px: middlePx + offset.x * pxPerM, py: middlePx + offset.y * pxPerM };
}

export function minimapPxToWorld(px: number, py: number, view: MinimapView): { wx: number; wz: number } {
  const { centerX = 0, centerZ = 0 } = view;
  const { middlePx, pxPerM } = measure(view);
  const offset = rotated({ x: px - middlePx, y: py - middlePx }, -minimapRotationRad(view));
  return { wx: centerX + offset.x / pxPerM, wz: centerZ + offset.y / pxPerM };
}

export function minimapPxPerMetre(view: MinimapView): number {
  return measure(view).pxPerM;
}

/** The rotation of the north marker. */
export function minimapRotationRad({ northUp, cameraYawRad }: MinimapView): number {
  return northUp === false && cameraYawRad ? -cameraYawRad : 0;
}

function measure({ mapSizePx, paddingPx = 0, halfSizeM }: MinimapView): { middlePx: number; pxPerM: number } {
  const halfPx = Math.max(1, mapSizePx - 2 * paddingPx) / 2;
  return { middlePx: paddingPx + halfPx, pxPerM: halfPx / Math.max(0.001, halfSizeM) };
}
