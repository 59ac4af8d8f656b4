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
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-scene';
import { withoutPicking } from '#client/scenery/owned-resources';

/** A loaded model, or nothing of one that did not come. */
export interface CritterModel {
  scene: Object3D | null;
  clips: readonly AnimationClip[];
}

export interface CritterLook {
  name: string;
  receivesShadow: boolean;
  /** Materials whose own name, or whose mesh's name, holds this word get the critter's colours. */
  colored?: { part: string; dye(material: MeshStandardMaterial): void };
}

/** A critter of its own: it moves, and wears colours, apart from its kin. */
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
        colored.dye(material);
      injectWorldFog(material);
    }
  });
  return root;
}

/** By a word in its name, else by its place in the list. */
export function findClip(
  clips: readonly AnimationClip[],
  word: string,
  fallbackIndex = 0,
): AnimationClip | undefined {
  return clips.find(({ name }) => name.toLowerCase().includes(word)) ?? clips[fallbackIndex];
}

/** A mixer whose clip loops without end, from the given second on. */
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
