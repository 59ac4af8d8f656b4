/*
 * Walks a complete scene once, classifies each mesh by name, collects ground and walls for the
 * caller, and sets shadows and drawing order before touching materials. Materials with their own
 * surface get only fog or wind, while the others also have their textures, transparency and
 * roughness adjusted before a shader is injected. Some of the small helpers also serve the other
 * dressing modules. Materials, textures and meshes are changed in place.
 */
import {
  ClampToEdgeWrapping,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  RepeatWrapping,
  type Texture,
} from 'three';
import {
  classifyMesh,
  isJungleWall,
  isMidParapet,
  type MeshClasses,
} from '#client/map/dressing/mesh-classes';
import type { SceneTextures } from '#client/map/loading/map-files';
import { injectBackdropCloudFadeShader } from '#client/map/materials/backdrop';
import { type CarvedWallOptions, injectS38WallXianxiaShader } from '#client/map/materials/carved-wall';
import {
  injectBushWindShader,
  injectSceneBushWindShader,
  injectTreeCanopySwayShader,
} from '#client/map/materials/foliage-wind';
import { injectS38JungleWallShader, injectSanctuaryDeityShader } from '#client/map/materials/scene-walls';
import { injectS38TerrainWaterAndFogShader } from '#client/map/materials/terrain-water';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { hasOwnSurface } from '#client/render/material-extension';

/** Mountains of the file that the sky realm replaces. */
const HIDDEN = ['s38_backdrop_de1958b8', 's38_backdrop_de1919b8'];
/**
 * A lower bound for the alpha below which leaf pixels are discarded.
 */
const LEAST_ALPHA = 0.42;
const WATER_OPACITY = 0.22;

export interface DressedScene {
  ground: Mesh[];
  walls: Mesh[];
  hasMedallion: boolean;
}

/**
 * Decides how the meshes of a complete map scene are drawn, by their names. The sculpted map uses the same
 * names, but its materials already define how surfaces look, so it only gets the fog, wind and shadows of
 * these rules.
 */
export function dressScene(root: Object3D, textures: SceneTextures, site: ScenerySite): DressedScene {
  const dressed: DressedScene = { ground: [], walls: [], hasMedallion: false };
  for (const mesh of root.getObjectsByProperty('isMesh', true) as Mesh[]) {
    const is = classifyMesh(mesh);
    // Noted before the hidden meshes are skipped, and kept once it is true.
    dressed.hasMedallion ||= is.isMedallion;
    // Needs the whole name to match, unlike the lists that look for parts. A hidden mesh enters
    // neither list and its materials stay untouched.
    if (HIDDEN.includes(is.name)) {
      mesh.visible = false;
      continue;
    }
    if (is.isTile || is.isDecal) dressed.ground.push(mesh);
    if (is.isWall || is.isStatue || is.isStructure) dressed.walls.push(mesh);
    castShadows(mesh, is, site);
    // Among transparent objects a higher number is drawn later, so decals come after the river
    // water.
    if (is.isDecal) mesh.renderOrder = 1;
    else if (is.isRiverWater) mesh.renderOrder = 0;
    // Spring water keeps its material as loaded.
    if (is.isSpringWater) continue;
    for (const material of [mesh.material].flat()) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      if (hasOwnSurface(material)) dressSurface(material, mesh, is, site);
      else dressMaterial(material, mesh, is, { textures, site });
      // Needed because changes to the shader or to alphaTest may require another program.
      material.needsUpdate = true;
    }
  }
  return dressed;
}

/**
 * Flags are only ever switched on here, so an early return leaves the mesh's own values. Tall
 * parts cast shadows in all qualities but "low", other structures just in "high": a mid-river pier
 * casts none in "ultra".
 */
function castShadows(mesh: Mesh, is: MeshClasses, { qualityName }: ScenerySite): void {
  if (is.isBush || is.name.includes('lilypads') || is.isRiverWater || is.isSpringWater) return;
  if (!is.isBackdrop) mesh.receiveShadow = true;
  const isTall = is.isWall || is.isStairs || is.isStatue;
  if ((isTall && qualityName !== 'low') || (is.isStructure && qualityName === 'high')) mesh.castShadow = true;
}

function dressSurface(material: MeshStandardMaterial, mesh: Mesh, is: MeshClasses, site: ScenerySite): void {
  if (is.isBush) injectBushWindShader(material, site, mesh.userData.bladeHeightM);
  else if (is.isFoliage) {
    injectTreeCanopySwayShader(material, { hasUv1: hasUv1(mesh), useWallFog: true }, site);
  } else injectWorldFogShader(material, site.fog, !is.isTile && !is.isDecal);
}

function dressMaterial(
  material: MeshStandardMaterial,
  mesh: Mesh,
  is: MeshClasses,
  { textures, site }: { textures: SceneTextures; site: ScenerySite },
): void {
  if (is.isRiverWater) {
    // River water returns before any change of wrapping. Without depth writing it doesn't hide
    // what is drawn after it beneath the surface.
    material.transparent = true;
    material.depthWrite = false;
    // An opacity of 1 becomes 0.22, while a fainter 0.1 stays.
    material.opacity = Math.min(material.opacity, WATER_OPACITY);
    injectWorldFogShader(material, site.fog);
    return;
  }
  setWrapping(material, is);
  // The order decides where flags overlap. A sanctuary wall also counts as a wall, and would go to
  // dressWall if that branch came first.
  if (is.isStatue) {
    injectSanctuaryDeityShader(material, { isRulai: is.name.includes('rulai') }, site);
  } else if (is.isSanctuaryWall) {
    for (const texture of [material.map, material.normalMap]) wrap(texture, RepeatWrapping, RepeatWrapping);
    if (material.map) material.map.anisotropy = 8;
    injectSanctuaryDeityShader(material, { isRulai: is.name.includes('rulai'), isWall: true }, site);
  } else if (is.isBush) {
    solidifyLeaves(material);
    injectSceneBushWindShader(material, hasUv1(mesh), site);
  } else if (is.isFoliage) {
    solidifyLeaves(material);
    injectTreeCanopySwayShader(material, { hasUv1: hasUv1(mesh), useWallFog: true }, site);
  } else if (is.isDecal) {
    layOnGround(material);
    injectWorldFogShader(material, site.fog);
  } else if (is.isTile) {
    injectS38TerrainWaterAndFogShader(material, textures, site);
  } else if (is.isWall) {
    dressWall(material, is, textures, site);
  } else if (is.isBackdrop) {
    injectBackdropCloudFadeShader(material, site);
  } else {
    injectWorldFogShader(material, site.fog, true);
  }
}

function setWrapping({ map, normalMap }: MeshStandardMaterial, is: MeshClasses): void {
  if (map) {
    const isSharp = is.isTile || is.isStatue;
    // Ground and statues get the sharpest filtering at slanting angles, other known surfaces half
    // of it, and the rest 2.
    map.anisotropy = isSharp ? 8 : is.isWall || is.isBush || is.isFoliage ? 4 : 2;
    // Stairs also have keepsWrap set, so they must be handled first: their colour map repeats
    // across but not along.
    if (is.isStairs) wrap(map, RepeatWrapping, ClampToEdgeWrapping);
    else if (is.isTile && !is.keepsWrap) wrap(map, ClampToEdgeWrapping, ClampToEdgeWrapping);
  }
  if (!is.isTile || !normalMap) return;
  normalMap.anisotropy = 8;
  // Stairs keep the wrapping of their normal map, as keepsWrap is true for them too.
  if (!is.keepsWrap) wrap(normalMap, ClampToEdgeWrapping, ClampToEdgeWrapping);
}

function wrap(texture: Texture | null, across: Texture['wrapS'], along: Texture['wrapT']): void {
  // A missing texture is accepted, and one that already wraps as wanted isn't uploaded again.
  if (!texture || (texture.wrapS === across && texture.wrapT === along)) return;
  texture.wrapS = across;
  texture.wrapT = along;
  texture.needsUpdate = true;
}

/** Leaves are cut out instead of blended, so that they need not be sorted by distance. */
export function solidifyLeaves(material: MeshStandardMaterial, hasCutouts = !!material.map): void {
  // With cutouts an alphaTest of 0 rises to 0.42 and one of 0.5 stays. Without them 0 turns the
  // test off, so no pixel is discarded.
  material.alphaTest = hasCutouts ? Math.max(material.alphaTest, LEAST_ALPHA) : 0;
  material.transparent = false;
  material.depthWrite = true;
}

/**
 * Prepares a surface that lies flush with the ground. The negative offset pulls its depth towards
 * the camera, which prevents flickering between the two, and without depth writing overlapping
 * decals don't cut each other out.
 */
export function layOnGround(material: MeshStandardMaterial): void {
  material.transparent = true;
  material.depthWrite = false;
  material.polygonOffset = true;
  material.polygonOffsetFactor = -2;
  material.polygonOffsetUnits = -2;
}

/**
 * Tells the wind shaders whether the geometry has a second set of texture coordinates.
 */
export function hasUv1({ geometry }: Mesh): boolean {
  return geometry.hasAttribute('uv1');
}

/** Walls that stand on a palace's terrace instead of the ground. */
const TALL_PALACE_WALLS = [
  'de196db8',
  'de1958b8',
  'de1982b8',
  'de196878',
  'de1997b8',
  'de19a778',
  'de193e78',
  'de1936b8',
  'de195638',
  'de193938',
  'de188438',
  'de191ef8',
  'de190238',
];
const CLIFF = { wallStyle: 'cliff', wallHeightM: 3.2, wallBaseY: 0 } as const;

function dressWall(
  material: MeshStandardMaterial,
  { name, isKunlunWall }: MeshClasses,
  textures: SceneTextures,
  site: ScenerySite,
): void {
  // Comes first because jungle walls take a shader of their own. The anisotropy of 8 replaces the
  // 4 that setWrapping has just given to walls.
  if (isJungleWall(name)) {
    const { map, normalMap, roughnessMap, metalnessMap } = material;
    if (map) map.anisotropy = 8;
    if (normalMap) normalMap.anisotropy = 4;
    // Raises the roughness to a minimum. It is higher with a map, because the map's values are
    // multiplied by this number and can only lower it.
    material.roughness = Math.max(material.roughness, roughnessMap ? 0.94 : 0.78);
    // With a map the number is just a factor for its values, so it is left alone.
    if (!metalnessMap) material.metalness = Math.min(material.metalness, 0.22);
    material.envMapIntensity = 0.86;
    injectS38JungleWallShader(material, name, site);
    return;
  }
  // Kunlun walls take the fixed cliff look, whatever palace or parapet parts their names contain.
  const options = isKunlunWall ? CLIFF : carvingOf(name, textures);
  injectS38WallXianxiaShader(material, textures.cliffNormal, options, site);
}

function carvingOf(name: string, textures: SceneTextures): CarvedWallOptions {
  const isParapet = isMidParapet(name);
  const isTall = TALL_PALACE_WALLS.some((part) => name.includes(part));
  // Later matches overrule earlier ones. A name with "de199278" is a parapet, so its height goes
  // from 3.2 to 2.45 and then to 1.85; "junglepalace" would still replace that with 2.65.
  let wallHeightM = isTall ? 3.88 : 3.2;
  if (isParapet) wallHeightM = 2.45;
  if (name.includes('de199278')) wallHeightM = 1.85;
  if (name.includes('junglepalace')) wallHeightM = 2.65;
  return {
    wallStyle: isParapet ? 'mid_parapet' : 'base_palace',
    wallHeightM,
    wallBaseY: isTall ? 0.52 : 0.02,
    jadeWallMap: textures.jadeWall,
    jadeWallNorm: textures.jadeWallNormal,
    danxiaWallMap: textures.danxiaWall,
    danxiaWallNorm: textures.danxiaWallNormal,
    parapetMap: textures.parapet,
    parapetNorm: textures.parapetNormal,
  };
}
