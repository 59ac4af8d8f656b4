import type { Context2D } from '#client/overlay/glyphs';
import type { OverlayViewer } from '#client/overlay/overlay-viewer';
import type { ScreenProjection } from '#client/overlay/screen-projection';

/** What every part of the overlay draws with, and for whom. */
export interface OverlayFrame {
  readonly ctx: Context2D;
  readonly view: ScreenProjection;
  readonly viewer: OverlayViewer;
  /** Since the first frame; what pulses goes by it. */
  nowMs: number;
  /**
   * Height of the plates in this frame, by unit id. Effects and texts of a hero are shown above its plate.
   */
  readonly plateTops: Map<number, number>;
}

/** A box in layout pixels, from its top left. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

const boldFonts: string[] = [];

/** Font texts are made once for each size. */
export function boldFont(px: number): string {
  boldFonts[px] ??= `bold ${px}px sans-serif`;
  return boldFonts[px];
}
