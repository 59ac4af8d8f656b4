import { HudPen } from '#client/touch-hud/draw/hud-pen';
import { makeCanvas } from '#client/touch-hud/draw/hud-pictures';
import type { Box } from '#client/touch-hud/layout/layout-records';

/** Panels are drawn again at most this often. */
const REDRAW_MS = 1000 / 18;

/** Keeps the panels as they were last drawn, so that the frames in between only have to copy them. */
export class PanelSheet {
  private pen: HudPen | undefined;
  private drawnAtMs = Number.NEGATIVE_INFINITY;
  private drawnBoxes: readonly Box[] = [];

  /**
   * Copies the panels to the pen's canvas. `draw` draws all of them and returns which parts of the screen
   * they cover.
   */
  show(onto: HudPen, nowMs: number, draw: (pen: HudPen) => readonly Box[]): void {
    const { width, height } = onto.context.canvas;
    const sheet = this.pen?.context.canvas;
    if (sheet?.width !== width || sheet.height !== height || this.pen?.dpScale !== onto.dpScale) {
      const context = makeCanvas(width, height, onto.context);
      this.pen = context ? new HudPen(context, onto.dpScale, onto.pixelRatio) : undefined;
      this.forget();
    }
    const { pen } = this;
    if (!pen) {
      draw(onto);
      return;
    }
    if (nowMs - this.drawnAtMs >= REDRAW_MS) {
      pen.context.clearRect(0, 0, width, height);
      pen.begin();
      this.drawnBoxes = draw(pen);
      pen.end();
      this.drawnAtMs = nowMs;
    }
    for (const box of this.drawnBoxes) onto.copy(pen.context.canvas, box);
  }

  /** Makes the next frame draw them again. */
  forget(): void {
    this.drawnAtMs = Number.NEGATIVE_INFINITY;
  }
}
