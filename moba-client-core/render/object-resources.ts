import { type BufferGeometry, type Material, type Mesh, type Object3D, Texture } from 'three';

export interface ObjectResources {
  textures: Set<Texture>;
  materials: Set<Material>;
  geometries: Set<BufferGeometry>;
}

/** Every distinct geometry, material and texture used under a root. */
export function collectObjectResources(root: Object3D): ObjectResources {
  const found: ObjectResources = {
    textures: new Set(),
    materials: new Set(),
    geometries: new Set(),
  };
  root.traverse((object) => {
    const { geometry, material } = object as Partial<Mesh>;
    if (geometry) found.geometries.add(geometry);
    for (const one of [material ?? []].flat()) found.materials.add(one);
  });
  for (const material of found.materials) {
    for (const value of Object.values(material)) {
      if (value instanceof Texture) found.textures.add(value);
    }
  }
  return found;
}

/** Releases everything that the meshes under a root use: textures, materials and geometries, each once. */
export function disposeObjectResources(root: Object3D): void {
  const { textures, materials, geometries } = collectObjectResources(root);
  for (const texture of textures) texture.dispose();
  for (const material of materials) material.dispose();
  for (const geometry of geometries) geometry.dispose();
}
