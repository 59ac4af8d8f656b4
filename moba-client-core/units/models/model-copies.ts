import { MeshStandardMaterial, type Object3D, type SkinnedMesh } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { AssetManager, ModelInstance } from '#client/assets/asset-manager';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { collectObjectResources, disposeObjectResources } from '#client/render/object-resources';

export interface ModelRequest {
  assetId: string;
  spec: FallbackModelSpec;
  lod?: ModelLod;
  /** Asked when the model has come: its unit may be gone by then, or wear something else. */
  isWanted(): boolean;
}

/** A copy of the asset's model from its file, which the caller then owns; null without a file or a use for it. */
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

/** A model that was built for its unit owns all it is made of; a copy of a cached template only its materials. */
export function disposeModel(model: Object3D, origin: 'built' | 'copied'): void {
  model.removeFromParent();
  for (const mesh of model.getObjectsByProperty('isSkinnedMesh', true))
    (mesh as SkinnedMesh).skeleton.dispose();
  if (origin === 'built') disposeObjectResources(model);
  else for (const material of collectObjectResources(model).materials) material.dispose();
}

/** The materials of a model that light falls on, each once. */
export function litMaterialsOf(model: Object3D): MeshStandardMaterial[] {
  return [...collectObjectResources(model).materials].filter((one) => one instanceof MeshStandardMaterial);
}

/** The node of the first name that the model has. */
export function findFirstNamed(model: Object3D, names: readonly string[]): Object3D | undefined {
  for (const name of names) {
    const node = model.getObjectByName(name);
    if (node) return node;
  }
  return undefined;
}
