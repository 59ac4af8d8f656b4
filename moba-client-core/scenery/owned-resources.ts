import type { Object3D } from 'three';

interface Resource {
  dispose(): void;
}

/**
 * Collects the geometries, materials and textures that one decoration has created, and releases exactly
 * these, once.
 */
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

/** Excludes a decoration from picking, so that pointers only find units and the ground. */
export function withoutPicking<Drawn extends Object3D>(object: Drawn): Drawn {
  object.raycast = () => {};
  return object;
}
