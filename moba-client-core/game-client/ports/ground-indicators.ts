import type { IndicatorSpec } from '#shared/view/aim-indicator';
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
