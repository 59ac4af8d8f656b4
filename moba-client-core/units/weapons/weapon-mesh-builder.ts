import {
  type BufferGeometry,
  Euler,
  Group,
  type Material,
  Matrix4,
  type MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  Quaternion,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { WeaponKit } from '#client/units/weapons/weapon-kit';

type Triple = readonly [number, number, number];

/** A single number is a height on the weapon's axis. */
export type Place = number | { at?: Triple | number; turn?: Triple; scale?: Triple };

/** Colour, metalness, roughness, and optionally the colour and strength of a glow. */
export type Finish = readonly [number, number, number, number?, number?];

export function finish(
  kit: WeaponKit,
  [color, metalness, roughness, emissive = 0, emissiveIntensity = 0]: Finish,
  more: MeshStandardMaterialParameters = {},
): MeshStandardMaterial {
  return kit.mat({ color, metalness, roughness, emissive, emissiveIntensity, ...more });
}

/** Merges solids into one mesh per material, so that a weapon of forty parts takes only a few draw calls. */
export class WeaponMeshBuilder {
  readonly group = new Group();
  private readonly solids = new Map<Material, BufferGeometry[]>();

  constructor(private readonly kit: WeaponKit) {}

  /** The solid is consumed and must not be used again. */
  add(solid: BufferGeometry, material: Material, place: Place = 0): this {
    const placed = (solid.index ? solid.toNonIndexed() : solid).applyMatrix4(matrixOf(place));
    this.solids.set(material, [...(this.solids.get(material) ?? []), placed.deleteAttribute('uv')]);
    return this;
  }

  /** Adds a group that moves separately. Such parts are small and cast no shadow. */
  part(place: Place, shape: (part: WeaponMeshBuilder) => unknown): Group {
    const part = new WeaponMeshBuilder(this.kit);
    shape(part);
    const group = part.done();
    group.applyMatrix4(matrixOf(place));
    for (const child of group.children) child.castShadow = false;
    this.group.add(group);
    return group;
  }

  done(): Group {
    for (const [material, solids] of this.solids) {
      const mesh = this.kit.mesh(mergeGeometries(solids), material);
      mesh.matrixAutoUpdate = false;
      this.group.add(mesh);
    }
    return this.group;
  }
}

function matrixOf(place: Place): Matrix4 {
  const { at = 0, turn = [0, 0, 0], scale = [1, 1, 1] } = typeof place === 'number' ? { at: place } : place;
  const position = typeof at === 'number' ? new Vector3(0, at, 0) : new Vector3(...at);
  const rotation = new Quaternion().setFromEuler(new Euler(turn[0], turn[1], turn[2]));
  return new Matrix4().compose(position, rotation, new Vector3(...scale));
}
