export type QualityName = 'low' | 'medium' | 'high' | 'ultra';

export interface RenderQualityPreset {
  name: QualityName;
  /** The dynamic render scale on a device that has held none yet. */
  renderScale: number;
  maxPixelRatio: number;
  /** Edge of the sun's shadow map in texels; 0 turns shadows off. */
  shadowMapSize: number;
  antialias: 'none' | 'fxaa' | 'msaa';
  bloom: boolean;
  dynamicResolution: boolean;
  dynamicResTargetFps: number;
  /** Fractions of the target frame rate below and above which the render scale moves. */
  dynamicResDownThreshold: number;
  dynamicResUpThreshold: number;
  minDynamicScale: number;
  maxDynamicScale: number;
  maxParticles: number;
  /** Detailed models instead of light ones. */
  preferLod0: boolean;
  /** Share of the thinnable small scenery that is kept. */
  grassDensity: number;
  /** Averaged instead of single lookups of the fog of war. */
  fogSoftEdges: boolean;
}

/** As sharp as the screen, and as coarse as it must be. */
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
