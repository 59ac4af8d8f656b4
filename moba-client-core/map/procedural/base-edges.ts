import type { Vector2 } from 'three';
import { courtRise } from '#client/map/procedural/fountain-court';
import { proceduralGroundHeight } from '#client/map/procedural/ground-relief';
import { addPalaceHall, planPalaceHalls } from '#client/map/procedural/palace-halls';
import { addRampart, toSceneOutline } from '#client/map/procedural/rock-walls';
import {
  outwardNormals,
  resampleOutline,
  type StoneMeshBuilder,
  smoothNormals,
} from '#client/map/procedural/stone-mesh';
import { edgeOfMap, isAtBase } from '#client/map/procedural/surroundings';
import { PLAY_TEAMS } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Distance from the playable area to the inner and outer side of the wall, in metres. */
const INNER_M = 0.12;
const OUTER_M = 2;
const SPACING_M = 0.34;
/**
 * Lower than the walls inside the map, because on one side of the base it stands between the camera and the
 * heroes next to it.
 */
const HEIGHT_M = 1.5;
/** Beside the raised court of the fountain, the wall climbs by this share, or the court would cut its roof. */
const CLIMB = 0.3;

/** A palace wall closes each base off at the edge of the map, with the halls of the palace behind it. */
export function addBaseEdges(layout: MapLayout, masonry: StoneMeshBuilder): void {
  const edge = resampleOutline(toSceneOutline(edgeOfMap(layout)), SPACING_M);
  const normals = smoothNormals(outwardNormals(edge), 8);
  for (const team of PLAY_TEAMS) {
    const isBase = edge.map(({ x, y }) => isAtBase(layout, { x: x * 100, y: -y * 100 }, team));
    const first = isBase.findIndex((is, at) => is && !isBase[(at + edge.length - 1) % edge.length]);
    if (first < 0) continue;
    const inner: Vector2[] = [];
    const outer: Vector2[] = [];
    for (let k = first; isBase[k % edge.length] && inner.length < edge.length; k += 1) {
      const [point, normal] = [edge[k % edge.length]!, normals[k % edge.length]!];
      inner.push(point.clone().addScaledVector(normal, INNER_M));
      outer.push(point.clone().addScaledVector(normal, OUTER_M));
    }
    const rise = courtRise(layout, team, (x, y) => proceduralGroundHeight(layout, x, y));
    const liftM = (point: Vector2) => CLIMB * rise(point);
    addRampart(masonry, [...outer, ...inner.reverse()], team, { heightM: HEIGHT_M, liftM });
    for (const hall of planPalaceHalls(layout, team)) addPalaceHall(masonry, hall, team);
  }
}
