import { Box3, MathUtils, type Mesh, type Object3D, type SkinnedMesh, type Texture, Vector3 } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { ShowcaseClips } from '#app/collection/showcase/showcase-clips';
import { disposeObjectResources } from '#client/render/object-resources';
import { litMaterialsOf } from '#client/units/models/model-copies';
import { prepareSkinnedMeshes } from '#client/units/models/model-surfaces';
import { applyHeroMaterialLift } from '#client/units/skins/hero-skin-material';
import { attachHeroWeapons, type HeroWeaponAttachment } from '#client/units/weapons/weapon-attachment';

interface ShowcaseHeroOptions {
  heroId: string;
  /**
   * Height in metres to which the model is scaled, within limits that keep the differences between heroes
   * visible.
   */
  height: number;
  envMap: Texture | null;
  onClip(activeClip: string): void;
}

/** A hero model prepared for close-up views: scaled, standing on the origin, with weapons and animations. */
export class ShowcaseHero {
  readonly modelRoot: Object3D;
  readonly weapon: HeroWeaponAttachment | null;
  readonly clips: ShowcaseClips;
  /** Height of the model without weapons. */
  readonly modelHeight: number;
  /** Size in its first pose, including weapons. */
  readonly size: Vector3;

  constructor(
    { scene: model, animations }: Pick<GLTF, 'scene' | 'animations'>,
    options: ShowcaseHeroOptions,
  ) {
    const { heroId, height, envMap, onClip } = options;
    this.modelRoot = model;
    polishMaterials(model, envMap);
    const ownHeight = Math.max(0.5, measure(model).getSize(new Vector3()).y);
    model.scale.multiplyScalar(MathUtils.clamp(height / ownHeight, 0.76, 1.18));
    const bare = measure(model);
    model.position.sub(bare.getCenter(new Vector3()).setY(bare.min.y));
    this.modelHeight = bare.max.y - bare.min.y;
    model.updateMatrixWorld(true);

    this.weapon = attachHeroWeapons(model, heroId, envMap);
    applyHeroMaterialLift(model, {
      heroId,
      darkLift: 0.65,
      ambientLift: 0.08,
      maxMetalness: 0.58,
      envMapIntensity: 1.08,
    });
    this.clips = new ShowcaseClips(model, animations, onClip);
    model.updateMatrixWorld(true);
    this.weapon?.update?.(0, 0, this.clips.activeClip);
    const posed = measure(model);
    if (Number.isFinite(posed.min.y)) model.position.y -= posed.min.y;
    this.size = posed.getSize(new Vector3());
    prepareSkinnedMeshes(model);
  }

  step(dt: number, elapsed: number): void {
    this.clips.step(dt);
    this.weapon?.update?.(dt, elapsed, this.clips.activeClip);
  }

  dispose(): void {
    this.weapon?.dispose();
    this.clips.stop();
    disposeObjectResources(this.modelRoot.removeFromParent());
    this.modelRoot.traverse((node) => (node as Partial<SkinnedMesh>).skeleton?.dispose());
  }
}

function polishMaterials(model: Object3D, envMap: Texture | null): void {
  model.traverse((node) => {
    if ((node as Mesh).isMesh) node.castShadow = node.receiveShadow = true;
  });
  for (const material of litMaterialsOf(model)) {
    // A material only uses its own intensity if it has an environment map of its own.
    material.envMap = envMap;
    if (!material.metalnessMap) material.metalness = Math.min(material.metalness, 0.55);
    if (!material.roughnessMap) material.roughness = Math.max(material.roughness, 0.32);
    if (material.normalMap) material.normalScale.setScalar(1.25);
  }
}

/** Returns the bounds of the model's visible parts in its current pose. */
function measure(model: Object3D): Box3 {
  model.updateMatrixWorld(true);
  const box = new Box3();
  model.traverseVisible((node) => {
    (node as Partial<SkinnedMesh>).computeBoundingBox?.();
    if ((node as Mesh).isMesh) box.expandByObject(node);
  });
  return box;
}
