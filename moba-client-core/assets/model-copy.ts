import type { Material, Mesh, Object3D } from 'three';
import { clone as cloneWithSkeletons } from 'three/addons/utils/SkeletonUtils.js';

/** A copy with its own bones and materials, which shares the geometries and textures of the original. */
export function copyModel(original: Object3D): Object3D {
  const root = cloneWithSkeletons(original);
  root.traverse((object) => {
    const mesh = object as Partial<Mesh>;
    if (Array.isArray(mesh.material)) mesh.material = mesh.material.map(copyMaterial);
    else if (mesh.material) mesh.material = copyMaterial(mesh.material);
  });
  return root;
}

/** The 3D library's own copy function loses changes to a material's shader. */
function copyMaterial(original: Material): Material {
  const copy = original.clone();
  copy.onBeforeCompile = original.onBeforeCompile;
  copy.customProgramCacheKey = original.customProgramCacheKey;
  return copy;
}
