import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  CylinderGeometry,
  DoubleSide,
  Group,
  IcosahedronGeometry,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
} from 'three';
import { copyModel } from '#client/assets/model-copy';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { withoutPicking } from '#client/scenery/owned-resources';

/** A loaded model, or an empty result if it could not be loaded. */
export interface CritterModel {
  scene: Object3D | null;
  clips: readonly AnimationClip[];
}

export interface CritterLook {
  name: string;
  receivesShadow: boolean;
  /** Recolours materials if their own name, or that of their mesh, contains this word. */
  colored?: { part: string; recolour(material: MeshStandardMaterial): void };
}

/** Creates one animal that moves independently of the others and can have its own colours. */
export function createCritter(
  { injectWorldFog }: Pick<EcologySceneOptions, 'injectWorldFog'>,
  { scene }: CritterModel,
  createFallback: () => Object3D,
  { name, receivesShadow, colored }: CritterLook,
): Object3D {
  const root = scene ? copyModel(scene) : createFallback();
  root.name = name;
  root.traverse((object) => {
    withoutPicking(object);
    const mesh = object as Mesh;
    if (!mesh.isMesh) return;
    mesh.castShadow = false;
    mesh.receiveShadow = receivesShadow;
    for (const material of [mesh.material].flat() as Material[]) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      if (colored && (material.name.includes(colored.part) || mesh.name.includes(colored.part)))
        colored.recolour(material);
      injectWorldFog(material);
    }
  });
  return root;
}

/** Finds a clip by a word in its name, or else by its position in the list. */
export function findClip(
  clips: readonly AnimationClip[],
  word: string,
  fallbackIndex = 0,
): AnimationClip | undefined {
  return clips.find(({ name }) => name.toLowerCase().includes(word)) ?? clips[fallbackIndex];
}

/** Plays a clip in a loop, starting at the given second. */
export function playClip(
  root: Object3D,
  clip: AnimationClip | undefined,
  fromSec: number,
): { mixer: AnimationMixer | null; action: AnimationAction | null } {
  if (!clip) return { mixer: null, action: null };
  const mixer = new AnimationMixer(root);
  const action = mixer.clipAction(clip).play();
  mixer.setTime(fromSec);
  return { mixer, action };
}

export function createFallbackFlower(color: number): Group {
  const stem = new Mesh(
    new CylinderGeometry(0.03, 0.04, 0.45, 5),
    new MeshStandardMaterial({ color: 0x2c6e3f, roughness: 0.7 }),
  );
  stem.position.y = 0.22;
  const bloom = new Mesh(
    new IcosahedronGeometry(0.24, 0),
    new MeshStandardMaterial({ color, roughness: 0.4 }),
  );
  bloom.name = 'PetalFallback';
  bloom.position.y = 0.48;
  return new Group().add(stem, bloom);
}

export function createFallbackButterfly(color: number): Group {
  const wings = new Mesh(
    new PlaneGeometry(0.42, 0.28),
    new MeshStandardMaterial({ color, roughness: 0.35, side: DoubleSide }),
  );
  wings.name = 'WingFallback';
  wings.rotation.x = -Math.PI / 2;
  return new Group().add(wings);
}

export function createFallbackRabbit(): Group {
  const body = new Mesh(
    new SphereGeometry(0.18, 8, 6),
    new MeshStandardMaterial({ color: 0xf4f6f4, roughness: 0.72 }),
  );
  body.position.y = 0.18;
  return new Group().add(body);
}
