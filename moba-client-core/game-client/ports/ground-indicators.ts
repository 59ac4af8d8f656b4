import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Aims and ranges on the ground. Places are map units. */
export interface GroundIndicators {
  /** Null hides it. */
  setActiveIndicator(spec: IndicatorSpec | null): void;
  /** No radius hides it. */
  setRangeRing(x: number, y: number, radius: number | undefined, color?: number): void;
  /** What is shown goes along with the hero, every frame. */
  updateFrameTracking(heroX: number, heroY: number, units: readonly InterpolatedUnit[]): void;
  update(dtSec: number): void;
  dispose(): void;
}

/** What the aim of a skill looks like on the ground. */
export interface IndicatorSpec {
  kind: 'rangeRing' | 'target' | 'circle' | 'cone' | 'vector' | 'line' | 'rect' | 'global';
  originX: number;
  originY: number;
  /** Radians. */
  angle?: number;
  range?: number;
  radius?: number;
  width?: number;
  coneAngleRad?: number;
  targetX?: number;
  targetY?: number;
  targetEntityId?: number;
  vectorEndX?: number;
  vectorEndY?: number;
  tone?: 'self' | 'ally' | 'enemy' | 'neutral' | 'disabled';
  snapped?: boolean;
}
