import { Vector2 } from 'three';
import { addRampart, toSceneOutline } from '#client/map/procedural/rock-walls';
import {
  outwardNormals,
  resampleOutline,
  type StoneMeshBuilder,
  smoothNormals,
} from '#client/map/procedural/stone-mesh';
import { edgeOfMap, isAtBase } from '#client/map/procedural/surroundings';
import { TERRACE_LOOKS } from '#client/map/procedural/terrace-looks';
import { getFountainBarrierArc } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** A hall of a team's palace, behind the wall at the edge of its base. All values are in scene metres. */
export interface PalaceHall {
  at: Vector2;
  /** The direction away from the map. */
  outwards: Vector2;
  /** Every second hall is a tower. */
  isTower: boolean;
  /** Stands below the level of the map and therefore needs a terrace. */
  isInCourt: boolean;
}

/**
 * Distance between halls along the wall. The one in the corner stands behind the hot spring's stone bowls.
 */
const SPACING_M = 6.2;
const OUT_M = { wall: 3.75, corner: 4.5, court: 10.4 };
const CORNER_GAP_M = -1.4;
const STEP_M = 0.2;
const ALONG_WALL = [-7, -6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6, 7];
/**
 * Positions of a second row on the rock behind the fountain, so that the area where heroes start looks
 * complete.
 */
const IN_COURT = [-2.1, -1.1, -0.45, 0.45, 1.1, 2.1];
const HALL = { width: 4.7, depth: 2.15, heightM: 2.35 };
const TOWER = { width: 3.6, depth: 3.3, heightM: 2.7 };
const TERRACE = { width: 7.4, depth: 6.2 };
const UPPER = { width: 2.5, depth: 2.2, heightM: 4.5 };
/** Larger than the roof tiles of walls, because the camera never comes this close. */
const TILES_M = 0.42;
/** Halls are only a backdrop. Glazed green roofs need haze, or they would draw the eye more than the heroes. */
const HAZE: Readonly<Record<PlayTeam, number>> = { blue: 0.45, red: 0 };

export function planPalaceHalls(layout: MapLayout, team: PlayTeam): PalaceHall[] {
  // On the single lane, the bases are surrounded by woods instead.
  if (layout.variant === 'aram') return [];
  const edge = resampleOutline(toSceneOutline(edgeOfMap(layout)), STEP_M);
  const normals = smoothNormals(outwardNormals(edge), 12);
  const { cx, cy } = getFountainBarrierArc(layout, team);
  const well = new Vector2(cx / 100, -cy / 100);
  const corner = edge.reduce((best, point, k) => {
    return point.distanceToSquared(well) < edge[best]!.distanceToSquared(well) ? k : best;
  }, 0);
  const halls: PalaceHall[] = [];
  const stand = (place: number, isInCourt: boolean): void => {
    const alongM = place * SPACING_M + Math.sign(place) * CORNER_GAP_M;
    const k = (corner + Math.round(alongM / STEP_M) + edge.length) % edge.length;
    const { x, y } = edge[k]!;
    if (!isAtBase(layout, { x: x * 100, y: -y * 100 }, team)) return;
    const outwards = normals[k]!;
    const out = isInCourt ? OUT_M.court : place === 0 ? OUT_M.corner : OUT_M.wall;
    const isTower = isInCourt ? Math.abs(place) < 1 : place % 2 === 0;
    halls.push({ at: edge[k]!.clone().addScaledVector(outwards, out), outwards, isTower, isInCourt });
  };
  for (const place of ALONG_WALL) stand(place, false);
  for (const place of IN_COURT) stand(place, true);
  return halls;
}

export function addPalaceHall(builder: StoneMeshBuilder, hall: PalaceHall, team: PlayTeam): void {
  for (const tier of hall.isTower ? [TOWER, UPPER] : [HALL])
    addRampart(builder, resampleOutline(outlineOf(hall, tier), TILES_M), team, {
      heightM: tier.heightM,
      haze: HAZE[team],
    });
  if (!hall.isInCourt) return;
  const { slabs, inlay } = TERRACE_LOOKS[team];
  const rings = [
    { out: 0.1, height: -3 },
    { out: 0, height: -0.25 },
    { out: 0.12, height: -0.2, tint: inlay.tint },
    { out: 0.1, height: -0.05, tint: inlay.tint },
    { out: -0.2, height: 0 },
  ];
  builder.addBody(outlineOf(hall, TERRACE), rings, slabs[2]!);
}

function outlineOf(
  { at, outwards }: PalaceHall,
  { width, depth }: { width: number; depth: number },
): Vector2[] {
  const along = new Vector2(-outwards.y, outwards.x).multiplyScalar(width / 2);
  const across = outwards.clone().multiplyScalar(depth / 2);
  const corner = (a: number, b: number) => at.clone().addScaledVector(along, a).addScaledVector(across, b);
  return [corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)];
}

/** Whether a plant at this point would stick out of a roof. */
export function isUnderRoof(halls: readonly PalaceHall[], { x, y }: Vec2): boolean {
  return halls.some(({ at }) => Math.hypot(at.x - x / 100, at.y + y / 100) < TOWER.width);
}
