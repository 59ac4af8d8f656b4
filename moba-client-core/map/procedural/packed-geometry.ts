import { BufferAttribute, BufferGeometry, Sphere, type TypedArray, Vector3, type Vector3Tuple } from 'three';

/** A geometry as plain data that can be sent between threads. */
export interface PackedGeometry {
  attributes: { name: string; array: TypedArray; itemSize: number; normalized: boolean }[];
  index: TypedArray | null;
  /** Parts of the index with different materials. */
  groups: BufferGeometry['groups'];
  /** Centre of the bounding sphere. */
  centre: Vector3Tuple;
  radius: number;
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
  return { name, shape: packGeometry(geometry) };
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
