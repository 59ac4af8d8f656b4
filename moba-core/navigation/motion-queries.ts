import { pointInPolygon } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import { EDGE_STRIDE, edgeDistanceSq } from '#core/navigation/edge-distances';
import { NAV_HERO_CLEARANCE, NAV_HERO_STRUCTURE_PAD } from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { bucketOf } from '#core/navigation/obstacle-distance';
import type { DynamicRingObstacle } from '#core/navigation/obstacles';
import { ringBlocksTeam } from '#core/navigation/obstacles';
import { isInBounds } from '#core/navigation/walkability';

export interface WallRaycastHit {
  /** Whether the motion was stopped before its end. */
  hit: boolean;
  /** Where it stops. */
  x: number;
  y: number;
  dist: number;
  /** Whether a ring wall stopped it. */
  isDynamic: boolean;
  /** Whether only a thin wall stopped it, without a thick one nearby. */
  isThinOnly: boolean;
}

export interface ThinWallDashTarget {
  canCrossThin: boolean;
  targetX: number;
  targetY: number;
}

/** Terrain that a motion can cross: none, thin walls, or all walls and structures. */
export type TerrainMode = 'none' | 'thin' | 'all';

const NO_LENGTH = 1e-6;
const RING_SAMPLE_STEP = 15;
const RAY_SAMPLE_STEP = 18;
const DASH_SAMPLE_STEP = 16;

/** The point just before a motion of the team hits a ring wall that blocks dashes, or null. */
export function findDynamicRingBlock(
  grid: NavGrid,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  team: Team,
  radius: number,
): Vec2 | null {
  if (grid.ringList.length === 0 || team === 'neutral') return null;
  const length = Math.sqrt((bx - ax) * (bx - ax) + (by - ay) * (by - ay));
  if (!(length > NO_LENGTH && length < Number.POSITIVE_INFINITY)) return null;
  let first = Number.POSITIVE_INFINITY;
  for (const ring of grid.ringList) {
    if (ring.blocksDash && ringBlocksTeam(ring, team)) {
      first = Math.min(first, ringBlockParameter(ring, ax, ay, bx, by, length, radius));
    }
  }
  if (first === Number.POSITIVE_INFINITY) return null;
  const t = Math.max(0, first - 2 / length);
  return { x: ax + (bx - ax) * t, y: ay + (by - ay) * t };
}

/** The share of the motion before the ring stops it; infinite if it does not. */
function ringBlockParameter(
  { cx, cy, innerR, outerR }: DynamicRingObstacle,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  length: number,
  radius: number,
): number {
  const lo = Math.max(0, innerR - radius);
  const hi = outerR + radius;
  const middle = (innerR + outerR) / 2;
  const fromA = Math.sqrt((ax - cx) * (ax - cx) + (ay - cy) * (ay - cy));
  const fromB = Math.sqrt((bx - cx) * (bx - cx) + (by - cy) * (by - cy));
  // A unit inside the wall may always leave it towards its own side.
  if (fromA >= lo && fromA < middle && fromB < lo) return Number.POSITIVE_INFINITY;
  if (fromA >= middle && fromA <= hi && fromB > hi) return Number.POSITIVE_INFINITY;

  const samples = Math.max(4, Math.ceil(length / RING_SAMPLE_STEP));
  const stepX = (bx - ax) / samples;
  const stepY = (by - ay) / samples;
  // Limits the samples to the part of the motion that is near the ring.
  const nearest = (((cx - ax) * (bx - ax) + (cy - ay) * (by - ay)) / (length * length)) * samples;
  const spread = (hi / length) * samples + 1;
  const last = Math.min(samples, Math.ceil(nearest + spread));
  for (let i = Math.max(1, Math.floor(nearest - spread)); i <= last; i++) {
    const dx = ax + stepX * i - cx;
    const dy = ay + stepY * i - cy;
    const distance = Math.sqrt(dx * dx + dy * dy);
    if (distance >= lo && distance <= hi) return (i - 1) / samples;
  }
  return Number.POSITIVE_INFINITY;
}

/** 0: free; 1: only thin walls within the radius; 2: a thick wall, or outside the playable area. */
export function classifyStaticTerrainHit(grid: NavGrid, x: number, y: number, radius: number): 0 | 1 | 2 {
  if (!isInBounds(grid, x, y, radius)) return 2;
  const { wallAabbs, wallEdges, walls } = grid;
  const listed = grid.wallBuckets[bucketOf(grid, x, y)]!;
  const pad = radius + 4;
  let hit: 0 | 1 = 0;
  for (let i = 0; i < listed.length; i++) {
    const wall = listed[i]!;
    if (x < wallAabbs[wall * 4]! - pad || x > wallAabbs[wall * 4 + 2]! + pad) continue;
    if (y < wallAabbs[wall * 4 + 1]! - pad || y > wallAabbs[wall * 4 + 3]! + pad) continue;
    const { thin, polygon } = walls[wall]!;
    if (thin && hit === 1) continue;
    const first = grid.wallEdgeOffset[wall]!;
    const end = first + grid.wallEdgeCount[wall]! * EDGE_STRIDE;
    let touches = false;
    for (let edge = first; edge < end && !touches; edge += EDGE_STRIDE) {
      touches = edgeDistanceSq(wallEdges, edge, x, y) < radius * radius;
    }
    if (!touches && !pointInPolygon(x, y, polygon)) continue;
    if (!thin) return 2;
    hit = 1;
  }
  return hit;
}

/**
 * How far a straight motion gets before terrain, a structure, the edge of the playable area or a ring wall
 * stops it.
 */
export function raycastWall(
  grid: NavGrid,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  team: Team,
  terrainMode: TerrainMode,
  radius: number,
  thinCrossResolved: boolean,
): WallRaycastHit {
  const length = Math.sqrt((bx - ax) * (bx - ax) + (by - ay) * (by - ay));
  if (length <= NO_LENGTH) return { hit: false, x: bx, y: by, dist: 0, isDynamic: false, isThinOnly: false };
  // Invalid coordinates result in no movement.
  if (!(length < Number.POSITIVE_INFINITY)) return stopAt(ax, ay, 0, false);

  const block = findDynamicRingBlock(grid, ax, ay, bx, by, team, radius);
  const endX = block ? block.x : bx;
  const endY = block ? block.y : by;
  const reach = block ? Math.sqrt((endX - ax) * (endX - ax) + (endY - ay) * (endY - ay)) : length;
  const dirX = (bx - ax) / length;
  const dirY = (by - ay) / length;
  let freeX = ax;
  let freeY = ay;
  let freeDist = 0;
  const samples = Math.max(1, Math.ceil(reach / RAY_SAMPLE_STEP));
  for (let i = 1; i <= samples; i++) {
    const distance = Math.min(reach, RAY_SAMPLE_STEP * i);
    const x = ax + dirX * distance;
    const y = ay + dirY * distance;
    if (!isInBounds(grid, x, y, radius)) return stopAt(freeX, freeY, freeDist, false);
    if (terrainMode !== 'all') {
      const cell = grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x);
      if (grid.structNearCount[cell]! > 0 && hitsStructure(grid, x, y, radius)) {
        return stopAt(freeX, freeY, freeDist, false);
      }
      if (grid.wallSdf[cell]! <= radius + 40) {
        const terrain = classifyStaticTerrainHit(grid, x, y, radius);
        if (terrain === 1 && terrainMode === 'thin') continue;
        if (terrain !== 0) return stopAt(freeX, freeY, freeDist, terrain === 1);
      }
    }
    freeX = x;
    freeY = y;
    freeDist = distance;
  }
  if (terrainMode === 'thin' && !thinCrossResolved && !grid.isWalkable(endX, endY, team)) {
    return stopAt(freeX, freeY, freeDist, false);
  }
  const isDynamic = block !== null;
  return { hit: isDynamic, x: endX, y: endY, dist: reach, isDynamic, isThinOnly: false };
}

function stopAt(x: number, y: number, dist: number, isThinOnly: boolean): WallRaycastHit {
  return { hit: true, x, y, dist, isDynamic: false, isThinOnly };
}

function hitsStructure(grid: NavGrid, x: number, y: number, radius: number): boolean {
  const pad = radius >= NAV_HERO_CLEARANCE ? NAV_HERO_STRUCTURE_PAD : radius;
  for (const structure of grid.structureList) {
    const dx = x - structure.cx;
    const dy = y - structure.cy;
    const reach = structure.radius + pad;
    if (dx * dx + dy * dy < reach * reach) return true;
  }
  return false;
}

/**
 * Whether a dash may cross the thin walls on its way, and where it ends: at most `maxCross` beyond its
 * target, and where even a hero has room.
 */
export function resolveThinWallDashTarget(
  grid: NavGrid,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  team: Team,
  radius: number,
  maxCross: number,
): ThinWallDashTarget {
  const refused: ThinWallDashTarget = { canCrossThin: false, targetX: bx, targetY: by };
  const length = Math.sqrt((bx - ax) * (bx - ax) + (by - ay) * (by - ay));
  if (!(length > 0.0001 && length < Number.POSITIVE_INFINITY)) return refused;
  if (findDynamicRingBlock(grid, ax, ay, bx, by, team, radius)) return refused;

  let meetsThinWall = false;
  const dirX = (bx - ax) / length;
  const dirY = (by - ay) / length;
  const samples = Math.max(1, Math.ceil(length / DASH_SAMPLE_STEP));
  for (let i = 1; i <= samples; i++) {
    const distance = Math.min(length, DASH_SAMPLE_STEP * i);
    const terrain = classifyStaticTerrainHit(grid, ax + dirX * distance, ay + dirY * distance, radius);
    if (terrain === 2) return refused;
    if (terrain === 1) meetsThinWall = true;
  }
  if (!meetsThinWall) return refused;
  if (grid.isWalkable(bx, by, team)) return { canCrossThin: true, targetX: bx, targetY: by };

  for (let beyond = DASH_SAMPLE_STEP; beyond <= maxCross; beyond += DASH_SAMPLE_STEP) {
    const x = bx + dirX * beyond;
    const y = by + dirY * beyond;
    if (findDynamicRingBlock(grid, bx, by, x, y, team, radius)) return refused;
    const terrain = classifyStaticTerrainHit(grid, x, y, radius);
    if (terrain === 2) return refused;
    if (terrain === 0 && grid.isWalkable(x, y, team)) {
      return { canCrossThin: true, targetX: x, targetY: y };
    }
  }
  return refused;
}
