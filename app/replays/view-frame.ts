import { drawsInSoftware } from '#app/battle/session/picture-quality';

/** The two canvases of a battle view. */
export interface ViewCanvases {
  canvas3d: HTMLCanvasElement;
  canvasOverlay: HTMLCanvasElement;
}

/** Subscribes to the end of every drawn frame, and returns what ends that. */
export type RegisterPostRender = (listener: () => void) => () => void;

/**
 * Covers the surface with the middle of the view. Call it only from a post-render listener: at any other time
 * the 3D canvas reads as empty.
 */
export function copyView(surface: CanvasRenderingContext2D, { canvas3d, canvasOverlay }: ViewCanvases): void {
  const { width, height } = surface.canvas;
  const excess = canvas3d.width / canvas3d.height / (width / height);
  const [partX, partY] = excess > 1 ? [1 / excess, 1] : [1, excess];
  for (const layer of [canvas3d, canvasOverlay]) {
    const [w, h] = [layer.width * partX, layer.height * partY];
    if (w > 0 && h > 0)
      surface.drawImage(layer, (layer.width - w) / 2, (layer.height - h) / 2, w, h, 0, 0, width, height);
  }
}

/** An opaque surface that is recorded and never shown. It must not be desynchronized: its stream would lose frames. */
export function createFilmSurface(width: number, height: number): CanvasRenderingContext2D | null {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  return canvas.getContext('2d', { alpha: false, willReadFrequently: drawsInSoftware() });
}
