import {
  DataArrayTexture,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Texture,
} from 'three';
import {
  createSplatFogTerrainMaterial,
  type SplatTerrainMaps,
  type SplatTerrainSite,
} from '#client/map/materials/splat-terrain';
import { createStoneMaterial } from '#client/map/materials/stone-material';
import { createFlora, createFloraKeepers } from '#client/map/procedural/flora';
import { StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import type { BakedCliffs, BakedTerrain } from '#client/map/procedural/terrain-bake';
import { type PackedGeometry, unpackGeometry } from '#client/render/packed-geometry';
import { standInForFirstFrame } from '#client/render/shader-prewarm';
import type { ViewedPart } from '#client/render/visible-instances';
import { VisibleTiles } from '#client/render/visible-tiles';
import { DRAW_ORDER } from '#client/scenery/draw-order';

/**
 * The ground is drawn after all that stands on it. Its pixels are the most expensive ones, and those that are
 * hidden are skipped.
 */
const GROUND_DRAW_ORDER = 1;

/**
 * Generates the whole battle map without any files: ground, cliffs, terraces, plants and surroundings. Meshes
 * have the same names as in a map file, so that the same rules apply to them.
 */
export function buildProceduralTerrain(
  baked: BakedTerrain & BakedCliffs,
  maps: SplatTerrainMaps,
  site: SplatTerrainSite,
): { root: Group; viewed: ViewedPart[] } {
  const { layers } = maps;
  // Looks the same, but tall objects use another kind of fog of war.
  const yards = createStoneMaterial(layers, site.tileScaleMeters);
  const cliffs = createStoneMaterial(layers, site.tileScaleMeters);
  // A plain colour until the hot springs get their animated water.
  const water = new MeshBasicMaterial({ color: 0x4fc9c4 });
  const root = new Group();
  root.name = 'ProceduralRiftTerrain';
  const viewed: ViewedPart[] = [];
  const add = (name: string, shape: PackedGeometry, material: Material): Mesh => {
    const mesh = new Mesh(unpackGeometry(shape), material);
    mesh.name = name;
    mesh.receiveShadow = true;
    root.add(mesh);
    if (shape.tiles) viewed.push(new VisibleTiles(mesh, shape.tiles));
    return mesh;
  };
  const ground = add('S38_Terrain_Ground', baked.ground, createSplatFogTerrainMaterial(maps, site));
  ground.renderOrder = GROUND_DRAW_ORDER;
  add('S38_Terrain_Terraces', baked.terraces, yards);
  add('S38_Terrain_FountainStairs', baked.courts, yards);
  add('S38_Terrain_RiverCrossing', baked.crossing, yards);
  for (const { name, shape } of baked.springs) add(name, shape, water);
  for (const { name, shape } of baked.walls) add(name, shape, cliffs).renderOrder = DRAW_ORDER.tall;
  add('ProceduralSurroundings', baked.surroundings, cliffs);
  const plants = createFlora(baked.flora, layers);
  const flora = new Group();
  flora.name = 'ProceduralFlora';
  flora.add(...plants.map(({ mesh }) => mesh));
  root.add(flora);
  return { root, viewed: [...viewed, ...plants] };
}

/**
 * Tiny hidden pieces of ground, stone and plants that use the terrain's shader programs with blank textures.
 * The driver can compile these programs while the terrain is being generated.
 */
export function createTerrainKeepers(site: SplatTerrainSite): Group {
  const layers = new DataArrayTexture();
  const blank = new Texture();
  const ground = createSplatFogTerrainMaterial({ splat: blank, detail: blank, layers }, site);
  const slab = new StoneMeshBuilder();
  slab.addFace({ side: 'rock', top: 'rock', tint: 0 }, [0, 0, 0], [1, 0, 0], [0, 0, -1]);
  const stone = createStoneMaterial(layers, site.tileScaleMeters);
  const group = new Group();
  group.name = 'TerrainKeepers';
  group.visible = false;
  const keepers = [new Mesh(new PlaneGeometry(), ground), new Mesh(slab.build(), stone)];
  for (const keeper of keepers) keeper.name = 'S38_Terrain';
  group.add(...keepers, ...createFloraKeepers(layers));
  standInForFirstFrame(group, ...group.children);
  return group;
}
