import { Group, type Mesh, type Object3D, type Texture } from 'three';
import { TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import type { ViewedPart, WideView } from '#client/render/visible-instances';

export interface Terrain {
  objects: readonly Object3D[];
  /** The meshes that units can walk on, unless the ground has already been measured. */
  ground?: readonly Mesh[];
  surface?: TerrainSurfaceSampler;
  viewed?: readonly ViewedPart[];
  /** Textures that are used as uniforms and would not be found in the fields of materials. */
  textures?: readonly Texture[];
}

interface TerrainOwner {
  mapSideM: number;
  /** Releases the group's resources and empties it. */
  release(group: Group, textures: readonly Texture[]): void;
  onNewGround(): void;
}

/** Holds the current terrain, and makes it the ground on which everything else in the view stands. */
export class TerrainSlot {
  readonly group = new Group();
  private textures: readonly Texture[] = [];
  private viewed: readonly ViewedPart[] = [];

  constructor(private readonly owner: TerrainOwner) {
    this.group.name = 'TerrainGroup';
  }

  install({ objects, ground, surface, viewed = [], textures = [] }: Terrain): void {
    this.clear();
    this.group.add(...objects);
    this.textures = textures;
    this.viewed = viewed;
    const sampler = surface ?? new TerrainSurfaceSampler(ground, this.owner.mapSideM);
    if (sampler.triangleCount > 0) setTerrainElevationSampler((x, y) => sampler.sampleElevationAtCore(x, y));
    this.owner.onNewGround();
  }

  /** Leaves out what the camera does not see. Called every frame. */
  show(view: WideView): void {
    for (let k = 0; k < this.viewed.length; k += 1) this.viewed[k]!.show(view);
  }

  clear(): void {
    setTerrainElevationSampler(null);
    this.owner.release(this.group, this.textures);
    this.textures = [];
    this.viewed = [];
  }
}
