import { BufferAttribute, BufferGeometry, type Color, Matrix3, Matrix4, Vector3 } from 'three';

/**
 * Pieces of one material on their way to becoming one mesh. Each is written straight into the buffers that the mesh
 * will have, so that thousands of them cost no copies.
 */
export class PieceList {
  private position = new Float32Array(3 * 1024);
  private normal = new Float32Array(3 * 1024);
  private uv = new Float32Array(2 * 1024);
  private color: Float32Array<ArrayBuffer> | null;
  private index = new Uint32Array(2048);
  private vertices = 0;
  private indexes = 0;

  /** `hasColour` keeps the colours of pieces; one that has none is white. */
  constructor(hasColour = false) {
    this.color = hasColour ? new Float32Array(3 * 1024) : null;
  }

  get isEmpty(): boolean {
    return this.indexes === 0;
  }

  /** The geometry is read, and stays the caller's. A tint takes the place of its own colours. */
  add(piece: BufferGeometry, place: Matrix4 = IN_PLACE, tint?: Color): void {
    const { position, normal, uv, color } = piece.attributes;
    if (!position?.count) return;
    if (!normal) piece.computeVertexNormals();
    const count = position.count;
    this.makeRoom(count, piece.index?.count ?? count);
    turnOnly.getNormalMatrix(place);
    for (let k = 0, at = this.vertices; k < count; k += 1, at += 1) {
      point
        .fromBufferAttribute(position, k)
        .applyMatrix4(place)
        .toArray(this.position, at * 3);
      direction.fromBufferAttribute(piece.attributes.normal!, k).applyNormalMatrix(turnOnly);
      direction.toArray(this.normal, at * 3);
      // Without a texture's layout a piece is papered by its size.
      this.uv[at * 2] = uv ? uv.getX(k) : 0.12 * position.getX(k);
      this.uv[at * 2 + 1] = uv ? uv.getY(k) : 0.12 * position.getY(k) + 0.08 * position.getZ(k);
      if (!this.color) continue;
      this.color[at * 3] = tint?.r ?? color?.getX(k) ?? 1;
      this.color[at * 3 + 1] = tint?.g ?? color?.getY(k) ?? 1;
      this.color[at * 3 + 2] = tint?.b ?? color?.getZ(k) ?? 1;
    }
    this.addFaces(piece, place.determinant() < 0);
    this.vertices += count;
  }

  build(): BufferGeometry {
    const { vertices, position, normal, uv, color, index } = this;
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(position.slice(0, vertices * 3), 3));
    geometry.setAttribute('normal', new BufferAttribute(normal.slice(0, vertices * 3), 3));
    geometry.setAttribute('uv', new BufferAttribute(uv.slice(0, vertices * 2), 2));
    if (color) geometry.setAttribute('color', new BufferAttribute(color.slice(0, vertices * 3), 3));
    geometry.setIndex(new BufferAttribute(index.slice(0, this.indexes), 1));
    return geometry;
  }

  private addFaces({ index: faces, attributes }: BufferGeometry, isMirrored: boolean): void {
    const count = faces?.count ?? attributes.position!.count;
    for (let k = 0; k < count; k += 1) {
      // A mirror image would show its inside.
      const corner = isMirrored ? k - (k % 3) + (2 - (k % 3)) : k;
      this.index[this.indexes + k] = this.vertices + (faces ? faces.getX(corner) : corner);
    }
    this.indexes += count;
  }

  private makeRoom(vertices: number, indexes: number): void {
    const needed = this.vertices + vertices;
    if (needed * 3 > this.position.length) {
      const room = Math.max(needed, this.position.length / 1.5);
      this.position = grow(this.position, room * 3);
      this.normal = grow(this.normal, room * 3);
      this.uv = grow(this.uv, room * 2);
      if (this.color) this.color = grow(this.color, room * 3);
    }
    if (this.indexes + indexes > this.index.length) {
      const larger = new Uint32Array(Math.max(this.indexes + indexes, this.index.length * 2));
      larger.set(this.index);
      this.index = larger;
    }
  }
}

function grow(old: Float32Array<ArrayBuffer>, length: number): Float32Array<ArrayBuffer> {
  const larger = new Float32Array(Math.ceil(length));
  larger.set(old);
  return larger;
}

const IN_PLACE = new Matrix4();
const turnOnly = new Matrix3();
const point = new Vector3();
const direction = new Vector3();
