export type QualityName = 'low' | 'medium' | 'high' | 'ultra';

export interface RenderQualityPreset {
  name: QualityName;
  /** Starting value of the dynamic render scale. */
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

const DYNAMIC_SCALE = {
  dynamicResolution: true,
  dynamicResTargetFps: 55,
  dynamicResDownThreshold: 0.88,
  dynamicResUpThreshold: 1.04,
  minDynamicScale: 0.55,
  maxDynamicScale: 1,
};

export const RENDER_QUALITY_PRESETS: Readonly<Record<QualityName, RenderQualityPreset>> = {
  low: {
    name: 'low',
    renderScale: 0.6,
    maxPixelRatio: 1,
    shadowMapSize: 0,
    antialias: 'none',
    bloom: false,
    maxParticles: 300,
    preferLod0: false,
    grassDensity: 0.4,
    fogSoftEdges: false,
    ...DYNAMIC_SCALE,
    minDynamicScale: 0.5,
  },
  medium: {
    name: 'medium',
    renderScale: 0.85,
    maxPixelRatio: 1.5,
    shadowMapSize: 1024,
    antialias: 'fxaa',
    bloom: false,
    maxParticles: 700,
    preferLod0: false,
    grassDensity: 0.7,
    fogSoftEdges: false,
    ...DYNAMIC_SCALE,
  },
  high: {
    name: 'high',
    renderScale: 1,
    maxPixelRatio: 2,
    shadowMapSize: 2048,
    antialias: 'msaa',
    bloom: true,
    maxParticles: 1200,
    preferLod0: true,
    grassDensity: 1,
    fogSoftEdges: true,
    ...DYNAMIC_SCALE,
  },
  ultra: {
    name: 'ultra',
    renderScale: 1,
    maxPixelRatio: 2,
    shadowMapSize: 4096,
    antialias: 'msaa',
    bloom: true,
    maxParticles: 2000,
    preferLod0: true,
    grassDensity: 1,
    fogSoftEdges: true,
    ...DYNAMIC_SCALE,
  },
};
