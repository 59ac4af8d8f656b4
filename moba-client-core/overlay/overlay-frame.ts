import type { Context2D } from '#client/overlay/glyphs';
import type { OverlayViewer } from '#client/overlay/overlay-viewer';
import type { ScreenProjection } from '#client/overlay/screen-projection';

/** Everything that the parts of the overlay need to draw one frame for one viewer. */
export interface OverlayFrame {
  readonly ctx: Context2D;
  readonly view: ScreenProjection;
  readonly viewer: OverlayViewer;
  /** Milliseconds since the first frame, for pulsing effects. */
  nowMs: number;
  /** The top edge of each hero's plate in this frame, by unit id. Stickers stand on it. */
  readonly plateTops: Map<number, number>;
}

/** A rectangle in layout pixels, measured from the top left. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

const boldFonts: string[] = [];

/** Font strings are cached by size. */
export function boldFont(px: number): string {
  boldFonts[px] ??= `bold ${px}px sans-serif`;
  return boldFonts[px];
}
