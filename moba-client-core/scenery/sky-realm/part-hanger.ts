/*
 * Walks a tree of part descriptions and creates the matching tree of three objects. Along the way
 * it unpacks each packed shape once, looks up materials by name and collects the parts that carry
 * an ornament, so that they can be animated later. Geometries and crowds are registered with
 * `owned`; the materials are handed in from outside.
 */
import { type BufferGeometry, Group, InstancedMesh, Mesh, type Object3D } from 'three';
import { type PackedGeometry, unpackGeometry } from '#client/map/procedural/packed-geometry';
import { type OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import type { Ornament, RealmLook, RealmPart } from '#client/scenery/sky-realm/realm-parts';

export type HungOrnament = Ornament & { object: Object3D };

/** Turns sculpted parts into objects of the scene. */
export class PartHanger {
  /** Those of all parts so far. */
  readonly ornaments: HungOrnament[] = [];
  /**
   * Keyed by object identity: parts that refer to the same packed object share one geometry, while
   * equal data in a second object is unpacked again.
   */
  private readonly shapes = new Map<PackedGeometry, BufferGeometry>();

  constructor(
    private readonly materials: RealmMaterials,
    private readonly owned: OwnedResources,
  ) {}

  hang(part: RealmPart): Object3D {
    const { name, at, turn, shape, look, drawOrder = 0, ornament, parts = [] } = part;
    // Without both a shape and a look the part becomes a mere group, which still carries its name,
    // pose and inner parts.
    const object = shape && look ? new Mesh(this.shapeOf(shape), this.materialOf(look)) : new Group();
    if (name) object.name = name;
    if (at) object.position.set(...at);
    if (turn) object.rotation.set(...turn);
    object.renderOrder = drawOrder;
    object.updateMatrix();
    // What turns tells when it has.
    object.matrixAutoUpdate = false;
    if (ornament) this.ornaments.push({ ...ornament, object });
    // Inner parts are placed relative to this object. Their ornaments follow the outer one in the
    // list.
    for (const inner of parts) object.add(this.hang(inner));
    return withoutPicking(object);
  }

  /** Many of one shape, spread over the whole sky: their common bounds would tell nothing. */
  hangCrowd(name: string, shape: PackedGeometry, look: keyof RealmMaterials, count: number): InstancedMesh {
    const crowd = new InstancedMesh(this.shapeOf(shape), this.materials[look], count);
    // The crowd itself is tracked because an `InstancedMesh` holds instance buffers that its own
    // `dispose` releases.
    this.owned.track(crowd);
    crowd.name = name;
    crowd.frustumCulled = false;
    crowd.matrixAutoUpdate = false;
    return withoutPicking(crowd);
  }

  private shapeOf(packed: PackedGeometry): BufferGeometry {
    let shape = this.shapes.get(packed);
    if (!shape) {
      shape = this.owned.track(unpackGeometry(packed));
      this.shapes.set(packed, shape);
    }
    return shape;
  }

  private materialOf(look: RealmLook) {
    const { cliffRockMat, summitGrassMat } = this.materials;
    // With an array, three picks the material by the index of each geometry group: group 0 gets
    // the rock and group 1 the grass, so the order matters.
    return look === 'peakMats' ? [cliffRockMat, summitGrassMat] : this.materials[look];
  }
}
