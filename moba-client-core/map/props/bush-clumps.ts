/*
 * Turns each bush of a map layout into seven instances of one shared geometry. A bush with a
 * centre line of two or more points gets them strung along that line, and the others get one in
 * the middle with six around it. Places are worked out in map units and converted to the scene
 * only when the matrices are written. All variation comes from the bush's id and the clump's
 * index, so the same layout gives the same picture.
 */
import {
  type BufferGeometry,
  Euler,
  InstancedMesh,
  type Material,
  Matrix4,
  Quaternion,
  Vector3,
} from 'three';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp01, dist, lerp, TURN } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapBush, MapLayout } from '#core/model/map-layout';

const CLUMPS = 7;
/** Wider bushes than this, in map units, get larger clumps. */
const USUAL_WIDTH = 240;

interface Clump {
  at: Vec2;
  yaw: number;
  scale: number;
}

/** Marks where units can hide, on maps whose ground has no plants of its own. */
export function placeBushClumps(
  { bushes }: MapLayout,
  geometry: BufferGeometry,
  material: Material,
): InstancedMesh | null {
  if (bushes.length === 0) return null;
  // Both helpers return exactly CLUMPS entries, so every reserved instance receives a matrix.
  const mesh = new InstancedMesh(geometry, material, bushes.length * CLUMPS);
  mesh.name = 'fallback_bushes';
  const clumps = bushes.flatMap((bush) =>
    (bush.centerline?.length ?? 0) >= 2 ? clumpsAlong(bush, bush.centerline!) : clumpsRound(bush),
  );
  for (const [k, { at, yaw, scale }] of clumps.entries()) {
    const { x, z } = coreToScene(at.x, at.y);
    const turn = new Quaternion().setFromEuler(new Euler(0, yaw, 0));
    const place = new Vector3(x, terrainElevationAtCore(at.x, at.y), z);
    mesh.setMatrixAt(k, new Matrix4().compose(place, turn, new Vector3(scale, scale, scale)));
  }
  return mesh;
}

function clumpsAlong({ bushId, widths = [] }: MapBush, line: readonly Vec2[]): Clump[] {
  const lengths = line.slice(1).map((to, k) => dist(line[k]!.x, line[k]!.y, to.x, to.y));
  const total = lengths.reduce((sum, length) => sum + length, 0);
  return Array.from({ length: CLUMPS }, (_, s) => {
    // Distance still to walk along the line; the first clump sits on its start and the last on its
    // end. With segments of 300 and 100, clump 5 starts with 333.3, moves on to the second segment
    // with 33.3 left, and gets a share of 0.333.
    let left = (total * s) / (CLUMPS - 1);
    let segment = 0;
    // Stopping at the last segment keeps line[segment + 1] valid even if rounding leaves a little
    // too much.
    while (segment < lengths.length - 1 && left > lengths[segment]!) left -= lengths[segment++]!;
    const length = lengths[segment]!;
    // Repeated points make a segment of no length, which would otherwise divide by zero.
    const share = length < 0.0001 ? 0 : clamp01(left / length);
    const from = line[segment]!;
    const to = line[segment + 1]!;
    const fromWidth = widths[segment] ?? USUAL_WIDTH;
    // A missing end width repeats the start width, so the bush does not taper there.
    const width = lerp(fromWidth, widths[segment + 1] ?? fromWidth, share);
    return {
      at: { x: lerp(from.x, to.x, share), y: lerp(from.y, to.y, share) },
      yaw: 1.1 * s + 0.4 * bushId,
      scale: Math.max(0.68, (width / USUAL_WIDTH) * (0.85 + 0.12 * ((bushId + s) % 3))),
    };
  });
}

function clumpsRound({ bushId, center, radius }: MapBush): Clump[] {
  return Array.from({ length: CLUMPS }, (_, k) => {
    const angle = (k / CLUMPS) * TURN + 0.4 * bushId;
    // Clump 0 takes the centre, which leaves its direction on the ring empty. The other six stand
    // at about half the radius.
    const reach = k === 0 ? 0 : 0.52 * radius;
    return {
      // The scene's z axis points against the map's y axis.
      at: { x: center.x + reach * Math.cos(angle), y: center.y - reach * Math.sin(angle) },
      yaw: angle,
      scale: 0.8 + 0.18 * ((bushId + k) % 3),
    };
  });
}
