/*
 * Turns prop models into instanced meshes, so the number of draw calls depends on a model's meshes
 * and not on how many props stand on the map. Ordinary props get their matrices once, butterflies
 * get new ones with every update. Both take them from `poseOf`, which reuses one matrix, so a pose
 * must be stored before the next is requested.
 */
import {
  InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  type Texture,
  Vector3,
} from 'three';
import type { WorldPropPlacement } from '#adventure/world-scene/map/map-meta';

export const INSTANCED_PREFIX = 'Inst_';
/** Begins the names of props as they look from far away. */
export const AFAR_PREFIX = 'Afar_';
export const BUTTERFLIES_NAME = `${INSTANCED_PREFIX}Butterflies`;

const GLOWING = /lantern|fountain|shrine/;
const LANDMARKS = /pavilion|arch|fountain|shrine|bridge/;
const MOST_SHADOW_CASTERS = 12;

const POSE = new Matrix4();
const SIZE = new Vector3();

/** Draws all props of one type with one draw call per mesh of their model. */
export function instanceProps(
  model: Object3D,
  placements: readonly WorldPropPlacement[],
  envMap: Texture | null,
): InstancedMesh[] {
  // The first placement decides the type for all, so a call must not mix types. Flowers keep only
  // the first three meshes of their model.
  const type = placements[0]?.type ?? '';
  const parts = meshesOf(model).slice(0, type.includes('flower') ? 3 : undefined);
  return parts.map((part) => {
    // Cloned because the reflections and glow set below must not change the model's own material.
    const material = (part.material as Material).clone();
    if (material instanceof MeshStandardMaterial) {
      if (envMap) material.setValues({ envMap, envMapIntensity: Math.min(0.55, material.envMapIntensity) });
      if (GLOWING.test(type)) material.emissiveIntensity = Math.max(0.35, material.emissiveIntensity);
    }
    const mesh = new InstancedMesh(part.geometry, material, placements.length);
    mesh.name = INSTANCED_PREFIX + type;
    mesh.receiveShadow = true;
    mesh.castShadow = castsShadow(type, placements.length);
    // `setPosition` comes after scaling and leaves x, y and z unscaled. Multiplying by the part's
    // matrix last keeps its offset within the model.
    for (const [index, { x, y, z, rotY = 0, scale = 1 }] of placements.entries())
      mesh.setMatrixAt(index, poseOf(rotY, scale).setPosition(x, y, z).multiply(part.matrixWorld));
    return mesh;
  });
}

/** Only while the game runs; the shadows of other objects are part of the ground texture. */
export function castsShadow(type: string, count: number): boolean {
  // Twelve bridges cast shadows, thirteen do not.
  return LANDMARKS.test(type) && count <= MOST_SHADOW_CASTERS;
}

const HOMELESS_ANCHORS = [
  { x: -12, y: 1.5, z: 12 },
  { x: 12, y: 1.5, z: -12 },
  { x: 8, y: 1.5, z: 16 },
];

/** Butterflies circling around flowers. */
export class Butterflies {
  readonly meshes: InstancedMesh[];
  private readonly parts: Mesh[];
  private readonly anchors: typeof HOMELESS_ANCHORS;

  constructor(model: Object3D, props: readonly WorldPropPlacement[]) {
    const flowers = props.filter(({ type }) => type === 'prop_spirit_flower').slice(0, 6);
    this.anchors =
      flowers.length > 0 ? flowers.map(({ x, y, z }) => ({ x, y: y + 1.1, z })) : HOMELESS_ANCHORS;
    this.parts = meshesOf(model);
    this.meshes = this.parts.map(({ geometry, material }) => {
      const mesh = new InstancedMesh(geometry, material, this.anchors.length);
      mesh.name = BUTTERFLIES_NAME;
      // The instances keep moving, so bounds computed once could hide them while they are in view.
      mesh.frustumCulled = false;
      return mesh;
    });
  }

  /** Called in every frame; allocates nothing. */
  update(timeSec: number): void {
    for (let part = 0; part < this.meshes.length; part += 1) {
      const mesh = this.meshes[part]!;
      for (let k = 0; k < this.anchors.length; k += 1) {
        const { x, y, z } = this.anchors[k]!;
        // Neighbours are 1.7 radians apart, and their radii repeat as 1.8, 2.5 and 3.2.
        const angle = 1.35 * timeSec + 1.7 * k;
        const radius = 1.8 + 0.7 * (k % 3);
        const pose = poseOf(angle + Math.PI / 2, 0.85).setPosition(
          x + Math.cos(angle) * radius,
          y + Math.sin(3.1 * angle) * 0.45,
          z + Math.sin(1.4 * angle) * radius,
        );
        mesh.setMatrixAt(k, pose.multiply(this.parts[part]!.matrixWorld));
      }
      // Without this flag, three.js would not upload the new matrices.
      mesh.instanceMatrix.needsUpdate = true;
    }
  }
}

/** Returns the model's meshes with updated positions. */
export function meshesOf(model: Object3D): Mesh[] {
  model.updateMatrixWorld(true);
  return model.getObjectsByProperty('isMesh', true) as Mesh[];
}

/**
 * The rotation overwrites the whole matrix, including the position left by the previous caller.
 */
function poseOf(yaw: number, scale: number): Matrix4 {
  return POSE.makeRotationY(yaw).scale(SIZE.setScalar(scale));
}
