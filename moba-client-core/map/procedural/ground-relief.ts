import { type BufferGeometry, PlaneGeometry } from 'three';
import { distanceToPolyline, mapScale } from '#client/map/procedural/terrain-fields';
import { clamp, dist, pointInPolygon, smoothShare } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const SEGMENTS = 128;

/** The ground of the whole map. Its texture coordinates span the longer side of the map. */
export function buildGroundGeometry(layout: MapLayout): BufferGeometry {
  const width = layout.width / 100;
  const depth = layout.height / 100;
  const geometry = new PlaneGeometry(width, depth, SEGMENTS, SEGMENTS);
  geometry.rotateX(-Math.PI / 2).translate(width / 2, 0, -depth / 2);
  const position = geometry.getAttribute('position');
  const uv = geometry.getAttribute('uv');
  for (let i = 0; i < position.count; i += 1) {
    const x = position.getX(i) * 100;
    const y = -position.getZ(i) * 100;
    uv.setXY(i, x / layout.size, y / layout.size);
    position.setY(i, proceduralGroundHeight(layout, x, y));
  }
  dropFacesBeyond(geometry, layout.outerBoundary);
  geometry.computeVertexNormals();
  return geometry;
}

/** Removes the corners of the square, which lie outside the island. */
function dropFacesBeyond(geometry: BufferGeometry, edge: readonly Vec2[] | undefined): void {
  if (!edge || edge.length < 3) return;
  const { position } = geometry.attributes;
  const isInside = Array.from({ length: position!.count }, (_, k) =>
    pointInPolygon(100 * position!.getX(k), -100 * position!.getZ(k), edge),
  );
  const corners = geometry.index!.array;
  const kept: number[] = [];
  for (let k = 0; k < corners.length; k += 3) {
    const face = [corners[k]!, corners[k + 1]!, corners[k + 2]!];
    if (face.some((corner) => isInside[corner])) kept.push(...face);
  }
  geometry.setIndex(kept);
}

/** Height of the ground in metres, with the river bed, raised bases and gentle hills. */
export function proceduralGroundHeight(layout: MapLayout, x: number, y: number): number {
  const scale = mapScale(layout);
  const toRiver = distanceToPolyline(x, y, layout.riverSpine) / scale;
  // The river's banks are irregular, and its bed is nearly level.
  const bank = 1 - (toRiver + 55 * Math.sin(x * 0.0061 + y * 0.0023) * Math.sin(y * 0.0047)) / 720;
  let height = -0.62 * smoothShare(bank / 0.62);
  // The altars in the pits stand above the water beside them.
  for (const { center, radius } of layout.pits) {
    const dry = smoothShare((radius * 1.02 - dist(x, y, center.x, center.y)) / 160);
    height += (-0.1 - height) * dry;
  }
  for (const { x: nexusX, y: nexusY } of [layout.nexus.blue, layout.nexus.red]) {
    const toNexus = dist(x, y, nexusX, nexusY) / scale;
    if (toNexus < 3200) height += 0.36 * clamp((3200 - toNexus) / 700, 0, 1);
  }
  return height + 0.06 * Math.sin(0.0014 * x) * Math.cos(0.0014 * y);
}
