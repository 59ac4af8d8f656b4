/*
 * Merges many small geometries into one set of growing buffers. `add` reserves room, then writes
 * the moved positions, turned normals, texture coordinates, optional colours and renumbered faces
 * behind what is already there; `build` copies out the used part. The two counters mark where the
 * next piece starts, and the buffers are usually longer than that.
 */
import { BufferAttribute, BufferGeometry, Color, Matrix3, Matrix4 } from 'three';

/**
 * Collects pieces of one material that become a single mesh. Each is written directly into the buffers of
 * that mesh, so that thousands of pieces need no extra copies.
 */
export class PieceList {
  /**
   * Room for 1024 vertices at first. The vertex buffers grow together, so the length of this one
   * stands for the capacity of them all.
   */
  private position = new Float32Array(3 * 1024);
  private normal = new Float32Array(3 * 1024);
  private uv = new Float32Array(2 * 1024);
  /**
   * Null means that the mesh gets no colour attribute and that tints have no effect.
   */
  private color: Float32Array<ArrayBuffer> | null;
  private index = new Uint32Array(2048);
  private vertices = 0;
  private indexes = 0;

  /** `hasColour` keeps the colours of the pieces. Those without colours are white. */
  constructor(hasColour = false) {
    this.color = hasColour ? new Float32Array(3 * 1024) : null;
  }

  get isEmpty(): boolean {
    return this.indexes === 0;
  }

  /** The geometry is only read and stays with the caller. A tint replaces its own colours. */
  add(piece: BufferGeometry, place: Matrix4 = IN_PLACE, tint?: Color): void {
    // Room must be made first, because growing replaces the buffers. `vertices` may advance only
    // at the end, since every writer uses it as its starting point.
    const { position } = piece.attributes;
    if (!position?.count) return;
    // Computed normals stay on the piece, so a shared shape that is added again already has them.
    if (!piece.attributes.normal) piece.computeVertexNormals();
    const count = position.count;
    this.makeRoom(count, piece.index?.count ?? count);
    // `place` is used up before `add` returns and must not be kept: writePieces passes one matrix
    // that it overwrites for the next piece.
    const isMirrored = place.determinant() < 0;
    // Normals need the inverse transpose to stay perpendicular under uneven scale. A scale of 2
    // along x halves their x part, so `turn` restores the length afterwards.
    turnOnly.getNormalMatrix(place);
    transform(position.array, place.elements, this.position, this.vertices * 3);
    turn(piece.attributes.normal!.array, turnOnly.elements, this.normal, this.vertices * 3);
    this.addTextureCoordinates(piece);
    if (this.color) this.paint(piece, this.color, tint);
    this.addFaces(piece, isMirrored);
    this.vertices += count;
  }

  build(): BufferGeometry {
    const { vertices, position, normal, uv, color, index } = this;
    const geometry = new BufferGeometry();
    // `slice` copies, so pieces added later do not alter a geometry that was already built.
    geometry.setAttribute('position', new BufferAttribute(position.slice(0, vertices * 3), 3));
    geometry.setAttribute('normal', new BufferAttribute(normal.slice(0, vertices * 3), 3));
    geometry.setAttribute('uv', new BufferAttribute(uv.slice(0, vertices * 2), 2));
    if (color) geometry.setAttribute('color', new BufferAttribute(color.slice(0, vertices * 3), 3));
    geometry.setIndex(new BufferAttribute(index.slice(0, this.indexes), 1));
    return geometry;
  }

  /** Creates texture coordinates from the size of a piece that has none. */
  private addTextureCoordinates({ attributes: { position, uv } }: BufferGeometry): void {
    if (uv) {
      this.uv.set(uv.array, this.vertices * 2);
      return;
    }
    // Uses the coordinates before placement, so moving or scaling a piece does not change its
    // mapping. The share of z keeps v changing across level faces.
    const at = position!.array;
    for (let k = 0, out = this.vertices * 2; k < at.length; k += 3, out += 2) {
      this.uv[out] = 0.12 * at[k]!;
      this.uv[out + 1] = 0.12 * at[k + 1]! + 0.08 * at[k + 2]!;
    }
  }

  private paint({ attributes: { position, color } }: BufferGeometry, out: Float32Array, tint?: Color): void {
    const first = this.vertices * 3;
    if (color && !tint) {
      // Copied whole, so the piece must hold three colour numbers per vertex.
      out.set(color.array, first);
      return;
    }
    const { r, g, b } = tint ?? WHITE;
    for (let at = first, end = first + position!.count * 3; at < end; at += 3) {
      out[at] = r;
      out[at + 1] = g;
      out[at + 2] = b;
    }
  }

  private addFaces({ index: faces, attributes }: BufferGeometry, isMirrored: boolean): void {
    // Without an index, the vertices themselves are the corners in order. For a mirrored piece, k
    // = 3, 4, 5 reads the corners 5, 4, 3, which needs a count divisible by three.
    const count = faces?.count ?? attributes.position!.count;
    const corners = faces?.array;
    for (let k = 0; k < count; k += 1) {
      // In a mirrored piece the order of the corners must be reversed, or its inside would be visible.
      const corner = isMirrored ? k - (k % 3) + (2 - (k % 3)) : k;
      this.index[this.indexes + k] = this.vertices + (corners ? corners[corner]! : corner);
    }
    this.indexes += count;
  }

  private makeRoom(vertices: number, indexes: number): void {
    const needed = this.vertices + vertices;
    if (needed * 3 > this.position.length) {
      // The length counts three numbers per vertex, so dividing by 1.5 doubles the room: 3072 /
      // 1.5 = 2048 vertices. A piece larger than that gets exactly what it needs.
      const room = Math.max(needed, this.position.length / 1.5);
      this.position = grow(this.position, room * 3);
      this.normal = grow(this.normal, room * 3);
      this.uv = grow(this.uv, room * 2);
      if (this.color) this.color = grow(this.color, room * 3);
    }
    // Checked separately, because the number of corners does not follow from the number of
    // vertices.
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

function transform(from: ArrayLike<number>, m: readonly number[], out: Float32Array, first: number): void {
  for (let k = 0, at = first; k < from.length; k += 3, at += 3) {
    const x = from[k]!;
    const y = from[k + 1]!;
    const z = from[k + 2]!;
    // Matrix elements are stored column by column, so 12 to 14 hold the translation.
    out[at] = m[0]! * x + m[4]! * y + m[8]! * z + m[12]!;
    out[at + 1] = m[1]! * x + m[5]! * y + m[9]! * z + m[13]!;
    out[at + 2] = m[2]! * x + m[6]! * y + m[10]! * z + m[14]!;
  }
}

function turn(from: ArrayLike<number>, m: readonly number[], out: Float32Array, first: number): void {
  for (let k = 0, at = first; k < from.length; k += 3, at += 3) {
    const x = from[k]!;
    const y = from[k + 1]!;
    const z = from[k + 2]!;
    const nx = m[0]! * x + m[3]! * y + m[6]! * z;
    const ny = m[1]! * x + m[4]! * y + m[7]! * z;
    const nz = m[2]! * x + m[5]! * y + m[8]! * z;
    // A zero normal stays zero instead of becoming NaN.
    const length = Math.sqrt(nx * nx + ny * ny + nz * nz) || 1;
    out[at] = nx / length;
    out[at + 1] = ny / length;
    out[at + 2] = nz / length;
  }
}

const IN_PLACE = new Matrix4();
const WHITE = new Color(1, 1, 1);
/**
 * Scratch matrix shared by all lists; its content is valid only within one `add`.
 */
const turnOnly = new Matrix3();
