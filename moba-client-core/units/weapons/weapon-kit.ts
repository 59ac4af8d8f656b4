import { type BufferGeometry, type Group, Mesh, type Object3D, type Texture, type Vector3 } from 'three';
import { WeaponMaterial } from '#client/units/weapons/weapon-material';
import { WeaponParts } from '#client/units/weapons/weapon-parts';

/** Called after the clips in every frame. */
export type WeaponUpdater = (dtSec: number, timeSec: number, clipName?: string) => void;

/** Creates the parts of a hero's weapons and remembers them, so that they can be released together. */
export interface WeaponKit {
  updaters: WeaponUpdater[];
  parts: WeaponParts;
  /** The geometry's vertices must have their finishes. */
  mesh(geometry: BufferGeometry, opacity: number): Mesh;
  dispose(): void;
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
  upperString: Object3D;
  lowerString: Object3D;
}

export type WeaponKitBuilder = (kit: WeaponKit) => WeaponKitSpec;

export function createWeaponKit(envMap: Texture | null): WeaponKit {
  const geometries = new Set<BufferGeometry>();
  const materials = new Map<number, WeaponMaterial>();
  const updaters: WeaponUpdater[] = [];
  const parts = new WeaponParts();
  return {
    updaters,
    parts,
    mesh(geometry, opacity) {
      geometries.add(geometry);
      const material = materials.get(opacity) ?? new WeaponMaterial(envMap, opacity, parts.moves);
      materials.set(opacity, material);
      return Object.assign(new Mesh(geometry, material), { castShadow: true, onBeforeRender: parts.follow });
    },
    dispose() {
      for (const resource of [...geometries, ...materials.values()]) resource.dispose();
      updaters.length = 0;
    },
  };
}
