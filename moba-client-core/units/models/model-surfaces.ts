import {
  Color,
  MeshDepthMaterial,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  Sphere,
  type Texture,
  Vector3,
} from 'three';
import { litMaterialsOf } from '#client/units/models/model-copies';
import type { Team, UnitKind } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { SummonTemplate } from '#shared/wire/template-visuals';

/**
 * Limits for how glossy a model's surfaces may be. Model files are made for different lighting than that of
 * the battle.
 */
interface SurfaceLimits {
  mostMetalness: number;
  leastRoughness: number;
  envIntensity: number;
}

const COMMON: SurfaceLimits = { mostMetalness: 0.45, leastRoughness: 0.34, envIntensity: 0.85 };
const STRUCTURE: SurfaceLimits = { mostMetalness: 0.34, leastRoughness: 0.38, envIntensity: 0.65 };
const RUIN: SurfaceLimits = { mostMetalness: 0.34, leastRoughness: 0.42, envIntensity: 0.85 };
const LIMITS: Partial<Record<UnitKind, SurfaceLimits>> = {
  turret: STRUCTURE,
  inhibitor: STRUCTURE,
  nexus: STRUCTURE,
  minion: { mostMetalness: 0.35, leastRoughness: 0.48, envIntensity: 0.52 },
  hero: { mostMetalness: 0.42, leastRoughness: 0.34, envIntensity: 1.25 },
};

const GHOST = { transparent: true, depthWrite: false };
const RUST = new Color().setRGB(0.64, 0.58, 0.52);
/** Summons that use the model of something else but consist of another material, by template. */
const SUMMON_SURFACES: ReadonlyMap<number, Parameters<MeshStandardMaterial['setValues']>[0]> = new Map([
  [SummonTemplate.Trap, { color: RUST, metalness: 0.88, roughness: 0.92, envMapIntensity: 0.2 }],
  [
    SummonTemplate.Shadow,
    { ...GHOST, color: 0x180a16, emissive: 0xdc2626, emissiveIntensity: 0.72, opacity: 0.76 },
  ],
  [
    SummonTemplate.Origin,
    { ...GHOST, color: 0x164e63, emissive: 0x7dd3fc, emissiveIntensity: 0.62, opacity: 0.62 },
  ],
]);

const RED_EMBERS = { color: new Color(0x52150c), share: 0.25, leastIntensity: 0.22 };

export function finishUnitSurfaces(model: Object3D, unit: InterpolatedUnit, envMap: Texture | null): void {
  const { kind, templateIdx } = unit;
  const special = kind === 'summon' ? SUMMON_SURFACES.get(templateIdx) : undefined;
  for (const material of litMaterialsOf(model)) {
    const { roughness } = material;
    limit(material, LIMITS[kind] ?? COMMON, envMap);
    if (kind === 'minion' && material.roughnessMap) material.roughness = roughness;
    if (special) material.setValues(special);
  }
}

/** Large enough for every pose of a hero, including the cape. */
const HERO_BOUNDS = new Sphere(new Vector3(0, 1.1, 0), 2);

/**
 * Sets fixed bounds, because the renderer would otherwise compute them from every skinned vertex of a hero.
 * Sashes and jewels come after the body in the file; they share its skeleton and cast no shadows.
 */
export function prepareSkinnedMeshes(hero: Object3D): void {
  const meshes = hero.getObjectsByProperty('isSkinnedMesh', true) as SkinnedMesh[];
  for (const mesh of meshes) {
    const body = meshes[0]!;
    mesh.boundingSphere = HERO_BOUNDS.clone();
    // The renderer's own one is shared with weapons, and its program would be looked up anew for each hero.
    mesh.customDepthMaterial = new MeshDepthMaterial();
    if (mesh === body || mesh.skeleton.boneInverses !== body.skeleton.boneInverses) continue;
    mesh.skeleton = body.skeleton;
    mesh.castShadow = false;
  }
}

export function finishRuinSurfaces(ruin: Object3D, team: Team, envMap: Texture | null): void {
  for (const material of litMaterialsOf(ruin)) {
    limit(material, RUIN, envMap);
    if (team !== 'red') continue;
    material.emissive.lerp(RED_EMBERS.color, RED_EMBERS.share);
    material.emissiveIntensity = Math.max(RED_EMBERS.leastIntensity, material.emissiveIntensity);
  }
}

function limit(material: MeshStandardMaterial, limits: SurfaceLimits, envMap: Texture | null): void {
  if (envMap) material.envMap = envMap;
  material.metalness = Math.min(limits.mostMetalness, material.metalness);
  material.roughness = Math.max(limits.leastRoughness, material.roughness);
  material.envMapIntensity = limits.envIntensity;
}
