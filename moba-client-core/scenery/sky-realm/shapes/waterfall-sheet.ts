import { type BufferGeometry, PlaneGeometry } from 'three';

/** A sheet of water that leaves its origin toward +z and falls; `curvature` is how far out its foot lies. */
export function createCurvedWaterfallGeo(width: number, height: number, curvature: number): BufferGeometry {
  const sheet = new PlaneGeometry(width, height, 4, 12).translate(0, -height / 2, 0);
  const { position } = sheet.attributes;
  for (let k = 0; k < position!.count; k += 1) {
    const drop = Math.max(0, -position!.getY(k) / height);
    const across = (2 * position!.getX(k)) / width;
    // The middle of a stream shoots farther than its edges.
    position!.setZ(k, curvature * Math.sqrt(drop) * (1 - 0.18 * across * across));
  }
  sheet.computeVertexNormals();
  return sheet;
}
