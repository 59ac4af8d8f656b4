/*
 * Turns a map layout into packed meshes, textures and plants through two independent entry points,
 * one for the walls and outer land, the other for the ground and what stands on it. Each runs its
 * builders on the same layout and packs the results at the end. In the second, the order matters:
 * the walkable surface is sampled from finished geometries, and the plants then take their height
 * from that surface.
 */
import { Mesh } from 'three';
import { addBaseEdges } from '#client/map/procedural/base-edges';
import { type BakedStand, bakeFlora } from '#client/map/procedural/flora-bake';
import { planFlora } from '#client/map/procedural/flora-placement';
import { buildFountainCourts } from '#client/map/procedural/fountain-court';
import { buildGroundGeometry, proceduralGroundHeight } from '#client/map/procedural/ground-relief';
import { buildRiverCrossing } from '#client/map/procedural/river-crossing';
import { addWalls } from '#client/map/procedural/rock-walls';
import { paintDetailMap, paintSplatMap } from '#client/map/procedural/splat-map';
import { StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import { buildSurroundingsGeometry } from '#client/map/procedural/surroundings';
import { buildTerraceGeometry } from '#client/map/procedural/terraces';
import { measureTerrain } from '#client/map/procedural/terrain-fields';
import { addTorchPosts } from '#client/map/procedural/torch-posts';
import { type PackedSurface, TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';
import { type NamedShape, type PackedGeometry, packLand, packNamed } from '#client/render/packed-geometry';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import type { MapLayout } from '#core/model/map-layout';

/**
 * Of the preset, only the grass density and the preferred level of detail are read here.
 */
export interface TerrainOrder {
  layout: MapLayout;
  preset: RenderQualityPreset;
}

/** Only plain data, because it is created in a worker. */
export interface BakedTerrain {
  ground: PackedGeometry;
  terraces: PackedGeometry;
  courts: PackedGeometry;
  /**
   * Only the stone of the crossing; its walkway goes into the surface alone.
   */
  crossing: PackedGeometry;
  /** The walkable surface, which is smoother than the visible one. */
  surface: PackedSurface;
  /**
   * The water of the fountain courts, which is not part of the walkable surface.
   */
  springs: NamedShape[];
  flora: BakedStand[];
  splat: Uint8Array<ArrayBuffer>;
  detail: Uint8Array<ArrayBuffer>;
}

export interface BakedCliffs {
  /** Also contain the posts of the torches. */
  walls: NamedShape[];
  surroundings: PackedGeometry;
}

/** The walls, and the land outside the playable area. */
export function bakeCliffs(layout: MapLayout): BakedCliffs {
  // Rocks come from addWalls alone, while masonry also collects base edges and torch posts, so
  // both must be built after all three calls.
  const [rocks, masonry] = [new StoneMeshBuilder(), new StoneMeshBuilder()];
  addWalls(layout, rocks, masonry);
  addBaseEdges(layout, masonry);
  addTorchPosts(layout, masonry);
  // A geometry without vertices is dropped, so the list may hold fewer than two shapes. Find them
  // by name, not by position.
  const walls = [
    { name: 'kunlun_Wall_Rocks', geometry: rocks.build() },
    { name: 'kunlun_BaseRampart_Masonry', geometry: masonry.build() },
  ].filter(({ geometry }) => geometry.getAttribute('position').count > 0);
  return { walls: walls.map(packNamed), surroundings: packLand(buildSurroundingsGeometry(layout)) };
}

/** The ground with its textures, and all plants. */
export function bakeTerrain({ layout, preset }: TerrainOrder): BakedTerrain {
  // Measured once and shared by the plant plan and both textures, so that they agree on where
  // walls, lanes and trails are.
  const fields = measureTerrain(layout);
  const ground = buildGroundGeometry(layout);
  // Terraces and courts are built before the surface exists, so they get their height from this
  // function instead.
  const groundHeight = (x: number, y: number) => proceduralGroundHeight(layout, x, y);
  const terraces = buildTerraceGeometry(layout, groundHeight);
  const { stone, ramps, water } = buildFountainCourts(layout, groundHeight);
  const crossing = buildRiverCrossing(layout);
  // Everything units can stand on. Ramps and walkway serve only this purpose and are not returned
  // as meshes.
  const walkable = [ground, terraces, stone, ramps, crossing.walkway].map((geometry) => new Mesh(geometry));
  const surface = new TerrainSurfaceSampler(walkable, layout.size / 100);
  const plan = planFlora(layout, fields, preset.grassDensity);
  // Plants stand on the sampled surface, so one on a terrace is raised with it; where sampling
  // finds nothing, height 0 is used.
  return {
    ground: packLand(ground),
    terraces: packLand(terraces),
    courts: packLand(stone),
    crossing: packLand(crossing.stone),
    surface: surface.pack(),
    springs: water.map(packNamed),
    flora: bakeFlora(plan, preset.preferLod0 ? 2 : 1, (x, y) => surface.sampleElevationAtCore(x, y) ?? 0),
    splat: paintSplatMap(layout, fields),
    detail: paintDetailMap(layout, fields),
  };
}
