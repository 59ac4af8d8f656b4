import type { GameClient } from '#client/game-client/game-client';
import { clamp01 } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const MIN_COORD = 40;
const MAX_COORD = 14_830;

/** Keeps a point of the map inside the playable square. */
export function clampCoreCoord(value: number): number {
  return Math.max(MIN_COORD, Math.min(MAX_COORD, value));
}

/** Where the pointer is in the battle view, and on the ground below it. */
export class ViewPointer {
  /** From 0 to 1, left to right and top to bottom. */
  nx = 0.5;
  ny = 0.5;
  private rect: DOMRect | null = null;
  private readonly engine: GameClient;
  private readonly element: HTMLElement;

  constructor(engine: GameClient, element: HTMLElement) {
    this.engine = engine;
    this.element = element;
  }

  /** The element may have moved. */
  readonly forgetRect = (): void => {
    this.rect = null;
  };

  /** Null while the view has no size. */
  normalize(clientX: number, clientY: number): Vec2 | null {
    if (!this.rect?.width || !this.rect.height) this.rect = this.element.getBoundingClientRect();
    const { left, top, width, height } = this.rect;
    if (width <= 0 || height <= 0) return null;
    return { x: clamp01((clientX - left) / width), y: clamp01((clientY - top) / height) };
  }

  update(clientX: number, clientY: number): void {
    const point = this.normalize(clientX, clientY);
    if (point) this.place(point.x, point.y);
  }

  /** In the middle nothing pans. */
  centre(): void {
    this.place(0.5, 0.5);
  }

  place(nx: number, ny: number): void {
    this.nx = nx;
    this.ny = ny;
    this.engine.camera.setPointerNormalized(nx, ny);
  }

  groundPoint(): Vec2 | null {
    const point = this.engine.camera.screenToGroundCore(this.nx, this.ny);
    return point && { x: clampCoreCoord(point.x), y: clampCoreCoord(point.y) };
  }

  aspect(): number {
    const { clientWidth, clientHeight } = this.element;
    return clientWidth > 0 && clientHeight > 0 ? clientWidth / clientHeight : 16 / 9;
  }
}
