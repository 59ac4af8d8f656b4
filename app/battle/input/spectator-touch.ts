/*
 * Turns touch events into camera movement and selection for a spectator. The pointer positions of
 * all fingers on the map are kept in one shared map, and its size decides whether a move pans or
 * zooms. Each touch has to pass through press, move and release in that order, since the last two
 * ignore fingers that were never pressed.
 */
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import type { Vec2 } from '#core/model/basics';

const DRAG_START_PX = 8;
const PINCH_STEP_PX = 6;
const PINCH_ZOOM = 0.65;
const TOUCH_PAN_SPEED = 6.5;

/** Spectators drag the map with one finger, zoom with two and tap what they want to watch. */
export class SpectatorTouch {
  private readonly touches = new Map<number, Vec2>();
  private start: Vec2 = { x: 0, y: 0 };
  /**
   * Once true, it stays so until the last finger is lifted or a new first finger lands. A finger
   * left over from a pinch therefore pans at once and does not end as a tap.
   */
  private dragged = false;
  private lastPinch = 0;

  constructor(private readonly input: PcInputController) {}

  press(event: PointerEvent): void {
    const at = this.input.pointer.pixelsOf(event);
    this.touches.set(event.pointerId, at);
    if (this.touches.size === 1) {
      this.start = at;
      this.dragged = false;
      this.lastPinch = 0;
    } else {
      this.lastPinch = this.spread();
      this.dragged = true;
    }
  }

  /** Returns false if this finger is not being tracked. */
  move(event: PointerEvent): boolean {
    const before = this.touches.get(event.pointerId);
    if (!before) return false;
    const { input } = this;
    const { x, y } = input.pointer.pixelsOf(event);
    this.touches.set(event.pointerId, { x, y });
    input.pointer.update(event);
    if (this.touches.size >= 2) this.pinch();
    else {
      // Until the finger is more than 8 pixels from where it landed, nothing pans, so a slightly
      // shaky tap still selects.
      this.dragged ||= Math.hypot(x - this.start.x, y - this.start.y) > DRAG_START_PX;
      if (this.dragged) input.panCamera(x - before.x, y - before.y, TOUCH_PAN_SPEED);
    }
    return true;
  }

  release(event: PointerEvent, isCancel: boolean): boolean {
    if (!this.touches.delete(event.pointerId)) return false;
    this.lastPinch = 0;
    if (this.touches.size > 0) return true;
    const isTap = !this.dragged && !isCancel;
    this.dragged = false;
    if (isTap) this.tap(event);
    return true;
  }

  letGo(): void {
    this.touches.clear();
    this.dragged = false;
    this.lastPinch = 0;
  }

  /** A tap on empty ground keeps the selection. */
  private tap(event: PointerEvent): void {
    const { input } = this;
    input.pointer.update(event);
    const unit = input.pickAtPointer({ filter: 'any' });
    if (!unit) return;
    input.select(unit.id);
    if (unit.kind === 'hero') input.engine.focusSpectateHero(unit.id, false);
  }

  private pinch(): void {
    const spread = this.spread();
    // The old spread stays until a step is taken, so slow movements add up: from 100, a spread of
    // 104 does nothing, and 107 zooms once and becomes the new base.
    if (this.lastPinch <= 0 || Math.abs(spread - this.lastPinch) <= PINCH_STEP_PX) return;
    const { engine } = this.input;
    engine.notifyManualCameraInput();
    engine.camera.zoomByWheel(spread < this.lastPinch ? PINCH_ZOOM : -PINCH_ZOOM);
    this.lastPinch = spread;
  }

  private spread(): number {
    const [a, b] = [...this.touches.values()];
    return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  }
}
