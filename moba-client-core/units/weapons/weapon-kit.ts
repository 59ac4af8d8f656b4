import {
  type BufferGeometry,
  type Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Texture,
  type Vector3,
} from 'three';

/** Called after the clips in every frame. */
export type WeaponUpdater = (dtSec: number, timeSec: number, clipName?: string) => void;

/** Creates the parts of a hero's weapons and remembers them, so that they can be released together. */
export interface WeaponKit {
  envMap: Texture | null;
  geometries: Set<BufferGeometry>;
  materials: Set<Material>;
  updaters: WeaponUpdater[];
  mat(spec: MeshStandardMaterialParameters): MeshStandardMaterial;
  mesh(geometry: BufferGeometry, material: Material, name?: string): Mesh;
}

export type IdlePoseMode =
  'two_handed_guard' | 'upright_polearm' | 'upright_archer' | 'upright_side' | 'upright_dual' | 'none';

/** The model for each hand and how it is held. A weapon is built along +y, with the fist at its origin. */
export interface WeaponKitSpec {
  rightModel?: Group;
  leftModel?: Group;
  /** Replaces the right-hand model while the hero is in a ranged form. */
  altRightModel?: Group;
  rightGripTiltX?: number;
  leftGripTiltX?: number;
  altRightGripTiltX?: number;
  twoHandedPolearm?: boolean;
  leftFloatingUpright?: boolean;
  rightFloatingUpright?: boolean;
  idlePoseMode?: IdlePoseMode;
  archeryRig?: ArcheryRig;
}

/** Relative to the bow. The strings are cylinders with a height of 1. */
export interface ArcheryRig {
  topTipLocal: Vector3;
  botTipLocal: Vector3;
  restNockLocal: Vector3;
  upperString: Mesh;
  lowerString: Mesh;
}

export type WeaponKitBuilder = (kit: WeaponKit) => WeaponKitSpec;

export function createWeaponKit(envMap: Texture | null): WeaponKit {
  const geometries = new Set<BufferGeometry>();
  const materials = new Set<Material>();
  return {
    envMap,
    geometries,
    materials,
    updaters: [],
    mat(spec) {
      const defaults = { metalness: 0.52, roughness: 0.32, emissiveIntensity: 0 };
      const reflections = envMap ? { envMap, envMapIntensity: 0.95 } : {};
      const material = new MeshStandardMaterial({ ...defaults, ...reflections, ...spec });
      materials.add(material);
      return material;
    },
    mesh(geometry, material, name = '') {
      geometries.add(geometry);
      return Object.assign(new Mesh(geometry, material), { name, castShadow: true });
    },
  };
}
