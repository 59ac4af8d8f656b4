/*
 * Gives the materials of an already loaded scene the map's shaders, choosing each shader from the
 * mesh's name. It first sets the fog switch and the inverse root matrix on the shared site, then
 * waits for the textures, and only after that walks the meshes. A material is dressed once, by the
 * first mesh that uses it, and materials other than MeshStandardMaterial stay as they are.
 */
import { ClampToEdgeWrapping, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { classifyMesh, isJungleWall, isMidParapet } from '#client/map/dressing/mesh-classes';
import { hasUv1, solidifyLeaves } from '#client/map/dressing/scene-rules';
import { loadSceneTextures, type SceneTextures } from '#client/map/loading/map-files';
import { injectS38WallXianxiaShader } from '#client/map/materials/carved-wall';
import { injectSceneBushWindShader } from '#client/map/materials/foliage-wind';
import { injectS38JungleWallShader, injectSanctuaryDeityShader } from '#client/map/materials/scene-walls';
import { injectS38TerrainWaterAndFogShader } from '#client/map/materials/terrain-water';
import type { ScenerySite } from '#client/map/scenery/scenery-site';

export interface ExternalPreviewOptions {
  /** The fog of war is only shown if this is false. */
  disableFog?: boolean;
  riverShoreSdfUrl?: string;
}

const TEXTURES = [
  'cliffNormal',
  'parapet',
  'parapetNormal',
  'meadowTurf',
  'meadowTurfNormal',
  'shorePebbles',
  'shorePebblesNormal',
  'shoreDistance',
] as const;

/** Applies a battle's materials to a map scene that another view has loaded itself. */
export async function enhanceExternalPreviewRoot(
  root: Object3D,
  { disableFog, riverShoreSdfUrl }: ExternalPreviewOptions,
  site: ScenerySite,
): Promise<void> {
  // An omitted option gives 0, just like true.
  site.fog.uFogEnabled.value = disableFog === false ? 1 : 0;
  site.s38InvRoot.value.identity();
  const textures = await loadSceneTextures(site, TEXTURES, { shoreDistance: riverShoreSdfUrl });
  // The site may be disposed while the textures load, so this check has to follow the await;
  // otherwise the materials would be tied to a site that is already gone.
  if (site.isDisposed()) return;
  // Meshes can share a material, and without this set its shader would be injected again for each
  // of them.
  const done = new Set<MeshStandardMaterial>();
  for (const mesh of root.getObjectsByProperty('isMesh', true) as Mesh[]) {
    // A mesh holds one material or an array of them; wrapping and flattening turns both into a
    // list.
    for (const material of [mesh.material].flat()) {
      if (!(material instanceof MeshStandardMaterial) || done.has(material)) continue;
      done.add(material);
      dressMaterial(material, mesh, textures, site);
    }
  }
}

function dressMaterial(
  material: MeshStandardMaterial,
  mesh: Mesh,
  textures: SceneTextures,
  site: ScenerySite,
): void {
  const is = classifyMesh(mesh);
  const { name } = is;
  if (is.isTile) {
    const { map } = material;
    if (map) {
      map.anisotropy = 8;
      const isPatch =
        name.startsWith('s38_terrain_stairs') || name.includes('fountainbase') || name.includes('patch');
      // Clamping stops filtering at a tile's border from mixing in the opposite edge. Stairs,
      // fountain bases and patches keep their wrapping.
      if (!isPatch) map.wrapS = map.wrapT = ClampToEdgeWrapping;
      map.needsUpdate = true;
    }
    injectS38TerrainWaterAndFogShader(material, textures, site);
  } else if (is.isBush) {
    solidifyLeaves(material);
    injectSceneBushWindShader(material, hasUv1(mesh), site);
  } else if (is.isStatue) {
    injectSanctuaryDeityShader(material, { isRulai: name.includes('rulai') }, site);
  } else if (is.isSanctuaryWall) {
    const isRulai = name.includes('red') || name.includes('rulai');
    injectSanctuaryDeityShader(material, { isRulai, isWall: true }, site);
  } else if ((!is.isMidRiver && isMidParapet(name)) || material.name.toLowerCase().includes('midparapet')) {
    // This branch has to precede the general wall branch, as a parapet's name may also count as a
    // wall. A fitting material name leads here even for a mid-river mesh.
    const { parapet: parapetMap, parapetNormal: parapetNorm, cliffNormal } = textures;
    const look = {
      wallStyle: 'mid_parapet',
      wallHeightM: 2.4,
      wallBaseY: 0.02,
      parapetMap,
      parapetNorm,
    } as const;
    injectS38WallXianxiaShader(material, cliffNormal, look, site);
  } else if (is.isWall) {
    if (isJungleWall(name)) injectS38JungleWallShader(material, name, site);
    else {
      const look = { wallStyle: 'cliff', wallHeightM: 3.2, wallBaseY: 0 } as const;
      injectS38WallXianxiaShader(material, textures.cliffNormal, look, site);
    }
  }
}
