import { MeshStandardMaterial, type Object3D, type SkinnedMesh } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { AssetManager, ModelInstance } from '#client/assets/asset-manager';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { collectObjectResources, disposeObjectResources } from '#client/render/object-resources';

export interface ModelRequest {
  assetId: string;
  spec: FallbackModelSpec;
  lod?: ModelLod;
  /** Checked when the model has loaded, because the unit may be gone by then or need another model. */
  isWanted(): boolean;
}

/**
 * Loads a copy of the asset's model, which the caller then owns. Null if there is no file or the model is no
 * longer wanted.
 */
export async function loadRealModel(
  assets: AssetManager,
  { assetId, spec, lod, isWanted }: ModelRequest,
): Promise<ModelInstance | null> {
  if (!assets.hasModelFile(assetId)) return null;
  const instance = await assets.instantiateModel(assetId, spec, lod);
  if (!instance.isFallback && isWanted()) return instance;
  disposeModel(instance.root, 'copied');
  return null;
}

/**
 * Releases a model. One that was built for its unit owns everything it uses; a copy of a cached template owns
 * only its materials.
 */
export function disposeModel(model: Object3D, origin: 'built' | 'copied'): void {
  model.removeFromParent();
  for (const mesh of model.getObjectsByProperty('isSkinnedMesh', true))
    (mesh as SkinnedMesh).skeleton.dispose();
  if (origin === 'built') disposeObjectResources(model);
  else for (const material of collectObjectResources(model).materials) material.dispose();
}

/** The materials of a model that react to light, each once. */
export function litMaterialsOf(model: Object3D): MeshStandardMaterial[] {
  return [...collectObjectResources(model).materials].filter((one) => one instanceof MeshStandardMaterial);
}

/** The first existing node from a list of names. */
export function findFirstNamed(model: Object3D, names: readonly string[]): Object3D | undefined {
  for (const name of names) {
    const node = model.getObjectByName(name);
    if (node) return node;
  }
  return undefined;
}
