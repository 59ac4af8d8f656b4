import {
  DataArrayTexture,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  Texture,
} from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import {
  createSplatFogTerrainMaterial,
  type SplatTerrainMaps,
  type SplatTerrainSite,
} from '#client/map/materials/splat-terrain';
import { createStoneMaterial } from '#client/map/materials/stone-material';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { createFloraKeepers, growFlora } from '#client/map/procedural/flora';
import { type PackedGeometry, unpackGeometry } from '#client/map/procedural/packed-geometry';
import { StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import type { BakedCliffs, BakedTerrain } from '#client/map/procedural/terrain-bake';
import type { Terrain } from '#client/map/terrain-slot';
import { standInForFirstFrame } from '#client/render/shader-prewarm';

/** Last of all that is opaque: its pixels cost most, and need not be painted where something stands on it. */
const GROUND_DRAW_ORDER = 1;

/** The whole battle map without a single file: ground, cliffs, terraces, plants and horizon. */
export function buildProceduralTerrain(
  baked: BakedTerrain & BakedCliffs,
  maps: SplatTerrainMaps,
  site: SplatTerrainSite,
): Terrain {
  const { fog, tileScaleMeters } = site;
  const { layers } = maps;
  const yards = createStoneMaterial(layers, fog, { tileScaleMeters, useWallFog: false });
  const cliffs = createStoneMaterial(layers, fog, { tileScaleMeters, useWallFog: true });
  const ground = makeMesh('ProceduralRiftTerrain', baked.ground, createSplatFogTerrainMaterial(maps, site));
  ground.renderOrder = GROUND_DRAW_ORDER;
  const terraces = makeMesh('ProceduralTerraces', baked.terraces, yards);
  const courts = makeMesh('ProceduralFountainCourts', baked.courts, yards);
  const ramps = makeMesh('FountainRamps', baked.ramps, yards);
  const posts = baked.torchPosts.map(({ name, shape }) => makeMesh(name, shape, cliffs));
  const spring = createSpringMaterial(fog);
  const springs = baked.springs.map(({ name, shape }) => makeMesh(name, shape, spring));
  const walls = baked.walls.map((shape) => makeMesh('ProceduralWall', shape, cliffs));
  for (const wall of walls) wall.castShadow = true;
  const surroundings = makeMesh('ProceduralSurroundings', baked.surroundings, cliffs);
  const flora = growFlora(baked.flora, { ...site, layers });
  return {
    objects: [ground, terraces, courts, ...springs, ...walls, ...posts, surroundings, flora],
    ground: [ground, terraces, courts, ramps],
  };
}

function createSpringMaterial(fog: FogUniforms): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    color: 0x4fc9c4,
    roughness: 0.12,
    transparent: true,
    opacity: 0.86,
    depthWrite: false,
  });
  injectWorldFogShader(material, fog);
  return material;
}

/**
 * A hidden scrap of ground, of stone and of plants, with the terrain's own shader programs and blank textures: the
 * driver can build those programs while the terrain itself is being made.
 */
export function createTerrainKeepers(site: SplatTerrainSite): Group {
  const layers = new DataArrayTexture();
  const blank = new Texture();
  const ground = createSplatFogTerrainMaterial({ splat: blank, detail: blank, layers }, site);
  const slab = new StoneMeshBuilder();
  slab.addFace({ side: 'rock', top: 'rock', tint: 0 }, [0, 0, 0], [1, 0, 0], [0, 0, -1]);
  const stone = createStoneMaterial(layers, site.fog, { ...site, useWallFog: false });
  const group = new Group();
  group.name = 'TerrainKeepers';
  group.visible = false;
  group.add(
    new Mesh(new PlaneGeometry(), ground),
    new Mesh(slab.build(), stone),
    ...createFloraKeepers({ ...site, layers }),
  );
  standInForFirstFrame(group, ...group.children);
  return group;
}

function makeMesh(name: string, shape: PackedGeometry, material: Material): Mesh {
  const mesh = new Mesh(unpackGeometry(shape), material);
  mesh.name = name;
  mesh.receiveShadow = true;
  return mesh;
}
