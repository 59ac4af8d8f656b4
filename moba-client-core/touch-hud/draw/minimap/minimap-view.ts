import type { Box } from '#client/touch-hud/layout/layout-records';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { MapLayout } from '#core/model/map-layout';

/**
 * Converts map units to dp around the minimap's centre. A map with a single long lane uses only the middle
 * half of the height.
 */
export class MinimapView {
  /** The part of the minimap that the map covers. */
  readonly band: Box;
  private readonly width: number;
  private readonly height: number;

  constructor(
    map: MapLayout | null,
    readonly side: number,
    readonly isFlipped = false,
  ) {
    this.width = map?.width ?? MAP_EXTENT;
    this.height = map?.height ?? MAP_EXTENT;
    const h = this.width > 2 * this.height ? side / 2 : side;
    this.band = { x: -side / 2, y: -h / 2, w: side, h };
  }

  x(mapX: number): number {
    return (mapX / this.width - 0.5) * (this.isFlipped ? -this.band.w : this.band.w);
  }

  y(mapY: number): number {
    return (mapY / this.height - 0.5) * (this.isFlipped ? this.band.h : -this.band.h);
  }

  length(mapLength: number): number {
    return (mapLength / this.width) * this.side;
  }
}
