import type { Material } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import type { MapLayout } from '#core/model/map-layout';

export interface EcologySceneOptions {
  riftMap: MapLayout;
  assets: Pick<AssetManager, 'loadGlbFromUrl' | 'platform'>;
  mapBaseUrl: string;
  preset: Pick<RenderQualityPreset, 'name'>;
  injectWorldFog(material: Material): void;
  /**
   * Also adds the fog of war. `hasUv1` means that the geometry defines how strongly each of its points moves.
   */
  injectCanopySway?(material: Material, hasUv1: boolean, useWallFog: boolean): void;
  /** Position in scene metres, and the direction in which the fish flees. */
  onFishStartle?(x: number, z: number, dirX: number, dirZ: number): void;
}
