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
  private solids = new Map<number, BufferGeometry[]>();
  /** 0 for the weapon itself. */
  private number = 0;
  /** From this part to the weapon. */
  private rest = new Matrix4();

  constructor(private readonly kit: WeaponKit) {}

  /** The solid is consumed and must not be used again. */
  add(solid: BufferGeometry, finish: Finish, place: Place = 0): this {
    const placed = solid.index ? solid.toNonIndexed() : solid;
    placed.applyMatrix4(matrixOf(place).premultiply(this.rest));
    applyFinish(placed.deleteAttribute('uv'), finish, this.number);
    const opacity = finish[5] ?? 1;
    this.solids.set(opacity, [...(this.solids.get(opacity) ?? []), placed]);
    return this;
  }

  /** Adds a group that moves separately. Such parts are small and cast no shadow. */
  part(place: Place, shape: (part: WeaponMeshBuilder) => unknown): Group {
    const part = new WeaponMeshBuilder(this.kit);
    part.group.applyMatrix4(matrixOf(place));
    part.solids = this.solids;
    part.rest.multiplyMatrices(this.rest, part.group.matrix);
    part.number = this.kit.parts.add(part.group, this.number, part.rest);
    shape(part);
    this.group.add(part.group);
    return part.group;
  }

  done(): Group {
    for (const [opacity, solids] of this.solids) {
      const partOf = (solid: BufferGeometry) => solid.getAttribute('part').getX(0);
      solids.sort((a, b) => partOf(a) - partOf(b));
      const shape = mergeGeometries(solids);
      const mesh = this.kit.mesh(shape, opacity);
      const firstPart = shape.getAttribute('part').array.findIndex((part) => part > 0);
      mesh.castShadow = firstPart !== 0;
      if (firstPart > 0) {
        mesh.onBeforeShadow = () => shape.setDrawRange(0, firstPart);
        mesh.onAfterShadow = () => shape.setDrawRange(0, Infinity);
      }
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
