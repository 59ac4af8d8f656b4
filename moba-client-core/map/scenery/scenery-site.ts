import type { Material, Matrix4, Object3D } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { BushZone } from '#client/map/bush-zones';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import type { StirUniforms } from '#client/map/interaction/stir-uniforms';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { QualityName, RenderQualityPreset } from '#client/render/quality-presets';
import type { MapLayout } from '#core/model/map-layout';

/** What every decoration may need to know of the map that it stands on. */
export interface ScenerySite {
  riftMap: MapLayout;
  assets: AssetManager;
  mapBaseUrl: string;
  qualityName: QualityName;
  preset: RenderQualityPreset;
  spectateFreeView: boolean;
  fog: FogUniforms;
  /** Seconds that foliage and water move by. */
  windTime: { value: number };
  /** Where units press plants and stir water; written by the ground interaction. */
  stir: StirUniforms;
  /** 0 to 2: how much the ground's shaders may cost. */
  terrainDetailTier: { value: number };
  /** From the scene back to the classic map, for shaders that know places on it. */
  s38InvRoot: { value: Matrix4 };
  /** Grows when the map's files know more bushes than its layout. */
  bushZones: BushZone[];
  /** For what goes on after a wait. */
  isDisposed(): boolean;
  /** Makes a material show the fog of war, of the ground or of tall things. */
  injectWorldFog(material: Material, useWallFog: boolean): void;
}

export interface SceneryPiece {
  readonly group: Object3D;
  update(dtSec: number): void;
  dispose(): void;
}

/** A unit that stirs what it walks through; scene metres and metres per second. */
export interface GroundUnit extends ScenePoint {
  vx?: number;
  vz?: number;
  radius?: number;
}
