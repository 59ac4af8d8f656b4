import type { Material, MeshStandardMaterial } from 'three';
import { patchShader, type ShaderEdit, type ShaderPatch } from '#client/render/shader-patch';

/** Code added to the shader of a lit material. `key` identifies the resulting program. */
export interface MaterialExtension extends ShaderPatch {
  key: string;
}

const surfaces = new WeakMap<Material, MaterialExtension>();

/**
 * Defines how the surface of a material looks, on top of any extension that the map's rules choose for it
 * later. Those add the fog of war, wind and reactions to units.
 */
export function giveSurface(material: Material, surface: MaterialExtension): void {
  surfaces.set(material, surface);
}

export function hasOwnSurface(material: Material): boolean {
  return surfaces.has(material);
}

/** A material has one extension at a time; a new one replaces the old one. */
export function extendMaterial(material: MeshStandardMaterial, extension: MaterialExtension): void {
  const surface = surfaces.get(material);
  material.onBeforeCompile = (shader) => {
    patchShader(shader, extension);
    if (surface) patchShader(shader, surface);
  };
  // The renderer already distinguishes programs by textures, vertex colours and similar properties.
  const key = surface ? `${extension.key}_${surface.key}` : extension.key;
  material.customProgramCacheKey = () => key;
  material.needsUpdate = true;
}

/** Passes the position in the scene to the fragment shader. */
export const WORLD_POINT: ShaderEdit[] = [
  { anchor: '#include <common>', code: 'varying vec3 vWorldPoint;' },
  {
    anchor: '#include <project_vertex>',
    code: /* glsl */ `
vec4 worldPoint = vec4(transformed, 1.0);
#ifdef USE_INSTANCING
worldPoint = instanceMatrix * worldPoint;
#endif
#ifdef USE_BATCHING
worldPoint = batchingMatrix * worldPoint;
#endif
vWorldPoint = (modelMatrix * worldPoint).xyz;`,
  },
];
