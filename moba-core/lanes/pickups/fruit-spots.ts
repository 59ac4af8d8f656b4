/*
 * Lists the places for fruit plants, split evenly between an upper and a lower zone. The large map
 * has two per zone and the small map one; other variants have none.
 */
import { mirrorPoint } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { SpiritFruitZoneId } from '#core/model/systems';

/** A position where a fruit plant can grow. */
export interface SpiritFruitSpot extends Vec2 {
  id: string;
  zone: SpiritFruitZoneId;
}

/**
 * Only the upper pair is written down. The lower pair is mirrored from it, so moving a point here
 * moves both.
 */
const CLASSIC_UPPER = { a: { x: 3550, y: 11150 }, b: { x: 6050, y: 8650 } };

/** Empty for maps without a jungle. */
export function getSpiritFruitSpots({ camps, variant, size, width, height }: MapLayout): SpiritFruitSpot[] {
  if (camps.length === 0) return [];
  if (variant === 'classic_5v5') {
    const { a, b } = CLASSIC_UPPER;
    return [
      { id: 'fruit_upper_a', zone: 'upper', ...a },
      { id: 'fruit_upper_b', zone: 'upper', ...b },
      { id: 'fruit_lower_a', zone: 'lower', ...mirrorPoint(a, size) },
      { id: 'fruit_lower_b', zone: 'lower', ...mirrorPoint(b, size) },
    ];
  }
  if (variant !== 'classic_3v3') return [];
  // Opposite offsets from the centre, each about 1200 away (850 on both axes), keep the two spots
  // symmetric.
  return [
    { id: 'fruit_3v3_n', zone: 'upper', x: width / 2 - 850, y: height / 2 + 850 },
    { id: 'fruit_3v3_s', zone: 'lower', x: width / 2 + 850, y: height / 2 - 850 },
  ];
}
