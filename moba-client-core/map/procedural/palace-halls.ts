import { Vector2 } from 'three';
import { addRampart, toSceneOutline } from '#client/map/procedural/rock-walls';
import {
  outwardNormals,
  resampleOutline,
  type StoneMeshBuilder,
  smoothNormals,
} from '#client/map/procedural/stone-mesh';
import { edgeOfMap, isAtBase } from '#client/map/procedural/surroundings';
import { getFountainBarrierArc } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** A hall of a team's palace, behind the wall that closes its base. All in scene metres. */
export interface PalaceHall {
  at: Vector2;
  /** Away from the map. */
  outwards: Vector2;
  /** Every other one is a tower. */
  isTower: boolean;
}

const SPACING_M = 6.2;
const OUT_M = 3.75;
/** The first stands in the corner, behind the head of the spring, and the next close to it. */
const CORNER = { outM: 4.5, gapM: -1.4 };
const STEP_M = 0.2;
const MOST_ON_A_SIDE = 7;
const HALL = { width: 4.7, depth: 2.15, heightM: 2.35 };
const TOWER = { width: 3.6, depth: 3.3, heightM: 2.7 };
const UPPER = { width: 2.5, depth: 2.2, heightM: 4.5 };
/** Wider than the tiles of the walls: nobody comes so near. */
const TILES_M = 0.42;

export function planPalaceHalls(layout: MapLayout, team: PlayTeam): PalaceHall[] {
  // The single lane's bases lie in the woods.
  if (layout.variant === 'aram') return [];
  const edge = resampleOutline(toSceneOutline(edgeOfMap(layout)), STEP_M);
  const normals = smoothNormals(outwardNormals(edge), 12);
  const { cx, cy } = getFountainBarrierArc(layout, team);
  const well = new Vector2(cx / 100, -cy / 100);
  const corner = edge.reduce((best, point, k) => {
    return point.distanceToSquared(well) < edge[best]!.distanceToSquared(well) ? k : best;
  }, 0);
  const halls: PalaceHall[] = [];
  for (let place = -MOST_ON_A_SIDE; place <= MOST_ON_A_SIDE; place += 1) {
    const alongM = place * SPACING_M + Math.sign(place) * CORNER.gapM;
    const k = (corner + Math.round(alongM / STEP_M) + edge.length) % edge.length;
    const { x, y } = edge[k]!;
    if (!isAtBase(layout, { x: x * 100, y: -y * 100 }, team)) continue;
    const outwards = normals[k]!;
    const at = edge[k]!.clone().addScaledVector(outwards, place === 0 ? CORNER.outM : OUT_M);
    halls.push({ at, outwards, isTower: place % 2 === 0 });
  }
  return halls;
}

export function addPalaceHall(builder: StoneMeshBuilder, hall: PalaceHall, team: PlayTeam): void {
  for (const { width, depth, heightM } of hall.isTower ? [TOWER, UPPER] : [HALL]) {
    const along = new Vector2(-hall.outwards.y, hall.outwards.x).multiplyScalar(width / 2);
    const across = hall.outwards.clone().multiplyScalar(depth / 2);
    const corner = (a: number, b: number) =>
      hall.at.clone().addScaledVector(along, a).addScaledVector(across, b);
    const outline = [corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)];
    addRampart(builder, resampleOutline(outline, TILES_M), team, heightM);
  }
}

/** Whether a plant there would grow through a roof. */
export function isUnderRoof(halls: readonly PalaceHall[], { x, y }: Vec2): boolean {
  return halls.some(({ at }) => Math.hypot(at.x - x / 100, at.y + y / 100) < TOWER.width);
}
