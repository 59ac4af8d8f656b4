import { type BufferGeometry, Euler, Group, Matrix4, Quaternion, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { WeaponKit } from '#client/units/weapons/weapon-kit';
import { applyFinish, type Finish } from '#client/units/weapons/weapon-material';

type Triple = readonly [number, number, number];

/** A single number is a height on the weapon's axis. */
export type Place = number | { at?: Triple | number; turn?: Triple; scale?: Triple };

/** Merges solids into one mesh, so that a weapon of forty parts takes a single draw call. */
export class WeaponMeshBuilder {
  readonly group = new Group();
  /** By their opacity. */
  private readonly solids = new Map<number, BufferGeometry[]>();

  constructor(private readonly kit: WeaponKit) {}

  /** The solid is consumed and must not be used again. */
  add(solid: BufferGeometry, finish: Finish, place: Place = 0): this {
    const placed = (solid.index ? solid.toNonIndexed() : solid).applyMatrix4(matrixOf(place));
    applyFinish(placed.deleteAttribute('uv'), finish);
    const opacity = finish[5] ?? 1;
    this.solids.set(opacity, [...(this.solids.get(opacity) ?? []), placed]);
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
    for (const [opacity, solids] of this.solids) {
      const mesh = this.kit.mesh(mergeGeometries(solids), opacity);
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
