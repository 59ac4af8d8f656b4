export type QualityName = 'low' | 'medium' | 'high' | 'ultra';

export interface RenderQualityPreset {
  name: QualityName;
  /** The first dynamic render scale on a device for which no sustained scale is known. */
  renderScale: number;
  maxPixelRatio: number;
  /** Edge of the sun's shadow map in texels; 0 turns shadows off. */
  shadowMapSize: number;
  antialias: 'none' | 'fxaa' | 'msaa';
  bloom: boolean;
  dynamicResolution: boolean;
  dynamicResTargetFps: number;
  /** The render scale goes down or up when the frame rate passes these shares of the target. */
  dynamicResDownThreshold: number;
  dynamicResUpThreshold: number;
  minDynamicScale: number;
  maxDynamicScale: number;
  maxParticles: number;
  /** Uses detailed models instead of simple ones. */
  preferLod0: boolean;
  /** Share of small plants that is kept. */
  grassDensity: number;
  /** Smooths the edges of the fog of war. */
  fogSoftEdges: boolean;
}

/** Limits for the automatic resolution: never sharper than the screen. */
const RESOLUTION = {
  renderScale: 1,
  maxPixelRatio: 3,
  dynamicResolution: true,
  dynamicResTargetFps: 55,
  dynamicResDownThreshold: 0.88,
  dynamicResUpThreshold: 1.04,
  minDynamicScale: 0.25,
  maxDynamicScale: 1,
};

export const RENDER_QUALITY_PRESETS: Readonly<Record<QualityName, RenderQualityPreset>> = {
  low: {
    name: 'low',
    shadowMapSize: 0,
    antialias: 'none',
    bloom: false,
    maxParticles: 300,
    preferLod0: false,
    grassDensity: 0.4,
    fogSoftEdges: false,
    ...RESOLUTION,
    minDynamicScale: 0.2,
  },
  medium: {
    name: 'medium',
    shadowMapSize: 1024,
    antialias: 'fxaa',
    bloom: false,
    maxParticles: 700,
    preferLod0: false,
    grassDensity: 0.7,
    fogSoftEdges: false,
    ...RESOLUTION,
  },
  high: {
    name: 'high',
    shadowMapSize: 2048,
    antialias: 'msaa',
    bloom: true,
    maxParticles: 1200,
    preferLod0: true,
    grassDensity: 1,
    fogSoftEdges: true,
    ...RESOLUTION,
  },
  ultra: {
    name: 'ultra',
    shadowMapSize: 4096,
    antialias: 'msaa',
    bloom: true,
    maxParticles: 2000,
    preferLod0: true,
    grassDensity: 1,
    fogSoftEdges: true,
    ...RESOLUTION,
  },
};
