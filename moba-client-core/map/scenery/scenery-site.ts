import type { Material, Matrix4, Object3D } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { BushZone } from '#client/map/bush-zones';
import type { Cover } from '#client/map/cover';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import type { StirUniforms } from '#client/map/interaction/stir-uniforms';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { QualityName, RenderQualityPreset } from '#client/render/quality-presets';
import type { MapLayout } from '#core/model/map-layout';

/** What decorations need to know about the map that they are placed on. */
export interface ScenerySite {
  riftMap: MapLayout;
  cover: Cover;
  assets: AssetManager;
  mapBaseUrl: string;
  qualityName: QualityName;
  preset: RenderQualityPreset;
  spectateFreeView: boolean;
  fog: FogUniforms;
  /** The time in seconds that drives the movement of foliage and water. */
  windTime: { value: number };
  /** Where units press plants and stir water. Updated by the ground interaction. */
  stir: StirUniforms;
  /** How expensive the ground's shaders may be, from 0 to 2. */
  terrainDetailTier: { value: number };
  /** Converts positions in the scene to those on the classic map, for shaders that use fixed places. */
  s38InvRoot: { value: Matrix4 };
  /** May grow, because the map's files can contain bushes that the layout does not. */
  bushZones: BushZone[];
  /** Check it after each `await` before continuing. */
  isDisposed(): boolean;
  /** Makes a material show the fog of war. `useWallFog` is for tall objects. */
  injectWorldFog(material: Material, useWallFog: boolean): void;
}

export interface SceneryPiece {
  readonly group: Object3D;
  update(dtSec: number): void;
  dispose(): void;
}

/** A unit that moves the plants and the water around it. Scene metres, and metres per second. */
export interface GroundUnit extends ScenePoint {
  vx?: number;
  vz?: number;
  radius?: number;
}
