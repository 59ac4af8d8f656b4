import { BufferAttribute, BufferGeometry, Sphere, type TypedArray, Vector3, type Vector3Tuple } from 'three';
import { sortIntoTiles, type Tile } from '#client/render/visible-tiles';

/** Geometries with a larger radius are drawn in tiles, since the camera hardly ever sees all of them. */
const WIDE_M = 20;

/** A geometry as plain data that can be sent between threads. */
export interface PackedGeometry {
  attributes: { name: string; array: TypedArray; itemSize: number; normalized: boolean }[];
  index: TypedArray | null;
  /** Parts of the index with different materials. */
  groups: BufferGeometry['groups'];
  /** Centre of the bounding sphere. */
  centre: Vector3Tuple;
  radius: number;
  /** Only of wide pieces of land. */
  tiles?: Tile[];
}

/** The names are the same as in a map file, because they decide how a mesh is drawn. */
export interface NamedGeometry {
  name: string;
  geometry: BufferGeometry;
}

export interface NamedShape {
  name: string;
  shape: PackedGeometry;
}

export function packNamed({ name, geometry }: NamedGeometry): NamedShape {
  return { name, shape: packLand(geometry) };
}

export function packLand(geometry: BufferGeometry): PackedGeometry {
  geometry.computeBoundingSphere();
  const tiles = geometry.boundingSphere!.radius > WIDE_M ? sortIntoTiles(geometry) : undefined;
  return { ...packGeometry(geometry), tiles };
}

export function packGeometry(geometry: BufferGeometry): PackedGeometry {
  geometry.computeBoundingSphere();
  const { center, radius } = geometry.boundingSphere!;
  return {
    attributes: Object.entries(geometry.attributes).map(([name, { array, itemSize, normalized }]) => {
      return { name, array, itemSize, normalized };
    }),
    index: geometry.index?.array ?? null,
    groups: geometry.groups,
    centre: center.toArray(),
    radius,
  };
}

export function unpackGeometry({
  attributes,
  index,
  groups,
  centre,
  radius,
}: PackedGeometry): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const { name, array, itemSize, normalized } of attributes) {
    geometry.setAttribute(name, new BufferAttribute(array, itemSize, normalized));
  }
  if (index) geometry.setIndex(new BufferAttribute(index, 1));
  geometry.groups = groups;
  geometry.boundingSphere = new Sphere(new Vector3(...centre), radius);
  return geometry;
}
