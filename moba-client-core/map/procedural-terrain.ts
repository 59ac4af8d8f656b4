import {
  DataArrayTexture,
  Group,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  Texture,
} from 'three';
import { createFloraKeepers, growFlora } from '#client/map/flora';
import { createGroundTextures } from '#client/map/ground-textures';
import { createSplatFogTerrainMaterial, type SplatTerrainSite } from '#client/map/materials/splat-terrain';
import { createStoneMaterial } from '#client/map/materials/stone-material';
import { buildWallGeometries } from '#client/map/rock-walls';
import { generateProceduralSplatTexture, generateTerrainDetailTexture } from '#client/map/splat-map';
import { StoneMeshBuilder } from '#client/map/stone-mesh';
import { buildSurroundingsGeometry } from '#client/map/surroundings';
import { buildTerraceGeometry } from '#client/map/terraces';
import { distanceToPolyline, mapScale, measureTerrain } from '#client/map/terrain-fields';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import { clamp, dist } from '#core/kernel/geometry';
import type { MapLayout } from '#core/model/map-layout';

export interface ProceduralTerrainOptions extends SplatTerrainSite {
  preset: RenderQualityPreset;
  /** Takes what can be walked on, before anything is placed upon it. */
  registerGround(meshes: readonly Mesh[]): void;
}

export interface ProceduralTerrain {
  objects: Object3D[];
  /** Held by shaders rather than by material fields, so they are released by hand. */
  textures: Texture[];
}

/** Makes the whole battle map from its layout alone: ground, cliffs, terraces, plants and horizon. */
export function buildProceduralTerrain(options: ProceduralTerrainOptions): ProceduralTerrain {
  const { layout, fog, preset, tileScaleMeters } = options;
  const fields = measureTerrain(layout);
  const isDetailed = preset.preferLod0;
  const layers = createGroundTextures(isDetailed ? 512 : 256, isDetailed ? 8 : 1);
  const splat = generateProceduralSplatTexture(layout, fields);
  const detail = generateTerrainDetailTexture(layout, fields);

  const ground = buildGround(layout, createSplatFogTerrainMaterial({ splat, detail, layers }, options));
  const yards = createStoneMaterial(layers, fog, { tileScaleMeters, useWallFog: false });
  const terraces = new Mesh(
    buildTerraceGeometry(layout, (x, y) => proceduralGroundHeight(layout, x, y)),
    yards,
  );
  terraces.name = 'ProceduralTerraces';
  terraces.receiveShadow = true;
  options.registerGround([ground, terraces]);

  const cliffs = createStoneMaterial(layers, fog, { tileScaleMeters, useWallFog: true });
  const walls = new Group();
  walls.name = 'ProceduralWalls';
  for (const geometry of buildWallGeometries(layout)) {
    const wall = new Mesh(geometry, cliffs);
    wall.castShadow = true;
    wall.receiveShadow = true;
    walls.add(wall);
  }
  const surroundings = new Mesh(buildSurroundingsGeometry(layout), cliffs);
  surroundings.name = 'ProceduralSurroundings';
  surroundings.receiveShadow = true;
  const flora = growFlora({
    layout,
    fields,
    fog,
    windTime: options.windTime,
    layers,
    detail: isDetailed ? 2 : 1,
    density: preset.grassDensity,
  });
  return { objects: [ground, terraces, walls, surroundings, flora], textures: [splat, detail, layers] };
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
  return group.add(
    new Mesh(new PlaneGeometry(), ground),
    new Mesh(slab.build(), stone),
    ...createFloraKeepers({ ...site, layers }),
  );
}

/** Height of the bare ground in metres: a river bed, raised bases and a gentle swell. */
export function proceduralGroundHeight(layout: MapLayout, x: number, y: number): number {
  const scale = mapScale(layout);
  const toRiver = distanceToPolyline(x, y, layout.riverSpine) / scale;
  // The banks wander, and the bed between them is nearly level.
  const bank = 1 - (toRiver + 55 * Math.sin(x * 0.0061 + y * 0.0023) * Math.sin(y * 0.0047)) / 720;
  let height = -0.62 * smoothstep(bank / 0.62);
  // The altars of the pits rise out of the water beside them.
  for (const { center, radius } of layout.pits) {
    const dry = smoothstep((radius * 1.02 - dist(x, y, center.x, center.y)) / 160);
    height += (-0.1 - height) * dry;
  }
  for (const { x: nexusX, y: nexusY } of [layout.nexus.blue, layout.nexus.red]) {
    const toNexus = dist(x, y, nexusX, nexusY) / scale;
    if (toNexus < 3200) height += 0.36 * clamp((3200 - toNexus) / 700, 0, 1);
  }
  return height + 0.06 * Math.sin(0.0014 * x) * Math.cos(0.0014 * y);
}

function smoothstep(t: number): number {
  const share = clamp(t, 0, 1);
  return share * share * (3 - 2 * share);
}

function buildGround(layout: MapLayout, material: MeshStandardMaterial): Mesh {
  const width = layout.width / 100;
  const depth = layout.height / 100;
  const geometry = new PlaneGeometry(width, depth, 128, 128);
  geometry.rotateX(-Math.PI / 2).translate(width / 2, 0, -depth / 2);
  const position = geometry.getAttribute('position');
  const uv = geometry.getAttribute('uv');
  for (let i = 0; i < position.count; i += 1) {
    const x = position.getX(i) * 100;
    const y = -position.getZ(i) * 100;
    uv.setXY(i, x / layout.size, y / layout.size);
    position.setY(i, proceduralGroundHeight(layout, x, y));
  }
  geometry.computeVertexNormals();
  const ground = new Mesh(geometry, material);
  ground.name = 'ProceduralRiftTerrain';
  ground.receiveShadow = true;
  return ground;
}
