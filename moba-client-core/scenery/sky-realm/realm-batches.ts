import { BatchedMesh, BufferAttribute, Group, Matrix4 } from 'three';
import { type PackedGeometry, unpackGeometry } from '#client/render/packed-geometry';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { type OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import type { Ornament, RealmLook, RealmPart } from '#client/scenery/sky-realm/realm-parts';

export type RealmOrnament = Ornament & { object: RealmObject };

/**
 * Turns sculpted parts into objects of the scene. All shapes with the same look are drawn in one call,
 * wherever they are, so that the whole realm takes only as many draw calls as it has materials. These batches
 * exist from the start, so that their shaders can be compiled before there are any shapes.
 */
export class RealmBatches {
  /** Contains everything that is drawn. Add it where the parts are. */
  readonly drawn = new Group();
  /** The ornaments of all parts added so far. */
  readonly ornaments: RealmOrnament[] = [];
  private readonly batches = {} as Record<RealmLook, BatchedMesh>;
  private readonly shapeIds = new WeakMap<PackedGeometry, number>();

  constructor(materials: RealmMaterials, owned: OwnedResources) {
    for (const name in materials) {
      const look = name as RealmLook;
      const batch = owned.track(new BatchedMesh(1, 3, 3, materials[look]));
      // Without normals, the first program compiled would be the one for flat shading.
      for (const input of ['position', 'normal'])
        batch.geometry.setAttribute(input, new BufferAttribute(new Float32Array(9), 3));
      batch.name = name;
      batch.renderOrder = ORDER[look] ?? 0;
      // The batch checks the visibility of each shape itself.
      batch.frustumCulled = false;
      batch.matrixAutoUpdate = false;
      this.batches[look] = batch;
      this.drawn.add(withoutPicking(batch));
    }
  }

  /**
   * Reserves space for all parts that will be added. Buffers that grow would be uploaded to the graphics card
   * again each time.
   */
  makeRoom(parts: readonly RealmPart[]): void {
    const room = new Map<RealmLook, { vertices: number; indexes: number }>();
    const known = new Set<PackedGeometry>();
    const measure = ({ shape, look, parts: inner = [] }: RealmPart) => {
      if (shape && look && !known.has(shape)) {
        known.add(shape);
        const { vertices, indexes } = room.get(look) ?? { vertices: 0, indexes: 0 };
        const { array, itemSize } = shape.attributes[0]!;
        room.set(look, {
          vertices: vertices + array.length / itemSize,
          indexes: indexes + (shape.index?.length ?? 0),
        });
      }
      inner.forEach(measure);
    };
    parts.forEach(measure);
    for (const [look, { vertices, indexes }] of room) this.batches[look].setGeometrySize(vertices, indexes);
  }

  add(part: RealmPart): RealmObject {
    const { name, at, turn, scale, ornament } = part;
    const object = new RealmObject();
    if (name) object.name = name;
    if (at) object.position.set(...at);
    if (turn) object.rotation.set(...turn);
    if (scale) object.scale.setScalar(scale);
    if (ornament) this.ornaments.push({ ...ornament, object });
    this.fill(object, part);
    object.settle();
    return object;
  }

  addCrowd({ shape, look }: RealmPart, count: number): Crowd {
    return new Crowd(Array.from({ length: count }, () => this.createInstance(shape!, look!)));
  }

  private fill(object: RealmObject, { shape, look, parts = [] }: RealmPart): void {
    if (shape && look) object.instances.push(this.createInstance(shape, look));
    for (const inner of parts) {
      const isPlain = !inner.name && !inner.at && !inner.turn && !inner.scale && !inner.ornament;
      if (isPlain) this.fill(object, inner);
      else object.add(this.add(inner));
    }
  }

  private createInstance(packed: PackedGeometry, look: RealmLook): ShapeInstance {
    const batch = this.batches[look];
    let shape = this.shapeIds.get(packed);
    if (shape === undefined) {
      shape = batch.addGeometry(unpackGeometry(packed));
      this.shapeIds.set(packed, shape);
    }
    if (batch.instanceCount === batch.maxInstanceCount) batch.setInstanceCount(2 * batch.maxInstanceCount);
    return { batch, id: batch.addInstance(shape) };
  }
}

/** The position of a shape within the batch of its look. */
interface ShapeInstance {
  batch: BatchedMesh;
  id: number;
}

/** A part of the realm that can be found, moved and hidden. Call `settle` to apply this to its shapes. */
export class RealmObject extends Group {
  readonly instances: ShapeInstance[] = [];
  /** The part's position within the realm. */
  private readonly place = new Matrix4();

  constructor() {
    super();
    this.matrixAutoUpdate = false;
  }

  /** Must be called after the part or any of its parents has moved. Allocates nothing. */
  settle(): void {
    this.updateMatrix();
    if (this.parent instanceof RealmObject) this.place.multiplyMatrices(this.parent.place, this.matrix);
    else this.place.copy(this.matrix);
    for (const { batch, id } of this.instances) batch.setMatrixAt(id, this.place);
    for (const child of this.children) if (child instanceof RealmObject) child.settle();
  }

  show(isShown: boolean): void {
    this.visible = isShown;
    for (const { batch, id } of this.instances) batch.setVisibleAt(id, isShown);
    for (const child of this.children) if (child instanceof RealmObject) child.show(isShown);
  }
}

/** Many instances of one shape. */
export class Crowd {
  constructor(private readonly instances: readonly ShapeInstance[]) {}

  placeAt(index: number, place: Matrix4): void {
    const { batch, id } = this.instances[index]!;
    batch.setMatrixAt(id, place);
  }

  /** Shows only the first `count` instances. */
  show(count: number): void {
    for (const [index, { batch, id }] of this.instances.entries()) batch.setVisibleAt(id, index < count);
  }
}

const ORDER: Partial<Record<RealmLook, number>> = {
  cliffRockMat: DRAW_ORDER.islandRock,
  sunriseGlowMat: DRAW_ORDER.cloudSea,
  haloRingMatBlue: DRAW_ORDER.halo,
  haloRingMatRed: DRAW_ORDER.halo,
  dharmaHaloMat: DRAW_ORDER.halo,
  guanyinHaloMat: DRAW_ORDER.halo,
  waterfallMat: DRAW_ORDER.waterfall,
  mistPlumeMat: DRAW_ORDER.fallMist,
  volumetricCloudMat: DRAW_ORDER.clouds,
};
