/*
 * Turns an aim's spec into measures for its shape, and tells which optional points it has.
 * Defaults replace only undefined values, while the lower bounds also catch a given 0, so a shape
 * keeps some size.
 */
import { clamp } from '#core/kernel/geometry';
import type { IndicatorSpec } from '#shared/view/aim-indicator';

/* Defaults for measures that an aim's spec leaves out, in map units and radians. */

const GLOBAL_LENGTH = 6500;

export type PointedSpec = IndicatorSpec & { targetX: number; targetY: number };

export function hasTargetPoint(spec: IndicatorSpec): spec is PointedSpec {
  return spec.targetX !== undefined && spec.targetY !== undefined;
}

export function hasVectorEnd({ vectorEndX, vectorEndY }: IndicatorSpec): boolean {
  return vectorEndX !== undefined && vectorEndY !== undefined;
}

/**
 * A given angle wins, even 0. Otherwise it runs from origin to target: 300 along x and 400 along y
 * give about 0.93. Without a target, the point 100 ahead in x yields 0.
 */
export function aimDirectionOf({ angle, originX, originY, targetX, targetY }: IndicatorSpec): number {
  return angle ?? Math.atan2((targetY ?? originY) - originY, (targetX ?? originX + 100) - originX);
}

export function areaRadiusOf({ radius = 220 }: IndicatorSpec): number {
  return Math.max(50, radius);
}

export function highlightRadiusOf({ radius = 120 }: IndicatorSpec): number {
  return Math.max(85, radius);
}

export function coneRadiusOf({ radius, range }: IndicatorSpec): number {
  return Math.max(60, radius ?? range ?? 500);
}

export function coneAngleOf({ coneAngleRad = 0.45 * Math.PI }: IndicatorSpec): number {
  return clamp(coneAngleRad, 0.15, 2 * Math.PI);
}

/**
 * A global aim ignores its range.
 */
export function corridorLengthOf({ kind, range = 850 }: IndicatorSpec): number {
  return kind === 'global' ? GLOBAL_LENGTH : Math.max(100, range);
}

export function corridorWidthOf({ width = 140 }: IndicatorSpec): number {
  return Math.max(35, width);
}
