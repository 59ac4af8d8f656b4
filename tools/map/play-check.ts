import { dist } from '#core/kernel/geometry';
import { MAP_EXTENT, mirrorPoint, mirrorPointDiagonal, roundHalfUp } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout, MapPit, MapWall } from '#core/model/map-layout';
import { NavGrid } from '#core/navigation/nav-grid';
import { pointsBetween, signedDistance } from './outlines';
import { GUIDE_ROUTES } from './scenery-sites';
import { splinePoint } from './terrain-shapes';

/** Width of two heroes side by side, each with its own clearance. */
const ABREAST = 2 * 48;
/** Radius of a turret's obstacle, which has the same size on smaller maps. */
const STRUCTURE_RADIUS = 145;
const DASH_LENGTH = 400;
/** Free space required on both sides of a lane and around a camp, on the classic map. */
const LANE_ROOM = 340;
const CAMP_ROOM = 250;

/** Lists everything that makes a map unplayable; empty if there is nothing. */
export function findPlayFaults(map: MapLayout): string[] {
  const grid = new NavGrid(map);
  for (const { id, pos } of [...map.turrets, ...map.inhibitors]) {
    grid.addStructureObstacle(id, pos.x, pos.y, STRUCTURE_RADIUS);
  }
  return [
    ...reachFaults(map, grid),
    ...roomFaults(map),
    ...map.pits.flatMap((pit) => pitFaults(pit, grid)),
    ...map.walls.flatMap((wall) => dashFaults(wall, grid)),
    ...routeFaults(map, grid),
  ];
}

/**
 * All places can be reached from both bases, past standing structures, with room for two heroes side by side.
 */
function reachFaults(map: MapLayout, grid: NavGrid): string[] {
  const terrain = new NavGrid(map, grid);
  const reached = {
    blue: floodBroadPaths(grid, map.fountain.blue),
    red: floodBroadPaths(grid, map.fountain.red),
  };
  return meetingPlaces(map).flatMap(([name, pos]) => [
    ...(terrain.isWalkable(pos.x, pos.y) ? [] : [`${name} lies in a wall`]),
    ...(['blue', 'red'] as const)
      .filter((team) => !isNearReached(grid, reached[team], pos))
      .map((team) => `the ${team} base has no broad path to ${name}`),
  ]);
}

/** All places that heroes walk to or fight over. */
function meetingPlaces(map: MapLayout): [name: string, pos: Vec2][] {
  const sites = [...map.turrets, ...map.inhibitors, ...map.camps, ...map.crabs, ...map.gates];
  return [
    ...sites.map(({ id, pos }): [string, Vec2] => [id, pos]),
    ...[...map.pits, ...map.bushes].map(({ id, center }): [string, Vec2] => [id, center]),
    ...Object.entries(map.lanes).flatMap(([lane, points]) =>
      points.map((pos, i): [string, Vec2] => [`${lane} lane point ${i + 1}`, pos]),
    ),
    ...(['blue', 'red'] as const).flatMap((team): [string, Vec2][] => [
      [`the ${team} fountain`, map.fountain[team]],
      [`the ${team} nexus`, map.nexus[team]],
    ]),
  ];
}

/** Lanes are wide everywhere, and camps keep a distance from walls. */
function roomFaults(map: MapLayout): string[] {
  const scale = map.width / MAP_EXTENT;
  const edge = map.outerBoundary ?? [];
  const roomAt = (pos: Vec2) =>
    Math.min(-signedDistance(pos, edge), ...map.walls.map(({ polygon }) => signedDistance(pos, polygon))) /
    scale;
  return [
    ...Object.entries(map.lanes)
      .filter(([, lane]) => pointsBetween(lane, 150).some((pos) => roomAt(pos) < LANE_ROOM))
      .map(([name]) => `the ${name} lane is narrow`),
    ...map.camps
      .filter(({ pos }) => roomAt(pos) < CAMP_ROOM)
      .map(({ id }) => `${id} stands too close to a wall`),
  ];
}

function floodBroadPaths(grid: NavGrid, from: Vec2): Uint8Array {
  const reached = new Uint8Array(grid.cellCount);
  const queue = [grid.worldToGridY(from.y) * grid.cols + grid.worldToGridX(from.x)];
  reached[queue[0]!] = 1;
  for (let cell = queue.pop(); cell !== undefined; cell = queue.pop()) {
    for (const next of [cell - 1, cell + 1, cell - grid.cols, cell + grid.cols]) {
      if (reached[next] === 1 || grid.structHeroCount[next] !== 0 || grid.wallSdf[next]! < ABREAST) continue;
      reached[next] = 1;
      queue.push(next);
    }
  }
  return reached;
}

/** Lanes lead through structures, so it is enough to reach a place next to the given one. */
function isNearReached(grid: NavGrid, reached: Uint8Array, { x, y }: Vec2): boolean {
  const reach = STRUCTURE_RADIUS + ABREAST + grid.cellSize;
  for (let dx = -reach; dx <= reach; dx += grid.cellSize) {
    for (let dy = -reach; dy <= reach; dy += grid.cellSize) {
      if (reached[grid.worldToGridY(y + dy) * grid.cols + grid.worldToGridX(x + dx)] === 1) return true;
    }
  }
  return false;
}

/** A pit is open towards its lane over its full entrance width, and closed on the other side. */
function pitFaults({ id, center, radius, mouthTarget, mouthWidth }: MapPit, grid: NavGrid): string[] {
  const faults: string[] = [];
  const mouthAngle = Math.atan2(mouthTarget.y - center.y, mouthTarget.x - center.x);
  const isWalled = (angle: number) => {
    const reach = 1.5 * radius;
    const end = { x: center.x + reach * Math.cos(angle), y: center.y + reach * Math.sin(angle) };
    return pointsBetween([center, end], 20).some(({ x, y }) => grid.classifyStaticTerrainHit(x, y, 1) !== 0);
  };
  const halfMouth = Math.asin(mouthWidth / 2 / radius);
  for (let degrees = 0; degrees < 360; degrees += 5) {
    const turn = (degrees * Math.PI) / 180;
    const fromMouth = Math.min(turn, 2 * Math.PI - turn);
    if (fromMouth < halfMouth && isWalled(mouthAngle + turn)) {
      faults.push(`${id} is walled at ${degrees} degrees`);
    }
    if (fromMouth > 1.4 * halfMouth && !isWalled(mouthAngle + turn)) {
      faults.push(`${id} is open at ${degrees} degrees`);
    }
  }
  return faults;
}

/** Thin walls have places where a hero can dash across; thick walls have none. */
function dashFaults({ id, thin, polygon }: MapWall, grid: NavGrid): string[] {
  const crossings = polygon.filter((corner, i) => {
    const before = polygon[(i + polygon.length - 1) % polygon.length]!;
    const after = polygon[(i + 1) % polygon.length]!;
    const length = dist(before.x, before.y, after.x, after.y);
    // The outline is counter-clockwise, so the wall is to the left of its edges.
    const inward = { x: (before.y - after.y) / length, y: (after.x - before.x) / length };
    const start = { x: corner.x - 60 * inward.x, y: corner.y - 60 * inward.y };
    const end = { x: start.x + DASH_LENGTH * inward.x, y: start.y + DASH_LENGTH * inward.y };
    if (!grid.isWalkable(start.x, start.y)) return false;
    return grid.resolveThinWallDashTarget(start.x, start.y, end.x, end.y, 'blue', 48).canCrossThin;
  });
  if (thin && crossings.length < polygon.length / 4) return [`${id} is a thin wall that few dashes cross`];
  return !thin && crossings.length > 0 ? [`${id} is a thick wall that dashes cross`] : [];
}

/** The guides at the start of a match lead all heroes over free ground. */
function routeFaults(map: MapLayout, grid: NavGrid): string[] {
  const scale = map.width / MAP_EXTENT;
  return GUIDE_ROUTES.flatMap(({ seat, redMirror, points }) => {
    const scaled = points.map(({ x, y }) => ({ x: roundHalfUp(x * scale), y: roundHalfUp(y * scale) }));
    const mirror = redMirror === 'throughCentre' ? mirrorPoint : mirrorPointDiagonal;
    const sides = { blue: scaled, red: scaled.map((point) => mirror(point, map.width)) };
    return Object.entries(sides).flatMap(([team, route]) => {
      const blocked = routePoints(route).find(({ x, y }) => !grid.isWalkable(x, y));
      if (!blocked) return [];
      return [
        `the ${team} guide of the ${seat} is blocked at (${Math.round(blocked.x)}, ${Math.round(blocked.y)})`,
      ];
    });
  });
}

function routePoints(route: readonly Vec2[]): Vec2[] {
  return route.slice(1).flatMap((to, i) => {
    const window = [route[i - 1] ?? route[i]!, route[i]!, to, route[i + 2] ?? to] as const;
    return Array.from({ length: 14 }, (_, k) => splinePoint(window, k / 14));
  });
}
