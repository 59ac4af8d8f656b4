import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const USUAL_SIDE = 14_870;

/**
 * Converts positions between the map and the minimap. `u` and `v` run from 0 to 1, starting at the top left
 * corner.
 */
export class MapSquare {
  readonly width: number;
  readonly height: number;
  readonly isSingleLane: boolean;
  /**
   * The vertical part of the minimap that the map fills: all of it, or the middle half on maps with a single
   * lane.
   */
  readonly top: number;
  readonly depth: number;

  constructor({ width, height, variant }: Pick<MapLayout, 'width' | 'height' | 'variant'>) {
    this.width = width || USUAL_SIDE;
    this.height = height || USUAL_SIDE;
    this.isSingleLane = variant === 'aram' || this.width > 2 * this.height;
    this.depth = this.isSingleLane ? 0.5 : 1;
    this.top = (1 - this.depth) / 2;
  }

  pointAt(u: number, v: number): Vec2 {
    return { x: clamp(u, 0, 1) * this.width, y: clamp(1 - (v - this.top) / this.depth, 0, 1) * this.height };
  }

  u(x: number): number {
    return x / this.width;
  }

  v(y: number): number {
    return this.top + this.depth * (1 - y / this.height);
  }
}
