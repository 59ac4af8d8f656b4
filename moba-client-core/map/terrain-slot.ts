import { Group, type Mesh, type Object3D, type Texture } from 'three';
import { TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';

export interface Terrain {
  objects: readonly Object3D[];
  /** What can be walked on, unless it is measured already. */
  ground?: readonly Mesh[];
  surface?: TerrainSurfaceSampler;
  /** Those that shaders hold rather than material fields. */
  textures?: readonly Texture[];
}

interface TerrainOwner {
  mapSideM: number;
  /** Empties the group. */
  release(group: Group, textures: readonly Texture[]): void;
  onNewGround(): void;
}

/** Holds the terrain that is shown, and makes it the ground that everything else in the view stands on. */
export class TerrainSlot {
  readonly group = new Group();
  private textures: readonly Texture[] = [];

  constructor(private readonly owner: TerrainOwner) {
    this.group.name = 'TerrainGroup';
  }

  install({ objects, ground, surface, textures = [] }: Terrain): void {
    this.clear();
    this.group.add(...objects);
    this.textures = textures;
    const sampler = surface ?? new TerrainSurfaceSampler(ground, this.owner.mapSideM);
    if (sampler.triangleCount > 0) setTerrainElevationSampler((x, y) => sampler.sampleElevationAtCore(x, y));
    this.owner.onNewGround();
  }

  clear(): void {
    setTerrainElevationSampler(null);
    this.owner.release(this.group, this.textures);
    this.textures = [];
  }
}
