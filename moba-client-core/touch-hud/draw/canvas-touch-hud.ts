import { drawControlOutlines } from '#client/touch-hud/draw/control-outlines';
import { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';

/** Below this a canvas has not been given its size yet. */
const LEAST_PIXEL_RATIO = 0.25;

/** The touch HUD on a page: it draws itself over the view. What only drawing needs to remember is kept here. */
export class CanvasTouchHud extends TouchHud {
  lastRenderDpr = 1;

  /** One frame, in layout pixels. The caller has cleared the canvas. */
  render(
    context: CanvasRenderingContext2D,
    snapshot: TouchHudSnapshot,
    width?: number,
    height?: number,
  ): void {
    this.takeFrame(snapshot, width, height);
    const ratio = context.canvas.width / this.width;
    this.lastRenderDpr = ratio > LEAST_PIXEL_RATIO ? ratio : 1;
    context.save();
    context.setTransform(this.lastRenderDpr, 0, 0, this.lastRenderDpr, 0, 0);
    drawControlOutlines(context, this);
    context.restore();
  }
}
