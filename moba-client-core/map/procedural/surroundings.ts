import { type BufferGeometry, Color } from 'three';
import { randomAt } from '#client/assets/tiling-noise';
import { CLIFF_TINTS, toSceneOutline } from '#client/map/procedural/rock-walls';
import {
  outwardNormals,
  resampleOutline,
  type StoneLook,
  StoneMeshBuilder,
  smoothNormals,
} from '#client/map/procedural/stone-mesh';
import { TERRACE_LOOKS } from '#client/map/procedural/terrace-looks';
import { mapScale } from '#client/map/procedural/terrain-fields';
import { dist } from '#core/kernel/geometry';
import { PLAY_TEAMS, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/**
 * The land outside the playable area: a cliff along its edge with green hills behind it, up to where the
 * rocks and terraces of the island begin. The single lane has no island and lies in a large forest.
 */
export function buildSurroundingsGeometry(layout: MapLayout): BufferGeometry {
  const outline = resampleOutline(toSceneOutline(edgeOfMap(layout)), 1.1);
  const normals = outwardNormals(outline);
  const builder = new StoneMeshBuilder();
  const teams = outline.map(({ x, y }) =>
    PLAY_TEAMS.find((team) => isAtBase(layout, { x: x * 100, y: -y * 100 }, team)),
  );
  const { profile } = landOf(layout);
  const rings = profile.map(({ out, height, rough }, ring) => {
    // Far outside, normals are averaged over many points, so that the land does not fold over at corners.
    const directions = smoothNormals(normals, Math.min(40, Math.max(0, Math.round(out * 1.5))));
    return outline.map((point, k): [number, number, number] => {
      const normal = directions[k]!;
      const chip = (randomAt(900 + ring, k) - 0.5) * rough;
      const rolling = Math.sin(k * 0.21) * Math.sin(k * 0.047 + 1) * rough;
      const rise = height + chip + rolling;
      const x = point.x + normal.x * (out + chip);
      const z = point.y + normal.y * (out + chip);
      return [x, teams[k] ? belowRoof(rise, out) : rise, z];
    });
  });
  for (let ring = 0; ring + 1 < rings.length; ring += 1) {
    const inner = rings[ring]!;
    const outer = rings[ring + 1]!;
    const isFalling = profile[ring + 1]!.height < 0;
    const look = isFalling ? DROP : LAND;
    const [low, high] = [ring, ring + 1].map((at) => new Color(isFalling ? DROP.tint : tintOf(profile[at]!)));
    const tints = [low!, low!, high!];
    // On the single lane, the bases are surrounded by woods instead.
    const isYard = layout.variant !== 'aram' && profile[ring]!.out > 0.5 && !isFalling;
    for (let k = 0; k < outline.length; k += 1) {
      const next = (k + 1) % outline.length;
      const team = isYard && teams[k];
      if (team) {
        const { slabs } = TERRACE_LOOKS[team];
        const slab = slabs[(k + 2 * ring) % slabs.length]!;
        builder.addFace(slab, inner[next]!, inner[k]!, outer[k]!, outer[next]!);
        continue;
      }
      // As seen from the map, the land rises toward the outside.
      builder.addShadedFace(look, [inner[next]!, inner[k]!, outer[k]!, outer[next]!], tints);
    }
  }
  return builder.build();
}

export interface SurroundingsPoint extends Vec2 {
  /** In scene metres. */
  height: number;
  roll: number;
  /** Directly above the edge of the playable area. */
  isClose: boolean;
}

/** Random points on the hills around the map where trees can stand. */
export function pointsOnSurroundings(layout: MapLayout): SurroundingsPoint[] {
  const outline = resampleOutline(toSceneOutline(edgeOfMap(layout)), 2.6);
  const normals = smoothNormals(outwardNormals(outline), 6);
  const { profile, woods } = landOf(layout);
  return outline.flatMap((point, k) => {
    const isWalled = isAtBase(layout, { x: point.x * 100, y: -point.y * 100 });
    return woods.map((row, index) => {
      const distance = isWalled ? Math.max(row, BEHIND_WALL_M) : row;
      const roll = randomAt(930 + index, k);
      const out = distance + WOODS_SPREAD * randomAt(940 + index, k);
      const { x, y: z } = point.clone().addScaledVector(normals[k]!, out);
      const height = heightBeyondEdge(profile, out);
      return {
        x: x * 100,
        y: -z * 100,
        height: isWalled ? belowRoof(height, out) : height,
        roll,
        isClose: index === 0,
      };
    });
  });
}

function heightBeyondEdge(profile: readonly LandRing[], out: number): number {
  const next = profile.findIndex((ring) => ring.out > out);
  const a = profile[next - 1]!;
  const b = profile[next]!;
  return a.height + ((b.height - a.height) * (out - a.out)) / (b.out - a.out);
}

/** The outline of the playable area, or of the whole map if it has none. */
export function edgeOfMap(layout: MapLayout): Vec2[] {
  const { outerBoundary, width, height } = layout;
  if (outerBoundary && outerBoundary.length >= 3) return outerBoundary;
  return [
    { x: 0, y: 0 },
    { x: width, y: 0 },
    { x: width, y: height },
    { x: 0, y: height },
  ];
}

/** Distance from the map's edge, height and roughness in metres. */
interface LandRing {
  out: number;
  height: number;
  rough: number;
  /** The tint of bare stone. Without it, the land is as green as the meadow. */
  tint?: number;
}

function tintOf({ tint = CLIFF_TINTS.moss }: LandRing): number {
  return tint;
}

interface Land {
  profile: readonly LandRing[];
  /** Distances from the edge at which rows of trees stand. */
  woods: readonly number[];
}

function landOf({ variant }: MapLayout): Land {
  return variant === 'aram' ? BROAD_LAND : ISLAND_RIM;
}

const EDGE_CLIFF: readonly LandRing[] = [
  { out: -0.1, height: -0.8, rough: 0, tint: CLIFF_TINTS.root },
  { out: 0.05, height: 0.5, rough: 0.12, tint: CLIFF_TINTS.foot },
  { out: 0.2, height: 1.5, rough: 0.3, tint: CLIFF_TINTS.shoulder },
  { out: 0.6, height: 2.3, rough: 0.35 },
];

const BROAD_LAND: Land = {
  profile: [
    ...EDGE_CLIFF,
    { out: 2, height: 2.6, rough: 0.3 },
    { out: 5, height: 3, rough: 0.6 },
    { out: 10, height: 4.2, rough: 1.4 },
    { out: 16, height: 4, rough: 1.8 },
    { out: 20, height: -4, rough: 2 },
    { out: 23, height: -16, rough: 2 },
    { out: 18, height: -34, rough: 3 },
  ],
  woods: [1.6, 5.4, 9],
};

const ISLAND_RIM: Land = {
  profile: [
    ...EDGE_CLIFF,
    { out: 2, height: 2.5, rough: 0.3 },
    { out: 3.8, height: 2.2, rough: 0.4 },
    { out: 5.2, height: 0.9, rough: 0.5 },
    { out: 6, height: -1, rough: 0.4 },
    { out: 6.4, height: -7, rough: 0.8 },
    { out: 4.6, height: -13, rough: 1 },
    { out: 0, height: -19, rough: 0.8 },
  ],
  woods: [1.4, 2.6],
};

const WOODS_SPREAD = 2.4;

/** Behind a base's palace wall are paved yards, so plants stand at this distance. */
const BEHIND_WALL_M = 2.4;
const YARD_HEIGHT_M = 0.6;

function belowRoof(height: number, out: number): number {
  return Math.min(height, YARD_HEIGHT_M, 0.2 + 0.5 * Math.max(0, out));
}

/** Whether the edge of the map near this point belongs to a base. */
export function isAtBase(layout: MapLayout, { x, y }: Vec2, team?: PlayTeam): boolean {
  const reach = BASE_REACH * mapScale(layout);
  return PLAY_TEAMS.some((side) => {
    const heart = layout.nexus[side];
    return (!team || team === side) && dist(x, y, heart.x, heart.y) < reach;
  });
}

const BASE_REACH = 3300;

/** The rock below the edge, as pale as the islands around it. */
const DROP: StoneLook = { side: 'rock', top: 'meadow', tint: 0xd3d9e2 };
const LAND: StoneLook = { side: 'rock', top: 'meadow', tint: CLIFF_TINTS.moss };
