import type { Object3D } from 'three';

interface Resource {
  dispose(): void;
}

/** The geometries, materials and textures that one decoration has made. It frees exactly these, and once. */
export class OwnedResources {
  private readonly held = new Set<Resource>();

  track<Kind extends Resource>(resource: Kind): Kind {
    this.held.add(resource);
    return resource;
  }

  dispose(): void {
    for (const resource of this.held) resource.dispose();
    this.held.clear();
  }
}

/** Decorations are never what a pointer means. */
export function withoutPicking<Drawn extends Object3D>(object: Drawn): Drawn {
  object.raycast = () => {};
  return object;
}
