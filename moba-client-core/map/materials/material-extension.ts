import type { Material, MeshStandardMaterial } from 'three';
import { patchShader, type ShaderPatch } from '#client/render/shader-patch';

/** What the map adds to the shaders of a lit material, under a name that tells its program apart. */
export interface MaterialExtension extends ShaderPatch {
  key: string;
}

const surfaces = new WeakMap<Material, MaterialExtension>();

/**
 * Gives a material a drawing of its own, which goes on top of whatever extension the map's rules choose for it: they
 * bring the fog of war, the wind and the wading, and leave the look alone.
 */
export function giveSurface(material: Material, surface: MaterialExtension): void {
  surfaces.set(material, surface);
}

export function hasOwnSurface(material: Material): boolean {
  return surfaces.has(material);
}

/** A material carries one extension; another one takes its place. */
export function extendMaterial(material: MeshStandardMaterial, extension: MaterialExtension): void {
  const surface = surfaces.get(material);
  material.onBeforeCompile = (shader) => {
    patchShader(shader, extension);
    if (surface) patchShader(shader, surface);
  };
  // The renderer itself tells maps, vertex colours and the like apart.
  const key = surface ? `${extension.key}_${surface.key}` : extension.key;
  material.customProgramCacheKey = () => key;
  material.needsUpdate = true;
}
