/*
 * Dresses a terrain file in one pass over its meshes, whose names decide between shared map
 * materials and the materials they came with. The shared ones are prepared before the loop. Tiles,
 * decals and plants keep their materials but gain fog or wind, and their presence is reported to
 * the caller along with the ground meshes and the water.
 */
import { type Material, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { isBushName } from '#client/map/dressing/mesh-classes';
import { hasUv1, layOnGround, solidifyLeaves } from '#client/map/dressing/scene-rules';
import type { GroundTextures } from '#client/map/loading/map-files';
import {
  createCliffFogMaterial,
  createOuterMountainMaterial,
  makeSolidNoiseTexture,
} from '#client/map/materials/backdrop';
import { injectSceneBushWindShader, injectTreeCanopySwayShader } from '#client/map/materials/foliage-wind';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';

export interface TerrainLooks {
  ground: MeshStandardMaterial;
  water: Material;
  textures: GroundTextures;
}

export interface DressedTerrain {
  ground: Mesh[];
  hasWater: boolean;
  /** The file also contains parts of a complete scene, which have their own materials. */
  hasSceneContent: boolean;
}

/** Two colours of rock for files without a rock texture. */
const BARE_ROCK = [0x70757d, 0x575c64] as const;

/**
 * Decides how the meshes of a terrain file are drawn, by their names. Most of them get the map's own
 * materials.
 */
export function dressTerrain(root: Object3D, looks: TerrainLooks, site: ScenerySite): DressedTerrain {
  // These defaults replace only undefined textures.
  const { cliff = makeSolidNoiseTexture(...BARE_ROCK), cliffNorm = null } = looks.textures;
  const rock = createCliffFogMaterial(cliff, cliffNorm, site);
  const mountains = createOuterMountainMaterial(cliff, cliffNorm);
  // All ground meshes share this material, so the fog is injected once here and not in the loop.
  injectWorldFogShader(looks.ground, site.fog);
  const dressed: DressedTerrain = { ground: [], hasWater: false, hasSceneContent: false };
  for (const mesh of root.getObjectsByProperty('isMesh', true) as Mesh[]) {
    // Unlike classifyMesh, this doesn't fall back to the parent's name.
    const name = mesh.name.toLowerCase();
    const isTile = name.startsWith('s38_terrain');
    const isDecal = name.startsWith('s38_decals');
    // Each exclusion keeps the classes apart: a tile or decal whose name contains a bush's number
    // remains ground.
    const isBush = !isTile && !isDecal && isBushName(name);
    const isFoliage = !isBush && name.startsWith('s38_foliage');
    const isBackdrop = name.startsWith('s38_backdrop');
    mesh.receiveShadow = true;
    // Tests the start of the name, so "s38_terrain_1" isn't caught here and keeps its own
    // material.
    if (name.startsWith('terrain')) {
      mesh.material = looks.ground;
      dressed.ground.push(mesh);
    } else if (isTile || isDecal || isBush || isFoliage || isBackdrop) {
      dressed.hasSceneContent = true;
      if (isBackdrop) {
        // Backdrops are left as loaded, except that they receive no shadows. They still count as
        // scene content.
        mesh.receiveShadow = false;
        continue;
      }
      if (isTile || isDecal) dressed.ground.push(mesh);
      if (isDecal) mesh.renderOrder = 1;
      for (const material of standardMaterials(mesh)) {
        if (isDecal) layOnGround(material);
        // Passing true applies the cutout threshold even to a material without a colour map.
        if (isBush || isFoliage) solidifyLeaves(material, true);
        if (isBush) injectSceneBushWindShader(material, hasUv1(mesh), site);
        else if (isFoliage) {
          injectTreeCanopySwayShader(material, { hasUv1: hasUv1(mesh), useWallFog: true }, site);
        } else injectWorldFogShader(material, site.fog);
      }
    } else if (name.includes('riverwater') || name.includes('river_water')) {
      mesh.material = looks.water;
      // Places the water after the decals, which have 1, where both are sorted in the same list.
      mesh.renderOrder = 2;
      mesh.receiveShadow = false;
      dressed.hasWater = true;
    } else if (name.includes('cliff')) {
      mesh.material = rock;
      mesh.castShadow = true;
    } else if (name.includes('outercanyon') || name.includes('outerpeaks')) {
      mesh.material = mountains;
    } else {
      mesh.castShadow = true;
      // Whatever no rule recognises keeps its material, casts shadows and gets the fog.
      for (const material of standardMaterials(mesh)) injectWorldFogShader(material, site.fog, true);
    }
  }
  return dressed;
}

/**
 * Leaves out other kinds of material, since the functions called on the result expect standard
 * ones.
 */
function standardMaterials({ material }: Mesh): MeshStandardMaterial[] {
  return [material].flat().filter((one) => one instanceof MeshStandardMaterial);
}
