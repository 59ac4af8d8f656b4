import { type BufferGeometry, PlaneGeometry } from 'three';

/**
 * A sheet of water that starts at the origin toward +z and falls. `curvature` is the horizontal distance that
 * it reaches at the bottom.
 */
export function createCurvedWaterfallGeo(width: number, height: number, curvature: number): BufferGeometry {
  const sheet = new PlaneGeometry(width, height, 4, 12).translate(0, -height / 2, 0);
  const { position } = sheet.attributes;
  for (let k = 0; k < position!.count; k += 1) {
    const drop = Math.max(0, -position!.getY(k) / height);
    const across = (2 * position!.getX(k)) / width;
    // The water in the middle falls further out than at the edges.
    position!.setZ(k, curvature * Math.sqrt(drop) * (1 - 0.18 * across * across));
  }
  sheet.computeVertexNormals();
  return sheet;
}
