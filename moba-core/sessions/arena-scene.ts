/*
 * Turns an arena described in scene metres into a map layout and a navigation grid, and converts
 * points between the two coordinate systems. Map units are a hundredth of a metre, and the map's y
 * axis runs against the scene's z axis. getArenaScene is the entry for sessions: it looks up the
 * description in a small cache, builds the map on a miss, and derives a new grid from the cached
 * one on each call.
 */
import { cos, sin } from '#core/kernel/deterministic-math';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout, MapWall } from '#core/model/map-layout';
import { NavGrid } from '#core/navigation/nav-grid';

/** A point on the ground in metres, as used by stage and world scenes. */
export interface ScenePoint {
  x: number;
  z: number;
}

/** A small battlefield as described by the caller. */
export interface ArenaDescription {
  id: string;
  halfExtentM: number;
  /** If given, the area is round instead of square. */
  playableRadiusM?: number;
  /** Position of the shop and the hero's own fountain. */
  supplyPointM?: ScenePoint;
  pillars?: readonly ArenaPillar[];
}

export interface ArenaPillar extends ScenePoint {
  id: string;
  radiusM: number;
  thin?: boolean;
  blocksVision?: boolean;
}

/** Position on the map of the scene's (0, 0). */
export interface SceneOrigin {
  originX: number;
  originY: number;
  /**
   * Angle applied on the way from scene to map and undone on the way back; left out, it counts as
   * 0.
   */
  yawRad?: number;
}

/**
 * Scenes of equal arenas share the same map and origin objects, so a change to either would show
 * in all of them. Only navGrid is new for each call.
 */
export interface ArenaScene {
  map: MapLayout;
  origin: SceneOrigin;
  /**
   * The extent as requested, even where the map was built larger to meet the minimum.
   */
  halfExtentM: number;
  navGrid: NavGrid;
}

export const UNITS_PER_METRE = 100;
const MIN_HALF_EXTENT = 800;
/**
 * Strip between the square boundary and the map's edge, on all four sides. The smallest map is
 * therefore 2 * 800 + 2 * 400 = 2400 wide.
 */
const BORDER = 400;
const MIN_PILLAR_RADIUS = 50;
const BOUNDARY_CORNERS = 24;

export function metersToCore(metres: number): number {
  return metres * UNITS_PER_METRE;
}

export function coreToMeters(units: number): number {
  return units / UNITS_PER_METRE;
}

/**
 * The z axis is flipped before turning. With the origin at (1200, 1200) and no yaw, scene point
 * (1, 2) becomes (1300, 1000).
 */
export function sceneToCorePoint(x: number, z: number, origin: SceneOrigin): Vec2 {
  const turned = turn(x, -z, origin.yawRad ?? 0);
  return { x: origin.originX + metersToCore(turned.x), y: origin.originY + metersToCore(turned.y) };
}

/**
 * Undoes sceneToCorePoint in reverse order: shift, scale, turn back, then flip. A change to one
 * needs the matching change in the other.
 */
export function coreToScenePoint(x: number, y: number, origin: SceneOrigin): ScenePoint {
  const u = coreToMeters(x - origin.originX);
  const v = coreToMeters(y - origin.originY);
  const turned = turn(u, v, -(origin.yawRad ?? 0));
  return { x: turned.x, z: -turned.y };
}

function turn(u: number, v: number, angle: number): Vec2 {
  // Without a turn the values pass through exactly, free of rounding. A negated zero also equals
  // 0, so both directions take this way.
  if (angle === 0) return { x: u, y: v };
  return { x: u * cos(angle) - v * sin(angle), y: u * sin(angle) + v * cos(angle) };
}

/**
 * A playable radius of 0 counts as not given and yields the square boundary.
 */
export function buildArenaMap(arena: ArenaDescription): { map: MapLayout; origin: SceneOrigin } {
  const { halfExtentM, playableRadiusM, supplyPointM, pillars = [] } = arena;
  // Rounding before doubling keeps the size even and the origin whole. A half extent of 10 m gives
  // 1000 * 2 + 800 = 2800, with the origin at 1400.
  const size = Math.max(MIN_HALF_EXTENT, Math.round(metersToCore(halfExtentM))) * 2 + 2 * BORDER;
  const far = size - BORDER;
  const origin = { originX: size / 2, originY: size / 2 };
  const supplyPoint = supplyPointM
    ? sceneToCorePoint(supplyPointM.x, supplyPointM.z, origin)
    : { x: origin.originX, y: origin.originY };
  // This one object serves as red nexus, red fountain and a corner of the square boundary, so it
  // must not be changed in place.
  const corner = { x: far, y: far };
  const map: MapLayout = {
    variant: 'classic_5v5',
    size,
    width: size,
    height: size,
    nexus: { blue: supplyPoint, red: corner },
    fountain: { blue: supplyPoint, red: corner },
    walls: pillars.map((pillar) => toWall(pillar, origin)),
    outerBoundary: playableRadiusM
      ? arenaCirclePolygon(
          origin.originX,
          origin.originY,
          Math.round(metersToCore(playableRadiusM)),
          BOUNDARY_CORNERS,
        )
      : [{ x: BORDER, y: BORDER }, { x: far, y: BORDER }, corner, { x: BORDER, y: far }],
    turrets: [],
    inhibitors: [],
    camps: [],
    pits: [],
    crabs: [],
    riverSpine: [],
    gates: [],
    bushes: [],
    visionLayerZones: [],
    healthRelics: [],
    lanes: { top: [], mid: [], bot: [] },
  };
  return { map, origin };
}

function toWall({ id, x, z, radiusM, thin, blocksVision }: ArenaPillar, origin: SceneOrigin): MapWall {
  const radius = Math.max(MIN_PILLAR_RADIUS, Math.round(metersToCore(radiusM)));
  const centre = sceneToCorePoint(x, z, origin);
  return {
    id,
    name: id,
    team: 'neutral',
    thin: Boolean(thin),
    blocksVision: Boolean(blocksVision),
    thickness: 2 * radius,
    polygon: arenaCirclePolygon(centre.x, centre.y, radius),
  };
}

/**
 * The corners lie on the circle, up to rounding, and the sides cut inside it. With 10 corners and
 * radius 50, the middle of a side is only about 47.6 from the centre.
 */
export function arenaCirclePolygon(cx: number, cy: number, radius: number, count = 10): Vec2[] {
  return Array.from({ length: count }, (_, index) => {
    const angle = (2 * Math.PI * index) / count;
    return { x: Math.round(cx + cos(angle) * radius), y: Math.round(cy + sin(angle) * radius) };
  });
}

const MAX_CACHED_ARENAS = 8;
const arenas = new Map<string, Omit<ArenaScene, 'navGrid'> & { baked: NavGrid }>();

/** The terrain of equal arenas is prepared once; every session gets its own grid based on it. */
export function getArenaScene(arena: ArenaDescription): ArenaScene {
  // The key covers every field in the order written, so the same arena with its properties in
  // another order gets its own entry.
  const key = JSON.stringify(arena);
  let cached = arenas.get(key);
  if (!cached) {
    const { map, origin } = buildArenaMap(arena);
    cached = { map, origin, halfExtentM: arena.halfExtentM, baked: new NavGrid(map) };
    // A Map iterates in insertion order and hits don't reinsert, so the first key is the arena
    // built longest ago, not the least used.
    const oldest = arenas.keys().next();
    if (arenas.size >= MAX_CACHED_ARENAS && !oldest.done) arenas.delete(oldest.value);
    arenas.set(key, cached);
  }
  const { map, origin, halfExtentM, baked } = cached;
  return { map, origin, halfExtentM, navGrid: new NavGrid(map, baked) };
}
